#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "fight/body/PaintBox.h"

// An object on the menus' stage, built from a file in content/stage:
//   paint NAME RRGGBB ..            as for robots and arenas
//   part NAME at=x,y,z              an object of its own, which turns around this point
//   NAME SHAPE size=.. at=..        a solid of that part, relative to its point
class StageModel : public Component {
public:
    explicit StageModel(const std::string& file);

    SceneObject* Part(std::string_view name) const;
    Ptr<engine::Material> Paint(std::string_view name) const;

private:
    bool AddSolid(const engine::TextLine& line, SceneObject& part, std::string& wrong);
    PaintBox paints_;
    std::map<std::string, Ref<SceneObject>, std::less<>> parts_;
};

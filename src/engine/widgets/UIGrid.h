#pragma once
#include <functional>

#include "engine/widgets/UIWidget.h"

namespace engine {

ENUM(Arrangement, Horizontal, Vertical, CellSnap)

class UIGrid : public Component {
public:
    Arrangement arrangement = Arrangement::Horizontal;  // direction of the lines, each with up to `maxPerLine` cells
    int maxPerLine = 0;                                 // 0 puts everything in one line
    float cellWidth = 100, cellHeight = 100;
    // Which point of the rectangle through the centres of the outer cells lies at this object's position.
    Pivot pivot = Pivot::TopLeft;
    bool hideInactive = false;  // gives inactive children no cell
    bool sortByName = false;
    std::function<bool(SceneObject*, SceneObject*)> before;  // sorts the children; equal ones keep their order

    std::vector<SceneObject*> Items() const;
    void Reposition();
    void RepositionLater() { due_ = true; }

    static std::vector<SceneObject*> Taking(const SceneObject& object, bool hideInactive, bool sortByName);
    static void PlaceAt(SceneObject& item, glm::vec2 place);

    void Start() override { Reposition(); }
    void LateUpdate() override;

private:
    bool due_ = false;
};

}  // namespace engine

using engine::Arrangement;
using engine::UIGrid;

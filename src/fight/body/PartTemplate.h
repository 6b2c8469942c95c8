#pragma once
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

// Plays the simple clips of a weapon or a prop: its position and its turn over time.
class PartClips : public Component {
public:
    struct Key {
        float time = 0;
        glm::vec3 at{0, 0, 0}, turn{0, 0, 0};
    };
    struct Clip {
        std::string name;
        float length = 1;
        std::vector<Key> keys;
    };
    std::vector<Clip> clips;
    float height = 1;             // factor on the heights in a clip
    glm::quat lying{1, 0, 0, 0};  // additional turn of the object when it reaches the floor

    const Clip* Find(std::string_view name) const;
    bool Play(std::string_view name);  // false for an unknown clip
    void Stop() { playing_ = nullptr; }
    bool IsPlaying() const { return playing_; }
    void Sample(std::string_view name, float seconds);  // shows this moment of a clip

    void Update() override;

private:
    const Clip* playing_ = nullptr;
    float time_ = 0;
};

// Weapons, props and torn parts are built from small text files. They have solids and paints as in a robot's file.
// "point NAME at=.." names a place, to which the next solids belong. "clip NAME length=.." is followed by its keys.
// "weapon hang=JOINT opponent=JOINT" says where a weapon hangs on the player's robot and on the opponent's. "weapon
// mirrored" turns it over for the opponent, and "weapon turned" turns it over once more for both.
namespace PartTemplate {

// Null if there is no such file. The clips move what is inside the object, and not the object itself.
SceneObject* Build(std::string_view path, SceneObject* parent = nullptr);

}  // namespace PartTemplate

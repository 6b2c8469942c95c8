#pragma once
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

// Plays the few simple clips of a weapon or a prop: its place and turn over time.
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
    float height = 1;             // metres for each of a clip's steps upwards
    glm::quat lying{1, 0, 0, 0};  // what it has turned by, besides, when it comes to the ground

    const Clip* Find(std::string_view name) const;
    bool Play(std::string_view name);  // false for a clip that it has not
    void Stop() { playing_ = nullptr; }
    bool IsPlaying() const { return playing_; }
    void Sample(std::string_view name, float seconds);  // shows that moment

    void Update() override;

private:
    const Clip* playing_ = nullptr;
    float time_ = 0;
};

// Weapons, props and torn parts are small text files: solids and paints as in a robot's file, "point NAME at=.." for
// named places below which the next solids hang, "clip NAME length=.." with its keys, and for a weapon "weapon
// hang=JOINT opponent=JOINT": where it hangs on the player's robot, and on the opponent's. "weapon mirrored" turns it
// over for the opponent, "weapon turned" for the player: for one that belongs to a taunt or to who is hit.
namespace PartTemplate {

// Null when there is no such file. The clips move what is in it, not the object itself, which others place.
SceneObject* Build(std::string_view path, SceneObject* parent = nullptr);

}  // namespace PartTemplate

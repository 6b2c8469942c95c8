#pragma once
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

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
    glm::quat lying{1, 0, 0, 0};  // additional turn of the object; it is complete at half of the clip

    const Clip* Find(std::string_view name) const;
    bool Play(std::string_view name);
    void Stop() { playing_ = nullptr; }
    bool IsPlaying() const { return playing_; }
    void Sample(std::string_view name, float seconds);

    void Update() override;

private:
    const Clip* playing_ = nullptr;
    float time_ = 0;
};

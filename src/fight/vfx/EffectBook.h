#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Particles.h"

// The visual effects in content/effects/effects.txt.
class EffectBook {
public:
    static const EffectBook& Get();
    explicit EffectBook(std::string_view text);

    struct Flash {
        Color color;
        float power = 0, seconds = 0.2f, range = 6;
    };
    struct Effect {
        std::vector<engine::ParticleLook> clouds;
        Flash flash;
        std::vector<std::string> manner;  // words after the effect's name that say how it moves, such as "sticky"
        bool Is(std::string_view word) const { return std::ranges::find(manner, word) != manner.end(); }
        float Length() const;  // seconds until its last particle has disappeared; meaningless if the effect loops
    };
    const Effect* Find(std::string_view name) const;
    // The effect plays when its object becomes active. Null for an unknown name.
    SceneObject* Build(std::string_view name, SceneObject* parent) const;

private:
    std::map<std::string, Effect, std::less<>> effects_;
};

class EffectFlash : public Component {
public:
    explicit EffectFlash(const EffectBook::Flash& flash) : flash_(flash) {}
    void Enabled() override;
    void Update() override;

private:
    EffectBook::Flash flash_;
    float age_ = 0;
};

#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Particles.h"

// The fight's visual effects as content/effects/effects.txt describes them: each is one or more clouds of particles,
// and perhaps a light that flashes up.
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
        std::vector<std::string> manner;  // words behind its name: how it behaves where it plays
        bool Is(std::string_view word) const { return std::ranges::find(manner, word) != manner.end(); }
        float Length() const;  // until its last particle is gone; a looped one has none
    };
    const Effect* Find(std::string_view name) const;
    // Not shown yet: it plays when its object becomes active. Null when there is none of that name.
    SceneObject* Build(std::string_view name, SceneObject* parent) const;

private:
    std::map<std::string, Effect, std::less<>> effects_;
};

// A light that flashes up and dies away, each time its object is shown.
class EffectFlash : public Component {
public:
    explicit EffectFlash(const EffectBook::Flash& flash) : flash_(flash) {}
    void Enabled() override;
    void Update() override;

private:
    EffectBook::Flash flash_;
    float age_ = 0;
};

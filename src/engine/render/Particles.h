#pragma once
#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

namespace engine {

class Texture;

// How the particles of an effect are born, fly and fade. Pairs are the least and the most of a random choice.
struct ParticleLook {
    float duration = 1;  // how long new ones come
    bool loops = false;
    float rate = 0;           // new ones a second
    int burst = 0;            // at once, at the start
    glm::vec2 life{0.5f, 1};  // seconds
    glm::vec2 speed{1, 3};    // along the emitter's forward axis (+z), spread by the angle
    float angle = 30;         // of the cone, in degrees; 180 is every way
    float radius = 0;         // they begin inside a ball of that size
    glm::vec2 size{0.05f, 0.1f};
    float endSize = 1;            // times the first size, at the end of its life
    glm::vec2 spin{0, 0};         // degrees a second
    float gravity = 0, drag = 0;  // pull downwards; part of the speed lost each second
    float bounce = -1;            // on the floor: the part of the speed kept; below 0 they fall through it
    float stretch = 0;            // drawn longer by so many seconds of flight: sparks
    Color color, midColor, endColor{1, 1, 1, 0};
    float brightness = 1;  // above 1 it glows
    bool additive = true;  // light; else smoke and dust
    enum class Shape { Soft, Spark, Smoke, Ring, Shard, Star } shape = Shape::Soft;
};

// An emitter at its object's place. Its particles fly in the world, on scaled time.
class Particles : public Component {
public:
    explicit Particles(ParticleLook look = {});
    ~Particles() override;
    static const std::vector<Particles*>& All();

    ParticleLook look;
    void Play();   // from the start
    void Stop();   // no new ones
    void Clear();  // and none left
    bool IsPlaying() const { return emitting_ || !living_.empty(); }
    void Emit(int count);

    void Enabled() override;
    void Disabled() override { Clear(); }
    void Update() override;

    struct Particle {
        glm::vec3 place, speed;
        float age, life, size, turn, spin;
        std::uint32_t seed;
    };
    const std::vector<Particle>& Living() const { return living_; }

private:
    void Add();
    std::vector<Particle> living_;
    double clock_ = 0;
    float due_ = 0;
    bool emitting_ = false;
};

}  // namespace engine

using engine::ParticleLook;
using engine::Particles;

#pragma once
#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

namespace engine {

// Pairs are the minimum and maximum of a random value.
struct ParticleLook {
    float duration = 1;  // seconds for which new particles appear, unless it loops
    bool loops = false;
    float rate = 0;  // new particles a second
    int burst = 0;
    glm::vec2 life{0.5f, 1};  // seconds
    glm::vec2 speed{1, 3};    // metres a second along the emitter's forward axis (+z), spread by `angle`
    float angle = 30;         // half the cone's angle, in degrees; 180 means all directions
    float radius = 0;         // particles start inside a ball of this radius
    glm::vec2 size{0.05f, 0.1f};
    float endSize = 1;            // size of a particle at its end, relative to its first size
    glm::vec2 spin{0, 0};         // degrees a second
    float gravity = 0, drag = 0;  // acceleration downwards; air resistance
    // Part of the falling speed that remains after a bounce off the floor. Below 0, particles fall through the floor.
    float bounce = -1;
    // Makes fast particles longer, at each end by the distance that they fly in this many seconds.
    float stretch = 0;
    Color color, midColor, endColor{1, 1, 1, 0};
    float brightness = 1;  // factor on the colour
    bool additive = true;  // true for light, false for smoke and dust
    enum class Shape { Soft, Spark, Smoke, Ring, Shard, Star } shape = Shape::Soft;
};

class Particles : public Component {
public:
    explicit Particles(ParticleLook look = {});
    ~Particles() override;
    static const std::vector<Particles*>& All();

    ParticleLook look;
    void Play();
    void Stop();   // emits no new particles
    void Clear();  // removes the existing particles; new ones still appear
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

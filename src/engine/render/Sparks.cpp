#include "engine/render/Sparks.h"

#include <epoxy/gl.h>

#include "engine/render/Gl.h"
#include "engine/render/Particles.h"
#include "engine/render/Shaders.h"

namespace engine {

namespace {

// What flies past the eye fades, or one spark would cover half the picture.
float Shown(float distance) { return glm::smoothstep(0.8f, 2.6f, distance); }

}  // namespace

void Sparks::Gather(bool light, glm::vec3 eye) {
    points_.clear();
    for (const Particles* source : Particles::All()) {
        const ParticleLook& look = source->look;
        if (look.additive != light || !source->IsRunning()) continue;
        for (const Particles::Particle& p : source->Living()) {
            float near = Shown(glm::distance(p.place, eye));
            if (near <= 0) continue;
            float age = p.age / p.life;
            Color color =
                age < 0.5f ? Lerp(look.color, look.midColor, age * 2) : Lerp(look.midColor, look.endColor, age * 2 - 1);
            glm::vec3 shown = glm::pow(glm::vec3(color.r, color.g, color.b), glm::vec3(2.2f)) * look.brightness;
            color.a *= near;
            if (light) shown *= color.a;
            float size = p.size * (1 + (look.endSize - 1) * age);
            points_.push_back({{p.place, size},
                               {shown, light ? 0 : color.a},
                               {glm::radians(p.turn), float(look.shape), float(p.seed % 1000) / 1000, 0},
                               p.speed * look.stretch});
        }
    }
    if (!light)
        std::sort(points_.begin(), points_.end(), [eye](const Point& a, const Point& b) {
            return glm::distance(glm::vec3(a.place), eye) > glm::distance(glm::vec3(b.place), eye);
        });
}

int Sparks::Draw(const View& view, glm::vec3 right, glm::vec3 up, unsigned noise) {
    if (epoch_ != gl::Epoch()) {
        epoch_ = gl::Epoch();
        program_ = gl::Program("particles", shaders::ParticleVertex, shaders::ParticleFragment);
        glGenVertexArrays(1, &array_);
        glGenBuffers(1, &buffer_);
    }
    int drawn = 0;
    for (bool light : {false, true}) {
        Gather(light, view.eye);
        if (points_.empty()) continue;
        glBindVertexArray(array_);
        glBindBuffer(GL_ARRAY_BUFFER, buffer_);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(points_.size() * sizeof(Point)), points_.data(), GL_STREAM_DRAW);
        for (unsigned i = 0; i < 4; ++i) {
            glEnableVertexAttribArray(i);
            glVertexAttribPointer(i, i < 3 ? 4 : 3, GL_FLOAT, false, sizeof(Point),
                                  reinterpret_cast<void*>(std::size_t(i) * 16));
            glVertexAttribDivisor(i, 1);
        }
        glUseProgram(program_);
        glUniformMatrix4fv(gl::Place(program_, "viewProjection"), 1, false, &view.viewProjection[0][0]);
        glUniform3fv(gl::Place(program_, "eye"), 1, &view.eye.x);
        glUniform3fv(gl::Place(program_, "right"), 1, &right.x);
        glUniform3fv(gl::Place(program_, "up"), 1, &up.x);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_3D, noise);
        glEnable(GL_DEPTH_TEST), glDepthMask(false), glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(points_.size()));
        glDisable(GL_BLEND), glDepthMask(true);
        drawn += int(points_.size());
    }
    return drawn;
}

}  // namespace engine

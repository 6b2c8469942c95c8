#include "engine/render/Sparks.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include "engine/render/Camera.h"
#include "engine/render/Gl.h"
#include "engine/render/Particles.h"
#include "engine/render/Shaders.h"

namespace engine {

namespace {

// Fades out particles close to the camera, because one spark could cover half the picture.
float Shown(float distance) { return glm::smoothstep(0.8f, 2.6f, distance); }

}  // namespace

void Sparks::Gather(bool light, glm::vec3 eye) {
    points_.clear();
    const Camera* camera = Camera::Main();
    for (const Particles* source : Particles::All()) {
        const ParticleLook& look = source->look;
        if (look.additive != light || !source->IsRunning() || !camera->Sees(source->Object())) continue;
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

namespace {

constexpr int AnyShape = -1;

}  // namespace

void Sparks::Use(const View& view, glm::vec3 right, glm::vec3 up, float exposure, int shape) {
    auto [found, isNew] = programs_.try_emplace(shape);
    unsigned& program = found->second;
    if (isNew)
        program = gl::Program("particles", shaders::ParticleVertex,
                              gl::Constant("Plain", shape != AnyShape) + fmt::format("const int Shape = {};\n", shape) +
                                  shaders::ShownInputs + shaders::Shown + shaders::ParticleFragment);
    glUseProgram(program);
    glUniformMatrix4fv(gl::Place(program, "viewProjection"), 1, false, &view.viewProjection[0][0]);
    glUniform3fv(gl::Place(program, "eye"), 1, &view.eye.x);
    glUniform3fv(gl::Place(program, "right"), 1, &right.x);
    glUniform3fv(gl::Place(program, "up"), 1, &up.x);
    glUniform1f(gl::Place(program, "exposure"), exposure);
    glUniform1f(gl::Place(program, "saturation"), 1);
}

void Sparks::DrawPoints(std::size_t first, std::size_t count) {
    for (unsigned i = 0; i < 4; ++i)
        glVertexAttribPointer(i, i < 3 ? 4 : 3, GL_FLOAT, false, sizeof(Point),
                              reinterpret_cast<void*>(first * sizeof(Point) + std::size_t(i) * 16));
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(count));
}

int Sparks::Draw(const View& view, glm::vec3 right, glm::vec3 up, unsigned noise, float exposure) {
    if (epoch_ != gl::Epoch()) {
        epoch_ = gl::Epoch();
        programs_.clear();
        glGenVertexArrays(1, &array_);
        glGenBuffers(1, &buffer_);
    }
    glBindVertexArray(array_);
    for (unsigned i = 0; i < 4; ++i) glEnableVertexAttribArray(i), glVertexAttribDivisor(i, 1);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(view.isPlain ? GL_TEXTURE_2D : GL_TEXTURE_3D, noise);
    glEnable(GL_DEPTH_TEST), glDepthMask(false), glEnable(GL_BLEND);
    BlendFor(view);
    int drawn = 0;
    for (bool light : {false, true}) {
        Gather(light, view.eye);
        glBindBuffer(GL_ARRAY_BUFFER, buffer_);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(points_.size() * sizeof(Point)), points_.data(), GL_STREAM_DRAW);
        for (std::size_t first = 0, next = 0; first < points_.size(); first = next) {
            auto shape = int(points_[first].look.y);
            next = view.isPlain ? first + 1 : points_.size();
            while (next < points_.size() && int(points_[next].look.y) == shape) ++next;
            Use(view, right, up, exposure, view.isPlain ? shape : AnyShape);
            DrawPoints(first, next - first);
        }
        drawn += int(points_.size());
    }
    glDisable(GL_BLEND), glDepthMask(true);
    return drawn;
}

}  // namespace engine

#pragma once
#include <cstddef>
#include <glm/vec2.hpp>

namespace engine {

class Target {
public:
    enum class Kind {
        Light,   // floating point
        Smooth,  // floating point, with smooth edges (multisampling)
        Depth,
        Shown  // 8 bits per colour
    };

    explicit Target(Kind kind, bool withDepth = false) : kind_(kind), withDepth_(withDepth) {}
    Target(const Target&) = delete;
    ~Target();

    void Use(int width, int height);
    // With `depth`, copies only the depth, to a target that has nothing else.
    void CopyTo(Target& other, bool depth = false) const;
    void CopyToWindow() const;  // the window must have the same size
    unsigned Texture() const { return texture_; }
    unsigned Take();
    unsigned Framebuffer() const { return frame_; }
    glm::ivec2 Size() const { return size_; }
    void MakeSmaller() const;    // makes smaller copies (mipmaps), which look blurred when they are enlarged
    void ForgetSmaller() const;  // stops using the smaller copies, because the next picture has none yet

private:
    void Release();
    void Make();
    std::size_t Bytes() const;
    Kind kind_;
    bool withDepth_;
    unsigned frame_ = 0, texture_ = 0, stores_[2] = {0, 0}, epoch_ = 0;
    glm::ivec2 size_{0, 0};
};

}  // namespace engine

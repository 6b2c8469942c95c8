#pragma once
#include <cstddef>
#include <glm/vec2.hpp>

namespace engine {

// A picture that is drawn into. Made anew when its size or the window changes.
class Target {
public:
    enum class Kind {
        Light,
        Smooth,
        Depth,
        Shown
    };  // floating point; the same with smoothed edges; depth only; 8 bits

    explicit Target(Kind kind, bool withDepth = false) : kind_(kind), withDepth_(withDepth) {}
    Target(const Target&) = delete;
    ~Target();

    void Use(int width, int height);  // makes it when needed, and draws into it from now on
    // Of the same size; joins the samples of a smooth one. Its depth alone goes into a target that has nothing else.
    void CopyTo(Target& other, bool depth = false) const;
    void CopyToWindow() const;  // of the same size
    unsigned Texture() const { return texture_; }
    unsigned Take();  // the texture, which is no longer this target's
    unsigned Framebuffer() const { return frame_; }
    glm::ivec2 Size() const { return size_; }
    void MakeSmaller() const;    // copies for reading it blurred
    void ForgetSmaller() const;  // they are of this picture, not of the next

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

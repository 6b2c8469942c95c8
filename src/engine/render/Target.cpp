#include "engine/render/Target.h"

#include <epoxy/gl.h>

#include <utility>

#include "engine/base/Log.h"
#include "engine/render/Gl.h"

namespace engine {

Target::~Target() { Release(); }

std::size_t Target::Bytes() const {
    std::size_t color = kind_ == Kind::Smooth ? 32 : kind_ == Kind::Light ? 8 : 4;
    return (color + (withDepth_ ? kind_ == Kind::Smooth ? 16 : 4 : 0)) * size_.x * size_.y;
}

void Target::Release() {
    if (frame_) gl::TheTally().targetBytes -= Bytes();
    gl::DeleteLater(gl::Kind::Framebuffer, frame_, epoch_);
    gl::DeleteLater(gl::Kind::Texture, texture_, epoch_);
    for (unsigned& store : stores_) gl::DeleteLater(gl::Kind::Renderbuffer, std::exchange(store, 0), epoch_);
    frame_ = texture_ = 0;
}

void Target::Use(int width, int height) {
    if (epoch_ != gl::Epoch() || size_ != glm::ivec2(width, height) || !frame_) {
        Release();
        size_ = {width, height}, epoch_ = gl::Epoch();
        Make();
    }
    ++gl::TheTally().passes;
    glBindFramebuffer(GL_FRAMEBUFFER, frame_);
    glViewport(0, 0, width, height);
}

void Target::Make() {
    gl::TheTally().targetBytes += Bytes();
    glGenFramebuffers(1, &frame_);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_);
    auto [width, height] = std::pair(size_.x, size_.y);
    auto store = [&](int index, GLenum format, GLenum place, int samples) {
        glGenRenderbuffers(1, &stores_[index]);
        glBindRenderbuffer(GL_RENDERBUFFER, stores_[index]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, stores_[index]);
    };
    int samples = kind_ == Kind::Smooth ? 4 : 0;
    if (kind_ == Kind::Smooth) {
        store(0, GL_RGBA16F, GL_COLOR_ATTACHMENT0, samples);
    } else {
        glGenTextures(1, &texture_);
        glBindTexture(GL_TEXTURE_2D, texture_);
        bool depth = kind_ == Kind::Depth;
        glTexImage2D(GL_TEXTURE_2D, 0,
                     depth                  ? GL_DEPTH_COMPONENT24
                     : kind_ == Kind::Shown ? GL_RGBA8
                                            : GL_RGBA16F,
                     width, height, 0, depth ? GL_DEPTH_COMPONENT : GL_RGBA, depth ? GL_UNSIGNED_INT : GL_HALF_FLOAT,
                     nullptr);
        for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
        for (GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, edge, GL_CLAMP_TO_EDGE);
        if (depth) {
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
            glDrawBuffer(GL_NONE);
        }
        glFramebufferTexture2D(GL_FRAMEBUFFER, depth ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                               texture_, 0);
    }
    if (withDepth_) store(1, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT, samples);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Log::Error("Renderer", "no picture of {}x{} to draw into", width, height);
}

void Target::CopyTo(Target& other, bool depth) const {
    other.Use(size_.x, size_.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_);
    glBlitFramebuffer(0, 0, size_.x, size_.y, 0, 0, size_.x, size_.y, depth ? GL_DEPTH_BUFFER_BIT : GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, other.frame_);
}

void Target::CopyToWindow() const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_), glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, size_.x, size_.y, 0, 0, size_.x, size_.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

unsigned Target::Take() {
    unsigned taken = std::exchange(texture_, 0);
    Release();
    return taken;
}

void Target::MakeSmaller() const {
    glBindTexture(GL_TEXTURE_2D, texture_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glGenerateMipmap(GL_TEXTURE_2D);
}
void Target::ForgetSmaller() const {
    glBindTexture(GL_TEXTURE_2D, texture_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

}  // namespace engine

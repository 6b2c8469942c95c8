#pragma once
#include <memory>
#include <string_view>

#include "engine/base/Ptr.h"
#include "engine/base/Result.h"

namespace engine {

class Picture;

// A picture that can be drawn. It can be created and measured without a window.
class Texture {
public:
    enum class Wrap { Clamp, Repeat };

    explicit Texture(Picture picture, Wrap wrap = Wrap::Clamp);
    Texture(const Texture&) = delete;
    ~Texture();
    static Result<Ptr<Texture>> Decode(std::string_view bytes);  // reads a PNG or JPEG file

    int Width() const { return width_; }
    int Height() const { return height_; }

    // An empty square that is filled piece by piece.
    static Ptr<Texture> Page(int side);
    void Fill(const Picture& piece, int x, int y);

    unsigned Handle() const;  // the OpenGL texture; uploads changes first
    bool IsOpaque() const;    // may have to check all pixels

private:
    friend class Renderer;
    Texture(unsigned handle, int width, int height);  // for textures that the renderer draws into
    struct Data;
    int width_, height_;
    std::unique_ptr<Data> data_;
};

}  // namespace engine

using engine::Texture;

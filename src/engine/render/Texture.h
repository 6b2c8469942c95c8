#pragma once
#include <memory>
#include <string_view>

#include "engine/base/Ptr.h"
#include "engine/base/Result.h"

namespace engine {

class Picture;

// A picture that can be drawn. It goes to the graphics chip when it is first drawn, so that it can be made, asked for
// its size and held without a window. An asset: Resources::Load<Texture>("03_UI_Assets/TexturesUI/Characters/None").
class Texture {
public:
    enum class Wrap { Clamp, Repeat };

    explicit Texture(Picture picture, Wrap wrap = Wrap::Clamp);
    Texture(const Texture&) = delete;
    ~Texture();
    static Result<Ptr<Texture>> Decode(std::string_view bytes);  // of a PNG or JPEG file

    int Width() const { return width_; }
    int Height() const { return height_; }
    void Replace(Picture picture);  // shown from the next drawing on

    // A square that is empty at first and filled piece by piece: only new pieces go to the graphics chip.
    static Ptr<Texture> Page(int side);
    void Fill(const Picture& piece, int x, int y);

    unsigned Handle() const;  // for the drawing code: uploads what has changed
    bool IsOpaque() const;    // looks at all of it the first time

private:
    friend class Renderer;
    Texture(unsigned handle, int width, int height);  // drawn by the renderer
    struct Data;
    int width_, height_;
    std::unique_ptr<Data> data_;
};

}  // namespace engine

using engine::Texture;

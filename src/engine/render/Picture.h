#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Result.h"

namespace engine {

// 8 bits each for red, green, blue and opacity, top row first. Works without a window.
class Picture {
public:
    Picture() = default;
    Picture(int width, int height, const Color& fill = Color::Clear);

    int Width() const { return width_; }
    int Height() const { return height_; }
    bool IsEmpty() const { return pixels_.empty(); }
    std::uint8_t* At(int x, int y) { return pixels_.data() + 4 * (std::size_t(y) * width_ + x); }
    const std::uint8_t* At(int x, int y) const { return pixels_.data() + 4 * (std::size_t(y) * width_ + x); }
    const std::vector<std::uint8_t>& Pixels() const { return pixels_; }
    Color Get(int x, int y) const;
    void Set(int x, int y, const Color& color);
    void Blend(int x, int y, const Color& color);  // draws over the old colour; ignores points outside the picture

    void Put(const Picture& other, int x, int y);
    Picture Part(int x, int y, int width, int height) const;
    Picture Resized(int width, int height) const;

    static Result<Picture> Decode(std::string_view bytes);
    static Result<Picture> Read(const std::string& file);
    std::string ToPng() const;
    Result<void> Write(const std::string& file) const;

private:
    int width_ = 0, height_ = 0;
    std::vector<std::uint8_t> pixels_;
};

}  // namespace engine

using engine::Picture;

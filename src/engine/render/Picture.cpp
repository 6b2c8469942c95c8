#include "engine/render/Picture.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>

#include "engine/base/Files.h"
#include "engine/render/Bytes.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#pragma GCC diagnostic ignored "-Wextra"
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 16384
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace engine {
namespace {

constexpr int MaxSide = 16384;

struct Span {
    int first;
    std::vector<float> weights;
};
std::vector<Span> SpansFor(int from, int to) {
    std::vector<Span> spans(to);
    float ratio = float(from) / to, reach = std::max(1.0f, ratio);
    for (int i = 0; i < to; ++i) {
        float center = (i + 0.5f) * ratio - 0.5f;
        int low = std::max(0, int(std::ceil(center - reach))), high = std::min(from - 1, int(center + reach));
        float sum = 0;
        for (int at = low; at <= high; ++at) {
            spans[i].weights.push_back(std::max(0.0f, 1 - std::abs(at - center) / reach) + 1e-6f);
            sum += spans[i].weights.back();
        }
        for (float& weight : spans[i].weights) weight /= sum;
        spans[i].first = low;
    }
    return spans;
}

}  // namespace

Picture::Picture(int width, int height, const Color& fill)
    : width_(std::max(width, 0)), height_(std::max(height, 0)), pixels_(std::size_t(4) * width_ * height_) {
    if (fill == Color::Clear) return;
    std::uint8_t pixel[4] = {ToByte(fill.r), ToByte(fill.g), ToByte(fill.b), ToByte(fill.a)};
    for (std::size_t i = 0; i < pixels_.size(); i += 4) std::memcpy(&pixels_[i], pixel, 4);
}

Color Picture::Get(int x, int y) const {
    const std::uint8_t* p = At(x, y);
    return {p[0] / 255.0f, p[1] / 255.0f, p[2] / 255.0f, p[3] / 255.0f};
}

void Picture::Set(int x, int y, const Color& color) {
    std::uint8_t* p = At(x, y);
    p[0] = ToByte(color.r), p[1] = ToByte(color.g), p[2] = ToByte(color.b), p[3] = ToByte(color.a);
}

void Picture::Blend(int x, int y, const Color& color) {
    if (x < 0 || y < 0 || x >= width_ || y >= height_ || color.a <= 0) return;
    Color below = Get(x, y);
    float alpha = color.a + below.a * (1 - color.a), part = color.a / alpha;
    Set(x, y, Lerp(below, color, part).WithAlpha(alpha));
}

void Picture::Put(const Picture& other, int x, int y) {
    int from = std::max(0, -x), to = std::min(other.width_, width_ - x);
    if (from >= to) return;
    for (int row = std::max(0, -y); row < std::min(other.height_, height_ - y); ++row)
        std::memcpy(At(x + from, y + row), other.At(from, row), std::size_t(4) * (to - from));
}

Picture Picture::Part(int x, int y, int width, int height) const {
    Picture part(width, height);
    part.Put(*this, -x, -y);
    return part;
}

Picture Picture::Resized(int width, int height) const {
    Picture result(width, height);
    if (IsEmpty() || result.IsEmpty()) return result;
    std::vector<float> rows(std::size_t(4) * width * height_);
    auto across = SpansFor(width_, width), down = SpansFor(height_, height);
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width; ++x) {
            float* to = &rows[4 * (std::size_t(y) * width + x)];
            for (std::size_t i = 0; i < across[x].weights.size(); ++i) {
                const std::uint8_t* p = At(across[x].first + int(i), y);
                float alpha = across[x].weights[i] * p[3];
                to[0] += alpha * p[0], to[1] += alpha * p[1], to[2] += alpha * p[2], to[3] += alpha;
            }
        }
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            float sum[4] = {0, 0, 0, 0};
            for (std::size_t i = 0; i < down[y].weights.size(); ++i)
                for (int c = 0; c < 4; ++c)
                    sum[c] += down[y].weights[i] * rows[4 * (std::size_t(down[y].first + i) * width + x) + c];
            std::uint8_t* p = result.At(x, y);
            for (int c = 0; c < 3; ++c) p[c] = sum[3] > 0 ? ToByte(sum[c] / sum[3] / 255) : 0;
            p[3] = ToByte(sum[3] / 255);
        }
    return result;
}

Result<Picture> Picture::Decode(std::string_view bytes) {
    if (bytes.starts_with("\xFF\xD8")) {
        int width = 0, height = 0, channels = 0;
        auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
        std::unique_ptr<unsigned char, void (*)(void*)> pixels(
            stbi_load_from_memory(data, int(bytes.size()), &width, &height, &channels, 4), stbi_image_free);
        if (!pixels) return Fail("{}", stbi_failure_reason());
        Picture picture(width, height);
        std::copy_n(pixels.get(), picture.pixels_.size(), picture.pixels_.data());
        return picture;
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return Fail("{}", image.message);
    if (image.width > MaxSide || image.height > MaxSide) {
        png_image_free(&image);
        return Fail("a picture of {}x{} is too large", image.width, image.height);
    }
    image.format = PNG_FORMAT_RGBA;
    Picture picture(int(image.width), int(image.height));
    if (!png_image_finish_read(&image, nullptr, picture.pixels_.data(), 0, nullptr)) return Fail("{}", image.message);
    return picture;
}

Result<Picture> Picture::Read(const std::string& file) {
    std::string bytes = TRY(Files::Read(file));
    Result<Picture> picture = Decode(bytes);
    if (!picture) return Fail("{}: {}", file, picture.Error());
    return picture;
}

std::string Picture::ToPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width_, image.height = height_, image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, 0);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels_.data(), 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}

Result<void> Picture::Write(const std::string& file) const {
    std::string bytes = ToPng();
    if (bytes.empty()) return Fail("{}: an empty picture", file);
    return Files::WriteWhole(file, bytes);
}

}  // namespace engine

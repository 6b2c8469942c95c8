#include "engine/render/Texture.h"

#include <epoxy/gl.h>

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <optional>

#include "engine/base/Files.h"
#include "engine/render/Gl.h"
#include "engine/render/Picture.h"
#include "engine/resources/Resources.h"

namespace engine {

struct Texture::Data {
    // Kept after it was uploaded, because the OpenGL context may be opened again, and because atlases add to the
    // picture.
    Picture picture;
    Wrap wrap = Wrap::Clamp;
    unsigned handle = 0, epoch = 0;
    bool changed = true, drawn = false, isPage = false;
    std::vector<glm::ivec4> pieces;  // position and size of the pieces of an atlas page that aren't uploaded yet
    std::optional<bool> isOpaque;

    std::size_t kept = 0;  // bytes on the graphics card, including the smaller copies

    ~Data() {
        Keep(0);
        gl::DeleteLater(gl::Kind::Texture, handle, epoch);
    }
    void Keep(std::size_t bytes) { gl::TheTally().textureBytes += bytes - std::exchange(kept, bytes); }
    void Upload();
    void UploadPieces();
    void Bind();
};

namespace {

constexpr int Halvings = 2, PieceStep = 1 << Halvings;  // number of smaller copies, and the grid of uploaded pieces

// Multiplies the colours by the opacity, so that smooth edges don't get dark or bright borders.
std::vector<std::uint8_t> Premultiplied(const Picture& picture) {
    std::vector<std::uint8_t> pixels = picture.Pixels();
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        for (int c = 0; c < 3; ++c) pixels[i + c] = std::uint8_t((pixels[i + c] * pixels[i + 3] + 127) / 255);
    return pixels;
}

// Halves a picture's width and height. `size` is the new size.
std::vector<std::uint8_t> Halved(const std::vector<std::uint8_t>& pixels, glm::ivec2 size) {
    std::vector<std::uint8_t> half(std::size_t(4) * size.x * size.y);
    std::size_t row = std::size_t(8) * size.x;
    for (std::size_t i = 0; i < half.size(); ++i) {
        std::size_t at = i / (row / 2) * row * 2 + i % (row / 2) / 4 * 8 + i % 4;
        half[i] = std::uint8_t((pixels[at] + pixels[at + 4] + pixels[at + row] + pixels[at + row + 4] + 2) / 4);
    }
    return half;
}

[[maybe_unused]] const bool known = Resources::Register(
    typeid(Texture), {{".png", ".jpg"}, [](const std::string& file) -> Result<std::shared_ptr<const void>> {
                          Picture picture = TRY(Picture::Read(file));
                          return std::shared_ptr<const void>(std::make_shared<Texture>(std::move(picture)));
                      }});

}  // namespace

Texture::Texture(Picture picture, Wrap wrap)
    : width_(picture.Width()), height_(picture.Height()), data_(std::make_unique<Data>()) {
    data_->picture = std::move(picture);
    data_->wrap = wrap;
}

Texture::Texture(unsigned handle, int width, int height)
    : width_(width), height_(height), data_(std::make_unique<Data>()) {
    data_->handle = handle, data_->epoch = gl::Epoch(), data_->drawn = true;
}

Texture::~Texture() = default;

Result<Ptr<Texture>> Texture::Decode(std::string_view bytes) {
    Picture picture = TRY(Picture::Decode(bytes));
    return Make<Texture>(std::move(picture));
}

Ptr<Texture> Texture::Page(int side) {
    side = (side + PieceStep - 1) / PieceStep * PieceStep;
    auto page = Make<Texture>(Picture(side, side));
    page->data_->isPage = true;
    return page;
}

void Texture::Fill(const Picture& piece, int x, int y) {
    data_->picture.Put(piece, x, y);
    data_->pieces.emplace_back(x, y, piece.Width(), piece.Height());
    data_->changed = true;
    data_->isOpaque.reset();
}

void Texture::Data::Bind() {
    Keep(std::size_t(picture.Width()) * picture.Height() * 16 / 3);
    if (!handle) glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    GLint edge = wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, wrap == Wrap::Repeat ? 8 : Halvings);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

void Texture::Data::Upload() {
    if (isPage) return UploadPieces();
    if (epoch != gl::Epoch()) handle = 0, epoch = gl::Epoch();
    Bind();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width(), picture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 Premultiplied(picture).data());
    glGenerateMipmap(GL_TEXTURE_2D);
    changed = false;
}

void Texture::Data::UploadPieces() {
    int side = picture.Width();
    if (epoch != gl::Epoch()) {
        if (handle) pieces = {{0, 0, side, side}};  // the old texture was lost with its OpenGL context
        handle = 0, epoch = gl::Epoch();
        Bind();
        for (int level = 0; level <= Halvings; ++level)
            glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, side >> level, side >> level, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                         nullptr);
    } else {
        Bind();
    }
    for (const glm::ivec4& piece : pieces) {
        glm::ivec2 low = glm::ivec2(piece) / PieceStep * PieceStep;
        glm::ivec2 size =
            (glm::ivec2(piece) + glm::ivec2(piece.z, piece.w) - low + PieceStep - 1) / PieceStep * PieceStep;
        std::vector<std::uint8_t> pixels = Premultiplied(picture.Part(low.x, low.y, size.x, size.y));
        for (int level = 0; level <= Halvings; ++level, low /= 2, size /= 2) {
            if (level > 0) pixels = Halved(pixels, size);
            glTexSubImage2D(GL_TEXTURE_2D, level, low.x, low.y, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                            pixels.data());
        }
    }
    pieces.clear(), changed = false;
}

bool Texture::IsOpaque() const {
    auto& known = data_->isOpaque;
    if (known) return *known;
    const auto& pixels = data_->picture.Pixels();
    known = !pixels.empty();
    for (std::size_t i = 3; i < pixels.size() && *known; i += 4) known = pixels[i] == 255;
    return *known;
}

unsigned Texture::Handle() const {
    if (!gl::Epoch()) return 0;
    if (data_->drawn) return data_->epoch == gl::Epoch() ? data_->handle : 0;
    if ((data_->changed || data_->epoch != gl::Epoch()) && !data_->picture.IsEmpty()) data_->Upload();
    return data_->handle;
}

}  // namespace engine

#include "engine/render/Texture.h"

#include <epoxy/gl.h>

#include <optional>

#include "engine/base/Files.h"
#include "engine/render/Gl.h"
#include "engine/render/Picture.h"
#include "engine/resources/Resources.h"

namespace engine {

struct Texture::Data {
    Picture picture;  // kept: the context may be lost, and atlases paint on it
    Wrap wrap = Wrap::Clamp;
    unsigned handle = 0, epoch = 0;
    bool changed = true, drawn = false;
    std::optional<bool> isOpaque;

    ~Data() { gl::DeleteLater(gl::Kind::Texture, handle, epoch); }
    void Upload();
};

namespace {

// Colours are kept times their opacity, so that smooth edges have no dark or bright rims.
std::vector<std::uint8_t> Premultiplied(const Picture& picture) {
    std::vector<std::uint8_t> pixels = picture.Pixels();
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        for (int c = 0; c < 3; ++c) pixels[i + c] = std::uint8_t((pixels[i + c] * pixels[i + 3] + 127) / 255);
    return pixels;
}

[[maybe_unused]] const bool known = Resources::Register(
    typeid(Texture), {{".png"}, [](const std::string& file) -> Result<std::shared_ptr<const void>> {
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

void Texture::Replace(Picture picture) {
    width_ = picture.Width(), height_ = picture.Height();
    data_->picture = std::move(picture);
    data_->changed = true, data_->drawn = false;
    data_->isOpaque.reset();
}

void Texture::ReplacePart(const Picture& part, int x, int y) {
    data_->picture.Put(part, x, y);
    data_->changed = true;
    data_->isOpaque.reset();
}

void Texture::Data::Upload() {
    if (epoch != gl::Epoch()) handle = 0, epoch = gl::Epoch();
    if (!handle) glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width(), picture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 Premultiplied(picture).data());
    GLint edge = wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, wrap == Wrap::Repeat ? 8 : 2);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glGenerateMipmap(GL_TEXTURE_2D);
    changed = false;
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

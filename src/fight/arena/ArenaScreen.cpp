#include "fight/arena/ArenaScreen.h"

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Random.h"
#include "engine/render/Font.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UITween.h"
#include "fight/vfx/EffectBook.h"

ArenaScreen::ArenaScreen(glm::vec2 size)
    : size_(size),
      face_(Mesh::Quad(size)),
      frame_(Mesh::RoundedBox({size.x + 0.3f, size.y + 0.3f, 0.3f}, 0.06f, 1)),
      live_(engine::Material::Make("screen", {0.85f, 0.9f, 1})),
      ground_(engine::Material::Make("screenground", Color::Black)),
      edge_(engine::Material::Make("screenframe", {0.1f, 0.1f, 0.12f}, 0.6f, 0.5f)),
      glint_(engine::Material::Make("screenglint", {0.75f, 0.85f, 1})),
      flash_(engine::Material::Make("screenflash", Color::White)) {
    live_->Set("_Unlit", 1);
    ground_->Set("_Unlit", 1);
    glint_->Set("_Unlit", 1);
    flash_->Set("_Unlit", 1).Set("_Blend", 1);
}

static Ptr<const engine::Texture> Glow() {
    constexpr int side = 128;
    engine::Picture picture(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            float far = glm::length(glm::vec2(x + 0.5f, y + 0.5f) / (side / 2.0f) - 1.0f);
            float light = std::max(1 - far, 0.0f) * 0.9f + 0.5f * std::exp(-std::pow((far - 0.72f) / 0.07f, 2.0f));
            picture.Set(x, y, {1, 0.86f, 0.5f, std::min(light, 1.0f)});
        }
    return Make<engine::Texture>(std::move(picture));
}

ArenaScreen::Piece ArenaScreen::MakePiece(Ptr<const engine::Texture> picture, glm::vec2 size, glm::vec2 place,
                                          const Color& color) const {
    auto paint = engine::Material::Make("screencard", color);
    paint->Set("_Unlit", 1).Set("_Blend", 1).SetTexture("_MainTex", std::move(picture));
    return {Seen(size, place), paint, size, place};
}

// One line of text, as large as `room` allows.
ArenaScreen::Piece ArenaScreen::MakeWords(const std::string& text, glm::vec2 room, glm::vec2 place,
                                          const Color& color) const {
    engine::Picture letters = Font::Find("BebasNeue-Bold")->Paint(text, 150);
    if (letters.IsEmpty()) return {};
    glm::vec2 size(letters.Width(), letters.Height());
    size *= std::min(room.x / size.x, room.y / size.y);
    return MakePiece(Make<engine::Texture>(std::move(letters)), size, place, color);
}

void ArenaScreen::Show(const ScreenCard& card, float seconds) {
    ground_->Set("_Color", card.ground);
    card_.clear();
    float middle = 0, wide = size_.x * 0.9f;
    if (card.picture) {
        float side = size_.y * 0.8f, place = (side - wide) / 2;
        middle = side / 2, wide -= side;
        if (card.glows) card_.push_back(MakePiece(Glow(), glm::vec2(side * 1.02f), {place, 0}, Color::White));
        card_.push_back(MakePiece(card.picture, glm::vec2(side), {place, 0}, Color::White));
    }
    bool hasLine = !card.line.empty();
    card_.push_back(MakeWords(card.title, {wide, size_.y * (hasLine ? 0.38f : 0.6f)},
                              {middle, hasLine ? size_.y * 0.1f : 0}, card.ink));
    if (hasLine)
        card_.push_back(MakeWords(card.line, {wide, size_.y * 0.15f}, {middle, size_.y * -0.24f}, Color::White));
    std::erase_if(card_, [](const Piece& piece) { return !piece.face; });
    cardStart_ = Time::Now(), cardEnd_ = Time::Now() + seconds, flashes_ = card.flashes;
}

namespace {

using Polygon = std::vector<glm::vec2>;

Polygon Within(Polygon outline, glm::vec2 low, glm::vec2 high) {
    for (int axis : {0, 1})
        for (float side : {-1.0f, 1.0f}) {
            float edge = side < 0 ? low[axis] : high[axis];
            Polygon kept;
            for (std::size_t i = 0; i < outline.size(); ++i) {
                glm::vec2 from = outline[i], to = outline[(i + 1) % outline.size()];
                float out = (from[axis] - edge) * side, outTo = (to[axis] - edge) * side;
                if (out <= 0) kept.push_back(from);
                if (out * outTo < 0) kept.push_back(glm::mix(from, to, out / (out - outTo)));
            }
            outline = std::move(kept);
        }
    return outline;
}

Polygon Shrunk(const Polygon& outline, float by) {
    glm::vec2 middle(0, 0);
    for (glm::vec2 corner : outline) middle += corner / float(outline.size());
    Polygon smaller;
    for (glm::vec2 corner : outline)
        smaller.push_back(corner +
                          (middle - corner) * std::min(by / std::max(glm::distance(corner, middle), by), 0.5f));
    return smaller;
}

}  // namespace

// Divides the glass into shards, along random rays and rings around the place that was hit.
void ArenaScreen::Crack() {
    constexpr int rays = 11;
    // Distances of the cracks from the place that was hit, as shares of the screen's height.
    constexpr float rings[] = {0, 0.13f, 0.33f, 0.62f, 1.1f, 3.5f};
    auto about = [](float value) { return Random::Show.Range(-value, value); };
    glm::vec2 hit = glm::vec2(about(0.2f), about(0.15f)) * size_;
    std::array<Polygon, rays> lines;
    for (int ray = 0; ray < rays; ++ray)
        for (float ring : rings) {
            float angle = (float(ray) + about(0.3f)) * 6.2832f / rays, far = ring * size_.y * (1 + about(0.2f));
            lines[std::size_t(ray)].push_back(hit + glm::vec2(std::cos(angle), std::sin(angle)) * far);
        }
    for (std::size_t ray = 0; ray < rays; ++ray)
        for (std::size_t ring = 1; ring < std::size(rings); ++ring) {
            const Polygon &line = lines[ray], &next = lines[(ray + 1) % rays];
            Polygon shard =
                Within({line[ring - 1], line[ring], next[ring], next[ring - 1]}, size_ * -0.5f, size_ * 0.5f);
            if (shard.size() > 2)
                shards_.push_back({std::move(shard), glm::vec2(about(0.03f), about(0.03f)) * size_.y});
        }
}

void ArenaScreen::Shatter() {
    if (shards_.empty()) Crack();
    constexpr std::size_t least = 30;  // shards that always stay, so that the screen can still be read
    for (std::size_t falls = shards_.size() / 6; falls > 0 && shards_.size() > least; --falls)
        shards_.erase(shards_.begin() + Random::Show.Range(0, int(shards_.size())));
    glm::vec2 reach = size_ * 1.1f;  // larger than the screen, because each shard shows the picture a little shifted
    edges_ = Seen(reach, {0, 0}, 0), face_ = Seen(reach, {0, 0});
    for (Piece& piece : card_) piece.face = Seen(piece.size, piece.place);
    if (SceneObject* falls = EffectBook::Get().Build("screen_glass", &Object())) falls->SetActive(true);
}

Ptr<Mesh> ArenaScreen::Seen(glm::vec2 size, glm::vec2 place, float gap) const {
    if (shards_.empty()) return Mesh::Quad(size);
    std::vector<Mesh::Vertex> corners;
    std::vector<std::uint32_t> faces;
    for (const Shard& shard : shards_) {
        glm::vec2 middle = place + shard.aside;
        auto first = std::uint32_t(corners.size());
        for (glm::vec2 at : Within(Shrunk(shard.outline, gap), middle - size * 0.5f, middle + size * 0.5f)) {
            glm::vec2 share = (at - middle) / size + 0.5f;
            corners.push_back({{at - place, 0}, {0, 0, 1}, {1 - share.x, share.y}});
        }
        for (std::uint32_t last = first + 2; last < corners.size(); ++last)
            for (std::uint32_t corner : {first, last - 1, last}) faces.push_back(corner);
    }
    return Make<Mesh>(std::move(corners), std::move(faces));
}

void ArenaScreen::AddTo(engine::DrawList& list) {
    constexpr float fade = 1;
    const glm::mat4& at = transform().World();
    auto in = [&](float depth) { return glm::translate(at, {0, 0, 0.2f + depth}); };
    list.Add(*frame_, *edge_, at, Color::White, Color::Clear, false);
    if (edges_) list.Add(*edges_, *glint_, in(-0.03f), Color::White, Color::Clear, false);
    float left = float(cardEnd_ + fade - Time::Now());
    float seen = std::clamp(left / fade, 0.0f, 1.0f);
    if (auto last = Renderer::LastPicture(); last && seen < 1) {
        live_->SetTexture("_MainTex", last);
        list.Add(*face_, *live_, in(0), Color::White, Color::Clear, false);
    }
    if (seen > 0) {
        float age = float(Time::Now() - cardStart_);
        float size = 0.55f + 0.45f * engine::Eased(engine::Ease::Back, std::clamp(age / 0.45f, 0.0f, 1.0f));
        if (seen == 1) list.Add(*face_, *ground_, in(0.002f), Color::White, Color::Clear, false);
        for (std::size_t i = 0; i < card_.size(); ++i) {
            glm::mat4 place = glm::translate(in(0.01f + 0.004f * float(i)), {card_[i].place * size, 0});
            list.Add(*card_[i].face, *card_[i].paint, glm::scale(place, {size, size, 1}), {1, 1, 1, seen}, Color::Clear,
                     false);
        }
    }
    float flash = flashes_ ? 1 - float(Time::Now() - cardStart_) / 1.5f : 0;
    if (flash > 0) list.Add(*face_, *flash_, in(0.028f), {1, 1, 1, flash}, Color::Clear, false);
}

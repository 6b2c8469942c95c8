#include "fight/arena/ArenaScreen.h"

#include <algorithm>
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

ArenaScreen::ArenaScreen(glm::vec2 size)
    : size_(size),
      face_(Mesh::Quad(size)),
      frame_(Mesh::RoundedBox({size.x + 0.3f, size.y + 0.3f, 0.3f}, 0.06f, 1)),
      live_(engine::Material::Make("screen", {0.85f, 0.9f, 1})),
      ground_(engine::Material::Make("screenground", Color::Black)),
      edge_(engine::Material::Make("screenframe", {0.1f, 0.1f, 0.12f}, 0.6f, 0.5f)),
      flash_(engine::Material::Make("screenflash", Color::White)) {
    live_->Set("_Unlit", 1);
    ground_->Set("_Unlit", 1);
    flash_->Set("_Unlit", 1).Set("_Blend", 1);
}

// Light that fades towards the edge, brighter along a ring.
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
    return {Mesh::Quad(size), paint, place};
}

// One line of text, as large as the room allows.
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
    if (card.picture) {  // the words stand beside it
        middle = size_.x * 0.2f, wide = size_.x * 0.52f;
        if (card.glows)
            card_.push_back(MakePiece(Glow(), glm::vec2(size_.y * 0.98f), {-size_.x * 0.27f, 0}, Color::White));
        card_.push_back(MakePiece(card.picture, glm::vec2(size_.y * 0.96f), {-size_.x * 0.27f, 0}, Color::White));
    }
    bool hasLine = !card.line.empty();
    card_.push_back(MakeWords(card.title, {wide, size_.y * (hasLine ? 0.38f : 0.6f)},
                              {middle, hasLine ? size_.y * 0.1f : 0}, card.ink));
    if (hasLine)
        card_.push_back(MakeWords(card.line, {wide, size_.y * 0.15f}, {middle, size_.y * -0.24f}, Color::White));
    std::erase_if(card_, [](const Piece& piece) { return !piece.face; });
    cardStart_ = Time::Now(), cardEnd_ = Time::Now() + seconds, flashes_ = card.flashes;
}

// Cracks run out from where it was struck.
void ArenaScreen::Break() {
    if (cracks_) return;
    cracks_ = Make<Mesh>();
    glass_ = engine::Material::Make("screencracks", {0.75f, 0.85f, 1});
    glass_->Set("_Unlit", 1);
    glm::vec2 hit(Random::Show.Range(-0.2f, 0.2f) * size_.x, Random::Show.Range(-0.15f, 0.2f) * size_.y);
    for (int ray = 0; ray < 13; ++ray) {
        float angle = (float(ray) + Random::Show.Range(-0.3f, 0.3f)) * 6.283f / 13;
        glm::vec2 from = hit;
        for (int part = 0; part < 5; ++part) {
            glm::vec2 to =
                from + glm::vec2(std::cos(angle), std::sin(angle)) * size_.y * Random::Show.Range(0.08f, 0.16f);
            if (std::abs(to.x) > size_.x / 2 || std::abs(to.y) > size_.y / 2) break;
            glm::mat4 at = glm::translate(glm::mat4(1), {(from.x + to.x) / 2, (from.y + to.y) / 2, 0});
            at = glm::rotate(at, std::atan2(to.y - from.y, to.x - from.x), {0, 0, 1});
            cracks_->Add(*Mesh::Quad({glm::distance(from, to) * 1.06f, 0.05f - 0.007f * float(part)}), at);
            from = to, angle += Random::Show.Range(-0.45f, 0.45f);
        }
    }
}

void ArenaScreen::AddTo(engine::DrawList& list) {
    constexpr float fade = 0.5f;
    const glm::mat4& at = transform().World();
    auto in = [&](float depth) { return glm::translate(at, {0, 0, 0.17f + depth}); };
    list.Add(*frame_, *edge_, at, Color::White, Color::Clear, false);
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
    if (cracks_) list.Add(*cracks_, *glass_, in(0.03f), Color::White, Color::Clear, false);
}

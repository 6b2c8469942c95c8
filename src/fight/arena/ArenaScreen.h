#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"

namespace engine {
class Texture;
}

// What a big screen shows instead of the fight: a picture, a title and a line below it.
struct ScreenCard {
    std::string title, line;
    Color ground{0.02f, 0.02f, 0.03f}, ink{1, 0.75f, 0.2f};
    Ptr<const engine::Texture> picture;
    bool glows = false;
    bool flashes = false;
};

// A big screen. It shows the last frame of the fight, or a `ScreenCard` for some seconds.
class ArenaScreen : public engine::Drawable {
public:
    explicit ArenaScreen(glm::vec2 size);

    void Show(const ScreenCard& card, float seconds);
    void Shatter();  // breaks the glass, and some of it falls out
    void AddTo(engine::DrawList& list) override;

private:
    struct Piece {
        Ptr<engine::Mesh> face;
        Ptr<engine::Material> paint;
        glm::vec2 size{0, 0}, place{0, 0};
    };
    struct Shard {
        std::vector<glm::vec2> outline;
        glm::vec2 aside;
    };
    void Crack();
    // The surface on which the screen shows a picture of this size at this place. If the glass is broken, there is a
    // `gap` between the shards.
    Ptr<engine::Mesh> Seen(glm::vec2 size, glm::vec2 place, float gap = 0.03f) const;
    Piece MakePiece(Ptr<const engine::Texture> picture, glm::vec2 size, glm::vec2 place, const Color& color) const;
    Piece MakeWords(const std::string& text, glm::vec2 room, glm::vec2 place, const Color& color) const;

    glm::vec2 size_;
    Ptr<engine::Mesh> face_, frame_, edges_;  // `edges_`: the edges of the shards
    std::vector<Shard> shards_;               // empty if the glass is whole
    Ptr<engine::Material> live_, ground_, edge_, glint_, flash_;
    bool flashes_ = false;
    std::vector<Piece> card_;
    double cardStart_ = 0, cardEnd_ = 0;
};

#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"

namespace engine {
class Texture;
}

// What a big screen can show in place of the fight: a picture, a word and a line below it, on a ground.
struct ScreenCard {
    std::string title, line;
    Color ground{0.02f, 0.02f, 0.03f}, ink{1, 0.75f, 0.2f};
    Ptr<const engine::Texture> picture;
    bool glows = false;    // there is light round the picture: a champion's
    bool flashes = false;  // the screen is white for a moment
};

// A big screen: it shows the fight as it was drawn last, and cards that spring into their place and fade.
class ArenaScreen : public engine::Drawable {
public:
    explicit ArenaScreen(glm::vec2 size);

    void Show(const ScreenCard& card, float seconds);
    void Break();  // its glass, until the next fight
    void AddTo(engine::DrawList& list) override;

private:
    struct Piece {  // of the card, in front of its ground
        Ptr<engine::Mesh> face;
        Ptr<engine::Material> paint;
        glm::vec2 place{0, 0};
    };
    Piece MakePiece(Ptr<const engine::Texture> picture, glm::vec2 size, glm::vec2 place, const Color& color) const;
    Piece MakeWords(const std::string& text, glm::vec2 room, glm::vec2 place, const Color& color) const;

    glm::vec2 size_;
    Ptr<engine::Mesh> face_, frame_, cracks_;
    Ptr<engine::Material> live_, ground_, edge_, glass_, flash_;
    bool flashes_ = false;
    std::vector<Piece> card_;
    double cardStart_ = 0, cardEnd_ = 0;
};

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
    void Shatter();  // until the next fight; each time more of its glass falls out
    void AddTo(engine::DrawList& list) override;

private:
    struct Piece {  // of the card, in front of its ground
        Ptr<engine::Mesh> face;
        Ptr<engine::Material> paint;
        glm::vec2 size{0, 0}, place{0, 0};
    };
    struct Shard {
        std::vector<glm::vec2> outline;
        glm::vec2 aside;  // so far it moves what is seen in it
    };
    void Crack();
    // What the glass shows of a picture, with that much between its shards.
    Ptr<engine::Mesh> Seen(glm::vec2 size, glm::vec2 place, float gap = 0.03f) const;
    Piece MakePiece(Ptr<const engine::Texture> picture, glm::vec2 size, glm::vec2 place, const Color& color) const;
    Piece MakeWords(const std::string& text, glm::vec2 room, glm::vec2 place, const Color& color) const;

    glm::vec2 size_;
    Ptr<engine::Mesh> face_, frame_, edges_;  // those of its shards
    std::vector<Shard> shards_;               // none: it is whole
    Ptr<engine::Material> live_, ground_, edge_, glint_, flash_;
    bool flashes_ = false;
    std::vector<Piece> card_;
    double cardStart_ = 0, cardEnd_ = 0;
};

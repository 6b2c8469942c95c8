#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"

class ArenaCrowd : public engine::Drawable {
public:
    struct Block {
        glm::vec3 from{-12, 0, 6}, to{12, 0, 6};  // ends of the first row
        int rows = 6;
        glm::vec3 step{0, 0.45f, 0.95f};  // metres from one row to the next
        float gap = 0.75f;                // metres between two people in a row
        float share = 0.9f;
        Color dark{0.12f, 0.11f, 0.14f}, bright{0.5f, 0.35f, 0.3f};
    };
    explicit ArenaCrowd(const Block& block);

    float excitement = 0.2f;
    void AddTo(engine::DrawList& list) override;

private:
    struct Guest {
        glm::vec3 place;
        float turn, size, phase, temper;
        std::size_t figure;  // index in CrowdFigures
        std::size_t depth;   // index of the spectator's paint in CrowdCards
        Color clothes, skin;
    };
    void Illuminate();
    void AddCards(engine::DrawList& list) const;
    bool Cheers(const Guest& guest) const { return guest.temper < excitement * 1.1f - 0.1f; }
    glm::vec3 PlaceOf(const Guest& guest) const;

    std::vector<Guest> guests_;
    bool isLit_ = false;
    Ptr<engine::Material> paint_, screenPaint_;
};

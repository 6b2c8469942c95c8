#include "screens/fight/WordsOffBodies.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>

#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITween.h"
#include "engine/widgets/Widgets.h"
#include "fight/camera/BodiesSeen.h"

namespace {

constexpr float Outline = 6;  // units by which the letters' outline is wider than the letters

void Shift(engine::UILabel& label, glm::vec2 way) {
    label.SetPlace(label.Place() + way);
    if (auto* tween = label.Get<engine::TweenPosition>())
        tween->from += glm::vec3(way, 0), tween->to += glm::vec3(way, 0);
}

}  // namespace

bool WordsOffBodies::Box::Meets(const Box& other) const {
    const glm::vec2 off = glm::abs(middle - other.middle), room = half + other.half;
    return off.x < room.x && off.y < room.y;
}

WordsOffBodies::Box WordsOffBodies::BoxOf(const engine::UILabel& label) {
    const glm::vec2 size = label.PrintedSize() * glm::vec2(label.transform().LocalScale());
    return {glm::vec2(label.transform().Position()), size / 2.0f + Outline};
}

WordsOffBodies::WordsOffBodies(const Box& area, const BodiesSeen* robots)
    : area_(area), screen_(engine::UIRoot::Screen() / 2.0f) {
    if (!robots) return;
    for (std::size_t y = 0; y < Height; ++y)
        for (std::size_t x = 0; x < Width; ++x) {
            const glm::vec2 place((float(x) + 0.5f) * 2 / Width - 1, 1 - (float(y) + 0.5f) * 2 / Height);
            covered_[y + 1][x + 1] =
                covered_[y][x + 1] + covered_[y + 1][x] - covered_[y][x] + (robots->At(place) > 0 ? 1 : 0);
        }
}

bool WordsOffBodies::MeetsWords(const Box& word) const {
    return std::ranges::any_of(taken_, [&](const Box& taken) { return taken.Meets(word); });
}

int WordsOffBodies::Covered(const Box& word) const {
    const glm::vec2 low = (word.middle - word.half) / screen_, high = (word.middle + word.half) / screen_;
    auto cell = [](float share, int cells) { return std::clamp((share + 1) / 2, 0.0f, 1.0f) * float(cells); };
    const auto left = std::size_t(cell(low.x, Width)), right = std::size_t(std::ceil(cell(high.x, Width)));
    const auto top = std::size_t(cell(-high.y, Height)), bottom = std::size_t(std::ceil(cell(-low.y, Height)));
    return covered_[bottom][right] - covered_[top][right] - covered_[bottom][left] + covered_[top][left];
}

glm::vec2 WordsOffBodies::WayOut(const Box& word) const {
    constexpr float Step = 14;  // distance between the places that are tried
    // A moved word leaves a gap to the robots, so that it doesn't have to move again at once.
    constexpr float Gap = 16;
    // Units that a word moves rather than cover one more cell. Without a gap, it would rather move anywhere.
    constexpr float PerCell = 60, WithoutGap = 3000, Covering = 6000;
    if (!MeetsWords(word) && Covered(word) == 0) return {0, 0};
    const glm::vec2 room = glm::max(area_.half - word.half, glm::vec2(0));
    glm::vec2 best(0);
    float least = 1e6f;
    for (float y = -room.y; y <= room.y; y += Step)
        for (float x = -room.x; x <= room.x; x += Step) {
            const Box there{area_.middle + glm::vec2(x, y), word.half};
            float cost = glm::distance(there.middle, word.middle);
            if (cost >= least || MeetsWords(there)) continue;
            if (const int covered = Covered(there)) cost += Covering + PerCell * float(covered);
            else if (Covered({there.middle, there.half + Gap})) cost += WithoutGap;
            if (cost < least) least = cost, best = there.middle - word.middle;
        }
    // If no place is free, the word moves only for a much better one, because it would tremble otherwise.
    constexpr int MuchBetter = 8;
    const bool isFree = least < Covering;
    const bool isNoBetter = !MeetsWords(word) && Covered(word) < Covered({word.middle + best, word.half}) + MuchBetter;
    return !isFree && isNoBetter ? glm::vec2(0) : best;
}

void WordsOffBodies::GiveWay(const std::vector<engine::UILabel*>& labels, float farthest) const {
    WordsOffBodies room = *this;
    for (engine::UILabel* label : labels) {
        const Box word = BoxOf(*label);
        const glm::vec2 way = room.WayOut(word);
        const float far = glm::length(way);
        if (far > 0) Shift(*label, way * std::min(1.0f, farthest / far));
        room.Take({word.middle + way, word.half});
    }
}

#pragma once
#include <array>
#include <glm/vec2.hpp>
#include <vector>

class BodiesSeen;
namespace engine {
class UILabel;
class UIWidget;
}  // namespace engine

// Finds places for the words of a fight where they cover neither a robot nor other words.
class WordsOffBodies {
public:
    // A box on the screen, in units of the screen from its middle.
    struct Box {
        glm::vec2 middle{0}, half{0};
        bool Meets(const Box& other) const;
        float Bottom() const { return middle.y - half.y; }
        float Top() const { return middle.y + half.y; }
    };
    static Box BoxOf(const engine::UILabel& label);

    // `area`: where words may be. `robots`: the robots as they are in the picture, or null.
    WordsOffBodies(const Box& area, const BodiesSeen* robots);
    void Take(const Box& taken) { taken_.push_back(taken); }

    // The way to the nearest free place, or if there is none, to the place where the word covers least of the robots.
    // It is 0 if the word covers nothing.
    glm::vec2 WayOut(const Box& word) const;
    // Moves labels that cover something to free places, by at most `farthest` in one call.
    void GiveWay(const std::vector<engine::UILabel*>& labels, float farthest) const;

private:
    static constexpr int Width = 96, Height = 54;  // cells of 20 units, if the screen is 1920 units wide
    int Covered(const Box& word) const;            // how many cells with a robot the word covers
    bool MeetsWords(const Box& word) const;

    Box area_;
    glm::vec2 screen_;  // half of its size
    std::vector<Box> taken_;
    // For each corner between cells: how many cells to the left of it and above it show a robot.
    std::array<std::array<int, Width + 1>, Height + 1> covered_{};
};

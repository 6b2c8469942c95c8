#pragma once
#include <fmt/format.h>

#include <array>
#include <string>

#include "core/AITypes.h"

struct MoveCapturer {
    std::array<int, std::size_t(MajorChoice::MAX)> counts{};
    int totalMoveCount = 0;

    void Capture(MajorChoice choice) {
        if (choice > MajorChoice::NONE && choice < MajorChoice::MAX) ++counts[std::size_t(choice)], ++totalMoveCount;
    }
    void Add(const MoveCapturer& other) {
        for (std::size_t i = 0; i < counts.size(); ++i) counts[i] += other.counts[i];
        totalMoveCount += other.totalMoveCount;
    }
    std::string Display() const {
        std::string text;
        for (std::size_t i = 0; i < counts.size(); ++i)
            if (counts[i])
                text += fmt::format("{}={:.0f}%|", NameOf(MajorChoice(i)), 100.0 * counts[i] / totalMoveCount);
        return text;
    }
};

#pragma once
#include <algorithm>
#include <array>
#include <cmath>

// Learns how long a fighter pauses between attacks, and predicts the next attack. Attacks in quick succession count as
// one.
class Beat {
public:
    void Note(double now) {
        double pause = now - last;
        if (pause < Together) return;
        last = now;
        if (pause >= Longest) return;
        std::ranges::rotate(pauses, pauses.end() - 1);
        pauses[0] = pause;
        count = std::min(count + 1, pauses.size());
        Foretell();
    }
    void StandStill(double seconds) { last += seconds; }  // leaves out a time in which nobody could attack
    // Whether the next attack is expected within so many seconds, or is a little late.
    bool IsDue(double now, double within) const {
        return count > 1 && now + within > last + next.shortest && now < last + next.longest + Late;
    }

private:
    struct Span {
        double shortest = Longest, longest = 0;
        int count = 0;
        void Add(double pause) { shortest = std::min(shortest, pause), longest = std::max(longest, pause), ++count; }
    };
    // Predicts the next pause from the last four. If those differ much, only pauses count that followed one like the
    // newest.
    void Foretell() {
        Span any, alike;
        for (std::size_t i = 0; i < std::min<std::size_t>(count, 4); ++i) any.Add(pauses[i]);
        for (std::size_t i = 1; i < count; ++i)
            if (std::abs(pauses[i] - pauses[0]) < Alike) alike.Add(pauses[i - 1]);
        next = any.longest - any.shortest > Regular && alike.count > 1 ? alike : any;
    }

    static constexpr double Together = 0.7, Longest = 5, Late = 0.3, Alike = 0.3, Regular = 0.8;  // seconds
    std::array<double, 7> pauses{};                                                               // newest first
    std::size_t count = 0;
    double last = -1e9;
    Span next;
};

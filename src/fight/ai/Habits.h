#pragma once
#include <array>
#include <cstddef>

// Learns whether a fighter's latest moves follow a pattern. To prefer some moves is no pattern.
class Habits {
public:
    static constexpr int Guard = -1;
    // `suspects`: evidence up to which `Sure()` is 0, in bits. A move that makes up more than the share `favourite` of
    // all moves is a pattern by itself.
    explicit Habits(float suspects, float favourite = 1) : suspects_(suspects), favourite_(favourite) {}
    // `move`: `Guard`, or any number above 0. `isAnswer`: the fighter answers the other one, which shows no pattern.
    void Note(int move, bool isAnswer);
    float Evidence() const { return evidence_; }
    // From 0 to 1: how sure the AI may be that the fighter follows a pattern. `more`: evidence from elsewhere.
    float Sure(float more = 0) const;

private:
    float ChanceAfter(std::size_t latest, int move) const;

    float suspects_, favourite_;
    std::array<int, 24> past_{};  // the last moves, newest first
    std::size_t count_ = 0;
    float evidence_ = 0;  // in bits: with each bit, a pattern is twice as likely
};

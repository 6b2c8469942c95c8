#pragma once
#include <deque>
#include <vector>

#include "fight/ring/RingTypes.h"

class ControlsScript;

// What an opponent knows of the other robot: how it stood a moment ago. Nobody can answer a press before he has seen
// what it does.
class OpponentEyes {
public:
    struct Look {
        eRingRole role{};
        bool isWindingUp = false;
        int blows = 0;               // begun so far
        bool isFirst = false;        // of its chain: the latest of them
        eMoveType move{};            // the latest of them, as the weights call it
        bool isUnblockable = false;  // by a guard, though it is no charge
        double lands = 0;            // when it does
        double at = 0;
    };
    void Watch(const ControlsScript& other, float late);  // each frame; seconds
    const Look& Seen() const { return looks_.front(); }

private:
    std::deque<Look> looks_{1};
};

// What the other one does after what. Whoever repeats himself is seen through.
class OpponentHabits {
public:
    void Note(eMoveType move, double at = 0);
    void NoteEnd(bool isTakenBack);  // of the charge noted last: then he has only guarded
    void NoteRest(float seconds);    // between two moves
    void NoteBeat(double at);        // when he did something that nothing had held up
    struct Guess {
        eMoveType move = eMoveType::MAX;
        float sure = 0;   // from 0 to 1
        float after = 0;  // no sooner than so many seconds after the last one
    };
    Guess Next() const;
    float Share(eMoveType move) const;    // of such a move among what mostly comes next
    float Insists(eMoveType move) const;  // from 0 to 1, for one who mostly attacks with that, whatever came before
    float TakesBack() const;              // from 0 to 1: a charge that he begins now
    float Worth(eMoveType answer, double at = 0) const;  // at that moment, from -1 to 1
    float Restlessness() const;  // from 0 to 1, for one who acts without a thought, or like clockwork
    float Haste() const { return Restlessness() * Attacks(); }
    float Attacks() const;  // from 0 to 1; 1 for who is new, or does it with each fourth move, 0 with each eighth

private:
    struct Past {
        eMoveType move{};
        double at = 0;
        bool isTakenBack = false, isMeant = false;  // a charge; neither of both: it was stopped
    };
    template <class F>
    void ForEachAfter(std::size_t context, F note) const;  // what has come after the latest so many
    std::vector<Guess> Followed(std::size_t context) const;

    std::deque<Past> past_;
    std::deque<float> rests_, gaps_;
    double lastBeat_ = 0;
    float inTime_ = 0;  // from 0 to 1
};

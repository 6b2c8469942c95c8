#pragma once
#include <deque>
#include <vector>

#include "fight/ring/RingTypes.h"

class ControlsScript;

// What the AI sees of the player's robot: how it stood a moment ago, because no person could react at once.
class OpponentEyes {
public:
    struct Look {
        eRingRole role{};
        bool isWindingUp = false;
        int blows = 0;
        bool isFirst = false;        // the latest attack begins a combo
        eMoveType move{};            // the latest attack, as the tables name it
        bool isUnblockable = false;  // no guard stops the latest attack, though it is no charge
        double lands = 0;
        double at = 0;
        eRingRole own{};  // what the AI did at that moment
    };
    void Watch(const ControlsScript& other, float late);  // call it each frame; `late`: the delay in seconds
    const Look& Seen() const { return looks_.front(); }

private:
    std::deque<Look> looks_{1};
    double guardedAt_ = -9;
};

// Learns which moves the player makes after which, so that the AI sees through a player who repeats a pattern.
class OpponentHabits {
public:
    void Note(eMoveType move, double at = 0);
    void NoteEnd(bool isTakenBack);  // the end of a charge; one that was taken back counts as a guard
    void NoteRest(float seconds);    // seconds between two moves
    struct Guess {
        eMoveType move = eMoveType::MAX;
        float sure = 0;   // from 0 to 1
        float after = 0;  // least seconds that the player has left between the last move and this one
    };
    Guess Next() const;
    float Share(eMoveType move) const;    // probability that this move comes next
    float Insists(eMoveType move) const;  // from 0 to 1: the player prefers this attack, whatever came before
    float TakesBack() const;              // from 0 to 1: probability that a charge which begins now is taken back
    float Worth(eMoveType answer, double at = 0) const;  // how good the answer is at that moment, from -1 to 1
    float Restlessness() const;                          // from 0 to 1: the player acts without thinking
    float Haste() const { return Restlessness() * Attacks(); }
    // From 0 to 1: 0 if at most one move in eight is an attack, 1 if at least two are, or for a new player.
    float Attacks() const;

private:
    struct Past {
        eMoveType move{};
        double at = 0;
        bool isTakenBack = false, isMeant = false;  // of a charge; both false: it was stopped
    };
    template <class F>
    void ForEachAfter(std::size_t context, F note) const;
    std::vector<Guess> Followed(std::size_t context) const;

    std::deque<Past> past_;
    std::deque<float> rests_;
};

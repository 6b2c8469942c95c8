#pragma once
#include <array>

#include "fight/ai/AIPart.h"
#include "fight/ai/Beat.h"

enum class CharacterState : int;

// What it sees of the opponent's blows, and what it has learnt from them. Nobody sees one in the moment in which it
// begins.
class AISight : public AIPart {
public:
    static constexpr float BlowTakes = 0.9f;  // seconds, of its own

    explicit AISight(NewAIController& player);

    void StartWatching(CharacterState attack);
    void Notice();  // it knows now what has begun
    void NoteHaste(bool isBlow);
    void ExpectSpecial();
    bool SeesAttack() const;
    bool IsBlowComing() const;  // and it minds
    bool IsGuardInVain() const;
    bool HasNotSeenBreaker() const;
    bool RightMomentToAttack() const;
    bool KnowsRow() const;                // the opponent's blows come in one that it has learnt
    bool IsBlowDue(double within) const;  // that hasn't begun yet

    struct StateBuffer {
        CharacterState m_state;
        float m_weight;
    };
    std::array<StateBuffer, 7> bufferredStates;  // his last attacks, newest first
    float moveRepitationFactor = 0;              // how often the last one is among them
    float delay = 0;                             // seconds until it sees what he does
    double attackBegan = 0;                      // his last one
    bool wasFree = false;                        // it itself, then
    bool isAttentive = false;                    // to that attack
    Beat beat;                                   // of his blows
    bool keepsBeat = false, meetsBlow = false;
    bool knowsSpecial = false;  // one has come between these blows

private:
    void DrawDelay();
    void UpdateStateBuffer(CharacterState state);

    CharacterState unnoticed{};  // the attack that has begun and that it can't have seen yet
    float haste = 0.5f;          // the share of his blows that have come at once
    bool expectsHaste = false;   // of the next one
    double sawNoSpecial = 0;     // at hand
};

#pragma once
#include <array>

#include "fight/ai/AIPart.h"
#include "fight/ai/Habits.h"

enum class CharacterState : int;

// What the AI sees of the opponent's attacks, with a delay as a person would, and what it has learnt from them.
class AISight : public AIPart {
public:
    explicit AISight(NewAIController& player);

    void StartWatching(CharacterState attack);
    void Notice();  // records the opponent's latest attack, if that hasn't been recorded yet
    void Learn(CharacterState move);
    void NoteHaste(bool isBlow);
    void ExpectSpecial();
    bool SeesAttack() const;
    bool IsBlowComing() const;
    bool IsGuardInVain() const;
    bool HasNotSeenBreaker() const;
    bool RightMomentToAttack() const;
    bool AwaitsBlow() const;  // the AI expects the next attack soon, and guards instead of attacking

    struct StateBuffer {
        CharacterState m_state;
        float m_weight;
    };
    std::array<StateBuffer, 7> bufferredStates;  // the opponent's last attacks, newest first
    float moveRepitationFactor = 0;              // how much the newest attack repeats the ones before it
    float delay = 0;                             // seconds until the AI sees what the opponent does
    double attackBegan = 0;
    // Whether the AI could act, or couldn't guard after its own attack, when the opponent's last attack began.
    bool wasFree = false, wasOpen = false;
    bool isAttentive = false;  // the AI is prepared for the opponent's last attack
    bool foresees = false;     // the opponent repeats itself, and the AI makes use of that

private:
    void DrawDelay();
    void UpdateStateBuffer(CharacterState state);

    float Foretells() const;
    float ExpectsHeavy() const;

    // Patterns of single moves, and of kinds of moves: light or heavy attack, special move, leap back and guard. The AI
    // adds up the evidence of both.
    Habits moves{11, 0.45f}, kinds{0};
    CharacterState unnoticed{};  // an attack that has begun, but that the AI can't have seen yet
    float heavies = 0.5f;        // share of heavy attacks among the opponent's latest attacks
    float haste = 0.5f;          // share of the opponent's attacks and guards that were attacks without a pause
    bool expectsHaste = false;
    double sawNoSpecial = 0;  // time at which the opponent last had too little energy for a special move
};

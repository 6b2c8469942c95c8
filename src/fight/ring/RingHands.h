#pragma once
#include <vector>

#include "engine/base/Random.h"
#include "engine/scene/Component.h"
#include "fight/ring/RingTypes.h"

class ControlsScript;
struct Card;

// Plays the player's robot in a ring fight as a person does: it sees a thing, and acts a moment later. For fights that
// play themselves, for tests and for measuring.
class RingHands : public Component {
public:
    struct Person {
        float guard = 0.4f,
              parry = 0.1f;    // the chance that he guards a blow that he sees coming, and in its last moment
        float answer = 0.97f;  // that he wants to answer a hold
        float care = 0.5f;     // that he keeps a card which the other one could answer
        float charge = 0.2f;   // instead of blows
        float reads = 0.5f;  // that he does what beats the other one: a charge against a guard, a blow against a charge
        float sees = 0.5f;   // seconds until he acts on what he sees; a quarter more or less
        float pause = 0.5f, chain = 0.6f;  // between two ideas; that a blow follows the one that has landed
        float beside = 0.045f;             // seconds by which he misses a mark in a game
        bool knowsAll = true;              // else he knows one key for blows, and his cards
        bool fights = true;                // else he only plays the short games, and leaves the rest to BlindHands
    };
    static Person OfSkill(float skill);  // 0 to 1

    RingHands(const Person& person, unsigned seed) : person_(person), chance_(seed) {}
    void Update() override;

private:
    void WatchHold();
    void WatchBlows();
    void PlayGame();
    void Decide();
    void HoldHeavyKey();
    void GoOn();
    const Card* Affordable(eButton& button);
    float Later();
    float Spread() { return (chance_.Value() + chance_.Value() + chance_.Value() - 1.5f) * 2; }  // mostly near 0

    Person person_;
    engine::Random chance_;
    Ref<ControlsScript> own_;
    int seenBlow_ = -1;
    bool sawHold_ = false;
    const void* game_ = nullptr;  // that it aims at
    float mark_ = 0, nextArrow_ = 0;
    float guardIn_ = -1, strikeIn_ = -1, guardFor_ = 0, answerIn_ = -1, pause_ = 0.6f, goesOnIn_ = -1;
    float heldFor_ = -1;  // the heavy key, for a charge; seconds
    int chain_ = 0;
};

// Presses without a look at the screen, one key each so many frames: the same row again and again, or any key when the
// row is empty. What thinking is worth is measured against them.
class BlindHands : public Component {
public:
    BlindHands(std::vector<eButton> row, int pace, unsigned seed) : row_(std::move(row)), pace_(pace), chance_(seed) {}
    void Update() override;

private:
    std::vector<eButton> row_;
    int pace_ = 24, frame_ = 0;
    engine::Random chance_;
};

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

protected:
    virtual void Fight();  // while nobody is held
    const Card* Affordable(eButton& button);
    float Later();

    Person person_;
    engine::Random chance_;
    Ref<ControlsScript> own_;

private:
    void WatchHold();
    void WatchBlows();
    void PlayGame();
    void Decide();
    void HoldHeavyKey();
    void GoOn();
    float Spread() { return (chance_.Value() + chance_.Value() + chance_.Value() - 1.5f) * 2; }  // mostly near 0

    int seenBlow_ = -1;
    bool sawHold_ = false;
    const void* game_ = nullptr;  // that it aims at
    float mark_ = 0, nextArrow_ = 0;
    float guardIn_ = -1, strikeIn_ = -1, guardFor_ = 0, answerIn_ = -1, pause_ = 0.6f, goesOnIn_ = -1;
    float heldFor_ = -1;  // the heavy key, for a charge; seconds
    int chain_ = 0;
};

// Never comes by himself: he holds his guard, and a moment after the screen has told him he strikes at a charge, and at
// who stands open.
class WaitingHands : public RingHands {
public:
    struct Way {
        float sees = 0.3f, heeds = 1;  // seconds until he acts on a word; how often he does
        bool strikesOpen = true;       // else he only stops charges
        bool leaps = false;            // back from them, instead
        bool watchesArms = false;      // and strikes as soon as one is drawn back, whatever is said
        bool playsCards = false;       // after a blow that has hit
    };
    WaitingHands(const Way& way, unsigned seed) : RingHands(OfSkill(0.9f), seed), way_(way) {}
    void Created() override;

private:
    void Fight() override;
    void Read(eButton answer);

    Way way_;
    eButton answer_ = eButton::MAX;
    float actsIn_ = 0;
    bool sawArm_ = false;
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

#pragma once
#include <vector>

#include "engine/base/Random.h"
#include "engine/scene/Component.h"
#include "fight/ring/RingTypes.h"

class ControlsScript;
struct Card;

// Plays a robot in a ring fight as a person does, for automatic fights, tests and measurements.
class RingHands : public Component {
public:
    struct Person {
        float guard = 0.4f,
              parry = 0.1f;    // chance to guard a blow, and to wait with the guard for the last moment
        float answer = 0.97f;  // chance to answer a hold; with little health, it always tries
        float care = 0.5f;     // chance not to play a card that the other robot could answer
        float charge = 0.2f;   // chance to charge at a robot that doesn't guard
        // Chance to consider what the other robot is doing: for example, to charge against a guard.
        float reads = 0.5f;
        float sees = 0.5f;                 // seconds until it acts on what it sees, on average
        float pause = 0.5f, chain = 0.6f;  // seconds between two decisions, on average; chance to continue a combo
        float beside = 0.045f;  // typical error in a mini-game, in seconds; also the chance to swipe a wrong arrow
        bool knowsAll = true;   // false: it attacks only with light blows and cards
        bool fights = true;     // false: it only plays the mini-games
    };
    static Person OfSkill(float skill);  // from 0 to 1

    RingHands(const Person& person, unsigned seed) : person_(person), chance_(seed) {}
    void Update() override;

protected:
    virtual void Fight();  // isn't called during a mini-game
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
    float Spread() { return (chance_.Value() + chance_.Value() + chance_.Value() - 1.5f) * 2; }

    int seenBlow_ = -1;
    bool sawHold_ = false;
    const void* game_ = nullptr;  // the mini-game to which `mark_` belongs
    float mark_ = 0, nextArrow_ = 0;
    float guardIn_ = -1, strikeIn_ = -1, guardFor_ = 0, answerIn_ = -1, pause_ = 0.6f, goesOnIn_ = -1;
    float heldFor_ = -1;  // seconds for which the heavy key has been held for a charge; below 0: it is up
    int chain_ = 0;
};

// Plays like somebody who waits behind the guard for a chance.
class WaitingHands : public RingHands {
public:
    struct Way {
        float sees = 0.3f, heeds = 1;  // seconds until it acts on a word on the screen, on average; chance that it does
        bool strikesOpen = true;       // strikes when the screen says that the opponent is open
        bool leaps = false;
        // Strikes when the opponent draws an arm back, not when the screen announces a charge.
        bool watchesArms = false;
        bool playsCards = false;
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

// Presses a key every `pace` frames without looking: `row` again and again, or random keys if `row` is empty.
class BlindHands : public Component {
public:
    BlindHands(std::vector<eButton> row, int pace, unsigned seed) : row_(std::move(row)), pace_(pace), chance_(seed) {}
    void Update() override;

private:
    std::vector<eButton> row_;
    int pace_ = 24, frame_ = 0;
    engine::Random chance_;
};

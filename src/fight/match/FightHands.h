#pragma once
#include "fight/match/HeadlessFight.h"

// Scripted players: each function returns a way to play the player's side of a headless fight.
namespace FightHands {

HeadlessFight::Hands Nothing();
// Repeats one light or heavy attack, with the stick held in that direction (RIGHT is forward).
HeadlessFight::Hands Light(ANALOG_STATE stick = ANALOG_STATE::NULL_);
HeadlessFight::Hands Heavy(ANALOG_STATE stick = ANALOG_STATE::NULL_);
// Walks up to the opponent, and then presses the buttons in turn, one about every `frames` frames.
HeadlessFight::Hands Row(unsigned seed, std::vector<FightControls> buttons, int frames = 9);
// Plays a heavy attack every 90 frames, and guards for about half of the time.
HeadlessFight::Hands BlockAndHeavy();
// Guards, and attacks only while the opponent can't guard, always with the same light attack.
HeadlessFight::Hands Counter();
// Guards, and mostly attacks while the opponent can't guard, with light and heavy attacks. Leaps back from guard
// breakers, and attacks an opponent that only waits.
HeadlessFight::Hands Patient(unsigned seed);
struct Waiting {
    // What the player does about a guard breaker. Leap: leaps back at the warning. LeapLate: 18 frames later, when a
    // delayed guard breaker jumps. Strike: attacks first. Read: looks first whether the guard breaker is normal,
    // delayed, or one that quick attacks can't stop.
    enum Answer { Leap, LeapLate, Strike, Read };
    std::vector<Answer> answers = {Leap};  // after a hit on the player's robot, the next answer is mostly tried
    int react = 18;                        // frames until the player reacts, plus or minus four
    float heeds = 1;
    bool isAtRopes = false, wantsSpecials = false;
};
HeadlessFight::Hands Waiter(unsigned seed, Waiting how);
HeadlessFight::Hands Random(unsigned seed);
// Mixes attacks, and guards when it sees an attack. `skill`, from 0 to 1: how often it reacts, and how fast.
HeadlessFight::Hands Human(unsigned seed, float skill);

}  // namespace FightHands

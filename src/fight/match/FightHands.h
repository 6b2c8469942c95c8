#pragma once
#include "fight/match/HeadlessFight.h"

// Ways to play the player's side of a headless fight.
namespace FightHands {

HeadlessFight::Hands Nothing();
// The same blow again and again: a button, with the stick held towards that side (RIGHT is forward).
HeadlessFight::Hands Light(ANALOG_STATE stick = ANALOG_STATE::NULL_);
HeadlessFight::Hands Heavy(ANALOG_STATE stick = ANALOG_STATE::NULL_);
// A row of buttons pressed in turn, every so many frames, whatever the opponent does; it only walks up to him.
HeadlessFight::Hands Row(unsigned seed, std::vector<FightControls> buttons, int frames = 9);
HeadlessFight::Hands BlockAndHeavy();         // guards all the time, but for a blow now and then
HeadlessFight::Hands Counter();               // waits behind his guard, and answers each opening with the same blow
HeadlessFight::Hands Patient(unsigned seed);  // mostly with the dearest one, and leaps back from what no guard stops
// Lets the opponent do everything: he holds his guard, answers what no guard stops, and strikes only who stands open.
struct Waiting {
    enum Answer { Leap, LeapLate, Strike, Read };  // at the word, when it jumps, first; what he sees
    std::vector<Answer> answers = {Leap};          // the next one, when one hasn't saved him
    int react = 18;                                // frames, four more or less
    float heeds = 1;                               // how often he is awake
    bool isAtRopes = false, wantsSpecials = false;
};
HeadlessFight::Hands Waiter(unsigned seed, Waiting how);
HeadlessFight::Hands Random(unsigned seed);
// Walks up, mixes its blows, and guards when it sees one coming: `skill` from 0 to 1 is how often and how fast.
HeadlessFight::Hands Human(unsigned seed, float skill);

}  // namespace FightHands

#pragma once
#include "engine/base/Fields.h"

struct GAMEPLAY_VARIABLES;

const GAMEPLAY_VARIABLES& RingNumbers();

// Numbers that decide how a ring fight feels. Times are in seconds. "The AI" is the robot that the computer plays.
struct RingTuning {
    float firstWindow = 1.2f;  // time to answer a hold in the player's first ring fights
    int firstFights = 3;
    float firstPace = 0.7f;  // speed of most mini-games in the player's first ring fights
    float grasp = 0.25f;     // time until the answer window opens, at least
    float graspMore = 0.8f;  // random extra time until the answer window opens, at most, so that nobody answers blindly
    float reflex = 0.15f;    // an answer that comes sooner after the window has opened was a guess, and fails
    float answerShare = 0.75f;  // price of a card that answers a hold, as a share of its usual price
    float answerForce = 0.4f;   // damage of a card that answers a charge, as a share of its usual damage
    float early = 0.14f;        // how long before a blow lands the next one can be pressed; sooner ends the combo
    float whenHeld = 0.5f;      // share of a card's price that is only paid if the card grabs somebody
    float windUp = 0.4f;        // time to wind up a charge, or the card that throws out, so that it is seen coming
    float lifts = 0.3f;         // extra time to throw out a robot that has health left
    float patience = 100;       // after this time damage grows; after twice this time it has doubled
    int streak = 6;             // after this many hits without an answer, the next ones do more damage
    float streakBonus = 10;     // extra damage after a streak of hits, in percent
    float streakSeconds = 5;    // how long the extra damage lasts, unless a blow misses or is guarded
    float kept = 0.6f;          // how long a press waits for its moment before it is forgotten
    // How long a press of the player is kept at the end of a combo, or while the robot is open.
    float keptAtEnd = 0.52f;
    // How long a press is kept after a guard has stopped the player's blow.
    float keptStopped = 0.25f;
    float attentionEasy = 0.4f;  // how well the AI uses the player's habits at difficulty 0, from 0 to 1
    float attentionHard = 0.7f;  // how well the AI uses the player's habits at difficulty 100
    float mostDoubt = 0.3f;      // the AI doesn't act on a habit if it doubts it more than this, from 0 to 1
    float stopped = 3;           // factor on the damage of a blow that answers a charge
    float open = 2;              // factor on the damage of a blow that hits a robot which can't guard
    // A player who rests for less time between two moves, on average, seems to act without thinking.
    float restless = 0.25f;
    float wary = 0.55f;        // how ready the AI is for a card that it hasn't foreseen, from 0 to 1
    float caution = 0.7f;      // chance that the hardest AI guards while the player can pay for the dearest card
    float offBalance = 0.45f;  // chance that the AI overlooks a card just after a guard has stopped its attack
    float staggers = 1.4f;     // how long an AI without health can't guard, so that the player can end the fight
    float staggersEvery = 6;   // time between two moments in which an AI without health can't guard, at least
    // Chance that the AI takes back a charge against a waiting player who always attacks when the arm goes back, at
    // difficulty 0 and at 100.
    float feintsEasy = 0.4f;
    float feintsHard = 0.85f;
    float lull = 0.6f;  // the AI walks a step after this time without any action
    FIELDS(firstWindow, firstFights, firstPace, grasp, graspMore, reflex, answerShare, answerForce, early, whenHeld,
           windUp, lifts, patience, streak, streakBonus, streakSeconds, kept, keptAtEnd, keptStopped, attentionEasy,
           attentionHard, mostDoubt, stopped, open, restless, wary, caution, offBalance, staggers, staggersEvery,
           feintsEasy, feintsHard, lull)

    static RingTuning& Now();  // read from its file; a tool may change it
};

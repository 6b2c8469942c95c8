#pragma once
#include "engine/base/Fields.h"

struct GAMEPLAY_VARIABLES;

const GAMEPLAY_VARIABLES& RingNumbers();  // the balancing values of counts, games, energy and stuns

// What decides how a ring fight feels, beside the balancing values of cards, energy and counts. Times are in seconds.
struct RingTuning {
    float firstWindow = 1.2f;    // in which whoever is held may answer, for a player in his first ring fights,
    int firstFights = 3;         // which are so many;
    float firstPace = 0.7f;      // so fast the short games run there
    float grasp = 0.25f;         // before the window opens, both see who holds whom;
    float graspMore = 0.8f;      // up to so much longer, so that nobody answers blindly;
    float reflex = 0.15f;        // who presses sooner after it has opened hasn't seen it yet: that is too early
    float answerShare = 0.75f;   // of a card's price, which it costs as an answer
    float answerForce = 0.4f;    // of its damage, which it does as an answer to a charge
    float early = 0.14f;         // so long before a blow lands the next one may be asked for; earlier breaks the chain
    float whenHeld = 0.5f;       // of a card's price, which only counts when it grabs somebody
    float windUp = 0.4f;         // of a charge, and of what throws somebody out: it is seen coming
    float lifts = 0.3f;          // so much longer for throwing out who has health left
    float patience = 100;        // a longer fight makes every blow harder: twice as hard after as long again
    int streak = 6;              // blows that land without an answer make the next ones harder,
    float streakBonus = 10;      // by so many percent,
    float streakSeconds = 5;     // for so long, or until one misses or is guarded
    float kept = 0.6f;           // so long a press waits for its moment; then it is forgotten,
    float keptAtEnd = 0.52f;     // and sooner after a chain: the next blow doesn't belong to it
    float keptStopped = 0.25f;   // or after a guard has stopped his blow: no key is lit then
    float attentionEasy = 0.4f;  // how surely an opponent acts on what his foe repeats, at difficulty 0
    float attentionHard = 0.7f;  // and at 100,
    float mostDoubt = 0.3f;      // if he is no less sure of what comes next
    float stopped = 3;           // a blow that stops a charge hurts so many times as much
    float open = 2;              // and one that hits who has just struck a guard, or the air with a grip
    float restless = 0.25f;      // who rests for less than so many seconds between two moves acts without a thought
    float wary = 0.55f;          // how ready an opponent is for a card that he has not foreseen, from 0 to 1
    float caution = 0.7f;        // how often the best one guards while his foe could pay for his dearest card
    float offBalance = 0.45f;    // how often an opponent overlooks a card just after a guard has stopped his blow
    float staggers = 1.4f;       // so long an opponent without health stands open when he can be finished,
    float staggersEvery = 6;     // and again after so many seconds
    float feintsEasy = 0.4f;   // how often an opponent takes its charge back before one who only waits, at difficulty 0
    float feintsHard = 0.85f;  // and at 100, if he always strikes at it
    float lull = 0.6f;         // an opponent before whom nothing happens for so long moves his feet
    FIELDS(firstWindow, firstFights, firstPace, grasp, graspMore, reflex, answerShare, answerForce, early, whenHeld,
           windUp, lifts, patience, streak, streakBonus, streakSeconds, kept, keptAtEnd, keptStopped, attentionEasy,
           attentionHard, mostDoubt, stopped, open, restless, wary, caution, offBalance, staggers, staggersEvery,
           feintsEasy, feintsHard, lull)

    static RingTuning& Now();  // from its file; a tool may change it
};

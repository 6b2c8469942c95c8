#pragma once
#include "fight/match/HeadlessFight.h"

// Ways to play the player's side of a headless fight.
namespace FightHands {

HeadlessFight::Hands Nothing();
HeadlessFight::Hands LightOnly();
HeadlessFight::Hands HeavyOnly();
HeadlessFight::Hands BlockAndHeavy();  // guards all the time, but for a blow now and then
HeadlessFight::Hands Random(unsigned seed);
// Walks up, mixes its blows, and guards when it sees one coming: `skill` from 0 to 1 is how often and how fast.
HeadlessFight::Hands Human(unsigned seed, float skill);

}  // namespace FightHands

#pragma once
#include "fight/ring/RingHands.h"

class BrakkaRandomAI : public RingHands {
public:
    BrakkaRandomAI(float difficulty) : RingHands(OfDifficulty(difficulty), unsigned(Random::Game.Range(0, 1 << 30))) {}
    static Person OfDifficulty(float d) {
        Person p = OfSkill(d);
        p.answer = 0.15f + 0.65f * d, p.sees = 0.3f;
        return p;
    }
};

#pragma once
#include <utility>

#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/HeadlessFight.h"
#include "fight/tag/ZELTTagManager.h"

// Places both robots of a new fight a step apart and lets them come to rest.
inline std::pair<AnimationController&, AnimationController&> FaceToFace(HeadlessFight& fight) {
    while (!fight.IsFighting()) fight.Step();
    AnimationController &robot = *Fight::Current().teams.GetCurrentPlayer(),
                        &other = *Fight::Current().teams.GetCurrentOpponent();
    other.m_objAIComponent->SetEnabled(false);
    float apart = robot.footing.capsuleRadius + other.footing.capsuleRadius + 0.7f;
    robot.transform().SetPosition({-apart / 2, 0, 0}), other.transform().SetPosition({apart / 2, 0, 0});
    for (int i = 0; i < 40; ++i) fight.Step();
    return {robot, other};
}

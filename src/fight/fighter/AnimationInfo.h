#pragma once
#include <cstdint>
#include <string>

#include "core/CharacterState.h"
#include "engine/base/Fields.h"

// The numbers of one state of a robot. A frame is 1/30 of a second here.
struct AnimationInfo {
    std::string animName;
    CharacterState state{};
    CharacterState nextState{};  // the state after the clip; None: the robot stays in this one
    float spawnPositionX = 0;    // x position of a robot that performs a special move, a rip-off or a victory
    float hitRange = 0;          // for a special move: the distance from which it hits without a step forward
    float hitFrameTime = 0;      // seconds into the clip until the attack hits
    // For a special move or a rip-off: the distance at which the victim is placed, at least. For other attacks: the
    // space that stays free between the two robots, at most.
    float hitDist = 0;
    float damageVal = 0, blockDamageVal = 0;  // as factors of the attacker's damage
    // Frame from which a robot may act again, with a speed of 0 % and of 100 %.
    std::int16_t animOverFrame_normal = 0, animOverFrame_fast = 0;
    std::int16_t reactOverFrame = 0;  // before this frame, only special moves can hit the robot
    float bgp = 0;  // energy for landing an attack, for taking or guarding a special move, or for a taunt
    float animSpeed = 1;
    bool bCapsuleReduction = false;
    // `animOverFrame` and `reactOverFrame` in seconds, the first one at this robot's speed.
    float animOverFrameTime = 0, reactOverFrameTime = 0;
    float hitStopTime = 0;  // usual seconds for which both robots stand still when the attack lands
    // Metres by which the robot is pushed back at the start of the clip, before any factors.
    float dashBackDistance = 0;

    FIELDS(animName, state, nextState, spawnPositionX, hitRange, hitFrameTime, hitDist, damageVal, blockDamageVal,
           animOverFrame_normal, animOverFrame_fast, reactOverFrame, bgp, animSpeed, bCapsuleReduction,
           animOverFrameTime, reactOverFrameTime, hitStopTime, dashBackDistance)
};

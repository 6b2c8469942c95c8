#pragma once
#include <cstdint>
#include <string>

#include "core/CharacterState.h"
#include "engine/base/Fields.h"

// The numbers of one state of a robot. Frames count 30 a second, whatever the picture does.
struct AnimationInfo {
    std::string animName;  // its clip
    CharacterState state{};
    CharacterState nextState{};  // when the clip has ended; None: it stays in this one
    float spawnPositionX = 0;    // where the performer of a special, a rip-off or a victory stands
    float hitRange = 0;          // a special move connects up to this distance
    float hitFrameTime = 0;      // seconds into the clip
    // How far before the performer the victim of a special or rip-off is placed. An attack goes no nearer to its victim
    // than to leave so much room between the two.
    float hitDist = 0;
    float damageVal = 0, blockDamageVal = 0;                        // as factors of the attacker's damage
    std::int16_t animOverFrame_normal = 0, animOverFrame_fast = 0;  // when it may act again, at 0 and 100 % speed
    std::int16_t reactOverFrame = 0;  // before it the robot takes no hit: short after being hit, and as armour
    float bgp = 0;                    // battle-gauge points for performing it
    float requiredStamina = 0;        // comes with the data; nothing reads it
    float animSpeed = 1;
    bool bCapsuleReduction = false;
    float animOverFrameTime = 0, reactOverFrameTime = 0;  // the frames above as seconds, at this robot's speed
    float hitStopTime = 0;       // both robots stand still for so many seconds when the blow lands
    float dashBackDistance = 0;  // pushed back by so much at the clip's start

    FIELDS(animName, state, nextState, spawnPositionX, hitRange, hitFrameTime, hitDist, damageVal, blockDamageVal,
           animOverFrame_normal, animOverFrame_fast, reactOverFrame, bgp, requiredStamina, animSpeed, bCapsuleReduction,
           animOverFrameTime, reactOverFrameTime, hitStopTime, dashBackDistance)
};

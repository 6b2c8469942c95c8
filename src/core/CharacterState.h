#pragma once
#include "engine/base/Enum.h"

// What a robot is doing. The content files use the names.
ENUM(CharacterState, None, Stance, Forward, Stun,
     MenuStanceLong,  // idle in the menus
     Backward, DashForward, DashBackward, DodgeLeft, DodgeRight, ForwardBlock, BackwardBlock, GetUp,
     FallDown,  // knocked out
     Corpse,
     WeakStance,  // beaten, but still standing
     GetIn,       // joins the fight
     GetOutChest, GetOutBack, GetOut, UpperBlock,
     // attacks
     LeftPunch, RightPunch, LeftUppercut, RightHook, LeftLowercut, RightLowercut, DoubleUppercut, AggressiveRightPunch,
     PowerfulRightHook, PowerfulTurbo,
     // blocked an attack; PowerfulTurbo can't be blocked
     LeftPunchBlockReaction, RightPunchBlockReaction, LeftUppercutBlockReaction, RightHookBlockReaction,
     LeftLowercutBlockReaction, RightLowercutBlockReaction, DoubleUppercutBlockReaction,
     AggressiveRightPunchBlockReaction, PowerfulRightHookBlockReaction,
     // hit by an attack, up to Knockdown
     LeftPunchReaction, RightPunchReaction, LeftUppercutReaction, RightHookReaction, LeftLowercutReaction,
     RightLowercutReaction, DoubleUppercutReaction, AggressiveRightPunchReaction, PowerfulRightHookReaction,
     PowerfulTurboReaction, Knockdown, InfightTaunt, Intro, Win,
     // special moves and the finisher, each with the state for a miss, and then their reactions
     SpecialMove1, SpecialMove1Fail, SpecialMove2, SpecialMove2Fail, SpecialMove3, SpecialMove3Fail, RipOff, RipOffFail,
     SpecialMove1Reaction, SpecialMove1BlockReaction, SpecialMove2Reaction, SpecialMove2BlockReaction,
     SpecialMove3Reaction, SpecialMove3BlockReaction, RipOffReaction, TitleVictory, Last)

namespace States {

constexpr bool IsBetween(CharacterState s, CharacterState first, CharacterState last) {
    return s >= first && s <= last;
}
constexpr bool IsOneOf(CharacterState s, auto... states) { return ((s == states) || ...); }

constexpr bool IsOffensive(CharacterState s) {
    return IsBetween(s, CharacterState::LeftPunch, CharacterState::PowerfulTurbo);
}
constexpr bool IsHeavyAttack(CharacterState s) {
    return s == CharacterState::LeftUppercut ||
           IsBetween(s, CharacterState::DoubleUppercut, CharacterState::PowerfulTurbo);
}
constexpr bool IsLightAttack(CharacterState s) { return IsOffensive(s) && !IsHeavyAttack(s); }
constexpr bool IsBlock(CharacterState s) {
    return IsOneOf(s, CharacterState::ForwardBlock, CharacterState::BackwardBlock, CharacterState::UpperBlock);
}
constexpr bool IsBlockReaction(CharacterState s) {
    return IsBetween(s, CharacterState::LeftPunchBlockReaction, CharacterState::PowerfulRightHookBlockReaction);
}
constexpr bool IsAttackReaction(CharacterState s) {
    return IsBetween(s, CharacterState::LeftPunchReaction, CharacterState::Knockdown);
}
constexpr bool IsSpecial(CharacterState s) {
    return IsOneOf(s, CharacterState::SpecialMove1, CharacterState::SpecialMove2, CharacterState::SpecialMove3);
}
constexpr bool IsSpecialFail(CharacterState s) {
    return IsOneOf(s, CharacterState::SpecialMove1Fail, CharacterState::SpecialMove2Fail,
                   CharacterState::SpecialMove3Fail);
}
constexpr bool IsSpecialReaction(CharacterState s) {
    return IsOneOf(s, CharacterState::SpecialMove1Reaction, CharacterState::SpecialMove2Reaction,
                   CharacterState::SpecialMove3Reaction);
}
constexpr bool IsSpecialBlockReaction(CharacterState s) {
    return IsOneOf(s, CharacterState::SpecialMove1BlockReaction, CharacterState::SpecialMove2BlockReaction,
                   CharacterState::SpecialMove3BlockReaction);
}
constexpr bool IsReaction(CharacterState s) {
    return IsBlockReaction(s) || IsAttackReaction(s) ||
           IsBetween(s, CharacterState::SpecialMove1Reaction, CharacterState::RipOffReaction);
}
constexpr bool IsTagging(CharacterState s) { return IsBetween(s, CharacterState::GetIn, CharacterState::GetOut); }
constexpr bool IsVictory(CharacterState s) { return IsOneOf(s, CharacterState::Win, CharacterState::TitleVictory); }
// True while a special move or the finisher controls the robot.
constexpr bool IsStaged(CharacterState s) {
    return IsSpecial(s) || IsSpecialReaction(s) || IsOneOf(s, CharacterState::RipOff, CharacterState::RipOffReaction);
}
constexpr bool IsBeaten(CharacterState s) {
    return IsOneOf(s, CharacterState::FallDown, CharacterState::WeakStance, CharacterState::RipOffReaction);
}

// The state of a robot that is hit by this action, or None if the action hits nobody.
constexpr CharacterState ReactionTo(CharacterState action) {
    if (IsOffensive(action)) return CharacterState(int(action) + 19);
    switch (action) {
        case CharacterState::SpecialMove1:
            return CharacterState::SpecialMove1Reaction;
        case CharacterState::SpecialMove2:
            return CharacterState::SpecialMove2Reaction;
        case CharacterState::SpecialMove3:
            return CharacterState::SpecialMove3Reaction;
        case CharacterState::RipOff:
            return CharacterState::RipOffReaction;
        default:
            return CharacterState::None;
    }
}
constexpr CharacterState SpecialBefore(CharacterState reaction) {
    constexpr int shift = int(CharacterState::SpecialMove1Reaction) - int(CharacterState::SpecialMove1);
    return CharacterState(int(reaction) - shift);
}

}  // namespace States

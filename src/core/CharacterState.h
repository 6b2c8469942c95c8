#pragma once
#include "engine/base/Enum.h"

// What a robot does; each state plays one clip. The numbers are stored, the names are parts of resource keys.
ENUM(CharacterState, None,  // nothing yet; also the answer of a search that finds no move
     Stance, Forward, Stun,
     MenuStanceLong,  // idle in the menus
     Backward, DashForward, DashBackward, DodgeLeft, DodgeRight, ForwardBlock, BackwardBlock, GetUp,
     FallDown,    // knocked out
     Corpse,      // and stays down
     WeakStance,  // the last robot of its side has no health left and waits for the finisher
     GetIn,       // comes in for a team mate
     GetOutChest, GetOutBack, GetOut, UpperBlock,
     // attacks
     LeftPunch, RightPunch, LeftUppercut, RightHook, LeftLowercut, RightLowercut, DoubleUppercut, AggressiveRightPunch,
     PowerfulRightHook, PowerfulTurbo,
     // an attack blocked; nobody blocks PowerfulTurbo
     LeftPunchBlockReaction, RightPunchBlockReaction, LeftUppercutBlockReaction, RightHookBlockReaction,
     LeftLowercutBlockReaction, RightLowercutBlockReaction, DoubleUppercutBlockReaction,
     AggressiveRightPunchBlockReaction, PowerfulRightHookBlockReaction,
     // hit by an attack
     LeftPunchReaction, RightPunchReaction, LeftUppercutReaction, RightHookReaction, LeftLowercutReaction,
     RightLowercutReaction, DoubleUppercutReaction, AggressiveRightPunchReaction, PowerfulRightHookReaction,
     PowerfulTurboReaction, Knockdown, InfightTaunt, Intro, Win,
     // special moves, each with its miss
     SpecialMove1, SpecialMove1Fail, SpecialMove2, SpecialMove2Fail, SpecialMove3, SpecialMove3Fail, RipOff, RipOffFail,
     SpecialMove1Reaction, SpecialMove1BlockReaction, SpecialMove2Reaction, SpecialMove2BlockReaction,
     SpecialMove3Reaction, SpecialMove3BlockReaction, RipOffReaction, TitleVictory,
     Last)  // their number

// The groups that the rules ask for.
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
// Reactions of any kind, to specials and rip-offs too.
constexpr bool IsReaction(CharacterState s) {
    return IsBlockReaction(s) || IsAttackReaction(s) ||
           IsBetween(s, CharacterState::SpecialMove1Reaction, CharacterState::RipOffReaction);
}
constexpr bool IsTagging(CharacterState s) { return IsBetween(s, CharacterState::GetIn, CharacterState::GetOut); }
constexpr bool IsVictory(CharacterState s) { return IsOneOf(s, CharacterState::Win, CharacterState::TitleVictory); }
// Both robots are led by their clips: no collision, no facing, no root motion of their own.
constexpr bool IsStaged(CharacterState s) {
    return IsSpecial(s) || IsSpecialReaction(s) || IsOneOf(s, CharacterState::RipOff, CharacterState::RipOffReaction);
}
// Down, or waiting for the end.
constexpr bool IsBeaten(CharacterState s) {
    return IsOneOf(s, CharacterState::FallDown, CharacterState::WeakStance, CharacterState::RipOffReaction);
}

// What an action does to the one it hits, by the attack's own number; None for a state that hits nobody.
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
// The special move that has led to a reaction.
constexpr CharacterState SpecialBefore(CharacterState reaction) {
    constexpr int shift = int(CharacterState::SpecialMove1Reaction) - int(CharacterState::SpecialMove1);
    return CharacterState(int(reaction) - shift);
}

}  // namespace States

#include <algorithm>

#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "fight/audio/AudioManager.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/audio/CommentaryTuning.h"
#include "fight/audio/FightCommentary.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/match/Fight.h"
#include "robots/CharacterDetails.h"
#include "ui/events/TutorialEvents.h"

using Condition = eCommentryTriggerConditions;

namespace {

std::string BySide(const char* key, const AnimationController& robot) {
    return std::string(key) + (robot.IsUserRobot() ? "_Player" : "_Opponent");
}
std::string NameKey(const char* prefix, const AnimationController& robot) {
    return prefix + std::string(NameOf(robot.m_CharacterDetailsRef->m_eNames));
}
// Counts up to the limit. Then it returns true and starts again.
bool Reaches(int& count, int limit) {
    if (++count < limit) return false;
    count = 0;
    return true;
}

// The comment on one kind of attack, made after a certain number of hits.
struct BlowLine {
    const char* key;
    int GameVOData::*limit;
    // After how many hits the opponent's robot gets a comment that is meant for it. Null: there is none.
    int GameVOData::*opponentLimit = nullptr;
};
using Limits = GameVOData;
const BlowLine blowLines[] = {
    // in the order of the states in CharacterState, from LeftPunchReaction on
    {"T2T_Left_Punch", &Limits::T2T_Left_Punch_CounterLimit},
    {"T2T_Right_Punch", &Limits::T2T_Right_Punch_CounterLimit},
    {"T2T_Left_Uppercut", &Limits::T2T_Left_Uppercut_CounterLimit},
    {"T2T_Right_Hook", &Limits::T2T_Right_Hook_CounterLimit},
    {"T2T_Left_Lowercut", &Limits::T2T_Left_Lowercut_CounterLimit},
    {"T2T_Right_Lowercut", &Limits::T2T_Right_Lowercut_CounterLimit},
    {"T2T_Double_Uppercut", &Limits::T2T_Double_Uppercut_CounterLimit},
    {"T2T_Aggressive_Right_Punch", &Limits::T2T_Aggressive_Right_Punch_CounterLimit,
     &Limits::T2T_Aggressive_Right_Punch_CounterLimit_Opponent},
    {"T2T_Powerful_Right_Hook", &Limits::T2T_Powerful_Right_Hook_CounterLimit,
     &Limits::T2T_Powerful_Right_Hook_CounterLimit_Opponent},
    {"T2T_Powerful_Turbo", &Limits::T2T_Powerful_Turbo_CounteLimit, &Limits::T2T_Powerful_Turbo_CounteLimit_Opponent},
};

bool IsMixed(const std::vector<CharacterState>& blows) {
    return std::ranges::adjacent_find(blows, std::not_equal_to()) != blows.end();
}

}  // namespace

void FightCommentary::PlayFighterLine(eCommentryTriggerConditions cond, AnimationController& robot) {
    switch (cond) {
        case Condition::ActionBlocked:
            return PlayBlockLine(robot);
        case Condition::SpeicalMiss:
        case Condition::SpecialBlocked:
            return PlaySpecialFailLine(robot);
        case Condition::Stun:
            return Say(BySide("Stunned", robot), 0.5f);
        case Condition::CounterHit:
            return PlayCounterLine(robot);
        case Condition::SpecialSucess:
            return PlaySpecialLine(robot);
        case Condition::RipOffSucess:
            return PlayRipOffLine(robot);
        case Condition::RipoffFail:
            Say("Ripoff_QTE_Miss", 0.5f);
            StartRoutine("PlayVOAfterCurrent", PlayVOAfterCurrent(&robot, 0.6f));
            return;
        case Condition::Dash:
            return PlayDashLine();
        case Condition::Toe_To_Toe_Generic:
            return PlayBlowLine(robot);
        case Condition::First_Attack:
            return PlayFirstAttackLine();
        case Condition::T2T_Out_of_Nowhere:
            Fight::Current().commentary.T2T_OutOfNowhereIsPlaying = true;
            return Say("T2T_OutOfNowhere", 0, true);
        case Condition::T2T_Combo:
            return PlayComboLine(robot);
        case Condition::T2T_Hands_Up:
            return PlayHandsUpLine(robot);
        case Condition::T2T_Weakness:
            return PlayWeaknessLine(robot);
        case Condition::T2T_FTUE_COMBO_SUCESS:
            return PlayPraise(robot);
        default:
            return;
    }
}

void FightCommentary::PlayBlockLine(AnimationController& robot) {
    int limit = robot.IsUserRobot() ? Commentary::Tuning().BlockCountToTreggerVO
                                    : Commentary::Tuning().BlockCountToTreggerOpponentVO;
    if (GuidedFight::IsFirst())  // each guarded attack is praised in the first guided fight
        robot.SucessFullBlockCount = Commentary::Tuning().BlockCountToTreggerVO;
    if (Reaches(robot.SucessFullBlockCount, limit)) Say(BySide("Block", robot));
}

void FightCommentary::PlaySpecialFailLine(const AnimationController& robot) {
    int special = robot.state == CharacterState::SpecialMove1Fail   ? 1
                  : robot.state == CharacterState::SpecialMove2Fail ? 2
                  : robot.state == CharacterState::SpecialMove3Fail ? 3
                                                                    : 0;
    if (special)
        Say(BySide(("Special_" + std::to_string(special) + "_Miss").c_str(), robot), 0.15f, robot.IsUserRobot());
}

// `robot` is the one that was countered. The comment is about its opponent.
void FightCommentary::PlayCounterLine(const AnimationController& robot) {
    if (!Reaches(Fight::Current().commentary.SucessfullCounterHitCount,
                 Commentary::Tuning().CounterHitCountToTroggerVO))
        return;
    if (IsSpeaking() && Commentary::Roll() > Commentary::Tuning().CounterHitVOTriggerProbability) return;
    Say(BySide("Counter", *robot.Opponent()), 0, true);
}

void FightCommentary::PlaySpecialLine(const AnimationController& robot) {
    const GameVOData& tuning = Commentary::Tuning();
    float roll = Commentary::Roll();
    if (robot.state == CharacterState::SpecialMove3) {
        float named = tuning.SP3MoveNameProbability, generic = named + tuning.SP3GenericVOProbability;
        if (roll <= named) Say(NameKey("SP_3_", robot), 0.5f, true);
        else if (roll <= generic) Say("Special_Init", 0.5f, true);
        else if (roll <= generic + tuning.SP3UniqueVOProbability) Say("Special3_Init", 0.5f, true);
        return;
    }
    if (robot.state != CharacterState::SpecialMove1 && robot.state != CharacterState::SpecialMove2) return;
    std::string key;
    if (roll <= tuning.SP12MoveNameProbability)
        key = NameKey(robot.state == CharacterState::SpecialMove1 ? "SP_1_" : "SP_2_", robot);
    else if (roll <= tuning.SP12MoveNameProbability + tuning.SP12GenericVOProbability) key = "Special_Init";
    if (Commentary::Roll() <= 50) Say(key, 0.15f, true);
    else StartRoutine("PlayDelayedVO", PlayDelayedVO(key, 0.15f));
}

void FightCommentary::PlayRipOffLine(const AnimationController& robot) {
    float roll = Commentary::Roll(), named = Commentary::Tuning().RipOffMoveNameProbability;
    if (roll <= named) Say(NameKey("Ripoff_", robot), 0.5f);
    else if (roll <= named + Commentary::Tuning().RipOffGenericVOProbability) Say("Ripoff_Init", 0.5f);
}

void FightCommentary::PlayDashLine() {
    if (Reaches(Fight::Current().commentary.DashMoveCounter, Commentary::Tuning().DashVOTriggerCounter)) Say("Dash");
}

void FightCommentary::PlayBlowLine(const AnimationController& victim) {
    std::size_t blow = std::size_t(victim.state) - std::size_t(CharacterState::LeftPunchReaction);
    if (GuidedFight::IsSecond() || blow >= std::size(blowLines)) return;
    const BlowLine& line = blowLines[blow];
    AnimationController& attacker = *victim.Opponent();
    bool isOpponents = line.opponentLimit && !attacker.IsUserRobot() &&
                       Reaches(attacker.landedByOpponent[blow], Commentary::Tuning().*line.opponentLimit);
    bool isDue = Reaches(attacker.landed[blow], Commentary::Tuning().*line.limit);
    if (isOpponents) Say("T2T_Aggressive_Right_Punch_Opponent", 0.3f);
    else if (isDue) Say(line.key, 0.3f);
}

void FightCommentary::PlayFirstAttackLine() {
    if (!IsSpeaking() || Commentary::Roll() <= Commentary::Tuning().FirstAttackVOProbability)
        Say("First_Attack", 0.5f, true);
}

void FightCommentary::PlayComboLine(AnimationController& attacker) {
    if (GuidedFight::IsSecond()) return;
    if (IsMixed(attacker.m_eCharacterMoveSequenceList)) Say("T2T_Combo");
    attacker.m_eCharacterMoveSequenceList.clear();
}

void FightCommentary::PlayHandsUpLine(AnimationController& attacker) {
    int& hits = attacker.T2T_Hands_Up_CurrentHitCounter;
    if (States::IsSpecial(attacker.blows.BlowState())) hits = 0;
    else if (Reaches(hits, Commentary::Tuning().T2T_Hands_Up_HitCount)) SayWhenQuiet("T2T_HandsUp", 0);
}

// Comments on an attacker that lands the same attack again and again.
void FightCommentary::PlayWeaknessLine(AnimationController& attacker) {
    auto& blows = attacker.m_eT2TWeakNessCharacterMoveSequenceList;
    if (States::IsSpecial(attacker.blows.BlowState())) return blows.clear();
    blows.push_back(attacker.blows.BlowState());
    if (IsMixed(blows)) blows.clear();
    if (int(blows.size()) < Commentary::Tuning().T2T_Weakness_HitCount) return;
    blows.clear();
    Say("T2T_Weakness");
}

void FightCommentary::PlayPraise(AnimationController& attacker) {
    auto step = TutorialEvents::TutorialControlState();
    if (step == eTutorialControlState::COMBO_ATTACK_PLAY_1 || step == eTutorialControlState::COMBO_ATTACK_PLAY_2)
        return;
    CharacterState blow = attacker.blows.BlowState();
    bool isLearnt = States::IsOneOf(blow, CharacterState::RightPunch, CharacterState::RightHook,
                                    CharacterState::LeftLowercut, CharacterState::RightLowercut,
                                    CharacterState::DoubleUppercut, CharacterState::PowerfulRightHook);
    if (isLearnt && !IsSpeaking() && attacker.praised.insert(blow).second) Say("Combo_Success");
}

#include "config/GameVariables.h"
#include "core/MatchTypes.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"

bool ZELTHealthManager::IsInSpecialMove() const {
    return m_myControlScript->IsInSpecialMoveReaction() || m_myControlScript->IsInSpecialMoveSuccess();
}

void ZELTHealthManager::CheckHealthCommentary() {
    if (IsInSpecialMove() || GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
    CheckCloseFight();
    CheckRoundLoss();
}

void ZELTHealthManager::CheckCloseFight() {
    CommentaryMemory& memory = Fight::Current().commentary;
    auto isLow = [](const ZELTHealthManager& health) { return health.FactorHealth() <= 0.2f; };
    if (!m_isPlayer || memory.T2T_More_InterestingVOPlayed || !isLow(*this) || !isLow(*Opponent()->m_HealthManager))
        return;
    ZELTTagManager& teams = Fight::Current().teams;
    if (teams.GetAliveRobotCount(eRobotType::USER_ROBOT) != 1 ||
        teams.GetAliveRobotCount(eRobotType::OPPONENT_ROBOT) != 1)
        return;
    memory.T2T_More_InterestingVOPlayed = true;
    FightSoundEvents::OnCommentary(eCommentryTriggerConditions::T2T_More_Interesting, 0);
}

// Lets the commentators speak when the player's robot is nearly beaten in a best-of-N match in which one side has won
// more rounds.
void ZELTHealthManager::CheckRoundLoss() {
    CommentaryMemory& memory = Fight::Current().commentary;
    if (memory.T2T_RoundLossCatastrophicVOPlayed || !Fight::Current().rounds.info.IsBestOfNRoundMatch() ||
        Fight::Current().rounds.GetLeadingPlayerNumber() != PlayerNumber())
        return;
    const ZELTHealthManager& player = m_isPlayer ? *this : *Opponent()->m_HealthManager;
    if (player.FactorHealth() > 0.1f) return;
    memory.T2T_RoundLossCatastrophicVOPlayed = true;
    FightSoundEvents::OnCommentary(eCommentryTriggerConditions::T2T_RoundLossCatastrophic, 0);
}

// In a fight between teams, lets the commentators say that a side has never changed robots, although its robot is
// getting weak.
void ZELTHealthManager::CheckNoTagCommentary() {
    CommentaryMemory& memory = Fight::Current().commentary;
    bool& isPlayed = m_isPlayer ? memory.isNoTagVOPlayed : memory.isNoTagVOPlayedForOpponent;
    bool hasTagged = m_isPlayer ? memory.isUserTagInOut : memory.isOpponentTagInOut;
    if (isPlayed || hasTagged || IsInSpecialMove()) return;
    eFightType type = Fight::Current().setup.fightType;
    int robots = type == eFightType::FIGHT_TAG || type == eFightType::FIGHT_TAG_TITLE           ? 2
                 : type == eFightType::FIGHT_3v3_TAG || type == eFightType::FIGHT_3v3_TAG_TITLE ? 3
                                                                                                : 0;
    if (robots == 0 || Fight::Current().teams.GetAliveRobotCount(eRobotType::USER_ROBOT) != robots) return;
    float carried = m_MyContender->robot->CurrentHealth();
    if (carried <= 0 ||
        m_CurrentHealth / carried * 100 > GameVariables::Instance().m_GameVOData.HealthPercentag_NOTagVO)
        return;
    isPlayed = true;
    FightSoundEvents::OnCommentary(eCommentryTriggerConditions::Tagteam_NoTag, 0);
}

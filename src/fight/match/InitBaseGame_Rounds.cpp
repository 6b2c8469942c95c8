#include "config/GameVariables.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ModifierManager.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/UIManagerEvents.h"

// A timed round ends with the clock, and the robots keep their damage for the next one. In a best-of-N match, a
// knock-out ends the round, and a round whose time runs out before that is repeated.

void InitBaseGame::onTimerOverEvent() {
    for (AnimationController* fighter : {&Player(), &Opponent()})
        if (fighter->m_HealthManager->m_CurrentHealth <= 0 || fighter->state == CharacterState::WeakStance)
            return PostponeRoundEnd();
    const AnimationController& player = Player();
    if (player.IsInSpecialMoveReaction() || player.IsInSpecialMoveSuccess() || player.IsInRipOffAction() ||
        player.IsInRipOffReaction())
        Fight::Current().bIsTimerOverDuringSpecial = true;
    else GoToRoundEnd();
}

void InitBaseGame::OnSpecialOver() {
    if (!Fight::Current().bIsTimerOverDuringSpecial) return;
    if (Player().ending.isOneOfThePlayerHealthZero()) PostponeRoundEnd();
    // Checks again after a moment, in which a robot may bleed to death.
    else CallLater("GoToRoundEnd", 0.75f, [this] { onTimerOverEvent(); });
}

// Lets the round go on until a team mate has replaced the fallen robot, or the fight is over.
void InitBaseGame::PostponeRoundEnd() {
    Fight::Current().bIsTimerOverDuringSpecial = Fight::Current().rounds.isTimeOver = false;
}

void InitBaseGame::GoToRoundEnd() {
    Player().SetState(CharacterState::Stance, 0);
    Opponent().SetState(CharacterState::Stance, 0);
    GameStateMachine::SetState(ZELTGameState::Round_End);
    RestartRoutine("GoToRoundEndDelayed", GoToRoundEndDelayed());
}

Routine InitBaseGame::GoToRoundEndDelayed() {
    PanelGameControlsEvents::OnControlEnableEvent(false);
    EnableRobotAI(false);
    FightSoundEvents::OnRoundEndAudio(true, 0.5f);
    Player().ending.ResetAbilitiesOnFightEnd();
    if (Fight::Current().rounds.info.HasTimedRounds()) {
        FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, "Round_End_Bell", false, 0);
        for (float left = Fight::Current().rounds.info.m_RoundEndTime; left > 0;) {
            left -= Time::Delta();
            co_await NextFrame();
        }
    }
    RoundEndComplete();
}

void InitBaseGame::EndRoundBoosts() {
    Fight::Current().isHealEquipped = false;
    ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    if (!std::exchange(Fight::Current().IsRoundBasedBoostEquipped, false) || !team) return;
    for (auto& robot : team->InFight()) robot->RemoveBoostsOnStat_RoundBased();
}

void InitBaseGame::RoundEndComplete() {
    if (Fight::Current().rounds.info.HasTimedRounds()) CloseTimedRound();
    EndRoundBoosts();
    Fight::Current().bIsTimerOverDuringSpecial = false;
    PanelGamePlayerEvents::OnResetAllAbilitiesEvent();
    if (!Fight::Current().rounds.info.IsBestOfNRoundMatch()) {
        Fight::Current().teams.PlayerTagTeam()->KeepHealth();
        Fight::Current().teams.OpponentTagTeam()->KeepHealth();
        ++Fight::Current().rounds.m_currentRoundNumber;
    }
    StandReady();
    for (AnimationController* fighter : {&Player(), &Opponent()}) {
        fighter->m_tagPlayer->m_charInfo->EnableAllRipOffBodyPart();
        if (auto* body = fighter->m_myCharacterController()) body->TakeBackTornParts();
        fighter->myMoveSet->SetAnimationSpeed(0);
    }
    if (auto* props = ModifierManager::Instance()) props->DisableAllModifiers();
    UIManagerEvents::OnGameUITransitionEvent(UIManagerEvents::GameState::ROUNDEND);
    PanelGamePlayerEvents::OnEnableHudEvent(true, false);
}

void InitBaseGame::CloseTimedRound() {
    m_roundFightTime = Time::Unscaled() - m_roundFightTime;
    OnRoundOver(eRobotType::NONE);
    auto share = [](const AnimationController& fighter) {
        // Health at the start of the round, with the bonuses of the team.
        float stored = fighter.m_HealthManager->m_fFightStartHealth;
        return stored > 0 ? fighter.m_HealthManager->m_CurrentHealth / stored * 100 : 0;
    };
    float difference = std::abs(share(Player()) - share(Opponent()));
    float close = GameVariables::Instance().m_GameVOData.PlayerOpponentHealthPercentaheDiffAtRoundEnd;
    FightSoundEvents::OnPlayVO(difference >= close ? "T2T_SavedByBell" : "MoreRounds", 0);
}

void InitBaseGame::StandAtSpawnPoints() {
    for (auto& [robot, point] :
         {std::pair{&Player(), m_transPlayerSpawnObject}, std::pair{&Opponent(), m_transOpponentSpawnObject}}) {
        robot->transform().SetPosition(point->transform.Position());
        robot->transform().SetRotation(point->transform.Rotation());
    }
}

void InitBaseGame::StandReady() {
    StandAtSpawnPoints();
    for (AnimationController* fighter : {&Player(), &Opponent()}) {
        fighter->m_tagPlayer->SpCamera()->SetSPCamState(eSpCameraState::None_);
        fighter->Object().SetActive(true);
        ShowRobot(*fighter, true);
        fighter->SetState(CharacterState::Stance, 0);
    }
}

// Sets up the robots' health for a repeated or further round, and shows it. The player may have bought repairs.
static void InitHealth(const ZELTTagTeam& team, bool isPlayer) {
    for (auto& robot : team.PlayerList()) {
        ZELTHealthManager& health = *robot->HealthMgr();
        health.InitHealth(robot->ControlScript());
        PanelGamePlayerEvents::OnHealthInitEvent(isPlayer, robot->m_charDetail, health.FactorHealth(),
                                                 health.m_CurrentHealth);
    }
}

void InitBaseGame::RestartRound(bool force) {
    // A repeated first round doesn't count as a new one.
    if (Fight::Current().rounds.m_currentRoundNumber > 1) OnRoundStarts(force);
    InitHealth(*Fight::Current().teams.PlayerTagTeam(), true);
    InitHealth(*Fight::Current().teams.OpponentTagTeam(), false);
    FightSoundEvents::OnStopAudio(eAudioSource::UI_STATE);
    Fight::Current().rounds.Reset();
    PanelGameControlsEvents::OnControlEnableEvent(false);
    StandReady();
    for (AnimationController* fighter : {&Player(), &Opponent()}) {
        fighter->myMoveSet->RestoreAnimationSpeed();
        fighter->ResetForRound();
    }
    Fight::Current().commentary.BeginRound();
    GameStateMachine::SetState(ZELTGameState::Init);
    UIManagerEvents::OnGameUITransitionEvent(UIManagerEvents::GameState::FIGHT);
    if (Fight::Current().rounds.m_currentRoundNumber > 1) {
        if (Fight::Current().rounds.info.IsBestOfNRoundMatch()) PlayRoundMusic(eMusicLayers::ArenaTransition);
        m_roundFightTime = Time::Unscaled();
    }
    Player().EnableRootMotionComputer();
    StartCountDown();
    FightSoundEvents::OnRoundEndAudio(false, 0.5f);
}

void InitBaseGame::OnVictory(AnimationController* winner, AnimationController* loser, float animDuration) {
    if (loser) ShowRobot(*loser, false);
    if (!Fight::Current().IsDecidedBy(winner->PlayerType()))
        return void(StartRoutine("DelayedRoundEnd", DelayedRoundEnd(winner, animDuration)));
    if (Fight::Current().rounds.info.IsBestOfNRoundMatch()) CountRound(*winner);
    // Doesn't wait for the celebration, so that a player who quits during it has still won.
    OnRoundEnds(winner, loser, animDuration);
}

void InitBaseGame::CountRound(const AnimationController& winner) {
    m_roundFightTime = Time::Unscaled() - m_roundFightTime;
    FightRounds& rounds = Fight::Current().rounds;
    OnRoundOver(winner.PlayerType());
    ++(winner.IsUserRobot() ? rounds.m_noOfRoundWinByPlayer : rounds.m_noOfRoundWinByAI);
}

Routine InitBaseGame::DelayedRoundEnd(Ref<AnimationController> winner, float animDuration) {
    co_await Seconds(animDuration);
    CountRound(*winner);
    ++Fight::Current().rounds.m_currentRoundNumber;
    GoToRoundEnd();
}

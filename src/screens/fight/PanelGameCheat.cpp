#include "screens/fight/PanelGameCheat.h"

#include <fmt/format.h>

#include "engine/resources/Settings.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "fight/tag/ZELTTagManager.h"
#include "progression/PlayedFight.h"
#include "ui/events/UIManagerEvents.h"

LAYOUT_CLASS(PanelGameCheat);

namespace {

constexpr float MostSpeed = 3;

AnimationController& Robot(bool isPlayer) {
    const ZELTTagManager& teams = Fight::Current().teams;
    return isPlayer ? *teams.GetActivePlayerControlScript() : *teams.GetActiveOpponentControlScript();
}

// The robot's energy from 0 to 1.
float Energy(bool isPlayer) {
    AnimationController& robot = Robot(isPlayer);
    auto* leader = robot.Get<ControlsScript>();
    return leader ? leader->Energy().Value() / leader->Energy().EnergyMax() : robot.battleGauge->BattleMeterBarValue();
}
void SetEnergy(bool isPlayer, float share) {
    AnimationController& robot = Robot(isPlayer);
    if (auto* leader = robot.Get<ControlsScript>()) leader->Energy().SetEnergy(share * leader->Energy().EnergyMax());
    else robot.battleGauge->SetBattleGaugePoints(share * BattleGaugeSystem::MAX_BGP);
}

void RestAI(bool rests) {
    AnimationController& robot = Robot(false);
    if (auto* ai = robot.Get<BrakkaRandomAI>()) ai->EnableDisableAIDecision(!rests);
    if (robot.m_objAIComponent) robot.m_objAIComponent->m_DisableAIDecision = rests;
}

std::string AboutAI() {
    if (const auto* ai = Robot(false).Get<BrakkaRandomAI>())
        return fmt::format("Opponent: skill {} %", ai->Difficulty());
    const auto& ai = Robot(false).m_objAIComponent;
    if (!ai) return "";
    return fmt::format("Opponent: skill {:.0f} %, aggression {:.0f} %, guards for {:.1f} s", ai->CurrentDifficulty,
                       ai->AggressionPercentage, ai->BlockHoldTime);
}

}  // namespace

bool PanelGameCheat::IsAllowed() { return Settings::GetBool("developer"); }

void PanelGameCheat::InitializePanel() {
    for (std::size_t i = 0; i < sliders.size(); ++i)
        sliders[i]->OnChange.Add(this, [this, i](float share) {
            if (i < 2) SetEnergy(i == 0, share);
            else GameStateMachine::UpdategamePlayTime(share * MostSpeed);
            labels[i]->SetText(fmt::format("{:.2f}", i < 2 ? share : share * MostSpeed));
        });
    toggleGodPlayer->OnChange.Add(this, [](bool on) { Fight::Current().m_playerGod = on; });
    toggleGodOpponent->OnChange.Add(this, [](bool on) { Fight::Current().m_opponentGod = on; });
    toggleAIOff->OnChange.Add(this, &RestAI);
}

void PanelGameCheat::PrepareEnablePanel(bool instant) {
    PanelBase::PrepareEnablePanel(instant);
    for (std::size_t i = 0; i < sliders.size(); ++i)
        sliders[i]->SetValue(i < 2 ? Energy(i == 0) : GameStateMachine::m_fGamePlaySpeed / MostSpeed);
    toggleGodPlayer->SetOn(Fight::Current().m_playerGod, false);
    toggleGodOpponent->SetOn(Fight::Current().m_opponentGod, false);
    opponent = AboutAI();
}

void PanelGameCheat::End(bool hasPlayerWon) {
    OnButton_Resume();
    if (RingMatch* match = RingMatch::Current())
        return match->Decide(hasPlayerWon ? match->Player() : match->Opponent());
    RestAI(true);
    AnimationController& loser = Robot(!hasPlayerWon);
    loser.m_HealthManager->SetCurrentHealth(0);
    loser.ending.setWinOrTitelVictoryFromCHeckZeroHealth();
}

void PanelGameCheat::OnButton_Resume() { UIManagerEvents::OnGameUITransitionEvent(UIManagerEvents::GameState::FIGHT); }
void PanelGameCheat::OnButton_Menu() {
    OnButton_Resume();
    PlayedFight::Leave();
}

#include "screens/liveevents/PanelMenuEvents.h"

#include "alliance/AllianceSeason.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "hub/GameManager.h"
#include "online/records/QV_League.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/OpponentGrowth.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/mapfight/EntryFee.h"
#include "screens/frame/UIManager.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/nodemap/MapFight.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"

// Explains what completed maps change: the opponents become stronger, and in an alliance event the alliance also gets
// more points.
class PanelPopupAlliancePlayerBonus : public PopUpBase {
public:
    static void Open(const EventData& event, int difficulty);

protected:
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelCompletions);
    WIDGET(SceneObject, objPoints);
    WIDGET(UILabel, labelPoints);
    WIDGET(SceneObject, objDifficulty);
    WIDGET(UILabel, labelDifficultyTitle);
    WIDGET(UILabel, labelDiffCompletions);
    WIDGET(SceneObject, objDiffRatings);
    WIDGET(UILabel, labelDiffRatings);
};

LAYOUT_CLASS(PanelPopupAlliancePlayerBonus);

void PanelPopupAlliancePlayerBonus::Open(const EventData& event, int difficulty) {
    using Popup = PanelPopupAlliancePlayerBonus;
    auto& popup = PopupManager::Open<Popup>();
    const PvEProgressionData& map = *event.m_PvEMode;
    bool isAlliance = event.mode == eGameMode::ALLIANCE_EVENT;
    int finished = isAlliance ? AllianceSeason::GetCompletions(difficulty) : map.GetCompletions(difficulty);
    int growth = isAlliance ? AllianceSeason::CalculateDifficultyDisplay(difficulty)
                            : DisplayedGrowth(GameVariables::Instance().PvEModeConfig, finished);
    popup.labelInfo->SetKey(isAlliance ? "k_POP_AL_PBONUS_INFO" : "k_POP_EVT_COMPLETION_INFO");
    popup.labelCompletions->SetNumber(isAlliance ? AllianceSeason::PlayerCompletions() : map.GetTotalCompletions());
    popup.objPoints->SetActive(isAlliance);
    popup.objDifficulty->transform.SetLocalPosition({0, isAlliance ? 0 : 32, 0});
    popup.labelPoints->SetNumber(AllianceSeason::CalculatePlayerBonusPoints());
    popup.labelDifficultyTitle->SetText(event.m_episodeData->GetDifficulty(difficulty).Name(difficulty));
    popup.labelDiffCompletions->SetNumber(finished);
    popup.objDiffRatings->SetActive(event.EnableDifficultyScaling);
    popup.labelDiffRatings->SetText(FormatText("+ {0}%", growth));
}

std::optional<PanelMenuEvents::Fight>& PanelMenuEvents::Fought() {
    static std::optional<Fight> fought;
    [[maybe_unused]] static const bool once =
        (engine::OnReset([] { fought.reset(); }), MapEvents::OnFightForgotten.Add([] { fought.reset(); }), true);
    return fought;
}

bool PanelMenuEvents::HasFought() { return Fought().has_value(); }

void PanelMenuEvents::ForgetFight() {
    StopRoutine("DelayedEventsProgress");
    Fought().reset();
}

PanelMenuNodeSelect::Place PanelMenuEvents::CurrentPlace() const {
    return {0, 0, eventData->m_PvEMode->m_currentDifficultyIndex, eventData->m_PvEMode->m_currentNodeIndex};
}

bool PanelMenuEvents::HasWon() const {
    const auto& fought = Fought();
    return fought && eventData && fought->event == eventData && eventData->m_PvEMode &&
           !eventData->m_PvEMode->HasLostRun() &&
           (fought->place != CurrentPlace() || !eventData->m_PvEMode->IsUnderWay() || IsMapOver());
}

void PanelMenuEvents::ShowNodes(bool progress) {
    objNodeButtons->SetActive(!progress);
    if (progress) ToggleChat(false);
    if (labelBack)
        labelBack->SetKey(PanelMenuEpisodeSelect::IsOffered(*eventData) ? "k_UI_EVENT_BACK" : "k_NAV_EVENTS");
    buttonCompletions->SetActive(eventData->EnableDifficultyScaling || Mode() == eGameMode::ALLIANCE_EVENT);
    CountCompletions();
    ShowChatButton();
    const bool isTitans = Mode() == eGameMode::ALLIANCE_EVENT && !eventData->IsAllianceEventSet();
    buttonPlayers->SetActive(eventData->IsCoopBased() || isTitans);
    panelNodes->EnableNodeSelect(Mode(), eventData->m_episodeData, progress ? Fought()->place : CurrentPlace(),
                                 progress, {this, &PanelMenuEvents::OnNodeSelect});
    ShowGroup();
}

void PanelMenuEvents::GoToMap() {
    Played() = eventData;
    if (eventData->IsCoopBased()) eventData->coopTargets->Refresh();
    if (EndsWithOthers()) return;
    if (eventData->m_PvEMode->IsUnderWay()) Go(eEventsState::SELECT_NODE);
    else if (eventData->m_PvEMode->IsCompleted()) Go(eEventsState::EVENTS);
    else LeaveMap();
}

// Moves the player past opponents that other players have beaten. Returns true if that ends the map.
bool PanelMenuEvents::EndsWithOthers() {
    PvEProgressionData& map = *eventData->m_PvEMode;
    if (!map.IsUnderWay()) return false;
    Fight before{eventData, CurrentPlace()};
    map.FollowOthers();
    // Gives back the energy for a fight that other players have won.
    if (before.place != CurrentPlace() || !map.IsUnderWay()) EntryFee::GiveBack();
    if (map.IsUnderWay()) return false;
    Fought() = before;
    BeginTelling();
    Go(eEventsState::SELECT_NODE);
    OnEventsProgress();
    return true;
}

void PanelMenuEvents::OnNodeSelect(int, int fight) {
    if (IsBusy() || !IsRunning()) return;
    auto enter = [] { GameManager::Instance->AttemptChangeState(eGameState::GAME); };
    if (MapFight().Begin(fight, enter)) Fought() = {eventData, CurrentPlace()};
}

void PanelMenuEvents::OnButton_Rewards() {
    if (!IsBusy()) PanelPopupEventRewards::Open(eventData);
}

void PanelMenuEvents::OnButton_Completions() {
    if (!IsBusy()) ShowCompletions();
}

PanelMenuEvents::Count PanelMenuEvents::Completions() const {
    return {"k_POP_AL_PBONUS_COMP", std::to_string(eventData->m_PvEMode->GetTotalCompletions())};
}
void PanelMenuEvents::CountCompletions() {
    Count count = Completions();
    labelCompletions->SetText(count.number);
    labelCompletionsWord->SetKey(count.word);
}
void PanelMenuEvents::ShowCompletions() const {
    PanelPopupAlliancePlayerBonus::Open(*eventData, CurrentPlace().difficulty);
}

void PanelMenuEvents::ShowChatButton() {
    buttonChat->SetActive(PanelMenuNodeSelectChat::IsOpen() && eventData && eventData->IsAllianceEventSet());
    objChatBadge->SetActive(PanelMenuNodeSelectChat::CountUnread() > 0);
}
void PanelMenuEvents::OnButton_Chat() {
    if (!IsBusy()) ToggleChat(true);
}
void PanelMenuEvents::ToggleChat(bool shown) {
    objChat->SetActive(shown);
    if (shown) panelChat->Enable(false);
    else panelChat->Disable(true);
}

Routine PanelMenuEvents::DelayedEventsProgress() {
    co_await DelayedTellPoints();
    if (HasWon()) co_await panelNodes->ShowProgress();
    Fought().reset();
    EndTelling();
    while (PopupManager::Instance->PopupActive()) co_await NextFrame();
    if (eventData && State() == eEventsState::SELECT_NODE && IsRunning()) IsMapOver() ? LeaveMap() : GoToMap();
}

Routine PanelMenuEvents::WatchEvent() {
    for (;; co_await Seconds(1)) {
        ShowChatButton();
        if (eventData && eventData->Status() != QV_LeagueStatus::Started && MaySayOver()) OnEventsTimerCompleted();
    }
}

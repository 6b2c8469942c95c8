#include "screens/nodemap/PanelMenuNodeSelect.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/base/Ptr.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "hub/GameManager.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "progression/events/EventData.h"
#include "progression/mapfight/EntryFee.h"
#include "progression/mapfight/FreeRepair.h"
#include "progression/mapfight/ProposedTeam.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/nodemap/MapFight.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squad/PanelPopupTeamInfo.h"
#include "screens/squad/SquadLook.h"
#include "screens/squadselect/TooHurtHint.h"
#include "ui/UISounds.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"

// One of the player's robots for this map, with its health.
class PanelMenuNodeSelectTeamObject : public engine::UIView {
public:
    void EnableTeam(int i, const CharacterDetails& details);
    void DisableTeam() { Object().SetActive(false); }
    void TogglePlacement(bool picked);
    int Index() const { return _index; }
    HANDLER(OnButton_Select) { PanelMenuNodeSelectEvents::OnSelectTeamEvent(_index); }

private:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIProgressBar, barHealth);

    int _index = -1;  // position in the team
};

LAYOUT_CLASS(PanelMenuNodeSelectTeamObject);

void PanelMenuNodeSelectTeamObject::EnableTeam(int i, const CharacterDetails& details) {
    _index = i;
    Object().SetActive(true);
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(details.m_characterRarity, false));
    textureCharacter->SetPicture(SquadLook::Portrait(details.GetCharacterTexture()));
    float health = details.HealthFactor();
    textureCharacter->SetColor(health > 0 ? Color::White : Color{0.25f, 0.25f, 0.25f, 1});
    barHealth->SetValue(health);
}

void PanelMenuNodeSelectTeamObject::TogglePlacement(bool picked) {
    TweenScale::Begin(&Object(), 0.1f, picked ? 1.25f : 1);
}

static Team& MapTeam() { return *PlayerData::Instance->CurrentTeam(); }

// Outside the story, proposes a team for the next fight if the player hasn't chosen a team.
void PanelMenuNodeSelect::MeetTeam() {
    EpisodeNode* node = episodeData->GetNode(place.difficulty, place.node);
    if (InStory() || nodeProgress || !node || !MapFight().ProposesTeam()) return;
    bool isOpen = MapTeam().TeamEditable();
    PlayedMap::SetFights(*node);
    ProposedTeam::Gather(MapPlace());
    MapTeam().SetTeamEditable(isOpen);
}

void PanelMenuNodeSelect::LoadTeam() {
    bool hasBegun = InStory() && place.node > 0;
    bool isChosen = !MapTeam().TeamEditable() || hasBegun || IsPlacement();
    if (isChosen && !nodeProgress) ProposedTeam::Gather(MapPlace());
    std::size_t shown = 0;
    for (int i = 0; isChosen && i < MapTeam().Count(); ++i) {
        auto robot = MapTeam().GetCharacterForSlot(i);
        if (!robot) continue;
        if (shown == teamObjects.size()) {
            auto& made = Layout::Make<PanelMenuNodeSelectTeamObject>(*gridTeam);
            teamObjects.push_back(&made);
        }
        teamObjects[shown++]->EnableTeam(i, *robot);
    }
    for (; shown < teamObjects.size(); ++shown) teamObjects[shown]->DisableTeam();
    gridTeam->Reposition();
    MapProgress* progress = PlayedMap::Progress();  // null if the event has ended while the page was open
    const DifficultyProgressionData* map = progress ? progress->GetDifficultyData() : nullptr;
    buttonQuit->SetActive(!nodeProgress && !IsShared() && map && map->m_status == eStatus::ACTIVE);
    ShowWayOut();
}

void PanelMenuNodeSelect::RefreshTeam() {
    if (Active() && episodeData) LoadTeam();
}

// The middle robot of the team, for hints about the whole team. An arrow at the first robot would seem to mean only
// that one.
engine::SceneObject& PanelMenuNodeSelect::TeamsMiddle() const {
    auto isShown = [](auto& robot) { return robot->Object().IsActive(); };
    const auto shown = std::size_t(std::ranges::count_if(teamObjects, isShown));
    return shown > 0 ? teamObjects[shown / 2]->Object() : gridTeam->Object();
}

// Shows the robots with their damage for a moment before a free repair.
Routine PanelMenuNodeSelect::DelayedRepair() {
    co_await Seconds(1);
    // Waits until the player can see the repair.
    while (nodeTransitionActive || !MayShow(eLayer::LESSON)) co_await NextFrame();
    if (!FreeRepair::ForNextTry(MapPlace())) {
        bool isShown = !teamObjects.empty() && teamObjects[0]->Object().IsActive();
        if (InStory() && isShown) TooHurtHint::OnMaps().Tell(TeamsMiddle(), ProposedTeam::WhoIsMissing(MapPlace()));
        co_return;
    }
    RefreshTeam();
    UISounds::Play("Healing");
    PanelTooltipEvents::ShowHint(TeamsMiddle(), Localize("k_ALL_REPAIRED"));
}

// If no robot of the team can fight, the button to give up the map pulses.
void PanelMenuNodeSelect::ShowWayOut() {
    auto robots = MapTeam().GetCharacterListForTeam();
    bool isDown =
        !robots.empty() && std::ranges::all_of(robots, [](auto& robot) { return robot->CurrentHealth() <= 0; });
    TweenScale::Begin(buttonQuit.Get(), 0, 1);
    if (isDown) TweenScale::Begin(buttonQuit.Get(), 0.5f, 1.25f)->With(Ease::In, 0, TweenStyle::PingPong);
}

void PanelMenuNodeSelect::MarkPlacement(int node, int teamSlot) {
    for (int i = 0; i < nodeCount; ++i) nodeObjects[std::size_t(i)]->Mark(i == node);
    for (auto& robot : teamObjects) robot->TogglePlacement(robot->Index() == teamSlot);
}

void PanelMenuNodeSelect::OnSelectTeam(int index) {
    auto robot = MapTeam().GetCharacterForSlot(index);
    if (!robot || InTransition() || nodeTransitionActive || IsPlacement()) return;
    PopupManager::Open<PanelPopupTeamInfo>({this, &PanelMenuNodeSelect::OnPopupTeamInfo}, std::to_string(index))
        .ShowPopup(mode, robot, false);
}

void PanelMenuNodeSelect::OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup) {
    if (button == PopupButtonClick::CloseButtonClick) return RefreshTeam();
    popup->ClosePopup(true);
    auto robot = MapTeam().GetCharacterForSlot(ParseInt(tag, -1));
    if (!robot) return;
    if (button == PopupButtonClick::RightButtonClick) return PanelMenuSquadInfo::ShowSquad(robot);
    auto loadTeam = [this](const std::string&, PopupButtonClick, PopUpBase*) { RefreshTeam(); };
    PopupManager::Open<PanelPopupRepair>({this, loadTeam}).ShowPopup(robot);
}

void PanelMenuNodeSelect::OnButton_Quit() {
    if (!nodeTransitionActive) AskToQuit({this, &PanelMenuNodeSelect::ResetProgress});
}

void PanelMenuNodeSelect::AskToQuit(Callback<> quit) {
    eGameMode mode = MapPosition::Mode();
    const auto& event = MapPosition::Current().m_PvEEvent;
    bool isEvent = mode == eGameMode::PVE_EVENT,
         isShared = mode == eGameMode::ALLIANCE_EVENT || (isEvent && event && event->IsCoopEventInEvents());
    std::string key = mode == eGameMode::PVP_RIVAL ? "k_POP_QUIT_RIVAL"
                      : isShared                   ? "k_POP_QUIT_ALLIANCE_EVENT"
                      : isEvent                    ? "k_POP_QUIT_EVENT"
                                                   : "k_POP_QUIT_EPISODE";
    PopupManager::Ask("PanelPopupYesNo", "Quit",
                      {.title = Localize(key),
                       .body = Localize(key + "_INFO"),
                       .left = Localize("k_BUTTON_CANCEL"),
                       .right = Localize("k_BUTTON_QUIT"),
                       .closeButton = true,
                       .isDangerous = true},
                      OnYes(std::move(quit)));
}

void PanelMenuNodeSelect::ResetProgress() {
    if (mode == eGameMode::PVE_EVENT && !Online())
        return PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_NETWORK_INACTIVE"), Color(1, 0, 0), 3);
    MapProgress* progress = PlayedMap::Progress();
    if (!progress) return;  // the event has ended before the player answered
    episodeData->ResetUserChosenEnhancement();
    EntryFee::GiveBackUnfought(*progress);
    progress->ResetProgression();
    MapProgress::RepairRobots(mode);
    PlayerSaveData::Instance->Save();
    OnProgressResetEvent();
}

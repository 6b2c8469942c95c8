#include "screens/liveevents/PanelMenuEventsObject.h"

#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "config/Localization.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/RemotePictures.h"
#include "integrations/Permission.h"
#include "online/records/QV_League.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "plugins/native/QVLocationManager.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "screens/events/PanelMenuEventsEvents.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/EventPrizes.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/story/StoryTitles.h"
#include "ui/SquadLook.h"
#include "ui/events/PanelConnectingEvents.h"

LAYOUT_CLASS(PanelMenuEventsObject);

using Status = QV_LeagueStatus;

void PanelMenuEventsObject::EnableEvent(Ptr<EventData> data) {
    _data = std::move(data);
    Object().SetActive(true);
    LoadInfo();
    LoadRequirements();
    LoadStatus();
    RestartRoutine("DelayedUpdateEvent", DelayedUpdateEvent());
}

void PanelMenuEventsObject::DisableEvent() {
    _data = {};
    StopRoutine("DelayedUpdateEvent");
    Object().SetActive(false);
}

void PanelMenuEventsObject::ShowPicture(const EventData& event, UITexture& ground, UITexture& robot) {
    const EpisodeData* map = event.m_episodeData.Get();
    const std::string name = event.modeData ? event.modeData->bgName : "",
                      banner = "03_UI_Assets/TexturesUI/Events/" + name;
    if (!name.empty() && Resources::Has<engine::Texture>(banner)) ground.SetPicture(banner);
    else if (map) ground.SetPicture(StoryTitles::Picture(*map));
    if (RemotePictures::IsAddress(name)) ground.SetPicture(name);
    int hardest = map ? map->GetValidDifficultyCount() - 1 : -1;
    const EpisodeNode* last = hardest >= 0 ? map->GetDifficulty(hardest).GetLastFight() : nullptr;
    Ptr<OpponentData> boss = last ? last->GetOpponent(0, 0) : nullptr;
    robot.Object().SetActive(bool(boss));
    if (!boss) return;
    auto details = boss->m_characterDetails ? boss->m_characterDetails : boss->MakeDetails();
    robot.SetPicture("03_UI_Assets/TexturesUI/Characters/" + details->GetCharacterTexture());
}

void PanelMenuEventsObject::LoadInfo() {
    labelName->SetText(_data->league->name);
    labelDesc->SetText(_data->league->description);
    ShowPicture(*_data, *textureBkg, *textureCharacter);
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, EventPrizeList::Best(*_data));
}

void PanelMenuEventsObject::LoadRequirements() {
    const ModeData* rules = _data->modeData.Get();
    std::string sprite;
    if (rules && !rules->colorList.empty()) sprite = SquadLook::GetTypeSprite(rules->colorList.front());
    else if (rules && !rules->showTypeList.empty()) sprite = SquadLook::GetShowSprite(rules->showTypeList.front());
    else if (rules && !rules->moveGender.empty()) sprite = SquadLook::GetGenderSprite(rules->moveGender.front());
    else if (rules && rules->GetEligibilityActive()) sprite = SquadLook::SPRITE_STAR;
    objReq->SetActive(!sprite.empty());
    if (sprite.empty()) return;
    spriteReq->SetSprite(sprite);
    labelReq->SetText(rules->GetEligibilityInfo(false, false));
}

void PanelMenuEventsObject::LoadStatus() {
    int level = _data->modeData ? _data->modeData->unlockLevel : 0;
    bool isLocked = !_data->IsPlayerLevelEligible(), isRunning = _data->Status() == Status::Started;
    bool isDone = _data->m_PvEMode && _data->m_PvEMode->IsCompleted();
    textureBkg->SetGray(isLocked || !isRunning || isDone);
    objLocked->SetActive(isLocked);
    labelLocked->SetText(Localize("k_EVENT_UNLOCKED_LEVEL", level));
    objCompleted->SetActive(isDone);
    SetActive(buttonEnter, isRunning && !isLocked && !isDone);
    bool isInside = _data->m_PvEMode && _data->m_PvEMode->m_currentDifficultyIndex >= 0;
    labelButtonEnter->SetText(Localize(_data->allianceRivalData ? "k_RIVAL_STANDING"
                                       : isInside               ? "k_UI_EVENT_CONTINUE"
                                                                : "k_UI_EVENT_ENTER"));
    ShowEnergy(isInside ? 0 : EntryEnergy());
    buttonRewards->SetActive(_data->m_episodeData || _data->allianceRivalData);
    LoadProgress(isRunning && !isLocked && !isDone);
}

// Of an event that begins at once; where difficulties are chosen, each tells its own.
int PanelMenuEventsObject::EntryEnergy() const {
    const EpisodeData* map = _data->m_episodeData.Get();
    return map && map->GetValidDifficultyCount() == 1 && _data->EntryPrice(0) <= 0 ? map->GetEnergyInit(0) : 0;
}

void PanelMenuEventsObject::ShowEnergy(int amount) {
    objEnergy->SetActive(amount > 0);
    labelEnergy->SetNumber(amount);
    spriteEnergy->SetSprite(_data->mode == eGameMode::ALLIANCE_EVENT ? "IconStaminaAlliance" : "IconStaminaSmall");
    labelButtonEnter->SetPlace({amount > 0 ? -40 : 0, 2});
}

// How many difficulties are done. Where ways part, it is how much of the map was seen: that pays, too.
void PanelMenuEventsObject::LoadProgress(bool shown) {
    const PvEProgressionData* progress = _data->m_PvEMode.Get();
    int done = 0, all = _data->m_episodeData ? _data->m_episodeData->GetValidDifficultyCount() : 0;
    for (int i = 0; i < all && progress; ++i) done += progress->GetCompletions(i) > 0;
    float share = all > 0 ? float(done) / float(all) : 0;
    bool isBranching = progress && _data->m_episodeData->m_IsBranchNode;
    if (isBranching) share = progress->m_episodes[0].GetProgressTotal();
    SetActive(barProgress, shown && (all > 1 || isBranching));
    SetActive(labelProgress, shown && (all > 1 || isBranching));
    barProgress->SetValue(share);
    labelProgress->SetText(isBranching ? Localize("k_EVENT_COMPLETE_PROGRESS", int(share * 100))
                                       : Localize("k_UI_EPISODE_NODES", done, all));
}

// Counts down to the event's end, or to its beginning.
Routine PanelMenuEventsObject::DelayedUpdateEvent() {
    Status status = _data->Status();
    bool isEndless = _data->league->IsEndless();
    SetActive(labelTimer, !isEndless && _data->league->timeRemaining > 0);
    while (!isEndless && _data->league->timeRemaining > 0 && _data->Status() == status) {
        objDuel->ShowDuel(*_data);
        std::string time = QVAsyncTimer::FormattedTime(std::int64_t(_data->league->timeRemaining));
        labelTimer->SetText(Localize(status == Status::UpComing ? "k_UI_EVENT_BEGINS" : "k_UI_EVENT_ENDS", time));
        co_await Seconds(0.33f);
    }
    if (!isEndless) PanelMenuEventsEvents::OnEventsRefreshEvent();
}

void PanelMenuEventsObject::OnButton_Select() {
    const ModeData* mode = _data->modeData.Get();
    if (!mode || !mode->GetEligibilityLocation() || _data->bIsSelected)
        return PanelMenuEventsEvents::OnSelectEventEvent(_data);
    PopupManager::Ask("PanelPopupYesNo", "",
                      {.title = Localize("k_LOCATION_BASED_EVENT_TITLE"),
                       .body = Localize("k_LOCATION_EVENT_Description", mode->locationStr),
                       .left = Localize("k_BUTTON_CLOSE"),
                       .right = Localize("k_BUTTON_PROCEED"),
                       .enterSaysYes = true},
                      {this, &PanelMenuEventsObject::OnPlaceAsked});
}

void PanelMenuEventsObject::OnPlaceAsked(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    PopupManager::Instance->DeactivatePopup(popup);
    if (button != PopupButtonClick::RightButtonClick) return;
    Permission::Ask(Permission::Kind::Place, {this, [this](bool isGranted) {
                                                  if (isGranted) StartRoutine(DelayedCheckLocation());
                                                  else
                                                      Refuse("k_LOCATION_PPEMISSION_DENIED_TITLE",
                                                             "k_LOCATION_PPEMISSION_DENIED_MSG");
                                              }});
}

Routine PanelMenuEventsObject::DelayedCheckLocation() {
    QVLocationManager::AskForLocation();
    while (QVLocationManager::IsAsking()) {
        PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_MISC"));
        co_await RealSeconds(0.5);
    }
    PanelConnectingEvents::OnHideConnectEvent();
    EnterFrom(QVLocationManager::GetUserLocation());
}

void PanelMenuEventsObject::EnterFrom(const QVLocation& place) {
    const ModeData& mode = *_data->modeData;
    if (!place.IsKnown()) return Refuse("k_LOCATION_TIMEOUT_TITLE", "k_LOCATION_TIMEOUT_DISC");
    if (engine::Place::Kilometres(place, {mode.latitude, mode.longitude}) <= mode.radius)
        return PanelMenuEventsEvents::OnSelectEventEvent(_data);
    Refuse("k_EVENT_ELIGIBILITY_TITLE", "k_EVENT_ELIGIBILITY_LOCATION");
}

void PanelMenuEventsObject::Refuse(const char* title, const char* text) {
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize(title), .body = Localize(text), .center = Localize("k_BUTTON_OK")});
}

void PanelMenuEventsObject::OnButton_Rewards() { PanelPopupEventRewards::Open(_data); }

#include "screens/liveevents/PanelMenuEventsObject.h"

#include <algorithm>
#include <cmath>

#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "progression/EpisodeData.h"
#include "progression/PlayedMap.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/ModeData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/liveevents/UIEvent.h"
#include "screens/nodemap/PanelMenuNodeSelectObjectRequirement.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "screens/story/StoryTitles.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuEventsObject);

using Status = QV_LeagueStatus;

void PanelMenuEventsObject::EnableEvent(Ptr<EventData> data) {
    _data = std::move(data);
    Object().SetActive(true);
    LoadInfo();
    LoadRequirements();
    LoadStatus();
    RestartRoutine("DelayedUpdateEvent", DelayedUpdateEvent());
    RestartRoutine("DelayedLoadSides", UIEvent::LoadSides(_data, *labelDesc, "\n"));
}

void PanelMenuEventsObject::DisableEvent() {
    StopRoutine("DelayedLoadSides");
    _data = {};
    StopRoutine("DelayedUpdateEvent");
    Object().SetActive(false);
}

// The picture that the event's settings name, or an empty text.
static std::string IconOf(const EventData& event) {
    if (!event.modeData || event.modeData->iconName.empty()) return "";
    for (const char* folder : {"Events/", "Characters/"}) {
        std::string path = "03_UI_Assets/TexturesUI/" + (folder + event.modeData->iconName);
        if (Resources::Has<engine::Texture>(path)) return path;
    }
    return "";
}

void PanelMenuEventsObject::ShowPicture(const EventData& event, UITexture& ground, UITexture& robot) {
    StoryTitles::ShowGround(event, event.m_episodeData.Get(), ground);
    const std::string icon = IconOf(event);
    auto waits = icon.empty() ? RobotOf(event) : nullptr;
    robot.Object().SetActive(waits || !icon.empty());
    if (waits) robot.SetPicture(SquadLook::Portrait(waits->GetCharacterTexture()));
    else if (!icon.empty()) robot.SetPicture(icon);
}

Ptr<CharacterDetails> PanelMenuEventsObject::RobotOf(const EventData& event) {
    auto known =
        CharMasterCollection::Instance().GetCharacterByCharacterName(ParseEnum(event.face, eCharacterNames::None));
    if (known) {
        known = known->Copy();
        PlayedMap::TellApart({known}, event.mode, &event);
        return known;
    }
    const EpisodeData* map = event.m_episodeData.Get();
    int hardest = map ? map->GetValidDifficultyCount() - 1 : -1;
    return hardest >= 0 ? StoryTitles::BossRobot(map->GetDifficulty(hardest), event.mode, &event) : nullptr;
}

void PanelMenuEventsObject::ShowStars() {
    auto rarity = ParseEnum(ToUpper((*_data->extra)["starRating"].Text()), eRarity::NONE);
    int stars = rarity == eRarity::NONE ? 0 : CharacterDetails::GetCharacterStars(rarity);
    RobotHead::ShowStars(stars, *gridStars, spriteStars);
}

static void AskWhatIsLeft(const EventData& event) {
    const PvEProgressionData* map = event.m_PvEMode.Get();
    const bool takesPart = event.IsCoopBased() && map && (map->IsUnderWay() || map->IsCompleted());
    if (takesPart && !event.coopTargets->IsKnown()) event.coopTargets->Refresh();
}

void PanelMenuEventsObject::LoadInfo() {
    AskWhatIsLeft(*_data);
    UIEvent about(*_data);
    labelName->SetText(about.name);
    labelDesc->SetText(about.description);
    labelLocked->SetText(Localize("k_EVENT_UNLOCKED_LEVEL", about.requiredLevel));
    SetActive(labelCost, about.amount > 0 && !IsInside());
    labelCost->SetText(FormatText("{0:n0}", about.amount));
    spriteCost->SetSprite(about.entryCurrencyIcon);
    ShowPicture(*_data, *textureBkg, *textureCharacter);
    ShowStars();
    std::vector<RewardItem> prizes = EventPrizeList::Best(*_data);
    const bool isUpTo = _data->IsAllianceEventSet() && !IsSetOpen();
    if (isUpTo && prizes.size() > 4) prizes.resize(4);
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, prizes);
    SetActive(labelUpTo, isUpTo);
}

void PanelMenuEventsObject::LoadRequirements() {
    const ModeData* rules = _data->modeData.Get();
    objReq->SetActive(rules && rules->GetEligibilityActive());
    if (!objReq->IsActive()) return;
    const int count = PanelMenuNodeSelectObjectRequirement::ShowRules(*rules, *gridReq, eFightGender::MIX, true);
    gridReq->transform().SetLocalScale(glm::vec3(7 / float(std::max(count, 7))));
    const std::vector<std::string> words = rules->GetRules(false, false);
    labelReq->SetText(count < 3 && words.size() == 1 ? words.front() : "");
}

void PanelMenuEventsObject::OnButton_Requirements() {
    PanelTooltipEvents::AttemptShowTooltip(objReq.Get(), 2, engine::Join(_data->modeData->GetRules(false, false), "\n"),
                                           32, 400, 0.15f, 3);
}

void PanelMenuEventsObject::LoadStatus() {
    bool isLocked = !_data->IsPlayerLevelEligible(), isRunning = _data->Status() == Status::Started;
    bool isDone = _data->m_PvEMode && _data->m_PvEMode->IsCompleted();
    // An event that the player can't enter has grey pictures. They aren't dark, so that the opponent can still be
    // recognised.
    for (auto& picture : {textureBkg, textureCharacter}) picture->SetGray(isLocked || !isRunning || isDone);
    objLocked->SetActive(isLocked);
    objCompleted->SetActive(isDone);
    SetActive(buttonEnter, isRunning && !isLocked && !isDone);
    const bool isInside = IsInside(), showsStanding = _data->allianceRivalData && _data->EntryPrice(0) < 1,
               onlyLooks = showsStanding || OnlyLooks(_data);
    buttonEnter->SetSprite(onlyLooks ? "ButtonDark" : "ButtonGold");
    labelButtonEnter->SetFont(onlyLooks ? "button" : "buttonDark");
    labelButtonEnter->SetText(Localize(showsStanding ? "k_RIVAL_STANDING"
                                       : onlyLooks   ? "k_BG_LOOK"
                                       : isInside    ? "k_UI_EVENT_CONTINUE"
                                                     : "k_UI_EVENT_ENTER"));
    ShowEnergy(isInside ? 0 : EntryEnergy());
    buttonRewards->SetActive(_data->m_episodeData || _data->allianceRivalData);
    LoadProgress(isRunning && !isLocked && !isDone);
}

bool PanelMenuEventsObject::OnlyLooks(const Ptr<EventData>& event) {
    if (PanelMenuEpisodeSelect::IsPlayedOut(*event)) return true;
    const auto* sets = AllianceEventProgressionData::Of(event);
    if (sets && (sets->GetJoinRefusal(0) == eJoinRefusal::JoinedTooLate || sets->IsMapTaken())) return true;
    return event->IsAllianceEventSet() && !(sets && (sets->ActiveEventSet() || sets->MayOpenSet()));
}

// True if the player is in the middle of the event, so that entering is free.
bool PanelMenuEventsObject::IsInside() const {
    const auto* sets = _data->IsAllianceEventSet() ? AllianceEventProgressionData::Of(_data) : nullptr;
    if (sets) return sets->CurrentBattleGroup();
    const PvEProgressionData* map = _data->m_PvEMode.Get();
    if (!map || map->m_currentDifficultyIndex < 0) return false;
    // If an event has only one difficulty, it begins again when its map is over, and the entry must be paid again.
    return map->IsUnderWay() || PanelMenuEpisodeSelect::IsOffered(*_data);
}

bool PanelMenuEventsObject::IsSetOpen() const {
    const auto* sets = AllianceEventProgressionData::Of(_data);
    return sets && sets->ActiveEventSet();
}

bool PanelMenuEventsObject::MayOpenSet() const {
    const auto* sets = AllianceEventProgressionData::Of(_data);
    return sets && sets->MayOpenSet();
}

// True if the player joined the alliance after it had begun its current set of maps, and so can only fight from the
// next set on.
bool PanelMenuEventsObject::IsTooLate() const {
    const auto* sets = AllianceEventProgressionData::Of(_data);
    return sets && sets->GetJoinRefusal(0) == eJoinRefusal::JoinedTooLate;
}

bool PanelMenuEventsObject::IsTaken() const {
    const auto* sets = AllianceEventProgressionData::Of(_data);
    return sets && sets->IsMapTaken();
}

// The energy that entering costs. 0 if the event has a choice of difficulties, since each of their cards shows its own,
// or if the player pays the entry with money.
int PanelMenuEventsObject::EntryEnergy() const {
    const EpisodeData* map = _data->m_episodeData.Get();
    return map && !PanelMenuEpisodeSelect::IsOffered(*_data) && _data->EntryPrice(0) <= 0 ? map->GetEnergyInit(0) : 0;
}

void PanelMenuEventsObject::ShowEnergy(int amount) {
    objEnergy->SetActive(amount > 0);
    labelEnergy->SetNumber(amount);
    spriteEnergy->SetSprite(_data->mode == eGameMode::ALLIANCE_EVENT ? "IconStaminaAlliance" : "IconStaminaSmall");
    labelButtonEnter->SetPlace({amount > 0 ? -40 : 0, 2});
}

void PanelMenuEventsObject::LoadProgress(bool shown) {
    const PvEProgressionData* progress = _data->m_PvEMode.Get();
    int all = _data->m_episodeData ? _data->m_episodeData->GetValidDifficultyCount() : 0;
    bool isBranching = progress && _data->m_episodeData->m_IsBranchNode;
    const bool isCounted = shown && (isBranching || (all > 1 && PanelMenuEpisodeSelect::IsOffered(*_data)));
    UIEvent about(*_data);
    SetActive(barProgress, isCounted);
    SetActive(labelProgress, isCounted);
    barProgress->SetValue(about.progression);
    labelProgress->SetText(
        isBranching ? about.percentTxt
                    : Localize("k_EVENT_DIFFICULTIES", int(std::lround(about.progression * float(all))), all));
}

std::array<int, 6> PanelMenuEventsObject::CardState() const {
    return {Number(_data->Status()), IsTooLate(), IsInside(), IsSetOpen(), IsTaken(), MayOpenSet()};
}

Routine PanelMenuEventsObject::DelayedUpdateEvent() {
    bool isTimed =
        _data->Status() != Status::Completed && !_data->league->IsEndless() && _data->league->timeRemaining > 0;
    bool isOver = !_data->league->IsEndless() && _data->league->timeRemaining <= 0;
    SetActive(labelTimer,
              // Some events have an end that players aren't told. Their cards show no time.
              (isTimed || isOver) && !UIEvent::TimeLine(*_data).empty());
    if (isOver) labelTimer->SetText(UIEvent::TimeLine(*_data));
    if (!isTimed) co_return;  // without a countdown, the list of events needn't be loaded again when it ends
    const auto before = CardState();
    while (_data->league->timeRemaining > 0 && CardState() == before) {
        objDuel->ShowDuel(*_data);
        if (IsTooLate())
            labelDesc->SetText(
                Localize("k_BG_REFUSED_JOINEDTOOLATE", QVAsyncTimer::FormattedTime(_data->m_PvEMode->TimeRemaining())));
        labelTimer->SetText(UIEvent::TimeLine(*_data));
        if (barProgress->Object().IsActive()) LoadProgress(true);
        co_await Seconds(0.33f);
    }
    PanelMenuEventsEvents::OnEventsRefreshEvent();
}

void PanelMenuEventsObject::OnButton_Select() { PanelMenuEventsEvents::OnSelectEventEvent(_data); }

void PanelMenuEventsObject::OnButton_Rewards() { PanelPopupEventRewards::Open(_data); }

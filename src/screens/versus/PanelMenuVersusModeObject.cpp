#include "screens/versus/PanelMenuVersusModeObject.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "online/records/QV_League.h"
#include "player/AccountLevel.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/items/RwdData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/ModeData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusRewards.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/UIEvent.h"
#include "screens/nodemap/PanelMenuNodeSelectObjectRequirement.h"
#include "screens/squad/SquadLook.h"
#include "screens/story/StoryTitles.h"
#include "screens/versus/PanelPopupFame.h"
#include "ui/events/PanelMenuVersusEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuVersusModeObject);

using Status = QV_LeagueStatus;

static const char* PlaceOf(eVersusMode mode, const Ptr<EventData>& event) {
    if (mode == eVersusMode::SINGLE) return "THE_PIT";
    if (mode == eVersusMode::RIVALS) return "HANGAR";
    return event->m_TagPlayerCount == 3 ? "STADIUM" : "CITY_STREET";
}

// The background that the developers have set for a mode, or an empty text for the usual one.
static std::string NamedPicture(eVersusMode mode, const Ptr<EventData>& event) {
    const GameVariables& values = GameVariables::Instance();
    std::vector<std::string> names;
    if (mode == eVersusMode::SINGLE)
        names = {values.m_PvP_1v1_Config.ModeBgImageNameOrURL, values.m_PvPSingleModeBGName};
    else if (mode == eVersusMode::RIVALS)
        names = {values.m_PvP_Rivals_Config.ModeBgImageNameOrURL, values.m_PvPRivalModeBGName};
    else if (event && event->modeData) names = {event->modeData->bgName};
    for (const std::string& name : names)
        if (std::string picture = StoryTitles::NamedGround(name); !picture.empty()) return picture;
    return "";
}

void PanelMenuVersusModeObject::EnableMode(eVersusMode mode, Ptr<EventData> data) {
    _mode = mode, _data = std::move(data);
    Object().SetActive(true);
    textureBackground->SetPicture(std::string("03_UI_Assets/TexturesUI/Arenas/") + PlaceOf(_mode, _data));
    if (std::string named = NamedPicture(_mode, _data); !named.empty()) textureBackground->SetPicture(named);
    LoadRobots();
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, Prizes());
    LoadRecord();
    LoadCost();
    LoadRequirements();
    objButtons->SetActive(_data || _mode == eVersusMode::SINGLE);
    const bool isClosed = _data && (_data->Status() == QV_LeagueStatus::UpComing || !_data->IsPlayerLevelEligible());
    buttonBoard->SetActive(!isClosed);  // a player who can't enter the event yet doesn't see its leaderboard
    buttonRewards->SetActive(bool(_data));
    objNew->SetActive(IsNew());
    if (_data) LoadEvent();
    else LoadMode();
}

void PanelMenuVersusModeObject::LoadRequirements() {
    const ModeData* rules = _data && _data->Status() != Status::Completed ? _data->modeData.Get() : nullptr;
    const int count =
        rules ? PanelMenuNodeSelectObjectRequirement::ShowRules(*rules, *gridRequirement, eFightGender::MIX, true) : 0;
    objRequirement->SetActive(count > 0);
    gridRequirement->transform().SetLocalScale(glm::vec3(0.85f * 4 / float(std::max(count, 4))));
}

void PanelMenuVersusModeObject::LoadRobots() {
    VersusBout next;
    next.mode = _mode, next.event = _data;
    auto robots = next.Proposal();
    if (auto guards = PlayerData::Instance->RivalDefenseTeam().GetCharacterListForTeam();
        _mode == eVersusMode::RIVALS && !guards.empty())
        robots = guards;
    if (robots.empty()) robots = PlayerData::Instance->GetTopCharacters(1);
    int most = int(textureRobots.size());
    int count = std::min(int(robots.size()), most);
    const float size = count > 2 ? 260 : 350, apart = count > 2 ? 118 : 150;
    for (int i = 0; i < int(textureRobots.size()); ++i) {
        UITexture& picture = *textureRobots[std::size_t(i)];
        picture.Object().SetActive(i < count);
        if (i >= count) continue;
        picture.SetPicture(SquadLook::Portrait(robots[std::size_t(i)]->GetCharacterTexture()));
        picture.SetSize({size, size});
        picture.SetPlace({apart * (float(i) - float(count - 1) / 2), 0});
    }
}

std::vector<RewardItem> PanelMenuVersusModeObject::Prizes() const {
    if (_data && _data->Status() == Status::Completed) return EventPrizeList::OfOwnPlace(*_data);
    if (_data && _data->IsSponsored()) return EventPrizeList::Best(*_data);
    if (_data) {
        EventPrizes milestones = EventPrizeList::OfMilestones(*_data);
        auto next = std::ranges::find(milestones, true, &EventPrize::isNext);
        return next == milestones.end() ? EventPrizeList::Best(*_data) : next->items;
    }
    return _mode == eVersusMode::RIVALS ? PvPRivalsRewardData::Draw(PvPRivalsRewardData::Run).m_ItemList
                                        : PvPRewardData::Draw(_mode).m_ItemList;
}

void PanelMenuVersusModeObject::LoadCost() {
    VersusBout search;
    search.mode = _mode, search.event = _data;
    // In a sponsored event the player signs up instead of paying.
    const bool isFree = !_data || _data->bIsSelected || _data->IsSponsored();
    const ModeData* rules = isFree ? nullptr : _data->modeData.Get();
    bool isEntry = rules && IsDefined(rules->costType) && rules->costType != eCurrency::None && rules->cost > 0;
    Currency cost = isEntry ? Currency(rules->costType, rules->cost) : search.SearchCost(false);
    bool isOnHisWay = _mode == eVersusMode::RIVALS && PvPRivalProgressionData::Current().m_bPvpRivalSessionOn;
    const bool isPaid = cost.Valid() && !isOnHisWay;
    objCost->SetActive(isPaid);
    labelEnter->SetPlace({isPaid ? -40 : 0, 2});
    spriteCost->SetSprite(ItemLook::GetCurrencyIcon(cost.Type, true));
    labelCost->SetNumber(int(cost.Amount));
}

void PanelMenuVersusModeObject::ShowState(int opensAt, bool isRunning) {
    bool isLocked = AccountLevel::OfPlayer() < opensAt;
    textureBackground->SetGray(isLocked || !isRunning);
    for (auto& robot : textureRobots) robot->SetGray(isLocked || !isRunning);
    labelName->SetColor(Theme::GetColor(isLocked || !isRunning ? "dim" : "gold"));
    objLocked->SetActive(isLocked);
    labelLocked->SetText(Localize("k_EVENT_UNLOCKED_LEVEL", opensAt));
    buttonEnter->SetActive(isRunning && !isLocked);
}

bool PanelMenuVersusModeObject::IsNew() const {
    if (_data) return std::ranges::count(EventManager::Instance->GetNewEvents(eGameMode::PVP_EVENT), _data) > 0;
    return _mode == eVersusMode::SINGLE && PlayerProgressionData::Instance->m_PvPProgressionData->m_TagModeUnPlayed > 0;
}

// The text about fights against rivals. During an attack on a rival, it also explains why the other modes show weaker
// robots.
static std::string AboutRivals() {
    const PvPRivalProgressionData& run = PvPRivalProgressionData::Current();
    return run.m_bPvpRivalSessionOn ? Localize("k_VS_RIVAL_UNDER_WAY", run.HowFar())
                                    : Localize("k_VS_EVENT_RIVALS_DESC");
}

void PanelMenuVersusModeObject::LoadMode() {
    bool isRivals = _mode == eVersusMode::RIVALS;
    labelName->SetText(Localize(isRivals ? "k_VS_EVENT_RIVALS" : "k_VS_EVENT_1V1"));
    labelDesc->SetText(isRivals ? AboutRivals() : Localize("k_VS_EVENT_1V1_DESC"));
    const GameVariables& values = GameVariables::Instance();
    ShowState(isRivals ? values.m_PvP_Rivals_Config.LevelRequirement : 0, true);
    objTag->SetActive(false);
    objTimer->SetActive(false);
    if (isRivals && buttonEnter->IsActive()) RestartRoutine("DelayedUpdateEvent", DelayedUpdateTag());
    else StopRoutine("DelayedUpdateEvent");
}

Routine PanelMenuVersusModeObject::DelayedUpdateTag() {
    for (;; co_await Seconds(1)) {
        bool isAvenged = PvPRivalProgressionData::Revenges().empty();
        objTag->SetActive(!isAvenged || PvPRivalProgressionData::Current().HasIncome());
        labelTag->SetText(Localize(isAvenged ? "k_BUTTON_COLLECT" : "k_VS_REVENGE_ACTIVE"));
    }
}

void PanelMenuVersusModeObject::LoadEvent() {
    labelName->SetText(_data->league->name);
    const bool hasAll = _data->Status() == Status::Started && !_data->IsSponsored() &&
                        !_data->progressRewards().empty() && _data->AllProgressRewardsTaken();
    labelDesc->SetText(hasAll ? Localize("k_VS_STAT_NEXT_MILESTONE_COMPLETE") : _data->league->description);
    ShowState(_data->modeData ? _data->modeData->unlockLevel : 0, _data->Status() == Status::Started);
    objTag->SetActive(false);
    bool isOver = _data->Status() == Status::Completed;
    objTimer->SetActive(!isOver);
    if (isOver) StopRoutine("DelayedUpdateEvent");
    else RestartRoutine("DelayedUpdateEvent", DelayedUpdateEvent());
}

void PanelMenuVersusModeObject::DisableMode() {
    _data = {};
    StopRoutine("DelayedUpdateEvent");
    Object().SetActive(false);
}

// Each card shows its own record, so that the player can compare the modes.
void PanelMenuVersusModeObject::LoadRecord() {
    objRecord->SetActive(!_data || _data->Status() != Status::UpComing);
    VersusProgressDisplay now = VersusProgressDisplay::Now(_mode, _data.Get());
    const bool goesOn = _data && _data->Status() != Status::Completed;
    std::string factor = goesOn ? " [37E0D8]" + VersusProgressDisplay::Factor(now.record.streak, *_data) + "[-]" : "";
    labelStreak->SetText(std::to_string(now.record.streak) + factor);
    labelRecord->SetText(now.record.Fights());
    objScore->SetActive(bool(_data));
    objRecord->transform.SetLocalPosition({_data ? 0 : 75, -124, 0});
    if (_data) LoadScore(now.eventScore);
}

void PanelMenuVersusModeObject::LoadScore(double score) {
    const List<RwdData>& milestones = _data->progressRewards();
    auto next = std::ranges::find_if(milestones, [=](auto& reward) { return reward->Limit() > score; });
    const bool isOver = _data->Status() == Status::Completed;
    std::string limit = isOver || next == milestones.end() ? "" : FormatText(" / {0:n0}", (*next)->Limit());
    labelScore->SetText(FormatText("{0:n0}", std::floor(score)) + limit);
}

Routine PanelMenuVersusModeObject::DelayedUpdateEvent() {
    Status status = _data->Status();
    while (_data->league->timeRemaining > 0 && _data->Status() == status) {
        labelTimer->SetText(UIEvent::TimeLine(*_data));
        co_await Seconds(0.25f);
    }
    PanelMenuVersusEvents::OnVersusEventRefreshEvent(false);
}

void PanelMenuVersusModeObject::OnButton_Select() {
    if (_mode == eVersusMode::RIVALS) PanelMenuVersusEvents::OnVersusRivalsSelectEvent();
    else PanelMenuVersusEvents::OnVersusEventSelectEvent(_data);
}
void PanelMenuVersusModeObject::OnButton_Requirement() {
    PanelTooltipEvents::AttemptShowTooltip(
        objRequirement.Get(), 2, engine::Join(_data->modeData->GetRules(false, false), "\n"), 32, 400, 0.15f, 3);
}
void PanelMenuVersusModeObject::OnButton_Rewards() { PanelMenuVersusEvents::OnVersusEventRewardsEvent(_data); }
void PanelMenuVersusModeObject::OnButton_Leaderboard() {
    if (_data) PanelMenuVersusEvents::OnVersusEventLeaderboardEvent(_data);
    else PanelPopupFame::Open();
}

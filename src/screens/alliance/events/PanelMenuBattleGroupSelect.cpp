#include "screens/alliance/events/PanelMenuBattleGroupSelect.h"

#include <algorithm>
#include <cmath>

#include "alliance/economy/AllianceWallet.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/events/EventSetData.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "screens/alliance/MemberName.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/liveevents/PanelMenuEventsObject.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/squadselect/IdealRating.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelConnectingEvents.h"

// A map that a leader can choose for a battle group. If it isn't available, the card says why.
class PanelMenuMapSelectObject : public PanelMenuDifficultyObject {
public:
    void EnableMap(const EventData& event, int map, const std::string& price, bool canBePaid, Callback<int> select);

protected:
    // `locked` says why the button can't be pressed; empty if it can.
    void ShowButton(const std::string& text, const std::string& locked);
};

class PanelMenuBattleGroupSelectObject : public PanelMenuMapSelectObject {
public:
    void EnableGroup(const EventData& event, const BattleGroupData& group, eJoinRefusal refusal, bool isOwn,
                     Callback<int> select, Callback<int> spectate);

    HANDLER(OnButton_Spectate) { _spectate(); }

private:
    WIDGET(UILabel, labelBattlegroupIndex);
    WIDGET(UILabel, labelNumberUsers);
    WIDGET(UILabel, labelPoints);
    WIDGET(UIProgressBar, barExplored);
    WIDGET(UILabel, labelExploredPercentage);

    Callback<> _spectate;
};

LAYOUT_CLASS(PanelMenuMapSelectObject);
LAYOUT_CLASS(PanelMenuBattleGroupSelectObject);

void PanelMenuMapSelectObject::EnableMap(const EventData& event, int map, const std::string& price, bool canBePaid,
                                         Callback<int> select) {
    ShowMap(event, map);
    _callback = std::move(select);
    ShowButton(Localize("k_UI_CHOOSE"), canBePaid ? "" : Localize("k_BG_TOO_DEAR", price));
    int members = event.m_episodeData->GetDifficulty(map).m_RecommendedUserCount;
    labelPriceText->SetText(canBePaid ? Localize("k_BG_PRICE_FOR", price, members) : "");
    const double factor = static_cast<AllianceEventProgressionData&>(*event.m_PvEMode).NextMultiplier(map);
    labelPlaces->SetText(Localize("k_BG_FACTOR", FormatText("{0:0.##}", factor)));
}

void PanelMenuMapSelectObject::ShowButton(const std::string& text, const std::string& locked) {
    spriteShine->SetActive(false);
    objCompleted->SetActive(false);
    SetActive(spritePriceIcon, false);
    SetActive(labelReplayCount, false);
    buttonSelect->SetActive(locked.empty());
    labelSelect->SetText(text);
    objLocked->SetActive(!locked.empty());
    labelLocked->SetText(locked);
}

void PanelMenuBattleGroupSelectObject::EnableGroup(const EventData& event, const BattleGroupData& group,
                                                   eJoinRefusal refusal, bool isOwn, Callback<int> select,
                                                   Callback<int> spectate) {
    ShowMap(event, group.m_mapIndex);
    _callback = [select, id = group.id](int) { select(id); };
    _spectate = [spectate, id = group.id] { spectate(id); };
    bool isTooLate = refusal == eJoinRefusal::JoinedTooLate;
    std::string reason = refusal == eJoinRefusal::None ? ""
                         : isTooLate                   ? Localize("k_BG_REFUSED_JOINEDTOOLATE_INFO")
                                                       : Localize("k_BG_REFUSED_" + ToUpper(NameOf(refusal)));
    bool isCaptured = group.PercentageCompletion >= 100;
    ShowButton(Localize(!isOwn ? "k_BG_JOIN" : isCaptured ? "k_BG_LOOK" : "k_UI_EVENT_CONTINUE"), reason);
    spriteShine->SetActive(isOwn);
    labelBattlegroupIndex->SetText(Localize("k_BG_GROUP", group.id + 1));
    labelNumberUsers->SetText(FormatText("{0}/{1}", group.NumberUsers, group.MaxUsers));
    labelPoints->SetText(Localize("k_BG_POINTS", FormatText("{0:n0}", std::floor(group.TotalPoints))));
    barExplored->SetValue(group.PercentageCompletion / 100);
    labelExploredPercentage->SetText(
        Localize("k_BG_EXPLORED_FOR", int(group.PercentageCompletion),
                 event.m_episodeData->GetDifficulty(group.m_mapIndex).m_RecommendedUserCount));
}

class PanelMenuBattleGroupHistoryObject : public engine::UIView {
public:
    void EnableSet(const EventSetData& set);

protected:
    WIDGET(UILabel, labelSet);
    WIDGET(UILabel, labelBattlegroupCount);
    WIDGET(UILabel, labelPointsEarned);
    WIDGET(UILabel, labelPrestigeEarned);
    WIDGET(UILabel, labelUserCount);
    WIDGET(UILabel, labelPercentageCompletion);
};

LAYOUT_CLASS(PanelMenuBattleGroupHistoryObject);

void PanelMenuBattleGroupHistoryObject::EnableSet(const EventSetData& set) {
    Object().SetActive(true);
    labelSet->SetText(Localize("k_BG_SET", set.id + 1));
    labelBattlegroupCount->SetText(std::to_string(set.m_BattleGroupList.size()));
    labelPointsEarned->SetText(FormatText("{0:n0}", std::floor(set.Scoring.Points)));
    const int change = int(set.Scoring.Performance);  // how much the prestige of the next set changes
    labelPrestigeEarned->SetText(FormatText(change > 0 ? "+{0:n0}" : "{0:n0}", change));
    labelUserCount->SetText(std::to_string(set.Scoring.UserPointsContribution.size()));
    // The share that all groups together have captured, because the sum of their own shares could exceed 100.
    labelPercentageCompletion->SetText(FormatText("{0}%", int(set.Explored())));
}

LAYOUT_CLASS(PanelMenuBattleGroupSelect);

using View = PanelMenuBattleGroupSelect::eBattleGroupSelect;

// Tells the player why something isn't possible. `what` fills a gap in the text: a member's name, the missing money, or
// a number. `seconds` is the time after which the reason may be gone.
static void Refuse(const char* key, std::string_view reason, const std::string& what = "", std::int64_t seconds = 0) {
    PopupManager::Ask(
        "PanelPopupOk", "ok",
        {.title = Localize(key), .body = Localize("k_BG_REFUSED_" + ToUpper(reason) + "_INFO", what, seconds)});
}

AllianceEventProgressionData& PanelMenuBattleGroupSelect::Sets() const {
    return *AllianceEventProgressionData::Of(eventData);
}

void PanelMenuBattleGroupSelect::ShowBattleGroupSelect(Ptr<EventData> event) {
    bool isNew = std::exchange(eventData, event) != event;
    if (!Object().IsActive()) UISounds::Play("Levels");
    Object().SetActive(true);
    labelEvent->SetText(eventData->league->name);
    RestartRoutine("DelayedUpdateEventTimer", DelayedUpdateEventTimer());
    // A leader's plan is kept when other members change something, unless one of them has opened a new set of maps.
    bool isPlanning = state == View::SELECT_BATTLEGROUP_MAP || state == View::SELECT_BATTLEGROUP_SUMMARY;
    const EventSetData* set = Sets().ActiveEventSet();
    if (isPlanning && set && !QV_SignedIn::IsMatched(set->openedBy, QV_SignedIn::userName))
        Refuse("k_BG_NOT_OPENED", NameOf(eEventSetRefusal::RunsAlready), MemberName(set->openedBy));
    if (isNew || !isPlanning || set) Show(FirstView());
}

void PanelMenuBattleGroupSelect::ForgetPlan() {
    state = View::SELECT_BATTLEGROUP_COUNT;
    selectedMaps.clear();
}

void PanelMenuBattleGroupSelect::Refresh() {
    if (state == View::BATTLEGROUP_HISTORY) return;
    if (state == View::SELECT_BATTLEGROUP_JOIN && Sets().ActiveEventSet()) ShowBattleGroups();
    else ShowBattleGroupSelect(eventData);
}

View PanelMenuBattleGroupSelect::FirstView() const {
    return Sets().ActiveEventSet() ? View::SELECT_BATTLEGROUP_JOIN : View::SELECT_BATTLEGROUP_COUNT;
}

void PanelMenuBattleGroupSelect::Show(View view) {
    state = view;
    panelBattleGroupCountSelect->SetActive(view == View::SELECT_BATTLEGROUP_COUNT);
    SetActive(panelMapsSelect, view == View::SELECT_BATTLEGROUP_MAP);
    panelBattleGroupSummary->SetActive(view == View::SELECT_BATTLEGROUP_SUMMARY);
    SetActive(panelBattleGroupsSelect, view == View::SELECT_BATTLEGROUP_JOIN);
    SetActive(panelEventSetHistory, view == View::BATTLEGROUP_HISTORY);
    objNoHistory->SetActive(view == View::BATTLEGROUP_HISTORY && Sets().Sets().empty());
    objHistoryInfo->SetActive(view == View::BATTLEGROUP_HISTORY);
    // The history opens only from the first page, because going back from it leads there, and would drop the maps that
    // a leader has selected so far.
    buttonHistory->SetActive(view == FirstView());
    ShowStateTitle();
    ShowRole();
    ShowTreasury();
    if (view == View::SELECT_BATTLEGROUP_MAP) ShowFromBeginning(*panelMapsSelect, ShowMaps(), *gridMaps);
    if (view == View::SELECT_BATTLEGROUP_SUMMARY) ShowSummary();
    if (view == View::SELECT_BATTLEGROUP_JOIN) {
        ShowBattleGroups();
        ShowFromBeginning(*panelBattleGroupsSelect, Sets().ActiveEventSet()->m_BattleGroupList.size(),
                          *gridBattleGroups);
    }
    if (view == View::BATTLEGROUP_HISTORY) ShowHistory();
}

// After the last opponent of a set: what members can fight together until the next one.
static std::string WhatToFightMeanwhile(int set) {
    for (auto& event : EventManager::Instance->GetEvents(eGameMode::ALLIANCE_EVENT, QV_LeagueStatus::Started))
        if (event->m_episodeData && !event->IsAllianceEventSet() && event->LetsIn() &&
            !PanelMenuEventsObject::OnlyLooks(event))
            return Localize("k_BG_SET_DONE_OTHER", set, event->league->name);
    return Localize("k_BG_SET_DONE", set);
}

static bool IsAllCaptured(const EventSetData* set) { return set && set->Explored() >= 100; }

std::string PanelMenuBattleGroupSelect::TimeText() const {
    const EventSetData* set = Sets().ActiveEventSet();
    if (!set && eventData->league->IsEndless()) return "";
    const char* text = !set                         ? "k_UI_EVENT_ENDS"
                       : !IsAllCaptured(set)        ? "k_BG_SET_ENDS"
                       : Sets().HasTimeForNextSet() ? "k_BG_NEXT_SET_IN"
                                                    : "k_BG_PRIZES_IN";
    return Localize(text,
                    QVAsyncTimer::FormattedTime(set ? double(set->TimeRemaining()) : eventData->league->timeRemaining));
}

void PanelMenuBattleGroupSelect::ShowStateTitle() {
    int number = Sets().ActiveEventSet() ? Sets().ActiveEventSet()->id : Sets().NextSetId();
    labelStateTitle->SetText(state == View::BATTLEGROUP_HISTORY          ? Localize("k_BG_HISTORY")
                             : state == View::SELECT_BATTLEGROUP_SUMMARY ? Localize("k_BG_SUMMARY")
                             : state == View::SELECT_BATTLEGROUP_MAP
                                 ? Localize("k_BG_MAP_FOR", selectedMaps.size() + 1, selectedBattleGroupCount)
                             : Sets().HadLastSet()                    ? ""
                             : IsAllCaptured(Sets().ActiveEventSet()) ? WhatToFightMeanwhile(number + 1)
                                                                      : Localize("k_BG_SET", number + 1));
}

void PanelMenuBattleGroupSelect::ShowRole() {
    objLeader->SetActive(Sets().MayOpenSet());
    SetActive(labelEventSetNotStarted, !Sets().MayOpenSet());
    labelEventSetNotStarted->SetKey(Sets().HadLastSet() ? "k_BG_HAD_LAST_SET" : "k_ALLIANCE_EVENT_SET_NOT_STARTED");
}

bool PanelMenuBattleGroupSelect::GoBack() {
    if (state == FirstView()) return false;
    bool isLast = state == View::SELECT_BATTLEGROUP_SUMMARY;
    if (isLast) selectedMaps.clear();
    Show(isLast ? View::SELECT_BATTLEGROUP_MAP : FirstView());
    return true;
}

static void HaveReadOfSets(const EventData& event) {
    if (Ptr<QV_Clan> clan = QV_SignedIn::Clan())
        for (auto& activity : clan->activities->Activities())
            if (activity->activityType == ActivityType::CLAN_EVENT_START && activity->tag == event.LeagueID())
                activity->isRead = true;
}

Routine PanelMenuBattleGroupSelect::DelayedUpdateEventTimer() {
    for (;; co_await Seconds(1)) {
        const EventSetData* set = Sets().ActiveEventSet();
        if (set) HaveReadOfSets(*eventData);
        if (!set && state == View::SELECT_BATTLEGROUP_JOIN) Show(FirstView());
        ShowRole();
        ShowTreasury();
        if (state == View::SELECT_BATTLEGROUP_MAP) ShowMaps();
        ShowStateTitle();
        labelEventTimer->SetText(TimeText());
    }
}

static std::string MoneyName(eCurrency money) { return Localize("k_CURRENCY_" + ToUpper(NameOf(money))); }
static std::string PriceText(const std::vector<Currency>& costs) {
    std::vector<std::string> parts;
    for (const Currency& cost : costs) parts.push_back(FormatText("{0:n0} {1}", cost.Amount, MoneyName(cost.Type)));
    return parts.empty() ? Localize("k_BG_NO_PRICE") : engine::Join(parts, ", ");
}

static bool CanBePaid(const std::vector<Currency>& costs) {
    return AllianceWallet::GetInsufficientCurrency(costs) == eCurrency::None;
}

void PanelMenuBattleGroupSelect::ShowCosts() {
    for (std::size_t i = 0; i < labelCosts.size(); ++i) {
        bool isOffered = int(i) < Sets().MaxBattleGroups();
        SetActive(buttonCounts[i], isOffered), SetActive(labelCosts[i], isOffered);
        std::vector<Currency> least = AllianceEventProgressionData::GetCosting(std::vector<int>(i + 1, 0));
        labelCosts[i]->SetText(least.empty() ? PriceText(least) : Localize("k_BG_PRICE_FROM", PriceText(least)));
        labelCosts[i]->SetColor(Theme::GetColor(CanBePaid(least) ? "cyan" : "red"));
    }
    gridCounts->Reposition(), gridCosts->Reposition();
}

// Shows the money that the alliance has for sets of maps. While a leader chooses a map, shows how much this map may
// cost.
void PanelMenuBattleGroupSelect::ShowTreasury() {
    bool isPlanning = state <= View::SELECT_BATTLEGROUP_SUMMARY && Sets().MayOpenSet();
    bool isForGroup = state == View::SELECT_BATTLEGROUP_MAP;
    std::vector<Currency> held = AllianceEventProgressionData::GetCosting(std::vector<int>(labelCosts.size(), 0));
    for (Currency& money : held) money.Amount = float(AllianceWallet::Balance(money.Type));
    auto add = [&](const std::vector<Currency>& costs, float times) {
        for (const Currency& cost : costs)
            for (Currency& money : held) money.Amount += money.Type == cost.Type ? times * cost.Amount : 0;
    };
    if (isForGroup) {
        add(LeastCost(0), -1);
        add(AllianceEventProgressionData::GetGroupCost(int(selectedMaps.size()), 0), 1);
    }
    // An amount can be below 0 if other members have just spent some of the money.
    for (Currency& money : held) money.Amount = std::max(money.Amount, 0.0f);
    const bool hasMoney = std::ranges::any_of(held, [](const Currency& money) { return money.Amount > 0; });
    SetActive(labelTreasury, isPlanning && hasMoney);
    labelTreasury->SetText(Localize(isForGroup ? "k_BG_TREASURY_GROUP" : "k_BG_TREASURY", PriceText(held)));
    if (state == View::SELECT_BATTLEGROUP_COUNT) ShowCosts();
}

// The lowest price of the whole plan if the next battle group gets this map. The groups after it count with the easiest
// map.
std::vector<Currency> PanelMenuBattleGroupSelect::LeastCost(int map) const {
    std::vector<int> maps = selectedMaps;
    maps.push_back(map);
    maps.resize(std::size_t(selectedBattleGroupCount), 0);
    return AllianceEventProgressionData::GetCosting(maps);
}

void PanelMenuBattleGroupSelect::ChooseCount(int count) {
    const std::vector<Currency> least =
        AllianceEventProgressionData::GetCosting(std::vector<int>(std::size_t(count), 0));
    if (!CanBePaid(least))
        return Refuse("k_BG_NOT_OPENED", "TooPoor", MoneyName(AllianceWallet::GetInsufficientCurrency(least)));
    selectedBattleGroupCount = count;
    selectedMaps.clear();
    Show(View::SELECT_BATTLEGROUP_MAP);
}

std::size_t PanelMenuBattleGroupSelect::ShowMaps() {
    auto count = std::size_t(eventData->m_episodeData->GetValidDifficultyCount());
    int group = int(selectedMaps.size());
    ShowTiles(mapObjects, *gridMaps, count, [&](auto& card, std::size_t i) {
        card.EnableMap(*eventData, int(i), PriceText(AllianceEventProgressionData::GetGroupCost(group, int(i))),
                       CanBePaid(LeastCost(int(i))), {this, &PanelMenuBattleGroupSelect::ChooseMap});
    });
    return count;
}

void PanelMenuBattleGroupSelect::ChooseMap(int map) {
    UISounds::Play("Popup");
    selectedMaps.push_back(map);
    bool isComplete = int(selectedMaps.size()) == selectedBattleGroupCount;
    Show(isComplete ? View::SELECT_BATTLEGROUP_SUMMARY : View::SELECT_BATTLEGROUP_MAP);
}

void PanelMenuBattleGroupSelect::ShowSummary() {
    for (std::size_t i = 0; i < summaryDataList.size(); ++i) {
        bool isShown = i < selectedMaps.size();
        SetActive(summaryDataList[i], isShown);
        if (isShown)
            summaryDataList[i]->SetText(
                Localize("k_BG_GROUP_COST", i + 1,
                         eventData->m_episodeData->GetDifficulty(selectedMaps[i]).Name(selectedMaps[i]),
                         PriceText(AllianceEventProgressionData::GetGroupCost(int(i), selectedMaps[i]))));
    }
    gridSummary->Reposition();
    std::vector<Currency> total = AllianceEventProgressionData::GetCosting(selectedMaps);
    labelTotalCost->SetText(total.empty() ? Localize("k_BG_FREE") : Localize("k_BG_COST", PriceText(total)));
}

static Ptr<QV_ClanLock> LockOf(const EventData& event, int set) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return clan ? clan->locks->GetLock(EventSets::LockKey(event.LeagueID(), set)) : nullptr;
}

std::int64_t PanelMenuBattleGroupSelect::SecondsLocked() const {
    const Ptr<QV_ClanLock> lock = LockOf(*eventData, Sets().NextSetId());
    return std::max<std::int64_t>(1, lock ? lock->expiryTimeStamp - GameClock::Seconds() : 0);
}

std::string PanelMenuBattleGroupSelect::WhatHinders(eEventSetRefusal refusal) const {
    const EventSetData* set = Sets().ActiveEventSet();
    if (refusal == eEventSetRefusal::TooPoor)
        return MoneyName(
            AllianceWallet::GetInsufficientCurrency(AllianceEventProgressionData::GetCosting(selectedMaps)));
    const Ptr<QV_ClanLock> lock = LockOf(*eventData, Sets().NextSetId());
    if (refusal == eEventSetRefusal::Busy) return BusyMemberName(lock ? lock->userName() : "");
    return set ? MemberName(set->openedBy) : "";
}

void PanelMenuBattleGroupSelect::OnButton_Next() {
    PanelConnectingEvents::ShowWaiting();
    Sets().ActivateNewEventSet(
        selectedMaps, {this, [this](eEventSetRefusal refusal) {
                           PanelConnectingEvents::OnHideConnectEvent();
                           bool isTold = state == View::SELECT_BATTLEGROUP_JOIN;
                           if (refusal != eEventSetRefusal::None && !isTold)
                               Refuse("k_BG_NOT_OPENED", NameOf(refusal), WhatHinders(refusal), SecondsLocked());
                           using enum eEventSetRefusal;
                           const bool isLater = !Sets().ActiveEventSet() && (refusal == Failed || refusal == Busy);
                           if (refusal == TooPoor || refusal == Fought || isLater) return;
                           selectedMaps.clear();
                           Show(FirstView());
                           if (refusal == eEventSetRefusal::None) UISounds::Play("Fireworks");
                       }});
}

// Of the groups that the player may join, the hardest for which the player's team is strong enough, or else the
// easiest.
const BattleGroupData* PanelMenuBattleGroupSelect::GroupFor(int strength) const {
    const BattleGroupData* best = nullptr;
    auto suits = [&](const BattleGroupData& group) {
        float grown = Sets().OpponentMultiplier(group.m_mapIndex);
        return eventData->m_episodeData->GetIdealRating(group.m_mapIndex, grown) <= strength;
    };
    for (const BattleGroupData& group : Sets().ActiveEventSet()->m_BattleGroupList) {
        if (Sets().GetJoinRefusal(group.id) != eJoinRefusal::None) continue;
        if (!best || (group.m_mapIndex > best->m_mapIndex ? suits(group) : !suits(*best))) best = &group;
    }
    return best;
}

void PanelMenuBattleGroupSelect::ShowBattleGroups() {
    const EventSetData* set = Sets().ActiveEventSet();
    const BattleGroupData* own = Sets().CurrentBattleGroup();
    const BattleGroupData* main =
        own ? own : GroupFor(RatingToSend(eGameMode::ALLIANCE_EVENT, PlayerData::Instance->AllCharacters()));
    ShowTiles(battleGroupObjects, *gridBattleGroups, set->m_BattleGroupList.size(), [&](auto& card, std::size_t i) {
        const BattleGroupData& group = set->m_BattleGroupList[i];
        card.EnableGroup(*eventData, group, Sets().GetJoinRefusal(int(i)), own && own->id == group.id,
                         {this, &PanelMenuBattleGroupSelect::Join}, {this, [this](int shown) { OnSpectate(shown); }});
        card.ShowMain(main && main->id == group.id);
    });
}

void PanelMenuBattleGroupSelect::Join(int group) {
    auto enter = [this] {
        if (const BattleGroupData* own = Sets().CurrentBattleGroup()) OnEnterMap(own->m_mapIndex);
    };
    if (Sets().CurrentBattleGroup()) return enter();
    PanelConnectingEvents::ShowWaiting();
    Sets().JoinBattleGroup(group, {this, [this, enter](eJoinRefusal refusal) {
                                       PanelConnectingEvents::OnHideConnectEvent();
                                       if (refusal == eJoinRefusal::None) return enter();
                                       Show(FirstView());
                                       const bool isLast = refusal == eJoinRefusal::Full && !Sets().MayJoinGroup();
                                       Refuse("k_BG_NOT_JOINED", isLast ? "ALLFULL" : NameOf(refusal),
                                              std::to_string(eventData->m_episodeData->m_usersPerBattleGroup));
                                   }});
}

void PanelMenuBattleGroupSelect::ShowHistory() {
    std::vector<const EventSetData*> over;
    for (const EventSetData& set : Sets().Sets())
        if (!set.IsRunning()) over.insert(over.begin(), &set);
    ShowTiles(setObjects, *gridEventSets, over.size(), [&](auto& row, std::size_t i) { row.EnableSet(*over[i]); });
    objNoHistory->SetActive(over.empty());
    ShowFromBeginning(*panelEventSetHistory, over.size(), *gridEventSets);
}

void PanelMenuBattleGroupSelect::OnButton_History() { Show(View::BATTLEGROUP_HISTORY); }
void PanelMenuBattleGroupSelect::OnButton_AllianceRewards() { PanelPopupEventRewards::Open(eventData); }

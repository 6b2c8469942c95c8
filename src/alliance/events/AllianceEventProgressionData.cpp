#include "alliance/events/AllianceEventProgressionData.h"

#include <algorithm>

#include "alliance/AllianceMessage.h"
#include "alliance/UnsentResults.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/BattleGroupsCosting.h"
#include "player/items/Warehouse.h"
#include "progression/AllianceMaps.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeLists.h"
#include "progression/events/EventData.h"

Ptr<QV_Clan> AllianceEventProgressionData::OwnClan() {
    auto service = QV_AsyncMultiplayer::Instance;
    return service && service->isPlayerValid() ? service->Clan() : nullptr;
}
const std::string& AllianceEventProgressionData::Me() { return QV_AsyncMultiplayer::Instance->player->userName; }

AllianceEventProgressionData::AllianceEventProgressionData(EventData& event) : PvEProgressionData(event) {
    QV_Clan::OnSavedDataEvent.Add(this, [this](const QV_Clan&) {
        Follow();
        CountTakenMaps();
    });
    ClanMembership::OnClanMembersEvent.Add(this, &AllianceEventProgressionData::Follow);
    ClanMembership::OnPlayerLeftClanEvent.Add(this, [this](auto&) { Follow(); });
    ClanMembership::OnPlayerKickedEvent.Add(this, [this](auto&&...) { PayAfterRemoval(); });
    ClanMembership::OnClanDissolvedEvent.Add(this, [this](auto&) { PayAfterRemoval(); });
}
AllianceEventProgressionData::~AllianceEventProgressionData() { ExpireMark(); }

static Ptr<PvEProgressionData> MakeForEvent(EventData& event) { return Make<AllianceEventProgressionData>(event); }
[[maybe_unused]] static const bool makesRecords = (AllianceMaps::OfEvent = &MakeForEvent);

AllianceEventProgressionData* AllianceEventProgressionData::Of(const Ptr<EventData>& event) {
    return event ? dynamic_cast<AllianceEventProgressionData*>(event->m_PvEMode.Get()) : nullptr;
}

bool AllianceEventProgressionData::HasSets() const { return _eventData.IsAllianceEventSet(); }

bool AllianceEventProgressionData::IsOver() const { return HasSets() && !CurrentBattleGroup(); }

const std::vector<BattleMap>& AllianceEventProgressionData::Maps() const {
    if (const auto& episode = _eventData.m_episodeData; maps_.empty() && episode)
        for (int i = 0; episode->IsDifficultyValid(i); ++i) maps_.emplace_back(*episode, i);
    return maps_;
}

EventSets AllianceEventProgressionData::ReadSets(const QV_Clan& clan) const {
    EventSets sets = EventSets::Read(clan.savedData, _eventData.LeagueID(), Maps());
    for (EventSetData& set : sets.sets)
        for (BattleGroupData& group : set.m_BattleGroupList)
            for (BattleGroupNodeData& node : group.nodes)
                if (!clan.HasMember(node.activeUserName)) node.activeUserName.clear();
    return sets;
}

BattleGroupData* AllianceEventProgressionData::Group(EventSets& sets, int set, int group) const {
    for (EventSetData& one : sets.sets)
        if (one.id == set && !one.isSettled && group >= 0 && std::size_t(group) < one.m_BattleGroupList.size())
            return &one.m_BattleGroupList[std::size_t(group)];
    return nullptr;
}

void AllianceEventProgressionData::CountSets() {
    for (EventSetData& set : sets_.sets)
        if (!set.isSettled) set.Count(Maps());
}

void AllianceEventProgressionData::Follow() {
    auto clan = OwnClan();
    // Results for another alliance don't count for this one.
    if (std::string id = clan ? clan->id : ""; id != clanId_) {
        // If nobody is signed in, the player has only signed out, and is still a member.
        if (!clanId_.empty() && QV_SignedIn::isPlayerValid()) PayFormerAlliance(clanId_);
        clanId_ = id;
        blows_.clear(), heldKey_.clear(), playedSet_ = scoredSet_ = -1;
        if (clan) blows_ = UnsentResults::Read<std::vector<Blow>>(UnsentResults::Key(clanId_, _eventData.LeagueID()));
    }
    if (HasSets()) {
        sets_ = clan ? ReadSets(*clan) : EventSets();
        CountSets();
        // Must happen before the player's unsent results are added, which are lost if the alliance removes the player
        // now.
        NoteClaims();
        for (const Blow& blow : blows_)
            if (BattleGroupData* group = Group(sets_, blow.set, blow.group)) {
                if (!blow.node.empty()) group->nodes[std::size_t(blow.place)].Merge(blow.result);
                group->userStatsData[Me()].Merge(blow.own);
            }
        if (!blows_.empty()) CountSets();
        if (!sets_.sets.empty() && sets_.sets.back().GroupOf(Me()) >= 0) playedSet_ = sets_.sets.back().id;
        FollowMap();
        GiveRewards();
    } else {
        FollowTargets();
    }
    OnEventSetsChanged(_eventData);
    SendBlow();
}

std::int64_t AllianceEventProgressionData::SetSeconds() const {
    int usual = GameVariables::Instance().m_AllianceBGConstants.EventSetDurationInMinutes;
    return 60 * std::max(1, (*_eventData.extra)["setMinutes"].Int(usual));
}

int AllianceEventProgressionData::MaxBattleGroups() const {
    return _eventData.m_episodeData ? _eventData.m_episodeData->m_battleGroupCount : 1;
}

const EventSetData* AllianceEventProgressionData::ActiveEventSet() const {
    return !sets_.sets.empty() && sets_.sets.back().IsRunning() ? &sets_.sets.back() : nullptr;
}

const EventSetData* AllianceEventProgressionData::FindSet(int id) const {
    auto set = std::ranges::find(sets_.sets, id, &EventSetData::id);
    return set == sets_.sets.end() ? nullptr : &*set;
}

std::vector<Currency> AllianceEventProgressionData::GetCosting(const std::vector<int>& maps) {
    return Warehouse::Instance().m_AllianceBGMapsCosting->GetCosting(maps);
}
std::vector<Currency> AllianceEventProgressionData::GetGroupCost(int group, int map) {
    return Warehouse::Instance().m_AllianceBGMapsCosting->GetGroupCost(group, map);
}

bool AllianceEventProgressionData::HadLastSet() const { return !ActiveEventSet() && !HasTimeForNextSet(); }
bool AllianceEventProgressionData::HasTimeForNextSet() const {
    constexpr std::int64_t WorthIt = 30 * 60;  // seconds; shorter sets aren't opened, and all end with the event
    const EventSetData* set = ActiveEventSet();
    return _eventData.league->IsEndless() ||
           _eventData.league->endTimeStamp >= (set ? set->m_EndTimeStamp : GameClock::Seconds()) + WorthIt;
}

bool AllianceEventProgressionData::MayOpenSet() const {
    return HasSets() && !ActiveEventSet() && !HadLastSet() && AllianceWallet::MaySpend();
}

double AllianceEventProgressionData::NextMultiplier(int map) const {
    const Ptr<QV_Clan> clan = OwnClan();
    if (!clan || std::size_t(map) >= Maps().size()) return 1;
    return sets_.NextScoring(clan->profileScores->x13).GetDifficultyMultiplier(Maps()[std::size_t(map)].baseDifficulty);
}

void AllianceEventProgressionData::ActivateNewEventSet(const std::vector<int>& maps, Callback<eEventSetRefusal> done) {
    if (!AllianceWallet::MaySpend()) return done(eEventSetRefusal::NotLeader);
    if (ActiveEventSet()) return done(eEventSetRefusal::RunsAlready);
    if (maps.empty() || int(maps.size()) > MaxBattleGroups() || _eventData.Status() != QV_LeagueStatus::Started)
        return done(eEventSetRefusal::Failed);
    if (HadLastSet()) return done(eEventSetRefusal::TooLate);
    std::vector<Currency> costs = GetCosting(maps);
    if (AllianceWallet::GetInsufficientCurrency(costs) != eCurrency::None) return done(eEventSetRefusal::TooPoor);
    const AllianceBattleGroupsConstants& rules = GameVariables::Instance().m_AllianceBGConstants;
    ClanChange change;
    change.lock = EventSets::LockKey(_eventData.LeagueID(), NextSetId());
    change.seconds = rules.ActivateSetDurationInSeconds;
    change.change = {this, [this, maps](const QV_Clan& of, TextMap& data) {
                         EventSets sets = ReadSets(of);
                         if (!sets.sets.empty() && !sets.sets.back().IsOver()) return;
                         EventSetData next;
                         next.openedBy = Me();
                         next.m_StartTimeStamp = GameClock::Seconds();
                         const QV_League& league = *_eventData.league;
                         next.m_EndTimeStamp = next.m_StartTimeStamp + SetSeconds();
                         if (!league.IsEndless())
                             next.m_EndTimeStamp = std::min(next.m_EndTimeStamp, league.endTimeStamp);
                         for (int map : maps)
                             next.m_BattleGroupList.push_back({int(next.m_BattleGroupList.size()), map});
                         sets.Open(_eventData.LeagueID(), std::move(next), of.profileScores->x13, data);
                         if (!league.IsEndless())
                             EventSets::NoteEnd(league.id, league.endTimeStamp, of.savedData, data);
                     }};
    change.done = {
        this, [this, done, costs](ClanChange::Outcome outcome) {
            if (outcome != ClanChange::Lost && outcome != ClanChange::Failed)
                return done(ResultOfOpening(outcome, costs));
            AskService(GetClanSavedData::Own(), {this, [=, this](auto&) { done(ResultOfOpening(outcome, costs)); }});
        }};
    AllianceWallet::AttemptDebit(costs, std::move(change));
}

// Says why the player couldn't open a set; None if the player has opened it.
eEventSetRefusal AllianceEventProgressionData::ResultOfOpening(ClanChange::Outcome outcome,
                                                               const std::vector<Currency>& costs) {
    Follow();
    const EventSetData* set = ActiveEventSet();
    const bool isUnclear = outcome == ClanChange::Lost || outcome == ClanChange::Failed;
    if (outcome == ClanChange::Written || (isUnclear && set && set->openedBy == Me()))
        return TellOfNewSet(), eEventSetRefusal::None;
    if (outcome == ClanChange::Unneeded) return set ? eEventSetRefusal::RunsAlready : eEventSetRefusal::Fought;
    if (outcome == ClanChange::Taken) return eEventSetRefusal::Busy;
    const bool isTooPoor = AllianceWallet::GetInsufficientCurrency(costs) != eCurrency::None;
    return isTooPoor ? eEventSetRefusal::TooPoor : eEventSetRefusal::Failed;
}

// Posts only the beginning of a set. The service posts the end, because perhaps no member's game is running then.
void AllianceEventProgressionData::TellOfNewSet() const {
    if (sets_.sets.empty()) return;  // the player has left the alliance meanwhile
    const EventSetData& now = sets_.sets.back();
    AskService(
        PostClanActivity::Own(ActivityType::CLAN_EVENT_START,
                              Localize("k_ALLIANCE_EVENT_SET_STARTED", now.id + 1, QVAsyncTimer::ToldTime(SetSeconds()),
                                       now.m_BattleGroupList.size(), _eventData.league->name),
                              _eventData.LeagueID()));
}

void AllianceEventProgressionData::PostNewsOfFighter(eAllianceActivityCustomMessageState what, int group,
                                                     std::vector<std::string> place) const {
    if (!GameVariables::Instance().m_allianceData.ShowCustomActivites || sets_.sets.empty()) return;
    const std::string& league = _eventData.LeagueID();
    AllianceMessage message{what, league, {league, std::to_string(sets_.sets.back().id), std::to_string(group)}};
    message.fields.insert(message.fields.end(), place.begin(), place.end());
    message.Post();
}

const BattleGroupData* AllianceEventProgressionData::CurrentBattleGroup() const {
    const EventSetData* set = ActiveEventSet();
    int group = set && OwnClan() ? set->GroupOf(Me()) : -1;
    return group < 0 ? nullptr : &set->m_BattleGroupList[std::size_t(group)];
}

eJoinRefusal AllianceEventProgressionData::GetJoinRefusal(int group) const {
    const EventSetData* set = ActiveEventSet();
    if (!set || !OwnClan() || group < 0 || std::size_t(group) >= set->m_BattleGroupList.size())
        return eJoinRefusal::NoSet;
    int own = set->GroupOf(Me());
    if (own >= 0) return own == group ? eJoinRefusal::None : eJoinRefusal::OtherGroup;
    // The leader who has opened the set was there before it, even if both happened in the same second.
    if (QV_AsyncMultiplayer::Instance->player->clanJoinedTimeStamp >= set->m_StartTimeStamp && set->openedBy != Me())
        return eJoinRefusal::JoinedTooLate;
    const BattleGroupData& wanted = set->m_BattleGroupList[std::size_t(group)];
    if (wanted.PercentageCompletion >= 100) return eJoinRefusal::Captured;  // no opponent would be left
    return wanted.IsFull() ? eJoinRefusal::Full : eJoinRefusal::None;
}

bool AllianceEventProgressionData::MayJoinGroup() const {
    const EventSetData* set = ActiveEventSet();
    return set && !CurrentBattleGroup() && std::ranges::any_of(set->m_BattleGroupList, [this](auto& group) {
               return GetJoinRefusal(group.id) == eJoinRefusal::None;
           });
}

void AllianceEventProgressionData::JoinBattleGroup(int group, Callback<eJoinRefusal> done) {
    eJoinRefusal refusal = GetJoinRefusal(group);
    if (refusal != eJoinRefusal::None || CurrentBattleGroup()) return done(refusal);
    const std::string& league = _eventData.LeagueID();
    int set = ActiveEventSet()->id;
    ClanChange change;
    change.lock = fmt::format("{}:{}", EventSets::LockKey(league, set), group);
    change.seconds = GameVariables::Instance().m_AllianceBGConstants.DefaultLockDurationInSeconds;
    change.change = {this, [this, league, set, group](const QV_Clan& clan, TextMap& data) {
                         EventSets sets = ReadSets(clan);
                         const BattleGroupData* wanted = Group(sets, set, group);
                         if (wanted && !wanted->IsFull())
                             data[EventSets::StatsKey(league, set, group, Me())] =
                                 engine::PrintJson(UserStats{.Joined = GameClock::Seconds()});
                     }};
    change.done = {this, [this, group, done](ClanChange::Outcome outcome) {
                       Follow();
                       if (CurrentBattleGroup()) {
                           BeginMap();
                           RepairRobots();  // robots are still damaged if the player got no reward for the previous set
                       }
                       if (outcome == ClanChange::Written)
                           PostNewsOfFighter(eAllianceActivityCustomMessageState::JOINED_BATTLE_GROUP, group);
                       done(outcome == ClanChange::Written    ? eJoinRefusal::None
                            : outcome == ClanChange::Unneeded ? eJoinRefusal::Full
                                                              : eJoinRefusal::Failed);
                   }};
    QV_AsyncClanData::Instance->Change(std::move(change));
}

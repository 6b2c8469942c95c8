#include <algorithm>

#include "alliance/AllianceSeason.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/QuestCallbackManager.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventRewards.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

void Add(std::vector<RewardItem>& total, const RewardItem& item) {
    auto known = std::ranges::find_if(total, [&](auto& other) { return other.Equals(item); });
    if (known == total.end()) total.push_back(item);
    else known->m_quantity += item.m_quantity;
}

// Adds this percentage of the reward's items, without those that are drawn by chance. Percentages are seldom exact, but
// a seventh of 6300 must be 900.
void AddShare(std::vector<RewardItem>& total, const Reward& reward, double percent) {
    constexpr double Inexact = 0.01;
    for (RewardItem item : reward.m_ItemList) {
        item.m_quantity = int(item.m_quantity * percent / 100 + Inexact);
        if (item.IsCertain() && item.m_quantity > 0) Add(total, item);
    }
}

}  // namespace

SetRewards SetRewards::Of(const EventSetData& set, const EpisodeData& episode) {
    SetRewards all;
    for (const BattleGroupData& group : set.m_BattleGroupList) {
        if (group.NumberUsers == 0 || !episode.IsDifficultyValid(group.m_mapIndex)) continue;
        const EpisodeDifficulty& map = episode.GetDifficulty(group.m_mapIndex);
        const double explored = group.PercentageCompletion;
        AddShare(all.explored, map.m_percentageCompletionReward, explored);
        if (explored >= 100) AddShare(all.completed, map.m_completionReward, 100);
        if (group.IsConquered) AddShare(all.conquered, map.m_conquerorReward, explored);
    }
    return all;
}

SetRewards SetRewards::AtMost(EventSetData set, const EpisodeData& episode) {
    for (BattleGroupData& group : set.m_BattleGroupList) {
        group.NumberUsers = std::max(group.NumberUsers, 1);
        group.PercentageCompletion = 100;
        group.IsConquered = true;
    }
    return Of(set, episode);
}

std::vector<RewardItem> SetRewards::All() const {
    std::vector<RewardItem> all;
    for (auto* part : {&explored, &completed, &conquered})
        for (const RewardItem& item : *part) Add(all, item);
    return all;
}

static std::string WhoIsPaid(const AllianceEventProgressionData& record, const EventSetData& set) {
    if (record.HasScoredIn(set))
        return Localize("k_BG_CAPTURED_INFO", QVAsyncTimer::ToldTime(std::int64_t(set.TimeRemaining())));
    const bool mayStill = record.MayJoinGroup() || (record.CurrentBattleGroup() && !record.IsMapTaken());
    return Localize(mayStill ? "k_UI_EVENT_TAKE_PART" : "k_BG_PAYS_OTHERS");
}

EventPrizes SetRewards::List(const Ptr<EventData>& event) {
    const auto* record = AllianceEventProgressionData::Of(event);
    const EventSetData* set = record ? record->ActiveEventSet() : nullptr;
    if (!set) return {};
    const SetRewards now = Of(*set, *event->m_episodeData);
    EventPrizes prizes;
    auto add = [&](const std::string& title, const std::vector<RewardItem>& items) {
        if (!items.empty()) prizes.push_back({.title = title, .items = items});
    };
    add(Localize("k_BG_EXPLORED", int(set->Explored())), now.explored);
    add(Localize("k_BG_REWARD_COMPLETED"), now.completed);
    add(Localize("k_BG_REWARD_CONQUERED"), now.conquered);
    if (!prizes.empty()) prizes.front().note = WhoIsPaid(*record, *set);
    return prizes;
}

// The most that a member can win on the maps that the alliance plays now. While no set runs, the hardest map counts.
std::vector<RewardItem> AllianceEventProgressionData::BestRewards() const {
    const EpisodeData& episode = *_eventData.m_episodeData;
    if (const EventSetData* set = ActiveEventSet()) return SetRewards::AtMost(*set, episode).All();
    EventSetData hardest;
    hardest.m_BattleGroupList.emplace_back().m_mapIndex = episode.GetValidDifficultyCount() - 1;
    return SetRewards::AtMost(hardest, episode).All();
}

std::string AllianceEventProgressionData::ClaimKey(int set) const {
    return fmt::format("{}:{}", EventSets::LockKey(_eventData.LeagueID(), set), clanId_);
}

std::string AllianceEventProgressionData::MapKey(int set, int group) const {
    return fmt::format("{}:map{}", ClaimKey(set), group);
}

void AllianceEventProgressionData::ClaimReward(const EventSetData& set) {
    scoredSet_ = set.id;
    AllianceSeason::TakePart(_eventData);
    const std::string& league = _eventData.LeagueID();
    EventRewards& owed = *_eventData.CurrentRewards;
    if (owed.HasReward(ClaimKey(set.id))) return;
    owed.Add({ClaimKey(set.id), league, set.m_EndTimeStamp, std::to_string(set.id)});
    if (int group = set.GroupOf(Me()); group >= 0) owed.Add({MapKey(set.id, group), league, set.m_EndTimeStamp});
}

void AllianceEventProgressionData::CountTakenMaps() {
    for (const EventSetData& set : sets_.sets)
        for (const BattleGroupData& group : set.m_BattleGroupList) {
            if (group.PercentageCompletion < 100) continue;
            if (!_eventData.CurrentRewards->ConsumeReward(MapKey(set.id, group.id))) continue;
            QuestCallbackManager::Instance().m_onEpisodeComplete(Mode());
            AllianceSeason::CountMapOnPage();
            SaveProgress();
        }
}

const EventSetData* AllianceEventProgressionData::SetToPay(const EventRewardInfo& claim) const {
    const EventSetData* set = FindSet(ParseInt(claim.extra, -1));
    return set && set->IsOver() && claim.key == ClaimKey(set->id) ? set : nullptr;
}

// The alliance's record may not include the player's last fight yet. That is why `scoredSet_` counts, too.
bool AllianceEventProgressionData::HasScoredIn(const EventSetData& set) const {
    return set.id == scoredSet_ || set.Scoring.UserPointsContribution.Find(Me());
}

// Other members may have fought on while this game wasn't listening. So the set is read once more after its end, before
// the rewards are calculated.
void AllianceEventProgressionData::GiveRewards() {
    auto isDue = [this](auto& claim) { return SetToPay(claim) || IsForgotten(claim); };
    if (isCounting_ || std::ranges::none_of(_eventData.CurrentRewards->Rewards, isDue)) return;
    isCounting_ = true;
    AskService(GetClanSavedData::Own(), {this, [this](auto& now) {
                                             isCounting_ = false;
                                             if (now) GiveAllDue();
                                         }});
}

void AllianceEventProgressionData::GiveAllDue() {
    const std::vector<EventRewardInfo> owed = _eventData.CurrentRewards->Rewards;
    for (const EventRewardInfo& claim : owed)
        if (const EventSetData* set = SetToPay(claim)) GiveReward(*set, claim.key);
        else if (IsForgotten(claim)) PayLastKnown(claim);
}

bool AllianceEventProgressionData::IsForgotten(const EventRewardInfo& claim) const {
    int set = ParseInt(claim.extra, -1);
    return !claim.soFar.empty() && claim.key == ClaimKey(set) && !FindSet(set);
}

void AllianceEventProgressionData::NoteClaims() {
    for (EventRewardInfo& claim : _eventData.CurrentRewards->Rewards)
        if (const EventSetData* set = FindSet(ParseInt(claim.extra, -1)); set && claim.key == ClaimKey(set->id))
            claim.soFar = engine::PrintJson(set->m_BattleGroupList);
}

// The player can't learn how the set has ended. So its maps count as the player last saw them.
void AllianceEventProgressionData::PayLastKnown(const EventRewardInfo& claim) {
    if (auto groups = engine::FromJson<std::vector<BattleGroupData>>(claim.soFar))
        GiveReward({.id = ParseInt(claim.extra), .m_BattleGroupList = *groups}, claim.key);
}
void AllianceEventProgressionData::PayFormerAlliance(const std::string& clan) {
    const std::vector<EventRewardInfo> owed = _eventData.CurrentRewards->Rewards;
    for (const EventRewardInfo& claim : owed)
        if (claim.key.ends_with(":" + clan)) PayLastKnown(claim);
}

// Gives the rewards of former alliances. The player may have been removed from one while the game was closed, or the
// alliance may be gone.
void AllianceEventProgressionData::PayAfterRemoval() {
    if (!QV_SignedIn::isPlayerValid()) return;
    const Ptr<QV_ClansLeft>& left = QV_SignedIn::Player()->clansLeftData;
    const std::vector<EventRewardInfo> owed = _eventData.CurrentRewards->Rewards;
    for (const EventRewardInfo& claim : owed)
        if (const std::string clan = claim.key.substr(claim.key.rfind(':') + 1);
            clan != QV_SignedIn::ClanId() ||
            (left && left->ClanLeftTimestamp(clan) >= claim.expiryTimestamp - SetSeconds()))
            PayFormerAlliance(clan);
}

void AllianceEventProgressionData::GiveReward(const EventSetData& set, const std::string& claim) {
    if (!_eventData.CurrentRewards->ConsumeReward(claim)) return;
    // If the player is in a battle group, the robots are already fighting on the next map.
    if (!CurrentBattleGroup()) RepairRobots();
    SetRewards rewards = SetRewards::Of(set, *_eventData.m_episodeData);
    int minutes = GameVariables::Instance().m_allianceData.m_InboxRewardExpiryTimeInMin;
    std::int64_t since = std::max(GameClock::Seconds(), _eventData.league->endTimeStamp);
    std::int64_t end = minutes > 0 ? (since + minutes * 60) * 1000 : 0;
    auto send = [&](const std::vector<RewardItem>& items, const char* id, const std::string& text) {
        RewardAnalyser::AddRewardToInbox(items, Localize(text + "_TITLE", _eventData.league->name, set.id + 1),
                                         Localize(text, int(set.Explored())), claim + id, end);
    };
    send(rewards.explored, "CMR", "k_AE_SET_EXPLORED");
    send(rewards.completed, "EXR", "k_AE_SET_COMPLETED");
    send(rewards.conquered, "CQR", "k_AE_SET_CONQUERED");
    const bool isTold = lastEndTold > 0 && lastEndTold == set.m_EndTimeStamp;
    if (!rewards.All().empty() && !isTold)
        PanelNotificationEvents::AddSettled(Localize("k_DD_INBOXREWARD", _eventData.league->name));
    SaveProgress();
}

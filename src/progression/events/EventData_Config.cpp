// Reads an event's settings, which the developers write into a league of the online service. A key that is missing or
// invalid leaves its field as it is, and the others are still read. Numbers and flags may also be text, with "1" for
// true, because leagues have both.
#include <variant>

#include "core/MatchTypes.h"
#include "core/VersusMode.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/records/GroupConfig.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RwdData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/FeaturedCharacters.h"
#include "progression/events/ModeData.h"
#include "progression/events/RewardEligibility.h"
#include "progression/quests/Quest.h"

namespace {

struct PlanKey {
    const char* name;
    std::variant<std::string EventData::*, int EventData::*, double EventData::*, bool EventData::*> field;
};
const PlanKey planKeys[] = {{"category", &EventData::category},
                            {"priority", &EventData::priority},
                            {"teamSelect", &EventData::m_isTeamSelect},
                            {"HealReviveDisabled", &EventData::m_isHealReviveDisabled},
                            {"featuredHeadlinerOffer", &EventData::featuredHeadlinerOffer},
                            {"missionData", &EventData::missionData},
                            {"face", &EventData::face},
                            {"nodeLinkData", &EventData::nodeLinkData},
                            {"isSponsored", &EventData::m_bSponsored},
                            {"isEndlessEvent", &EventData::IsEndlessEvent}};
const PlanKey missionKeys[] = {{"minCR", &EventData::minCR},
                               {"maxDeltaScore", &EventData::maxDeltaScore},
                               {"milestone_rewards_event_end", &EventData::milestoneRewardsEventEnd}};
const PlanKey extraKeys[] = {{"canReplaySameDifficulty", &EventData::CanReplay},
                             {"EnableDifficultyScaling", &EventData::EnableDifficultyScaling},
                             {"sequentialDifficulty", &EventData::SequentialDifficulty},
                             {"teamSlots", &EventData::ConfigSlotCount}};

void ReadPlanValue(const Json& value, std::string& field) { field = value.Text(field); }
void ReadPlanValue(const Json& value, int& field) { field = value.Int(field); }
void ReadPlanValue(const Json& value, double& field) { field = value.Double(field); }
void ReadPlanValue(const Json& value, bool& field) {
    if (std::string text = value.Text(); !text.empty()) field = text == "1" || ParseBool(text);
}

template <std::size_t N>
void ReadPlanKeys(const PlanKey (&keys)[N], const Json& plan, EventData& event) {
    for (const PlanKey& key : keys)
        if (const Json& value = plan[key.name])
            std::visit([&](auto field) { ReadPlanValue(value, event.*field); }, key.field);
}

// The keys for the names of the leaderboards and for their rewards.
struct BoardKeys {
    EventBoard board;
    const char *oldTag, *tag, *oldRewards, *rewards;
};
const BoardKeys boardKeys[] = {
    {EventBoard::Ranked, "milestone_lb_tag", "ranked_lb_tag", "milestone", "rankRewards"},
    {EventBoard::Alliance, nullptr, "alliance_lb_tag", "alliance", "allianceRewards"},
    {EventBoard::Progress, nullptr, "progress_lb_tag", "progress", "progressRewards"},
    {EventBoard::General, nullptr, "general_lb_tag", "general", "generalRewards"},
    {EventBoard::Fight, nullptr, "fight_lb_tag", nullptr, "fightRewards"},
};

template <class Config>
std::vector<Config> ReadConfigs(const Json& blocks) {
    return {blocks.Items().begin(), blocks.Items().end()};
}

}  // namespace

void EventData::CopyFrom(Ptr<QV_League> newer) {
    league = std::move(newer);
    if (league->customConfigs.empty()) return;
    ReadPlan(*league->customConfigs.front().data);
    if (int level = league->eligiblityConfigs.empty() ? 0 : league->eligiblityConfigs.front()["value"].Int()) {
        if (!modeData) modeData = Make<ModeData>();
        modeData->unlockLevel = std::max(modeData->unlockLevel, level);
    }
    for (const QV_RewardConfig& block : league->rewardConfigs) ReadRewards(*block.data);
    // Must happen before the rewards of other groups are removed, because groups may fight together.
    if (coopTargets) coopTargets->FindPlaces();
    ResolveBoards();
    SplitRwdBasedOnGroup(group.empty() ? GetGroupForEvent() : group);
    if (const PlayerData* player = PlayerData::Instance)
        OverrideRewardsForPvE_SelectEvent(*player->m_PlayerTeamSystem, GachaType::MAX);
    Quest::Refresh(*this);
}

void EventData::ReadPlan(const Json& plan) {
    if (auto* known = EnumTableOf(mode).Find(plan["mode"].Text())) mode = eGameMode(known->value);
    std::string subMode = plan["subMode"].Text();
    if (IsAgainstPlayer(mode)) objective = ParseEnum(subMode, objective);
    if (mode == eGameMode::QUEST) objQuestMode = ParseEnum(subMode, objQuestMode);
    if (mode == eGameMode::PVE_EVENT) pveModeObjective = ParseEnum(subMode, pveModeObjective);
    if (mode == eGameMode::ALLIANCE_EVENT && plan["subMode"])
        pveModeObjective = ParseEnum(subMode, ePvEEventMode::NONE);
    category.clear();  // the league may have no category any more
    ReadPlanKeys(planKeys, plan, *this);
    if (plan["featuredCharater"].IsObject()) featuredCharacter = Make<FeaturedCharacters>(plan["featuredCharater"]);
    if (const Json& entry = plan["modeData"]; entry.IsObject()) {
        bool discounted = modeData && modeData->IsDiscounted;
        modeData = Make<ModeData>(entry);
        modeData->IsDiscounted = discounted;
        if (!rewardEligibility) rewardEligibility = Make<RewardEligibility>();
        rewardEligibility->Load(entry["rewardEligibility"]);
    }
    if (plan["groups"].IsList()) groupConfigs = ReadConfigs<GroupConfig>(plan["groups"]);
    else missionGroups = plan["groups"].Text(missionGroups);
    if (plan["minScoresConfig"]) minScoreConfigs = ReadConfigs<MinScoresConfig>(plan["minScoresConfig"]);
    if (!plan["missionData"]) return;  // the keys below only count together with this one
    ReadPlanKeys(missionKeys, plan, *this);
    // For a player who has joined the event, the leaderboard's lowest score stays as it was at that time.
    const bool isOwn = bIsSelected && !minScoreConfigs.empty();
    if (minScoreForLB < 1 && !isOwn) minScoreForLB = plan["minScoreForLB"].Double(minScoreForLB);
    for (const BoardKeys& keys : boardKeys) {
        std::string& tag = Role(keys.board).lb_tag;
        if (keys.oldTag) tag = plan[keys.oldTag].Text(tag);
        tag = plan[keys.tag].Text(tag);
    }
    const Json& collection = plan["missionDataCollection"];
    if (!collection.Items().empty()) missionDataCollection.clear();
    for (const Json& set : collection.Items())
        missionDataCollection.push_back({set["missionData"].Text(), set["group"].Text()});
    // Built only once, so that the player's damage stays.
    if (!plan["cooperativeTargets"].Items().empty() && !coopTargets)
        coopTargets = Make<CooperativeTargets>(*this, plan["cooperativeTargets"]);
    if (const Json& duel = plan["allianceRivalData"]; duel.IsObject()) {
        if (!allianceRivalData) allianceRivalData = Make<AllianceRivalData>();
        allianceRivalData->Read(duel);
    }
    if (plan["extra"].IsObject()) extra = std::make_shared<const Json>(plan["extra"]);
    ReadExtra();
}

void EventData::ReadExtra() {
    const Json& settings = *extra;
    EnableDifficultyScaling = false;  // unless `extra` sets it
    ReadPlanKeys(extraKeys, settings, *this);
    m_TagPlayerCount = settings["tagPlayerCount"].Int(2);
    auto readCost = [&settings](const char* type, eCurrency& currency, const char* amount, int& price) {
        if (const Json& named = settings[type]) currency = ParseEnum(named.Text(), eCurrency::Cash);
        if (const Json& named = settings[amount]) price = named.Int(-1);  // below 0: the usual price
    };
    readCost("findCostType", m_findCostType, "findCostAmt", m_findCostAmt);
    readCost("rematchCostType", m_rematchCostType, "rematchCostAmt", m_rematchCostAmt);
    m_VsThresholdsList = ReadConfigs<VsThresholdData>(settings["VSThresholdConfigs"]);
    const VsThresholdData* own = ConfigFor(m_VsThresholdsList, PlayerScores());
    m_VsThresholdData = own ? Make<VsThresholdData>(*own) : Make<VsThresholdData>(settings);
}

// Adds money by the effort: most for the last goal and for the first place, least for the first goal and for single
// fights. Opponents that many players take down together are worth more than a single fight. A better place never gets
// less money.
static void RaisePrizes(const List<RwdData>& rewards, EventBoard board) {
    using namespace PrizeMinutes;
    const bool isGoal = board == EventBoard::Progress, isFight = board == EventBoard::Fight;
    for (auto& reward : rewards) {
        const bool isFirst = reward == rewards.front(), isLast = reward == rewards.back();
        const bool isBest = isGoal ? isLast : !isFight && isFirst, isShared = !reward->coop_id.empty();
        const bool isSmall = (isFight && !isShared) || (isGoal && isFirst);
        AddCashFor(reward->rewards, isBest ? OfEvent : isSmall ? Small : OfSession);
    }
    for (std::size_t place = rewards.size(); !isGoal && !isFight && place-- > 1;)
        AddMoneyOf(rewards[place]->rewards, rewards[place - 1]->rewards);
}

void EventData::ReadRewards(const Json& block) {
    for (const BoardKeys& keys : boardKeys) {
        const Json& table = keys.oldRewards && block[keys.oldRewards] ? block[keys.oldRewards] : block[keys.rewards];
        if (!table) continue;
        if (table.Items().empty()) return;
        List<RwdData>& rewards = Role(keys.board).rewards;
        rewards.clear();
        for (const Json& entry : table.Items()) rewards.push_back(Make<RwdData>(entry));
        RaisePrizes(rewards, keys.board);
        if (keys.board == EventBoard::Progress) SetupProgress();
        return;
    }
}

void EventData::ResolveBoards() {
    for (EventBoardRole& role : boards) {
        if (role.rewards.empty() && &role != &Role(EventBoard::Fight)) continue;
        if (auto board = GetLeaderboardWith_lb_tag(role.lb_tag)) role.lb_id = board->id;
    }
    if (std::string& ranked = Role(EventBoard::Ranked).lb_id; ranked.empty())
        if (auto board = GetLeaderboardWith_lb_tag("alliance")) ranked = board->id;
}

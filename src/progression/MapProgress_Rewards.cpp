#include <algorithm>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "fight/match/FightForm.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/BeltBonus.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "player/items/Warehouse.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"

void MapProgress::Give(const Reward& reward, float multiplier) {
    RewardAnalyser::ProcessRewardList(reward.m_ItemList, multiplier);
}

void MapProgress::Tell(const Reward& reward, std::string title, const char* info, const char* more) {
    TellText(reward, std::move(title), Localize(info) + (more ? " " + Localize(more) : ""));
}

void MapProgress::TellText(const Reward& reward, std::string title, const std::string& text) {
    std::vector<RewardItem> items;
    for (const RewardItem& item : reward.m_ItemList)
        if (item.IsCertain() && item.m_quantity > 0) items.push_back(item);
    if (!items.empty()) RewardAnalyser::CacheRewards(eGameMode::MAX, std::move(title), text, items);
}

static const NodeFight* FoughtAt(const EpisodeNode& node) {
    std::size_t fight = std::size_t(std::max(0, MapPosition::Current().m_currentFightIndex));
    return fight < node.m_nodeFightList.size() ? node.m_nodeFightList[fight].Get() : nullptr;
}

// Whether fights at this node count for belts, and for streaks outside the story.
static bool IsRanked(const EpisodeNode& node, eGameMode mode) {
    const bool isShared = mode != eGameMode::STORY_MODE && node.m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
    return isShared || node.m_nodeType == eNodeType::FIGHT_REWARD || node.m_nodeType == eNodeType::CHOICE_NODE;
}

static const BELT_BONUS_CONFIG& BeltRules(eGameMode mode) {
    const GameVariables& rules = GameVariables::Instance();
    return mode == eGameMode::STORY_MODE ? rules.StoryModeBeltBonusConfig : rules.PvEBeltBonusConfig;
}

void MapProgress::WinBelt() {
    const EpisodeNode& node = *GetCurrentNode();
    const bool isStory = Mode() == eGameMode::STORY_MODE;
    const NodeFight* fight = IsRanked(node, Mode()) ? FoughtAt(node) : nullptr;
    PlayerData* player = PlayerData::Instance;
    if (!player || !fight || !FightForm::GetFightTitle(fight->m_fightType)) return;
    const BELT_BONUS_CONFIG& belt = BeltRules(Mode());
    (isStory ? player->m_bWorldChampionshipBeltWon : player->m_bEventBeltWon) = true;
    player->m_activeBeltBonusList->Win(Mode(), belt.Multiplier, belt.ActiveDuration);
}

int MapProgress::TargetDifficulty() const {
    auto episode = GetCurrentEpisode();
    int index = m_currentDifficultyIndex;
    if (!episode || !episode->IsDifficultyValid(index)) return -1;
    return Number(episode->GetDifficulty(index).GetTargetDifficulty(eDifficulty(index)));
}

RewardItem MapProgress::ShardsOfWin(int difficulty) const {
    if (difficulty < 0) difficulty = Mode() == eGameMode::STORY_MODE ? m_currentDifficultyIndex : TargetDifficulty();
    int shards = Gacha::GetFightRewardShards(Mode(), eDifficulty(difficulty));
    return {eItemCategory::GACHA_SHARDS, Number(Gacha::GetGachaType(Mode())), -1, shards};
}

int MapProgress::PaidShards(int difficulty) const {
    return takenPart_.PaidIfWon().Of({ShardsOfWin(difficulty)})[0].m_quantity;
}

void MapProgress::HandleNodeReward() {
    const EpisodeNode& node = *GetCurrentNode();
    if (node.m_nodeType == eNodeType::REWARD_ONLY || node.m_nodeType == eNodeType::EMPTY_NODE) {
        Give(node.m_nodeReward);
        if (node.m_nodeType == eNodeType::REWARD_ONLY)
            Tell(node.m_nodeReward, Localize("k_PATH_REWARD"), "k_UI_NODE_REWARD_INFO");
    }
    if (!node.HasFight()) return;
    if (Mode() == eGameMode::STORY_MODE || IsRanked(node, Mode())) {
        Streaks streaks = GetStreaks();
        streaks.highestWins = std::max(streaks.highestWins, ++streaks.wins);
        streaks.losses = 0;
    }
    PlayerData* player = PlayerData::Instance;
    const NodeFight* won = FoughtAt(node);
    takenPart_ = won ? PartLeft(*won) : PartTaken();
    if (player) player->m_PlayerInventory->m_ItemsInventory->AddGachaShards(Gacha::GetGachaType(Mode()), PaidShards());
    if (!won) return;
    const PartTaken paid = takenPart_.PaidIfWon();
    Give(Reward(paid.Of(won->m_reward.m_ItemList)), GetActiveBeltMultiplier());
    if (player && player->m_activeBeltBonusList->HasValidBelt(Mode()))
        Give(Reward(paid.Of(won->m_beltBonusReward.m_ItemList)));
}

void MapProgress::PayForDamage(PartTaken part) {
    const NodeFight* lost = FoughtAt(*GetCurrentNode());
    if (!lost || part.after <= part.before) return;
    const Reward reward(PrizeOf(*lost, part));
    Give(reward);
    Tell(reward, Localize("k_AE_TARGET_HURT"), "k_AE_TARGET_HURT_INFO");
}

int MapProgress::NodeOf(const NodeFight& fight) const {
    auto episode = GetCurrentEpisode();
    if (!episode || !episode->IsDifficultyValid(m_currentDifficultyIndex)) return -1;
    const auto& nodes = episode->GetDifficulty(m_currentDifficultyIndex).Nodes;
    auto offers = [&](auto& node) {
        return std::ranges::count(node->m_nodeFightList, &fight, &Ptr<NodeFight>::Get) > 0;
    };
    auto found = std::ranges::find_if(nodes, offers);
    return found == nodes.end() ? -1 : int(found - nodes.begin());
}

float MapProgress::GetActiveBeltMultiplier() const {
    const PlayerData* player = PlayerData::Instance;
    return player ? player->m_activeBeltBonusList->GetMultiplier(Mode()) : 1;
}

void MapProgress::HandleRewardBoxRewards(int node, const DifficultyProgressionData& difficulty) {
    auto boxes = difficulty.GetRewardBoxItems(node + 1, *GetCurrentEpisode());
    std::vector<RewardItem> contents;
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        auto tier = eRewardBoxTier(boxes[i].m_subType1);
        auto inside = Warehouse::Instance().MyRewardBoxData->GetRewardOfTier(tier, boxes[i].m_quantity);
        for (RewardItem& item : inside) item.m_probability = 1;
        ReplaceSpareDrops(inside);
        RewardAnalyser::ProcessRewardList(inside);
        MapEvents::OnBoxOpened(*this, tier, int(i), inside);
        contents.insert(contents.end(), inside.begin(), inside.end());
    }
    if (!contents.empty()) RewardAnalyser::CacheBoxes(Localize("k_POP_REWARDS_BOX_TITLE"), contents, boxes);
}

static bool IsForBelt(const NodeFight& fight, eGameMode mode) {
    return (mode == eGameMode::STORY_MODE || mode == eGameMode::PVE_EVENT || mode == eGameMode::ALLIANCE_EVENT) &&
           BeltRules(mode).ActiveDuration > 0 && FightForm::GetFightTitle(fight.m_fightType);
}

static void DropNothings(std::vector<RewardItem>& prize) {
    std::erase_if(prize, [](auto& item) { return item.m_quantity < 1; });
}

static std::vector<RewardItem> PrizeWithoutBelt(const MapProgress& map, const NodeFight& fight, PartTaken part,
                                                int difficulty = -1) {
    std::vector<RewardItem> prize = fight.m_reward.CertainItems();
    if (RewardItem shards = map.ShardsOfWin(difficulty); shards.m_quantity > 0) prize.push_back(shards);
    return part.Of(std::move(prize));
}

static std::vector<RewardItem> MoreByBelt(const MapProgress& map, const NodeFight& fight, PartTaken part) {
    const float bonus = IsForBelt(fight, map.Mode()) ? BeltRules(map.Mode()).Multiplier : map.GetActiveBeltMultiplier();
    std::vector<RewardItem> more = part.Of(fight.m_reward.CertainItems());
    for (RewardItem& item : more) item.m_quantity = int(float(item.m_quantity) * bonus) - item.m_quantity;
    return more;
}

static std::vector<RewardItem> OwnPrizeOfBelt(const MapProgress& map, const NodeFight& fight, PartTaken part) {
    const PlayerData* player = PlayerData::Instance;
    bool hasBelt = player && (IsForBelt(fight, map.Mode()) || player->m_activeBeltBonusList->HasValidBelt(map.Mode()));
    return hasBelt ? part.Of(fight.m_beltBonusReward.CertainItems()) : std::vector<RewardItem>();
}

std::vector<RewardItem> MapProgress::PrizeOf(const NodeFight& fight, PartTaken part) const {
    std::vector<RewardItem> prize = PrizeWithoutBelt(*this, fight, part);
    const std::vector<RewardItem> more = MoreByBelt(*this, fight, part);
    for (std::size_t i = 0; i < more.size(); ++i) prize[i].m_quantity += more[i].m_quantity;
    DropNothings(prize);
    return prize;
}

PrizeParts MapProgress::PrizeInParts(const NodeFight& fight, PartTaken part, int difficulty) const {
    PrizeParts parts{PrizeWithoutBelt(*this, fight, part, difficulty), MoreByBelt(*this, fight, part)};
    std::ranges::copy(OwnPrizeOfBelt(*this, fight, part), std::back_inserter(parts.ofBelt));
    DropNothings(parts.own), DropNothings(parts.ofBelt);
    auto isXp = [](auto& item) { return item.m_ItemCategory == eItemCategory::XP; };
    std::ranges::copy_if(parts.ofBelt, std::back_inserter(parts.own), isXp);
    std::erase_if(parts.ofBelt, isXp);
    return parts;
}

std::vector<RewardItem> MapProgress::PrizeWithBelt(const NodeFight& fight) const {
    std::vector<RewardItem> prize = PrizeOf(fight);
    std::ranges::copy(OwnPrizeOfBelt(*this, fight, PartLeft(fight)), std::back_inserter(prize));
    DropNothings(prize);
    return prize;
}

#include "progression/EpisodeProgressionData.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Random.h"
#include "fight/match/FightForm.h"
#include "player/AccountLevel.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardTables.h"
#include "player/items/Warehouse.h"
#include "progression/EpisodeData.h"

namespace {

bool IsFight(eNodeType type) { return type == eNodeType::FIGHT_REWARD || type == eNodeType::CHOICE_NODE; }

NodeFight* FightAt(const EpisodeData& episode, int difficulty, int node, int fight) {
    EpisodeNode* at = episode.GetNode(difficulty, node);
    bool there = at && fight >= 0 && std::size_t(fight) < at->m_nodeFightList.size();
    return there ? at->m_nodeFightList[std::size_t(fight)].Get() : nullptr;
}

RewardItem EmptyNodesReward(int difficulty) {
    eCurrency currency = eCurrency::Cash;
    int quantity = 10;
    for (const EmptyNodeReward& reward : GameVariables::Instance().m_EmptyNodeRewardCollection) {
        if (reward.m_difficulty != eDifficulty(difficulty)) continue;
        currency = reward.m_currecyType;
        // Rounded up to a multiple of 5.
        quantity = (Random::Game.Range(reward.m_minCount, reward.m_maxCount + 1) + 4) / 5 * 5;
        break;
    }
    return {eItemCategory::CURRENCY, Number(currency), 0, quantity};
}

// Fills a reward from a table. A reward that the map itself sets stays. One from a table changes with the player's
// level.
void FillFrom(Reward& reward, const RewardList& list) {
    const int level = AccountLevel::OfPlayer();
    if (!reward.m_ItemList.empty() && (reward.level == 0 || reward.level == level)) return;
    reward.m_ItemList.clear();
    reward.level = level;
    for (RewardItem item : list.GetRewardItemList()) {
        item.m_probability = 1;
        reward.AddRewardToList(item);
    }
}

// Calls `use` with the rewards that the mode's table has for the player's level.
template <class F>
void WithTable(eGameMode mode, int difficulty, F use) {
    const Warehouse& tables = Warehouse::Instance();
    if (mode == eGameMode::PVE_EVENT) {
        if (auto row = tables.MyPvEEvntRewardData->ForCurrentLevel().Of(difficulty))
            use(row->Of(ePvERewardTypes::FIGHT_REWARD), row->Of(ePvERewardTypes::QUEST_NODE_REWARD),
                row->Of(ePvERewardTypes::BELT_BONUS_REWARD));
    } else if (mode == eGameMode::ALLIANCE_EVENT) {
        if (auto row = tables.MyAllianceEventRewardData->ForCurrentLevel().Of(difficulty))
            use(row->Of(eAllianceRewardTypes::FIGHT_REWARD), row->Of(eAllianceRewardTypes::QUEST_NODE_REWARD),
                row->Of(eAllianceRewardTypes::BELT_BONUS_REWARD));
    } else if (mode == eGameMode::STORY_MODE) {
        if (auto row = tables.MyStoryModeRewardData->ForCurrentLevel().Of(difficulty))
            use(row->Of(eRewardTypes::FIGHT_REWARD), row->Of(eRewardTypes::QUEST_NODE_REWARD),
                row->Of(eRewardTypes::BELT_BONUS_REWARD));
    }
}

// The default story, whose index is -1, sets its rewards itself.
bool UsesTables(eGameMode mode, int storyIndex) { return mode != eGameMode::STORY_MODE || storyIndex >= 0; }

void FillPrizes(EpisodeData& episode, int difficulty, int node, eGameMode mode, int storyIndex) {
    EpisodeNode* at = episode.GetNode(difficulty, node);
    if (!at || !UsesTables(mode, storyIndex)) return;
    if (at->m_nodeType == eNodeType::REWARD_ONLY)
        return WithTable(mode, difficulty, [&](auto&, const RewardList& forNode, auto&) {
            FillFrom(at->m_nodeReward, forNode);
            AddCashFor(at->m_nodeReward.m_ItemList, PrizeMinutes::Small);
        });
    if (!IsFight(at->m_nodeType)) return;
    at->m_nodeReward.m_ItemList.clear();
    int target = Number(episode.GetDifficulty(difficulty).GetTargetDifficulty(eDifficulty(difficulty)));
    for (auto& fight : at->m_nodeFightList) {
        WithTable(mode, mode == eGameMode::STORY_MODE ? difficulty : target,
                  [&](const RewardList& forFight, auto&, auto&) { FillFrom(fight->m_reward, forFight); });
        ReplaceSpareDrops(fight->m_reward.m_ItemList);
        WithTable(mode, difficulty,
                  [&](auto&, auto&, const RewardList& forBelt) { FillFrom(fight->m_beltBonusReward, forBelt); });
    }
}

}  // namespace

void FightSaveData::CalculateOpponentStats(const NodeFight& fight, float multiplier) {
    m_opponentDataList.clear();
    multiplier = FightForm::GrowthIn(fight.m_fightType, multiplier);
    for (const auto& opponent : fight.m_opponentList) {
        opponent->m_scaledStatMultiplier = opponent->m_statMultiplier * multiplier;
        opponent->InitDetails();
        m_opponentDataList.emplace_back(*opponent, opponent->m_health);
    }
}

void FightSaveData::ResetOpponentData(const EpisodeData& episode, int difficulty, int node, int fight,
                                      float multiplierOverride) {
    const NodeFight* offered = FightAt(episode, difficulty, node, fight);
    float growth =
        offered && multiplierOverride > 0 ? FightForm::GrowthIn(offered->m_fightType, multiplierOverride) : 1;
    for (std::size_t i = 0; offered && i < std::min(m_opponentDataList.size(), offered->m_opponentList.size()); ++i) {
        OpponentSaveData& saved = m_opponentDataList[i];
        saved.m_scaledStatMultiplier = saved.m_statMultiplier * growth;
        OpponentData fresh = *offered->m_opponentList[i];
        fresh.m_characterDetails.Reset();
        fresh.m_scaledStatMultiplier = saved.m_scaledStatMultiplier;
        if (saved.m_OverrideType == eOpponentOverride::NONE) {
            fresh.m_eName = saved.m_charIndex, fresh.m_eRarityType = saved.m_rarity;
            fresh.m_rank = saved.m_rank, fresh.m_level = saved.m_level;
            fresh.m_OverDrivelevel = saved.m_OverDrivelevel;
        }
        fresh.InitDetails();
        saved.m_health = fresh.m_health;
    }
}

std::string FightSaveData::Pack() const { return TextRecord::Pack(*this, "9;"); }
void FightSaveData::Load(std::string_view text) { TextRecord::Load(text, *this, "9;"); }
void FightSaveData::Saved(TextRecord::Fields& text) {
    int unused = 0;
    bool isForAll = m_fight && m_fight->isForAll;
    text(m_opponentDataList, unused, isForAll);
    if (text.reads && m_fight) m_fight->isForAll = isForAll;
}

void NodeProgressionData::InitFromSO(EpisodeData& episode, int difficulty, int node, eGameMode mode, int storyIndex) {
    m_fightDataList.clear();
    EpisodeNode* at = episode.GetNode(difficulty, node);
    if (!at) return;
    FillPrizes(episode, difficulty, node, mode, storyIndex);
    if (IsFight(at->m_nodeType) || (at->m_nodeType == eNodeType::ALLIANCE_COOP_NODE && storyIndex < 0)) {
        for (std::size_t i = 0; i < at->m_nodeFightList.size(); ++i) {
            FightSaveData& fight = m_fightDataList.emplace_back();
            fight.m_fight = at->m_nodeFightList[i];
            if (mode == eGameMode::STORY_MODE) fight.CalculateOpponentStats(*at->m_nodeFightList[i]);
        }
    } else if (at->m_nodeType == eNodeType::REWARD_ONLY && UsesTables(mode, storyIndex)) {
        at->m_nodeFightList.clear();
    } else if (at->m_nodeType == eNodeType::EMPTY_NODE) {
        at->m_nodeFightList.clear();
        if (at->m_nodeReward.m_ItemList.empty()) at->m_nodeReward.AddRewardToList(EmptyNodesReward(difficulty));
    }
}

void NodeProgressionData::CalculateOpponentStats(const EpisodeNode& node, float multiplier) {
    for (std::size_t i = 0; i < std::min(m_fightDataList.size(), node.m_nodeFightList.size()); ++i)
        m_fightDataList[i].CalculateOpponentStats(*node.m_nodeFightList[i], multiplier);
}

void NodeProgressionData::ResetOpponentData(const EpisodeData& episode, int difficulty, int node,
                                            float multiplierOverride) {
    for (std::size_t i = 0; i < m_fightDataList.size(); ++i)
        m_fightDataList[i].ResetOpponentData(episode, difficulty, node, int(i), multiplierOverride);
}

std::string NodeProgressionData::Pack() const {
    TextRecord::Part fights, choice;
    for (const FightSaveData& fight : m_fightDataList) fights += fight.Pack() + "0;";
    if (m_userChosenEnhancement.IsValid()) choice = TextRecord::Pack(m_userChosenEnhancement, "x;");
    return TextRecord::Pack(*this, "00;", fights, choice);
}
void NodeProgressionData::Saved(TextRecord::Fields& text, TextRecord::Part& fights, TextRecord::Part& choice) {
    text(m_id, m_status, fights, choice);
}
void NodeProgressionData::Load(std::string_view text) {
    TextRecord::Part fights, choice;
    TextRecord::Load(text, *this, "00;", fights, choice);
    std::size_t index = 0;
    TextRecord::ForEachPiece(fights, "0;", [&](std::string_view piece) {
        if (index < m_fightDataList.size()) m_fightDataList[index++].Load(piece);
    });
    // An unreadable value must not count as 0.
    EnhancementData chosen{.value = -1, .playerType = eEnhancementPlayer(-1)};
    TextRecord::Load(choice, chosen, "x;");
    if (chosen.IsValid() && chosen.value >= 0 && Number(chosen.playerType) >= 0) m_userChosenEnhancement = chosen;
}

int NodeProgressionData::GetNodeId(std::string_view text) { return ParseInt(text.substr(0, text.find("00;")), -1); }

// The nodes where a branching map begins. Other maps begin at their first node.
static std::vector<int> StartsOf(const EpisodeData& episode, int difficulty) {
    std::vector<int> starts;
    const auto& nodes = episode.GetDifficulty(difficulty).Nodes;
    for (std::size_t i = 0; episode.m_IsBranchNode && i < nodes.size(); ++i)
        if (nodes[i]->m_eBranchNodeType == eBranchNodeType::START_NODE) starts.push_back(int(i));
    return starts.empty() ? std::vector<int>{0} : starts;
}

void DifficultyProgressionData::InitFromSO(EpisodeData& episode, int difficulty, eGameMode mode, int storyIndex) {
    m_nodes.clear();
    starts_ = StartsOf(episode, difficulty);
    for (std::size_t i = 0; i < episode.GetDifficulty(difficulty).Nodes.size(); ++i) {
        NodeProgressionData& node = m_nodes.emplace_back();
        node.m_id = int(i);
        node.m_status = StatusAtFirst(int(i));
        node.InitFromSO(episode, difficulty, int(i), mode, storyIndex);
    }
}

eStatus DifficultyProgressionData::StatusAtFirst(int node) const {
    return std::ranges::count(starts_, node) ? eStatus::ACTIVE : eStatus::LOCKED;
}

NodeProgressionData* DifficultyProgressionData::GetNode(int index) {
    return index >= 0 && index < NodesCount() ? &m_nodes[std::size_t(index)] : nullptr;
}

void DifficultyProgressionData::UpdateCurrentPath(int id) { m_CurrentTraversingPath += std::to_string(id) + "67;"; }

void DifficultyProgressionData::UpdateTraversedNode() {
    if (std::ranges::count(m_TraversedNodePathsStr, m_CurrentTraversingPath) == 0)
        m_TraversedNodePathsStr.push_back(m_CurrentTraversingPath);
}

void DifficultyProgressionData::CountRun() {
    ++m_replayIterationIndex;
    m_opponentMultiplier = 0;
}

void DifficultyProgressionData::AddNodesCaptured(std::string_view path) {
    for (int id : GetNodeListFromString(path))
        if (std::ranges::count(m_CapturedNodes, id) == 0) m_CapturedNodes.push_back(id);
}

int DifficultyProgressionData::NodesWon() const {
    std::vector<int> under = GetNodeListFromString(m_CurrentTraversingPath);
    std::erase_if(under, [this](int id) { return std::ranges::count(m_CapturedNodes, id) > 0; });
    return NodesCaptured() + int(under.size());
}

FightCount DifficultyProgressionData::CountFights(const EpisodeDifficulty& map) const {
    int won = 0, ahead = 0;
    for (std::size_t i = 0; i < std::min(m_nodes.size(), map.Nodes.size()); ++i) {
        eStatus status = m_nodes[i].m_status;
        won += status == eStatus::COMPLETED && map.Nodes[i]->HasFight();
        if (status == eStatus::UNLOCKED || status == eStatus::ACTIVE)
            ahead = std::max(ahead, map.GetFightsFrom(int(i)).most);
    }
    bool isOneWay = std::ranges::any_of(map.Nodes, [](auto& node) { return !node->m_childrenID.empty(); });
    return {won, !isOneWay ? map.GetTotalFights() : won > 0 ? won + ahead : map.GetFightsFrom(0).most};
}

std::vector<RewardItem> DifficultyProgressionData::GetRewardBoxItems(int nodeIndex, const EpisodeData& episode) const {
    std::vector<RewardItem> boxes;
    if (!episode.IsDifficultyValid(m_id)) return boxes;
    const std::vector<int> path = GetNodeListFromString(m_CurrentTraversingPath);
    const auto& nodes = episode.GetDifficulty(m_id).Nodes;
    for (int i = 0; i < int(nodes.size()); ++i) {
        bool passed = episode.m_IsBranchNode ? std::ranges::count(path, i) > 0 : i < nodeIndex;
        if (!passed || nodes[std::size_t(i)]->m_nodeType != eNodeType::REWARD_BOX) continue;
        for (const RewardItem& item : nodes[std::size_t(i)]->m_nodeReward.m_ItemList)
            if (item.m_ItemCategory == eItemCategory::REWARD_BOX) boxes.push_back(item);
    }
    return boxes;
}
int DifficultyProgressionData::GetRewardBoxCount(int nodeIndex, const EpisodeData& episode) const {
    return int(GetRewardBoxItems(nodeIndex, episode).size());
}

std::vector<int> DifficultyProgressionData::GetNodeListFromString(std::string_view path) {
    std::vector<int> ids;
    TextRecord::ForEachPiece(path, "67;", [&](std::string_view piece) {
        if (int id = ParseInt(piece, -1); id >= 0) ids.push_back(id);
    });
    return ids;
}

std::vector<int> DifficultyProgressionData::GetTraversedPathNodeList() const {
    std::vector<int> ids;
    for (const std::string& path : m_TraversedNodePathsStr)
        for (int id : GetNodeListFromString(path)) ids.push_back(id);
    return ids;
}

void DifficultyProgressionData::UpdateStatusInvalidNodes(const std::vector<int>& nodes) {
    for (int id : nodes)
        if (NodeProgressionData* node = GetNode(id)) node->m_status = eStatus::INVALID;
}

void DifficultyProgressionData::ResetOpponentData(const EpisodeData& episode, int difficulty,
                                                  float multiplierOverride) {
    for (std::size_t i = 0; i < m_nodes.size(); ++i) {
        m_nodes[i].ResetUserEnhancementChosen();
        m_nodes[i].ResetOpponentData(episode, difficulty, int(i), multiplierOverride);
    }
}

void DifficultyProgressionData::ResetDifficultyProgression() {
    for (std::size_t i = 0; i < m_nodes.size(); ++i) {
        m_nodes[i].m_status = StatusAtFirst(int(i));
        m_nodes[i].ResetUserEnhancementChosen();
    }
    if (m_status == eStatus::ACTIVE) m_status = eStatus::UNLOCKED;
}

std::string DifficultyProgressionData::Pack(int currentNode) const {
    if (m_nodes.empty()) return {};
    TextRecord::Part nodes, path = m_CurrentTraversingPath, paths = engine::Join(m_TraversedNodePathsStr, "77;"),
                            captured;
    if (currentNode >= 0 && currentNode < NodesCount()) nodes = "v3" + m_nodes[std::size_t(currentNode)].Pack() + "5;";
    for (int node : m_CapturedNodes) captured += std::to_string(node) + "67;";
    return TextRecord::Pack(*this, "55;", nodes, path, paths, captured);
}
void DifficultyProgressionData::Saved(TextRecord::Fields& text, TextRecord::Part& nodes, TextRecord::Part& path,
                                      TextRecord::Part& paths, TextRecord::Part& captured) {
    text(m_id, m_status, nodes, m_replayIterationIndex, path, paths, captured, m_Completion100RwdGiven,
         m_opponentMultiplier);
}

void DifficultyProgressionData::Load(std::string_view text, int difficulty, const EpisodeData& episode,
                                     bool isCurrent) {
    if (text.empty()) return;
    TextRecord::Part nodes, path, paths, captured;
    TextRecord::Load(text, *this, "55;", nodes, path, paths, captured);
    m_CurrentTraversingPath = path;
    if (m_opponentMultiplier > 0) ResetOpponentData(episode, difficulty, m_opponentMultiplier);
    LoadNodes(nodes, episode, isCurrent);
    if (episode.m_IsBranchNode && !m_CurrentTraversingPath.empty()) RestorePath(difficulty, episode);
    m_TraversedNodePathsStr.clear();
    if (!paths.empty()) m_TraversedNodePathsStr = engine::Split(paths, "77;");
    m_CapturedNodes = GetNodeListFromString(captured);
}

// Only the current node is saved. On a map without branches, all nodes before it have been passed. A text without "v3"
// has every node.
void DifficultyProgressionData::LoadNodes(std::string_view text, const EpisodeData& episode, bool isCurrent) {
    if (text.find("v3") == text.npos) {
        std::size_t index = 0;
        TextRecord::ForEachPiece(text, "5;", [&](std::string_view piece) {
            if (index < m_nodes.size()) m_nodes[index++].Load(piece);
        });
        return;
    }
    if (!isCurrent) return;
    text.remove_prefix(text.find("v3") + 2);
    std::string_view current = text.substr(0, text.find("5;"));
    int id = NodeProgressionData::GetNodeId(current);
    for (NodeProgressionData& node : m_nodes) {
        if (node.m_id == id) return node.Load(current);
        if (node.m_id < id && !episode.m_IsBranchNode) node.m_status = eStatus::COMPLETED;
    }
}

void DifficultyProgressionData::RestorePath(int difficulty, const EpisodeData& episode) {
    const EpisodeDifficulty& map = episode.GetDifficulty(difficulty);
    std::vector<int> path = GetNodeListFromString(m_CurrentTraversingPath);
    std::erase_if(path, [this](int id) { return !GetNode(id); });
    if (path.empty()) return;
    for (std::size_t i = 0; i < path.size(); ++i) {
        GetNode(path[i])->m_status = eStatus::COMPLETED;
        if (i + 1 < path.size()) UpdateStatusInvalidNodes(map.GetInvalidChildren(path[i], path[i + 1]));
    }
    const EpisodeNode* last = map.GetNode(path.back());
    if (!last) return;
    auto chosen = std::ranges::find_if(last->m_childrenID, [this](int child) {
        return GetNode(child) && GetNode(child)->m_status >= eStatus::ACTIVE &&
               GetNode(child)->m_status != eStatus::INVALID;
    });
    if (chosen != last->m_childrenID.end())
        return UpdateStatusInvalidNodes(map.GetInvalidChildren(path.back(), *chosen));
    for (int child : last->m_childrenID)
        if (NodeProgressionData* node = GetNode(child)) node->m_status = eStatus::UNLOCKED;
}

void EpisodeProgressionData::InitFromSO(EpisodeData& episode, eGameMode mode, int storyIndex) {
    m_currentDifficulty = eDifficulty::EASY;
    m_difficultyProgressionData.clear();
    for (int i = 0; i < int(episode.m_difficulty.size()); ++i) {
        if (!episode.IsDifficultyValid(i) && (mode == eGameMode::PVE_EVENT || storyIndex >= 0)) continue;
        DifficultyProgressionData& difficulty = m_difficultyProgressionData.emplace_back();
        difficulty.m_id = i;
        difficulty.m_status = i == 0 ? eStatus::UNLOCKED : eStatus::LOCKED;
        difficulty.InitFromSO(episode, i, mode, storyIndex);
    }
}

void EpisodeProgressionData::FollowLevel(EpisodeData& episode, eGameMode mode, int storyIndex) {
    const bool isOfTour = mode == eGameMode::STORY_MODE && storyIndex >= 0;
    for (int i = 0; i < int(episode.m_difficulty.size()); ++i) {
        EpisodeDifficulty& map = episode.GetDifficulty(i);
        if (isOfTour)
            for (Reward* reward : {&map.m_difficultyReward, &map.m_completionReward})
                ReplaceSpareDrops(reward->m_ItemList);
        for (int node = 0; node < int(map.Nodes.size()); ++node) FillPrizes(episode, i, node, mode, storyIndex);
    }
}

DifficultyProgressionData* EpisodeProgressionData::GetDifficulty(int index) {
    bool there = index >= 0 && std::size_t(index) < m_difficultyProgressionData.size();
    return there ? &m_difficultyProgressionData[std::size_t(index)] : nullptr;
}

bool EpisodeProgressionData::HasMap() const {
    return std::ranges::any_of(m_difficultyProgressionData, &DifficultyProgressionData::NodesCount);
}

bool EpisodeProgressionData::WasFinished() const {
    return std::ranges::any_of(m_difficultyProgressionData, &DifficultyProgressionData::WasFinished);
}

float EpisodeProgressionData::GetProgressTotal() const {
    int won = 0, all = 0;
    for (const DifficultyProgressionData& difficulty : m_difficultyProgressionData)
        won += difficulty.NodesWon(), all += difficulty.NodesCount();
    return all ? float(won) / float(all) : 0;
}

bool EpisodeProgressionData::IsAllNodesCaptured() const {
    return std::ranges::all_of(m_difficultyProgressionData, &DifficultyProgressionData::IsAllNodesCaptured);
}

// Finds the difficulty and node to save for an episode. If the player has left the episode half-way for another one,
// that is the node that was paid for.
static void FindOwnPlace(const std::vector<DifficultyProgressionData>& maps, int& difficulty, int& node) {
    for (std::size_t i = 0; i < maps.size(); ++i) {
        auto paid = std::ranges::find(maps[i].m_nodes, eStatus::ACTIVE, &NodeProgressionData::m_status);
        if (!maps[i].IsBegun() || paid == maps[i].m_nodes.end()) continue;
        difficulty = int(i), node = paid->m_id;
        return;
    }
    if (maps.empty()) return;
    difficulty = std::clamp(difficulty, 0, int(maps.size()) - 1);
    const DifficultyProgressionData& map = maps[std::size_t(difficulty)];
    auto isOpen = [](const NodeProgressionData& at) {
        return at.m_status == eStatus::UNLOCKED || at.m_status == eStatus::ACTIVE;
    };
    const bool isThere = std::size_t(node) < map.m_nodes.size();
    if (isThere ? isOpen(map.m_nodes[std::size_t(node)]) : map.m_CurrentTraversingPath.empty()) return;
    if (auto open = std::ranges::find_if(map.m_nodes, isOpen); open != map.m_nodes.end()) node = open->m_id;
}

std::string EpisodeProgressionData::Pack(int difficulty, eGameMode mode, int currentNode) const {
    if (m_status < eStatus::UNLOCKED) return fmt::format("{}11;{}11;", m_id, Number(m_status));
    TextRecord::Part difficulties;
    bool onlyCurrent = mode == eGameMode::STORY_MODE || mode == eGameMode::PVP_RIVAL;
    if (mode == eGameMode::STORY_MODE) FindOwnPlace(m_difficultyProgressionData, difficulty, currentNode);
    for (int i = 0; i < int(m_difficultyProgressionData.size()); ++i)
        if (!onlyCurrent || i == difficulty)
            difficulties += m_difficultyProgressionData[std::size_t(i)].Pack(currentNode) + "1;";
    // Other difficulties are saved only if there is progress to keep, and without a current node.
    for (int i = 0; onlyCurrent && i < int(m_difficultyProgressionData.size()); ++i)
        if (const auto& other = m_difficultyProgressionData[std::size_t(i)];
            i != difficulty && !other.m_nodes.empty() &&
            (other.WasFinished() || other.m_opponentMultiplier > 0 || !other.m_CurrentTraversingPath.empty()))
            difficulties += other.Pack(-1) + "1;";
    return TextRecord::Pack(*this, "11;", difficulty, difficulties);
}
void EpisodeProgressionData::Saved(TextRecord::Fields& text, int& difficulty, TextRecord::Part& difficulties) {
    text(m_id, m_status, difficulty, difficulties);
}

void EpisodeProgressionData::Load(std::string_view text, eGameMode mode, int storyIndex, const EpisodeData& episode) {
    TextRecord::Part difficulties;
    int current = Number(m_currentDifficulty);
    TextRecord::Load(text, *this, "11;", current, difficulties);
    m_currentDifficulty = eDifficulty(current);
    if (m_status < eStatus::UNLOCKED) return;
    DifficultyProgressionData* played = GetDifficulty(Number(m_currentDifficulty));
    if (mode == eGameMode::ALLIANCE_EVENT || mode == eGameMode::PVE_EVENT) {
        int index = 0;
        TextRecord::ForEachPiece(difficulties, "1;", [&](std::string_view piece) {
            if (DifficultyProgressionData* difficulty = GetDifficulty(index))
                difficulty->Load(piece, difficulty->m_id, episode, index == Number(m_currentDifficulty));
            ++index;
        });
    } else {  // in the other modes, the first piece is the difficulty that the player plays
        bool first = true;
        TextRecord::ForEachPiece(difficulties, "1;", [&](std::string_view piece) {
            bool isPlayed = std::exchange(first, false);
            int index = isPlayed ? Number(m_currentDifficulty) : ParseInt(piece.substr(0, piece.find("55;")), -1);
            if (DifficultyProgressionData* difficulty = GetDifficulty(index); difficulty && !piece.empty())
                difficulty->Load(piece, index, episode, isPlayed);
        });
    }
    if (mode != eGameMode::STORY_MODE || storyIndex < 0 || !played) return;
    // Episodes of a tour may be played again, so finished ones are unlocked.
    if (m_status != eStatus::COMPLETED) return;
    m_status = eStatus::UNLOCKED;
    if (played->IsBegun()) return;
    played->ResetDifficultyProgression();
    played->m_status = eStatus::UNLOCKED;
}

#include "progression/EpisodeData.h"

#include "config/Localization.h"
#include "config/iCDNZuvioJSON.h"
#include "core/Arenas.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "progression/EpisodeLists.h"
#include "robots/CharacterDetails.h"

EpisodeData::EpisodeData() : m_difficulty(4) {}

void EpisodeData::Init() {
    for (std::size_t i = 0; i < m_difficulty.size(); ++i)
        if (m_difficulty[i].IsValid()) m_difficulty[i].Init(m_episodeName, eDifficulty(i));
    if (!Trim(m_nodeLinkData).empty()) m_IsBranchNode = LoadNodeLinkData();
    if (!Trim(m_nodeInfluenceData).empty()) LoadNodeInfluenceData();
}

EpisodeNode* EpisodeData::GetNode(int difficulty, int node) const {
    if (difficulty < 0 || std::size_t(difficulty) >= m_difficulty.size()) return nullptr;
    return m_difficulty[std::size_t(difficulty)].GetNode(node);
}

bool EpisodeData::IsDifficultyValid(int index) const {
    return index >= 0 && std::size_t(index) < m_difficulty.size() && GetDifficulty(index).IsValid();
}

int EpisodeData::GetValidDifficultyCount() const {
    return int(std::ranges::count_if(m_difficulty, &EpisodeDifficulty::IsValid));
}

bool EpisodeData::GetBranching() const {
    return std::ranges::any_of(m_difficulty, [](const EpisodeDifficulty& difficulty) {
        return std::ranges::any_of(difficulty.Nodes, [](const auto& node) { return node->BranchValid(); });
    });
}

int EpisodeData::GetEnergyInit(int difficulty) const {
    const EpisodeDifficulty& d = GetDifficulty(difficulty);
    if (d.IsValid() && d.Nodes.front()->m_overridenTraversalCost > 0) return d.Nodes.front()->m_overridenTraversalCost;
    return d.m_traversalCost_Override < 0 ? m_traversalCost : d.m_traversalCost_Override;
}

int EpisodeData::GetEnergy(int difficulty, int node) const {
    const EpisodeNode* to = GetNode(difficulty, node);
    int all = GetDifficulty(difficulty).m_traversalCost_Override;
    if (to && to->m_overridenTraversalCost >= 0) return to->m_overridenTraversalCost;
    return std::max(0, all < 0 ? m_traversalCost : all);
}

void EpisodeData::ResetUserChosenEnhancement() {
    for (EpisodeDifficulty& difficulty : m_difficulty) difficulty.ResetUserSelectedEnhancements();
}

std::vector<Ptr<CharacterDetails>> EpisodeData::GetAllOpponents(eDifficulty difficulty) const {
    return GetDifficulty(Number(difficulty)).GetAllOpponents();
}

namespace {

struct EpisodeDataWrapper : BattleGroupRules {
    std::vector<EpisodeDifficulty> m_episodeDifficulty;
    eStoryLineTypes m_storyLine = eStoryLineTypes::NONE;
    eArenaType m_arenaType = eArenaType::CAVE;
    int m_traversalCost = -1;
    eCostDebitFrequencey m_costDebitFrequencey = eCostDebitFrequencey::ONCE_PER_EVENT;
    eShowType m_showType = eShowType::NONE;
    std::string m_nodeLinkData, m_nodeInfluenceData;
    FIELDS_OF(BattleGroupRules, m_episodeDifficulty, m_storyLine, m_arenaType, m_traversalCost, m_costDebitFrequencey,
              m_showType, m_nodeLinkData, m_nodeInfluenceData)
    bool IsUsable() const {
        return std::ranges::any_of(m_episodeDifficulty, [](auto& difficulty) { return !difficulty.Nodes.empty(); });
    }
};

}  // namespace

std::string EpisodeData::TitleOf(const std::string& map) {
    std::string key = "k_STORY_TITLE_" + ToUpper(map);
    return Localization::Has(key) ? Localize(key) : std::string();
}

bool EpisodeData::LoadFromFile(const std::string& episodeName) {
    auto file = iCDNZuvioJSON::GetObject<EpisodeDataWrapper>(AssetPath + episodeName + ".txt");
    if (!file) return false;
    static_cast<BattleGroupRules&>(*this) = *file;
    m_difficulty = std::move(file->m_episodeDifficulty);
    m_difficulty.resize(std::max<std::size_t>(4, m_difficulty.size()));
    for (EpisodeDifficulty& difficulty : m_difficulty) {
        std::erase(difficulty.Nodes, nullptr);
        for (std::size_t i = 0; i < difficulty.Nodes.size(); ++i) difficulty.Nodes[i]->m_id = int(i);
    }
    m_storyLine = file->m_storyLine;
    m_arenaType = file->m_arenaType;
    m_traversalCost = file->m_traversalCost;
    m_costDebitFrequencey = file->m_costDebitFrequencey;
    m_showType = file->m_showType;
    m_nodeLinkData = file->m_nodeLinkData, m_nodeInfluenceData = file->m_nodeInfluenceData;
    return true;
}

Ptr<EpisodeData> EpisodeData::FromAsset(const std::string& episodeName) {
    auto episode = Make<EpisodeData>();
    if (!episode->LoadFromFile(episodeName)) return {};
    episode->name = episode->m_episodeName = episodeName;
    episode->Init();
    for (int i = 0; i < int(episode->m_difficulty.size()); ++i) {
        EpisodeDifficulty& difficulty = episode->GetDifficulty(i);
        if (difficulty.IsValid() && difficulty.m_targetRating < 1)
            difficulty.m_targetRating = difficulty.GetTargetRating(eDifficulty(i));
    }
    return episode;
}

void EpisodeDifficulty::Init(const std::string& episodeName, eDifficulty difficulty) {
    for (const auto& node : Nodes) node->Init(difficulty);
    ReplaceDisabledOpponents(episodeName);
    for (Reward* reward : {&m_difficultyReward, &m_completionReward}) {
        reward->ApplyProbabilityToReward();
        reward->ApplyVarianceToCurrencyRewards();
    }
}

EpisodeNode* EpisodeDifficulty::GetNode(int index) const {
    return index >= 0 && std::size_t(index) < Nodes.size() ? Nodes[std::size_t(index)].Get() : nullptr;
}

// Skips nodes that offer a choice of fights.
EpisodeNode* EpisodeDifficulty::GetLastFight() const {
    for (std::size_t i = Nodes.size(); i-- > 0;) {
        eNodeType type = Nodes[i]->m_nodeType;
        if (type == eNodeType::FIGHT_REWARD || type == eNodeType::ALLIANCE_COOP_NODE) return Nodes[i].Get();
    }
    return nullptr;
}

eDifficulty EpisodeDifficulty::GetTargetDifficulty(eDifficulty difficulty) const {
    return m_targetDifficulty == eDifficulty(13) ? difficulty : m_targetDifficulty;
}

std::string EpisodeDifficulty::Name(int difficulty) const {
    return GetDifficultyText(GetTargetDifficulty(eDifficulty(difficulty)));
}

int EpisodeDifficulty::GetTotalFights() const { return GetCurrentFightNodeIndex(int(Nodes.size()) - 1); }

int EpisodeDifficulty::GetCurrentFightNodeIndex(int currentNodeIndex) const {
    int fights = 0;
    for (int i = 0; i <= currentNodeIndex; ++i) fights += GetNode(i) && GetNode(i)->HasFight();
    return fights;
}

bool EpisodeDifficulty::IsLastNode(int nodeIndex, bool isBranching) const {
    if (!isBranching) return nodeIndex == int(Nodes.size()) - 1;
    return GetNode(nodeIndex) && GetNode(nodeIndex)->m_eBranchNodeType == eBranchNodeType::END_NODE;
}

EpisodeNode* EpisodeDifficulty::GetTitleNode(bool isBranching) const {
    if (!isBranching) return GetNode(int(Nodes.size()) - 1);
    auto end = std::ranges::find(Nodes, eBranchNodeType::END_NODE, [](auto& node) { return node->m_eBranchNodeType; });
    return end == Nodes.end() ? nullptr : end->Get();
}

void EpisodeDifficulty::ResetTitleFight(bool isBranching) const {
    EpisodeNode* node = GetTitleNode(isBranching);
    if (!node || node->m_nodeFightList.empty()) return;
    eFightType& type = node->m_nodeFightList.front()->m_fightType;
    if (type == eFightType::FIGHT_1v1_TITLE) type = eFightType::FIGHT_1v1;
    else if (type == eFightType::FIGHT_TAG_TITLE) type = eFightType::FIGHT_TAG;
    else if (type == eFightType::FIGHT_3v3_TAG_TITLE) type = eFightType::FIGHT_3v3_TAG;
}

void EpisodeDifficulty::ResetUserSelectedEnhancements() {
    for (const auto& node : Nodes) node->ResetUserChosenEnhancement();
}

std::string EpisodeDifficulty::GetDifficultyText(eDifficulty difficulty) {
    switch (difficulty) {
        case eDifficulty::EASY:
            return Localize("k_DIFF_EASY");
        case eDifficulty::MEDIUM:
            return Localize("k_DIFF_MEDIUM");
        case eDifficulty::HARD:
            return Localize("k_DIFF_HARD");
        case eDifficulty::INSANE:
            return Localize("k_DIFF_INSANE");
        default: {  // alliances' maps may have more than four difficulties
            int beyond = Number(difficulty) - Number(eDifficulty::INSANE);
            return beyond > 0 && IsDefined(difficulty) ? Localize("k_DIFF_BEYOND", beyond + 1) : "INVALID";
        }
    }
}

std::vector<Ptr<CharacterDetails>> EpisodeDifficulty::GetAllOpponents() const {
    std::vector<Ptr<CharacterDetails>> robots;
    for (const auto& node : Nodes)
        for (const auto& fight : node->m_nodeFightList)
            for (const auto& robot : fight->GetCharacterDetails())
                if (robot) robots.push_back(robot);
    return robots;
}

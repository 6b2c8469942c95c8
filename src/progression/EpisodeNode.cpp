#include "progression/EpisodeNode.h"

#include "core/TextRecord.h"
#include "engine/base/Random.h"
#include "fight/match/MatchKinds.h"
#include "robots/CharMasterCollection.h"

namespace {

void Settle(Reward& reward) {
    reward.ApplyProbabilityToReward();
    reward.ApplyVarianceToCurrencyRewards();
}

void FillFight(NodeFight& fight, eDifficulty difficulty) {
    fight.AddRandomOpponent(fight.m_fightType, difficulty);
    if (fight.m_reward.m_ItemList.empty()) fight.AddRandomReward();
}

}  // namespace

bool EpisodeNode::GetNodeFight(eNodeType type) {
    return type != eNodeType::REWARD_ONLY && type != eNodeType::GATE_NODE && type != eNodeType::REWARD_BOX &&
           type != eNodeType::EMPTY_NODE;
}

static void DropEmptyFights(EpisodeNode& node) {
    using enum eNodeType;
    const bool isKnown =
        node.m_nodeType == FIGHT_REWARD || node.m_nodeType == CHOICE_NODE || node.m_nodeType == ALLIANCE_COOP_NODE;
    if (isKnown || !node.HasFight()) return;
    std::erase_if(node.m_nodeFightList,
                  [&](auto& fight) { return node.m_nodeType == INTERFERENCE || fight->m_opponentList.empty(); });
}

void EpisodeNode::Init(eDifficulty difficulty) {
    DropEmptyFights(*this);
    if (m_nodeType == eNodeType::FIGHT_REWARD || m_nodeType == eNodeType::CHOICE_NODE)
        for (const auto& fight : m_nodeFightList) {
            if (fight->m_opponentList.empty()) FillFight(*fight, difficulty);
            Settle(fight->m_reward);
            Settle(fight->m_beltBonusReward);
            if (fight->m_matchType == eMatchType::RANDOM) fight->m_matchType = eMatchType(Random::Game.Range(0, 2));
        }
    else if (m_nodeType == eNodeType::REWARD_ONLY || m_nodeType == eNodeType::REWARD_BOX) Settle(m_nodeReward);
    m_entryEligibility.moveGender.clear();
}

bool EpisodeNode::GetEligible(const Ptr<CharacterDetails>& robot) const {
    return !GetEligibilityValid() || m_entryEligibility.GetEligible(robot);
}

// In a fight, a single robot must meet all rules. At a node without a fight, different robots may meet them.
bool EpisodeNode::Admits(const Robots& robots, std::string& info) const {
    if (!GetEligibilityValid()) return true;
    return HasFight() ? m_entryEligibility.GetEligibleForFight(robots, eFightGender::MIX, info)
                      : m_entryEligibility.GetEligible(robots, m_nodeType == eNodeType::GATE_NODE, info);
}

std::string EpisodeNode::GetEligibilityInfo(bool gate) const {
    if (!GetEligibilityValid()) return {};
    return m_entryEligibility.GetEligibilityInfo(gate, m_entryEligibility.bMatchExactCharacter);
}

Ptr<OpponentData> EpisodeNode::GetOpponent(int fightIndex, int index) const {
    if (!HasFight() || m_nodeType == eNodeType::INTERFERENCE) return {};
    if (fightIndex < 0 || std::size_t(fightIndex) >= m_nodeFightList.size()) return {};
    const auto& opponents = m_nodeFightList[std::size_t(fightIndex)]->m_opponentList;
    return index >= 0 && std::size_t(index) < opponents.size() ? opponents[std::size_t(index)] : Ptr<OpponentData>();
}

std::vector<Ptr<OpponentData>> EpisodeNode::GetAllOpponentsList() const {
    std::vector<Ptr<OpponentData>> all;
    if (!HasFight()) return all;
    for (const auto& fight : m_nodeFightList)
        all.insert(all.end(), fight->m_opponentList.begin(), fight->m_opponentList.end());
    return all;
}

void EpisodeNode::ReplaceDisabledOpponents(std::vector<eCharacterNames>& exclude) {
    if (m_nodeType != eNodeType::FIGHT_REWARD && m_nodeType != eNodeType::CHOICE_NODE) return;
    for (const auto& opponent : GetAllOpponentsList()) {
        if (IsDefined(opponent->m_eName) && opponent->m_eName != eCharacterNames::MAX) continue;
        const CharMasterCollection& robots = CharMasterCollection::Instance();
        auto robot = robots.GetRandomCharacterByRarity(opponent->m_eRarityType, exclude);
        if (!robot) robot = robots.GetRandomCharacterByRarity(opponent->m_eRarityType);
        opponent->m_eName = robot ? robot->m_eNames : eCharacterNames::Platzhalter;
        opponent->m_characterDetails = opponent->MakeDetails();
        exclude.push_back(opponent->m_eName);
    }
}

namespace {

std::size_t StoredFights(const EpisodeNode& node) {
    if (node.m_nodeType == eNodeType::CHOICE_NODE) return node.m_nodeFightList.size() < 2 ? 0 : 2;
    bool one = node.m_nodeType == eNodeType::FIGHT_REWARD || node.m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
    return one && !node.m_nodeFightList.empty() ? 1 : 0;
}

}  // namespace

std::string EpisodeNode::Pack() const { return TextRecord::Pack(*this, "4;"); }
void EpisodeNode::Saved(TextRecord::Fields& text) {
    text(m_nodeType);
    if (text.reads && m_nodeType == eNodeType::CHOICE_NODE) m_nodeFightList.push_back(Make<NodeFight>());
    for (std::size_t i = 0; i < StoredFights(*this); ++i) text(m_nodeFightList[i]);
    text(m_nodeReward.m_ItemList, m_overridenTraversalCost);
    text.With(m_entryEligibility, &EntryEligibilty::PackEntryData, &EntryEligibilty::LoadEntryData);
    text.With(m_dynamicAbility, &DynamicAbility::PackData, &DynamicAbility::LoadData);
    text(m_enhancement);
    text.With(*this, &EpisodeNode::PackUserSelectionEnhancementChoices,
              &EpisodeNode::LoadUserSelectionEnhancementChoices);
}
void EpisodeNode::Load(std::string_view data) {
    if (data.empty()) return;
    TextRecord::Load(data, *this, "4;");
    m_entryEligibility.moveGender.clear();
    DropEmptyFights(*this);
}

std::string EpisodeNode::Pack_ExtendedStory() const { return TextRecord::Pack(*this, "4;", &EpisodeNode::Changes); }
void EpisodeNode::Load_ExtendedStory(std::string_view data) {
    TextRecord::Load(data, *this, "4;", &EpisodeNode::Changes);
}
void EpisodeNode::Changes(TextRecord::Fields& text) {
    for (std::size_t i = 0; i < StoredFights(*this); ++i)
        text.With(*m_nodeFightList[i], &NodeFight::Pack_ExtendedStory, &NodeFight::Load_ExtendedStory);
    std::vector<RewardItem> items = m_nodeReward.m_ItemList;
    text(items);
    if (text.reads) m_nodeReward.TakeSaved(std::move(items));
    text(m_nodeReward.level);
}

std::string EpisodeNode::PackUserSelectionEnhancementChoices() const {
    return m_EnhancementChoices.empty() ? "" : TextRecord::Pack(m_EnhancementChoices, "x;");
}
void EpisodeNode::LoadUserSelectionEnhancementChoices(std::string_view data) {
    TextRecord::Load(data, m_EnhancementChoices, "x;");
    std::erase_if(m_EnhancementChoices, [](const EnhancementData& choice) { return !choice.IsValid(); });
}

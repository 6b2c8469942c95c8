#include "progression/NodeFight.h"

#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "fight/match/FightForm.h"
#include "fight/match/MatchKinds.h"
#include "player/items/RewardTables.h"
#include "progression/FightBase.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

std::vector<Ptr<CharacterDetails>> NodeFight::GetCharacterDetails() const {
    std::vector<Ptr<CharacterDetails>> robots;
    for (const auto& opponent : m_opponentList) robots.push_back(opponent->m_characterDetails);
    return robots;
}

eFightGender NodeFight::GetFightGender() const {
    if (FightForm::GetFightTagMix(m_fightType)) return eFightGender::MIX;
    bool female = std::ranges::any_of(m_opponentList, [](const auto& opponent) {
        return opponent->m_characterDetails && !opponent->m_characterDetails->m_IsMale;
    });
    return female ? eFightGender::FEMALE : eFightGender::MALE;
}

Ptr<CharacterDetails> NodeFight::MakeLentRobot() const {
    if (m_fightType != eFightType::FIGHT_SURPRISE) return {};
    auto robot = CharMasterCollection::Instance().GetCharacter(m_surpriseID, m_surpriseRarity, true);
    if (robot) robot->InitCharacterDetailsForMaxRankAndLevel();
    if (robot) robot->SetCurrentHealth(robot->FullHealth());
    return robot;
}

void NodeFight::SetFightType(float growth) {
    if (!m_fight) m_fight = Make<FightBase>();
    m_fight->Initialize(m_opponentList, growth, m_matchType, m_fightType);
}

void NodeFight::AddRandomOpponent(eFightType type, eDifficulty difficulty) {
    int first = Random::Game.Range(0, 1000);
    for (int i = 0; i < FightForm::OpponentsIn(type); ++i)
        m_opponentList.push_back(OpponentDataGenerator::GetOpponentData(first + i, difficulty));
}

void NodeFight::AddRandomReward() { m_reward = RewardGenerator::GetReward(1); }

// Saves only the items of the reward that are certain.
static void Certain(TextRecord::Fields& text, Reward& reward) {
    std::vector<RewardItem> items = reward.CertainItems();
    text(items);
    if (text.reads) reward.TakeSaved(std::move(items));
}

std::string NodeFight::Pack() const { return TextRecord::Pack(*this, "8;"); }
void NodeFight::Saved(TextRecord::Fields& text) {
    text(m_fightType);
    text.With(
        m_matchType, [](eMatchType type) { return NumberText(Number(type)); },
        [](eMatchType& type, std::string_view saved) { type = ParseEnum(Trim(saved), eMatchType::STANDARD); });
    text(m_opponentList);
    Certain(text, m_reward);
    Certain(text, m_beltBonusReward);
    text(m_narrationNodeList, m_aiDiffPercentageMin, m_aiDiffPercentageMax, m_surpriseID, m_surpriseRarity);
}
void NodeFight::Load(std::string_view data) {
    TextRecord::Load(data, *this, "8;");
    m_reward.level = m_beltBonusReward.level = 0;
    for (const auto& opponent : m_opponentList) opponent->m_characterDetails = opponent->MakeDetails();
    if (!IsDefined(m_surpriseID)) m_surpriseID = eCharacterNames::Platzhalter;
}
void NarrationNode::Saved(TextRecord::Fields& text) { text(m_messageType, m_speakerType); }

std::string NodeFight::Pack_ExtendedStory() const { return TextRecord::Pack(*this, "8;", &NodeFight::Changes); }
void NodeFight::Load_ExtendedStory(std::string_view data) { TextRecord::Load(data, *this, "8;", &NodeFight::Changes); }
void NodeFight::Changes(TextRecord::Fields& text) {
    for (const auto& opponent : m_opponentList) {
        text.With(*opponent, &OpponentData::Pack_ExtendedStory, &OpponentData::Load_ExtendedStory);
        if (text.reads) opponent->m_characterDetails = opponent->MakeDetails();
    }
    Certain(text, m_reward);
    Certain(text, m_beltBonusReward);
    text(m_reward.level, m_beltBonusReward.level);
}

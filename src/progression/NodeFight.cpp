#include "progression/NodeFight.h"

#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "fight/match/FightForm.h"
#include "fight/match/MatchKinds.h"
#include "player/items/RewardTables.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/PieceReader.h"
#include "progression/StoryModeProgressionData.h"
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

void NodeFight::SetFightType(int nodeIndex, int fightIndex) {
    if (!m_fight) m_fight = Make<FightBase>();
    m_fight->Initialize(nodeIndex, fightIndex, m_matchType, m_fightType);
}

void NodeFight::AddRandomOpponent(eFightType type) {
    const StoryModeProgressionData* story = StoryModeProgressionData::Current();
    auto difficulty = story ? eDifficulty(story->m_currentDifficultyIndex) : eDifficulty::EASY;
    int first = Random::Game.Range(0, 1000);
    for (int i = 0; i < FightForm::OpponentsIn(type); ++i)  // ids in a row, so that all opponents differ
        m_opponentList.push_back(OpponentDataGenerator::GetOpponentData(first + i, difficulty));
}

void NodeFight::AddRandomReward() { m_reward = RewardGenerator::GetReward(1); }

// ---- As text ----

namespace {

// Writes the number of certain items, and then these items.
void PackCertain(std::string& text, const Reward& reward) {
    text += TextRecord::JoinEnded("8;", reward.GetValidRewardCount());
    for (const RewardItem& item : reward.m_ItemList)
        if (item.IsCertain()) text += item.Pack() + "8;";
}

}  // namespace

std::string NodeFight::Pack() const {
    std::string text = TextRecord::JoinEnded("8;", m_fightType, m_matchType, m_opponentList.size());
    for (const auto& opponent : m_opponentList) text += opponent->Pack() + "8;";
    PackCertain(text, m_reward);
    PackCertain(text, m_beltBonusReward);
    text += TextRecord::JoinEnded("8;", m_narrationNodeList.size());
    for (const NarrationNode& line : m_narrationNodeList)
        text += TextRecord::JoinEnded("8;", line.m_messageType, line.m_speakerType);
    return text +
           TextRecord::JoinEnded("8;", m_aiDiffPercentageMin, m_aiDiffPercentageMax, m_surpriseID, m_surpriseRarity);
}

void NodeFight::Load(std::string_view data) {
    PieceReader pieces(data, "8;");
    pieces.Read(m_fightType);
    // All saves contain the match type, so a missing one isn't drawn at random.
    if (pieces.HasMore()) m_matchType = ParseEnum(Trim(pieces.Next()), eMatchType::STANDARD);
    pieces.ReadList([this](std::string_view piece) {
        auto opponent = Make<OpponentData>();
        opponent->Load(piece);
        opponent->m_characterDetails = opponent->MakeDetails();
        m_opponentList.push_back(opponent);
    });
    pieces.ReadItems(m_reward);
    pieces.ReadItems(m_beltBonusReward);
    pieces.ReadList([&](std::string_view message) {
        NarrationNode& line = m_narrationNodeList.emplace_back();
        TextRecord::Read(message, line.m_messageType);
        pieces.Read(line.m_speakerType);
    });
    pieces.Read(m_aiDiffPercentageMin);
    pieces.Read(m_aiDiffPercentageMax);
    if (pieces.HasMore()) m_surpriseID = ParseEnum(pieces.Next(), eCharacterNames::Platzhalter);
    if (!IsDefined(m_surpriseID)) m_surpriseID = eCharacterNames::Platzhalter;
    if (pieces.HasMore()) m_surpriseRarity = ParseEnum(pieces.Next(), eRarity::NONE);
}

std::string NodeFight::Pack_ExtendedStory() const {
    std::string text;
    for (const auto& opponent : m_opponentList) text += opponent->Pack_ExtendedStory() + "8;";
    PackCertain(text, m_reward);
    PackCertain(text, m_beltBonusReward);
    return text + TextRecord::JoinEnded("8;", m_reward.level, m_beltBonusReward.level);
}

void NodeFight::Load_ExtendedStory(std::string_view data) {
    if (data.empty()) return;
    PieceReader pieces(data, "8;");
    for (const auto& opponent : m_opponentList) {
        if (pieces.HasMore()) opponent->Load_ExtendedStory(pieces.Next());
        opponent->m_characterDetails = opponent->MakeDetails();
    }
    pieces.ReplaceItems(m_reward);
    pieces.ReplaceItems(m_beltBonusReward);
    pieces.Read(m_reward.level);
    pieces.Read(m_beltBonusReward.level);
}

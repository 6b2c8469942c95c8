#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/CharacterTypes.h"
#include "core/Saved.h"
#include "fight/ai/Smartness.h"
#include "player/items/Reward.h"
#include "progression/OpponentData.h"

class FightBase;
enum class eFightType : int;
enum class eMatchType : int;
enum class eMessageType : int;

class NarrationNode {
public:
    eSpeakerType m_speakerType = eSpeakerType::NONE;
    eMessageType m_messageType{};  // which line the speaker says
    FIELDS(m_speakerType, m_messageType)
    void Saved(TextRecord::Fields& text);
};

class NodeBase {
public:
    Ptr<FightBase> m_fight;
};

class NodeFight : public NodeBase {
public:
    Reward m_reward, m_beltBonusReward;
    std::vector<Ptr<OpponentData>> m_opponentList;
    eFightType m_fightType{};
    eMatchType m_matchType{};
    eCharacterNames m_surpriseID = eCharacterNames::None;  // a robot lent to the player for this fight
    eRarity m_surpriseRarity = eRarity::NONE;
    // Once robots of both genders may fight here, that stays so.
    mutable bool isForAll = false;
    // Range from which the AI's difficulty may be drawn; 100 to 100: the opponent's own difficulty.
    float m_aiDiffPercentageMin = 100, m_aiDiffPercentageMax = 100;
    Smartness::Behavior smartnessBehavior = Smartness::Behavior::NONE;
    std::vector<NarrationNode> m_narrationNodeList;
    FIELDS_SOME(m_reward, m_beltBonusReward, m_opponentList, m_fightType, m_matchType, m_surpriseID, m_surpriseRarity,
                m_aiDiffPercentageMin, m_aiDiffPercentageMax, smartnessBehavior, m_narrationNodeList)

    std::vector<Ptr<CharacterDetails>> GetCharacterDetails() const;
    eFightGender GetFightGender() const;
    // The lent robot at full strength; null if one of the player's own robots fights.
    Ptr<CharacterDetails> MakeLentRobot() const;
    void SetFightType(float growth);  // `growth`: factor on the opponents' strength, except in surprise fights
    void AddRandomOpponent(eFightType type, eDifficulty difficulty);  // adds as many opponents as the format needs
    void AddRandomReward();                                           // replaces the fight's reward

    std::string Pack() const;
    void Load(std::string_view data);
    std::string Pack_ExtendedStory() const;
    void Load_ExtendedStory(std::string_view data);
    void Saved(TextRecord::Fields& text);

private:
    void Changes(TextRecord::Fields& text);  // the fields that are saved for additional stories (tours)
};

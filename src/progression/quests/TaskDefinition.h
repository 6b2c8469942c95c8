#pragma once
#include <array>
#include <string>
#include <string_view>

#include "economy/Reward.h"
#include "progression/quests/QuestCallbackManager.h"

class CharacterDetails;

// Something that the player has done. The values stand in the order in which a task of that kind names its conditions.
struct TaskEvent {
    eQuestTaskTypes kind;
    std::array<int, 7> values{};
    float amount = 1;
    bool isAnswer = false;  // a special move that has turned the other one's hold round
    FIELDS(kind, values, amount, isAnswer)
    bool operator==(const TaskEvent&) const = default;
};

// What one task of a quest asks for, and what it brings, as one line of the quest's text:
//
//   kind|conditions~...|amount|number~number~number|points|flag|rewards|rewards for owners of the season pass
//
// A reward is "category#type#type#quantity". A shorter line leaves the rest as it is here.
class TaskDefinition {
public:
    TaskDefinition() = default;
    TaskDefinition(std::string_view text, eQuestType quest);

    eQuestTaskTypes m_eTaskType = eQuestTaskTypes::FIGHT_WIN_FIGHT_TYPE;
    std::array<int, 7> m_EnumParam{0, 0, 0, 0, -1, -1, -1};
    float m_floatParam = 0;
    std::array<int, 3> m_intParam{};
    int m_RwdPoints = 0;
    bool m_BoolParam = false;
    Reward m_BasicRwds, m_BonusRwds;

    float Target() const;
    bool Counts(const TaskEvent& event) const;
    int Completions(float total) const;  // how often that much completes it
    std::string Description() const;

    bool IsUpgrade() const;                                // of a robot
    bool TakesRobot(const CharacterDetails& robot) const;  // of the player
    // False when the player has no such robot and won't win one meanwhile, or when his can't get this upgrade any more.
    bool IsWithinReach(bool mayWinRobots) const;
    void AskForLess();  // fights instead of an upgrade; else the same with any robot
};

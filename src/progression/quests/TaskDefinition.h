#pragma once
#include <array>
#include <initializer_list>
#include <string>
#include <string_view>

#include "player/QuestCallbackManager.h"
#include "player/items/Reward.h"

class CharacterDetails;

// One condition of a task. The type of the value says what the condition is about.
struct TaskValue {
    enum Topic { CLASS, RARITY, NAME, SHOW, MODE, FIGHT, MATCH, CASE, ITEM, TIER } topic;
    int value;
    TaskValue(eCharacterColors robotClass) : topic(CLASS), value(int(robotClass)) {}
    TaskValue(eRarity rarity) : topic(RARITY), value(int(rarity)) {}
    TaskValue(eCharacterNames name) : topic(NAME), value(int(name)) {}
    TaskValue(eShowType show) : topic(SHOW), value(int(show)) {}
    TaskValue(eGameMode mode) : topic(MODE), value(int(mode)) {}
    TaskValue(eFightType fight) : topic(FIGHT), value(int(fight)) {}
    TaskValue(eMatchType match) : topic(MATCH), value(int(match)) {}
    TaskValue(GachaType lootCase) : topic(CASE), value(int(lootCase)) {}
    TaskValue(eItemCategory item) : topic(ITEM), value(int(item)) {}
    TaskValue(eCardTier tier) : topic(TIER), value(int(tier)) {}
};

// Something that the player has done. The values are in the same order as the conditions of a task of that kind.
struct TaskEvent {
    eQuestTaskTypes kind;
    std::array<int, 7> values{};
    float amount = 1;
    bool isAnswer = false;  // a special move that has reversed the opponent's hold
    // The values may come in any order.
    static TaskEvent Of(eQuestTaskTypes kind, std::initializer_list<TaskValue> values, float amount = 1);
    FIELDS(kind, values, amount, isAnswer)
    bool operator==(const TaskEvent&) const = default;
};

// What one task of a quest asks for, and its rewards, as one line of the quest's text:
//
//   kind|conditions~...|amount|number~number~number|points|flag|rewards|rewards for owners of the season pass
//
// A reward is "category#type#type#quantity". Fields that the line lacks keep their default values.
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

    bool IsCounted() const;  // false: the game doesn't know this kind of task, so nothing counts for it
    float Target() const;
    bool Counts(const TaskEvent& event) const;
    int Completions(float total) const;  // how often this total completes the task
    std::string Description() const;

    bool IsUpgrade() const;
    bool TakesRobot(const CharacterDetails& robot) const;
    // False if the player has no fitting robot and can't win one in time, or if too few of the fitting robots can still
    // get this upgrade.
    bool IsWithinReach(bool mayWinRobots) const;
    void MakeEasier();  // asks for fights instead of an upgrade, or else for the same with any robot
};

#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

enum class eAbilityTriggerType : int;
enum class eCharacterAbility : int;

class DynamicAbilityGroup {
public:
    eCharacterAbility m_ability{};
    eAbilityTriggerType m_abilityTrigger{};
    bool m_onOppSuccess = false;
    bool m_isForOpponent = true;  // false: nobody gets the ability
    FIELDS(m_ability, m_abilityTrigger, m_onOppSuccess, m_isForOpponent)
    bool operator==(const DynamicAbilityGroup&) const = default;
};

// The abilities that an episode's difficulty or a node grants. Their text has "1^" between groups and "2^" between the
// fields of a group.
class DynamicAbility {
public:
    std::vector<Ptr<DynamicAbilityGroup>> m_abilityGroupList;
    FIELDS(m_abilityGroupList)

    void Clear() { m_abilityGroupList.clear(); }
    bool GetValid() const { return !m_abilityGroupList.empty(); }
    std::string PackData() const;
    void LoadData(std::string_view data);  // adds to the list; skips groups that lack a field
};

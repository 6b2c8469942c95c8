#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

enum class eAbilityTriggerType : int;
enum class eCharacterAbility : int;

// An ability that a place of the map grants.
class DynamicAbilityGroup {
public:
    eCharacterAbility m_ability{};
    eAbilityTriggerType m_abilityTrigger{};
    bool m_onOppSuccess = false;
    bool m_isForOpponent = true;  // to the robots that the player meets there
    FIELDS(m_ability, m_abilityTrigger, m_onOppSuccess, m_isForOpponent)
    bool operator==(const DynamicAbilityGroup&) const = default;
};

// The abilities that an episode or a node grants, kept in its save as text: "1" and "2" followed by "^" part the groups
// and their fields.
class DynamicAbility {
public:
    std::vector<Ptr<DynamicAbilityGroup>> m_abilityGroupList;
    FIELDS(m_abilityGroupList)

    void Clear() { m_abilityGroupList.clear(); }
    bool GetValid() const { return !m_abilityGroupList.empty(); }
    std::string PackData() const;
    void LoadData(std::string_view data);  // adds to the list; groups that can't be read are left out
};

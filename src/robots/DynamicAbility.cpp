#include "robots/DynamicAbility.h"

#include "core/AbilityTypes.h"
#include "engine/base/Text.h"

namespace {
constexpr std::string_view Between = "1^", Within = "2^";
}

std::string DynamicAbility::PackData() const {
    std::vector<std::string> groups;
    for (auto& group : m_abilityGroupList)
        groups.push_back(Join({std::to_string(int(group->m_ability)), std::to_string(int(group->m_abilityTrigger)),
                               group->m_onOppSuccess ? "1" : "0", group->m_isForOpponent ? "1" : "0"},
                              Within));
    return Join(groups, Between);
}

void DynamicAbility::LoadData(std::string_view data) {
    for (const std::string& piece : Split(data, Between)) {
        auto fields = Split(piece, Within);
        if (fields.size() < 4) continue;
        auto group = Make<DynamicAbilityGroup>();
        group->m_ability = ParseEnum(fields[0], eCharacterAbility::NONE);
        group->m_abilityTrigger = ParseEnum(fields[1], eAbilityTriggerType::NONE);
        group->m_onOppSuccess = fields[2] == "1";
        group->m_isForOpponent = fields[3] == "1";
        m_abilityGroupList.push_back(std::move(group));
    }
}

#include "fight/fighter/DynamicAbility.h"

#include "core/StringIdentifier.h"
#include "engine/base/Text.h"

std::string DynamicAbility::PackData() const {
    std::vector<std::string> groups;
    for (auto& group : m_abilityGroupList)
        groups.push_back(Join({std::to_string(int(group->m_ability)), std::to_string(int(group->m_abilityTrigger)),
                               group->m_onOppSuccess ? "1" : "0", group->m_isForOpponent ? "1" : "0"},
                              StringIdentifier::SEP_ABLITY_PLAYER));
    return Join(groups, StringIdentifier::SEP_ABLITY);
}

void DynamicAbility::LoadData(std::string_view data) {
    for (const std::string& piece : Split(data, StringIdentifier::SEP_ABLITY)) {
        auto fields = Split(piece, StringIdentifier::SEP_ABLITY_PLAYER);
        if (fields.size() < 4) continue;
        auto group = Make<DynamicAbilityGroup>();
        group->m_ability = ParseEnum(fields[0], eCharacterAbility::NONE);
        group->m_abilityTrigger = ParseEnum(fields[1], eAbilityTriggerType::NONE);
        group->m_onOppSuccess = fields[2] == "1";
        group->m_isForOpponent = fields[3] == "1";
        m_abilityGroupList.push_back(std::move(group));
    }
}

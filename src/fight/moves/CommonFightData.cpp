#include "fight/moves/CommonFightData.h"

#include <algorithm>

#include "config/GameVariableAPI.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace {

const ControlInfo* Find(const std::vector<ControlInfo>& list, std::string_view key) {
    auto found = std::ranges::find(list, key, &ControlInfo::RequiredComboString);
    return found == list.end() ? nullptr : &*found;
}
CharacterState StateOf(const std::vector<ControlInfo>& list, std::string_view key) {
    const ControlInfo* info = Find(list, key);
    return info ? info->ActionState : CharacterState::None;
}

}  // namespace

const ReactionStateInfo* CommonFightData::GetReactionData(CharacterState state) const {
    auto found = std::ranges::find(m_ReactionStateInfoList, state, &ReactionStateInfo::actionState);
    return found == m_ReactionStateInfoList.end() ? nullptr : &*found;
}
CharacterState CommonFightData::GetControlMappingState(std::string_view key) const {
    return StateOf(m_ControlMappingList, key);
}
bool CommonFightData::isStateBaseBufferMappingListContainsKey(std::string_view key) const {
    return Find(m_StateBaseBufferMappingList, key);
}
CharacterState CommonFightData::GetStateBaseBufferMappingState(std::string_view key) const {
    return StateOf(m_StateBaseBufferMappingList, key);
}

// Reads only the file that comes with the program, because it has to fit the moves, which also come with the program.
Ptr<CommonFightDataSO> CommonFightDataSO::Load() {
    auto data = Make<CommonFightDataSO>();
    if (auto read = ReadJson(GameVariableAPI::GetLocalFileData("CommonFightData.json"), *data); !read)
        Log::Error("Content", "CommonFightData.json: {}", read.Error());
    return data;
}

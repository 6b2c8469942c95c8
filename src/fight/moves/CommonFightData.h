#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/CharacterState.h"
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

// How a robot reacts when it is hit by one attack, depending on what it is doing. `None`: it doesn't react.
struct ReactionStateInfo {
    CharacterState actionState{}, reactionState{}, UpperBlockState{}, DodgeLeftState{}, DodgeRightState{};
    FIELDS(actionState, reactionState, UpperBlockState, DodgeLeftState, DodgeRightState)
};

// The state that a combination of inputs or states leads to.
struct ControlInfo {
    CharacterState ActionState{};
    std::string RequiredComboString;
    FIELDS(ActionState, RequiredComboString)
};

// How robots react to attacks, and which inputs lead to which states. In each list the first match counts.
struct CommonFightData {
    std::vector<ReactionStateInfo> m_ReactionStateInfoList;
    std::vector<ControlInfo> m_ControlMappingList;  // for example "Right+LeftPunch"
    // For example "LeftPunch,RightPunch": the current state and the requested one.
    std::vector<ControlInfo> m_StateBaseBufferMappingList;
    FIELDS(m_ReactionStateInfoList, m_ControlMappingList, m_StateBaseBufferMappingList)

    const ReactionStateInfo* GetReactionData(CharacterState state) const;  // null if no robot reacts to `state`
    CharacterState GetControlMappingState(std::string_view key) const;
    bool isStateBaseBufferMappingListContainsKey(std::string_view key) const;
    CharacterState GetStateBaseBufferMappingState(std::string_view key) const;
};

struct CommonFightDataSO {
    ::CommonFightData CommonFightData;
    FIELDS(CommonFightData)

    static Ptr<CommonFightDataSO> Load();  // never null; without the file, the lists are empty
};

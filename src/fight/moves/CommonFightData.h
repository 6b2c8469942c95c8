#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/CharacterState.h"
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

// What an attack does to the robot that it reaches, by what that robot is doing. None: it takes no notice.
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

// How input and hits become states, the same for all robots. In each list the first match counts.
struct CommonFightData {
    std::string m_commonFightDataSOFile;
    std::vector<ReactionStateInfo> m_ReactionStateInfoList;
    std::vector<ControlInfo> m_ControlMappingList;          // "Right+LeftPunch"
    std::vector<ControlInfo> m_StateBaseBufferMappingList;  // "LeftPunch,RightPunch": the state now, the one asked for
    FIELDS(m_commonFightDataSOFile, m_ReactionStateInfoList, m_ControlMappingList, m_StateBaseBufferMappingList)

    const ReactionStateInfo* GetReactionData(CharacterState state) const;  // null: nobody reacts to it
    CharacterState GetControlMappingState(std::string_view key) const;
    bool isStateBaseBufferMappingListContainsKey(std::string_view key) const;
    CharacterState GetStateBaseBufferMappingState(std::string_view key) const;
};

struct CommonFightDataSO {
    ::CommonFightData CommonFightData;
    FIELDS(CommonFightData)

    static Ptr<CommonFightDataSO> Load();  // never empty; a missing file leaves the lists so
};

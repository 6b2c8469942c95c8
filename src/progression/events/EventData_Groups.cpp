#include "online/records/GroupConfig.h"
#include "player/items/RwdData.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/EventData.h"

std::string EventData::GetGroupForEvent() const {
    const GroupConfig* own = ConfigFor(groupConfigs, PlayerScores());
    return own ? own->group_id : "";
}

void EventData::SetGroup(const std::string& newGroup, bool save) {
    if (newGroup.empty()) return;
    group = newGroup;
    // Reads the event's settings again, because the rewards of this group may have been removed.
    if (league && !groupConfigs.empty()) CopyFrom(league);
    else SplitRwdBasedOnGroup(group);
    if (save) SaveProgress();
}

void EventData::SplitRwdBasedOnGroup(const std::string& ownGroup) {
    if (ownGroup.empty()) return;
    if (!groupConfigs.empty()) {
        for (EventBoardRole& role : boards) {
            for (auto& reward : role.rewards)
                std::erase_if(reward->rewards, [&](const RewardItem& item) { return item.m_group != ownGroup; });
            std::erase_if(role.rewards, [](auto& reward) { return reward->rewards.empty(); });
        }
        SetupProgress();  // the last milestone may be lower now than with those of all groups
    }
    for (const MissionDataSet& set : missionDataCollection)
        if (set.group == ownGroup) missionData = set.missionData;
}

#include "progression/events/EventSides.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/ShowTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "robots/RobotTexts.h"

GetSideBoard GetSideBoard::Of(const EventData& event, eShowType side) {
    const auto& boards = event.league->leaderboardConfigs;
    auto board = std::ranges::find_if(boards, [](auto& one) { return one->IsBasedOn_event_group_id(); });
    if (board == boards.end()) return {};
    return {GetBoard::Own((*board)->id, 1, {{(*board)->extra_param, std::string(NameOf(side))}})};
}

std::vector<eShowType> EventSides::Of(const EventData& event) {
    std::vector<eShowType> sides;
    for (const std::string& side : Split(event.missionGroups, ';'))
        if (eShowType show = ParseEnum(side, eShowType::NONE); show != eShowType::NONE) sides.push_back(show);
    return sides;
}

std::string EventSides::OwnName(const EventData& event) {
    for (eShowType show : Of(event))
        if (NameOf(show) == event.selectedGroup) return RobotTexts::GetShowTypeName(show);
    return {};
}

std::string EventSides::Standing(std::vector<EventSide> sides, bool isOver, const std::string& between) {
    StableSort(sides, std::greater(), &EventSide::score);
    std::vector<std::string> lines;
    bool hasWinner = isOver && sides.size() > 1 && sides[0].score > sides[1].score;
    for (const EventSide& side : sides) {
        std::string key = side.isOwn ? "k_SIDE_OWN" : "k_SIDE";
        if (hasWinner && lines.empty()) key += "_WON";
        lines.push_back(Localize(key, RobotTexts::GetShowTypeName(side.show), FormatText("{0:n0}", side.score)));
    }
    return Join(lines, between);
}

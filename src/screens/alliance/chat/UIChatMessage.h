#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Enum.h"
#include "online/records/QV_Types.h"

namespace engine {
class UILabel;
}
class QV_ClanActivityItemRequested;
struct QV_ChatMessage;

ENUM(eChatType, NONE = -1, MESSAGE, ACTIVITY = 2)

// One line of a chat: a text that somebody has written, or news of the alliance.
struct UIChatMessage {
    eChatType type = eChatType::NONE;
    std::string id;
    std::string displayName, userName;  // names of the player who has written the text; empty for news
    std::string role;                   // the writer's role in the alliance, written in the role's colour
    std::string message;
    const char* color = "dim";  // colour of the theme, for news
    std::int64_t timeStamp = 0;
    // For news: if more than three lines in a row have the same `more`, this text replaces all but the last two of
    // them, with their number in its gap. Empty: the line always stays.
    std::string more{};
    bool IsMyMessage = false;
    Ptr<QV_ClanActivityItemRequested> thisRequest{};  // set while a member's request for an item is open

    static UIChatMessage Of(const QV_ChatMessage& message);
    static std::string Ago(std::int64_t timeStamp);  // for example "now" or "5m ago"
    // Shows how long ago `timeStamp` was, and keeps the label up to date. If `timeStamp` is 0, shows nothing.
    static void ShowAgo(engine::UILabel& label, std::int64_t timeStamp);
    std::string TimeAgoTxt() const { return Ago(timeStamp); }
    static std::string TimeLeftTxt(std::int64_t endTime);  // for example "2d left" or "40s left"
};

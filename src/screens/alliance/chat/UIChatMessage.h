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

ENUM(eChatType, NONE = -1, MESSAGE, ACTIVITY = 2)  // who wants to come stands among the members

// One line of a chat as it is shown: what somebody wrote, or what has happened in the alliance.
struct UIChatMessage {
    eChatType type = eChatType::NONE;
    std::string id;
    std::string displayName, userName;  // of who wrote it; none for what has happened
    std::string role;                   // that he has in the player's alliance, in its colour
    std::string message;
    const char* color = "dim";  // of the theme, for what has happened
    std::int64_t timeStamp = 0;
    std::string more{};  // of the same kind in a row are folded into this text
    bool IsMyMessage = false;
    Ptr<QV_ClanActivityItemRequested> thisRequest{};  // somebody needs something

    static UIChatMessage Of(const QV_ChatMessage& message);
    static std::string Ago(std::int64_t timeStamp);                       // "now", "5m ago"
    static void ShowAgo(engine::UILabel& label, std::int64_t timeStamp);  // goes on there; 0: nothing
    std::string TimeAgoTxt() const { return Ago(timeStamp); }
    static std::string TimeLeftTxt(std::int64_t endTime);  // "2d left", "40s left"
};

#pragma once
#include "screens/alliance/chat/PanelMenuAllianceChat.h"

// The chat on the map of an alliance event. Only the members who fight on the event's current set of maps use it.
class PanelMenuNodeSelectChat : public PanelMenuAllianceChat {
public:
    static bool IsOpen();  // the developers allow this chat, and the player's alliance has a room for it
    static int CountUnread();
    static bool HasNews();           // the player fights on these maps and has unread texts
    static inline Event<> OnWanted;  // the player has pressed a notice about the chat
    Event<> OnMembers;               // the player wants to see who fights here
    Event<> OnClose;
    HANDLER(OnButton_Members) { OnMembers(); }
    HANDLER(OnButton_Close) { OnClose(); }

protected:
    Ptr<QV_ChatChannel> Room() const override;
    std::int64_t Since() const override;  // the time when the current set of maps began
    bool ShowsNews() const override { return false; }
    // Whether this member is in a battle group.
    bool IsReadBy(const std::string& userName) const override;
    bool IsHeard(const std::string& userName) const override;  // the writer must still be in the alliance
    RegexPatternType Signs() const override;
};

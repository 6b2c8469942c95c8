#pragma once
#include "screens/alliance/chat/PanelMenuAllianceChat.h"

// The chat on the map of an alliance event. Only the members who fight on the event's current set of maps use it.
class PanelMenuNodeSelectChat : public PanelMenuAllianceChat {
public:
    static bool IsOpen();  // the developers allow this chat, and the player's alliance has a room for it
    static int CountUnread();
    static bool HasNews();           // the player fights on the event's current maps, and this chat has unread texts
    static inline Event<> OnWanted;  // the player has pressed a notice about this chat, so that it opens
    Event<> OnMembers;               // the player wants to see who fights on the map
    Event<> OnClose;
    HANDLER(OnButton_Members) { OnMembers(); }
    HANDLER(OnButton_Close) { OnClose(); }

protected:
    Ptr<QV_ChatChannel> Room() const override;
    std::int64_t Since() const override;  // time from which on texts are shown: when the current set of maps began
    bool ShowsNews() const override { return false; }
    // Whether this member reads the chat. It is on the maps, so only members of a battle group do.
    bool IsReadBy(const std::string& userName) const override;
    bool IsHeard(const std::string& userName) const override;  // false hides texts whose writer has left the alliance
    RegexPatternType Signs() const override;
};

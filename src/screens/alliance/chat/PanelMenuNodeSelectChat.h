#pragma once
#include "screens/alliance/chat/PanelMenuAllianceChat.h"

// Over the map of an event: what those members say who fight in its set, in a room of its own.
class PanelMenuNodeSelectChat : public PanelMenuAllianceChat {
public:
    static bool IsOpen();  // the player has an alliance, and the service allows it
    static int CountUnread();
    static bool HasNews();           // for the player, who fights in the set
    static inline Event<> OnWanted;  // he has pressed on what was said, and looks at the map or goes there
    Event<> OnMembers;               // the player wants to see who fights here
    Event<> OnClose;
    HANDLER(OnButton_Members) { OnMembers(); }
    HANDLER(OnButton_Close) { OnClose(); }

protected:
    Ptr<QV_ChatChannel> Room() const override;
    std::int64_t Since() const override;  // its set has begun
    bool ShowsNews() const override { return false; }
    bool IsReadBy(const std::string& userName) const override;  // the whole alliance is in it, but others see no map
    bool IsHeard(const std::string& userName) const override;   // he is still in the alliance
    RegexPatternType Signs() const override;
};

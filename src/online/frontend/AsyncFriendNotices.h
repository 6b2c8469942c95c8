#pragma once
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

struct OBNotificationMessage;

// Keeps the player's friends current, and tells him in short lines what they want of him. His friends hear of what he
// has done.
class AsyncFriendNotices : public engine::Tracked {
public:
    AsyncFriendNotices();
    ~AsyncFriendNotices() { ExpireMark(); }
    void OnLoggedIn();
    static void AskForAll();  // friends, and whatever waits between them and the player

private:
    void OnNotice(const OBNotificationMessage& notice);
    void ListenToDeeds();
    bool isListening_ = false;
};

#pragma once
#include <map>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class Quest;
struct OBNotificationMessage;

// Keeps the list of friends up to date, shows notices about friends, and tells the service what the player has done.
class AsyncFriendNotices : public engine::Tracked {
public:
    AsyncFriendNotices();
    ~AsyncFriendNotices() { ExpireMark(); }
    void OnLoggedIn();
    static void AskForAll();

private:
    void OnNotice(const OBNotificationMessage& notice);
    void ListenToDeeds();
    void TellOfQuest(const Quest& quest);
    void TellOfQuests();

    // For each event, the number of finished tasks that the service has heard of since the last login.
    std::map<std::string, int> tasksTold_;
    bool isListening_ = false;
};

#pragma once
#include <map>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class Quest;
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
    void TellOfQuest(const Quest& quest);
    void TellOfQuests();

    std::map<std::string, int> tasksTold_;  // by the quests' events: as many as the service has heard of in this run
    bool isListening_ = false;
};

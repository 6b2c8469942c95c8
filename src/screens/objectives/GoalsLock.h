#pragma once
#include <string>

class Quest;

// Why the player sees no quests and no season yet. If `text` is empty, they are open.
struct GoalsLock {
    std::string text;
    bool needsName = false;  // true if the player only lacks a user name

    static GoalsLock Find(const char* nameKey);
    static void AskForName();
    static void See(Quest& quest);  // marks the quest as seen, so that badges don't count it as new
};

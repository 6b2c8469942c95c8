#pragma once
#include <string>

class Quest;

// Why a player sees no quests and no season yet. An empty text: he may.
struct GoalsDoor {
    std::string text;
    bool needsName = false;  // with a name he would see them

    static GoalsDoor Find(const char* nameKey);
    static void AskForName();       // the screen is told when there is one
    static void See(Quest& quest);  // it stands before him: no badge counts it as new any more
};

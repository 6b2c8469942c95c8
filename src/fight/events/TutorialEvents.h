#pragma once
#include <glm/vec3.hpp>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// The numbers are stored.
ENUM(eTutorial, NONE = -1, GAMEPLAY_1, LOOT_1, STORY_1, GAMEPLAY_2, STORY_2, GAMEPLAY_3, UPGRADE_1, HEAL_1, REVIVE_1,
     TEAM_1, EVENTS_1, VERSUS_1, ALLIANCE_1, ALLIANCE_2, STORY_3, MAX)
// The prompts inside the guided fights.
ENUM(eTutorialControlState, NONE = -1, DPAD, LPBUTTON, HPBUTTON, BLOCKBUTTON, FILL_SP1, SPBUTTON1_PLAY, PERFORMSP1,
     FILL_SP3, SPBUTTON3_PLAY, PERFORMSP3, FINISH, RIP_OFF, RIP_START, RIP_FINISH, LEFT_DODGE, RIGHT_DODGE,
     COMBO_ATTACK_INFO, COMBO_ATTACK_PLAY_1, COMBO_ATTACK_PLAY_2, MAX)

// Where the tutorial stands, for the many that only ask. `TutorialManager` derives from it and is the one that writes.
struct TutorialEvents {
    static bool _tutorialActive;
    static eTutorial _tutorial;  // NONE outside the tutorial
    static eTutorialControlState tutorialCS;
    static glm::vec3 RPOFFPos;  // where the text box goes when the fight ends: beside the robot
    static bool Active() { return _tutorialActive; }
    static eTutorial Tutorial() { return _tutorial; }
    static bool IsInMenuLesson() {
        bool isFight = _tutorial == eTutorial::GAMEPLAY_1 || _tutorial == eTutorial::GAMEPLAY_2 ||
                       _tutorial == eTutorial::GAMEPLAY_3;
        return Active() && _tutorial != eTutorial::NONE && !isFight;
    }
    static eTutorialControlState TutorialControlState() { return tutorialCS; }

    static Event<bool /*on*/> OnTutorialDpadEnableEvent;
    static Event<eTutorialControlState> OnTutorialControlState;
    static Event<eTutorialControlState> OnTutorialControlButtonClick;
    static Event<> OnSpTutorial;
    static Event<> OnStartGameplayTutorial;  // the fight of a guided step begins
};

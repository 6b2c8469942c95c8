#pragma once
#include <glm/vec3.hpp>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// The numbers are stored in save files.
ENUM(eTutorial, NONE = -1, GAMEPLAY_1, LOOT_1, STORY_1, GAMEPLAY_2, STORY_2, GAMEPLAY_3, UPGRADE_1, HEAL_1, REVIVE_1,
     TEAM_1, EVENTS_1, VERSUS_1, ALLIANCE_1, ALLIANCE_2, STORY_3, MAX)
// The steps inside the guided fights.
ENUM(eTutorialControlState, NONE = -1, DPAD, LPBUTTON, HPBUTTON, BLOCKBUTTON, FILL_SP1, SPBUTTON1_PLAY, PERFORMSP1,
     FILL_SP3, SPBUTTON3_PLAY, PERFORMSP3, FINISH, RIP_OFF, RIP_START, RIP_FINISH, LEFT_DODGE, RIGHT_DODGE,
     COMBO_ATTACK_INFO, COMBO_ATTACK_PLAY_1, COMBO_ATTACK_PLAY_2, MAX)

struct TutorialEvents {
    static inline bool _tutorialActive = false;
    static inline eTutorial _tutorial = eTutorial::NONE;  // NONE outside the tutorial
    static inline eTutorialControlState tutorialCS = eTutorialControlState::NONE;
    // Position of the text box in the step `RIP_OFF`.
    static inline glm::vec3 RPOFFPos{500, 310, 0};
    static bool Active() { return _tutorialActive; }
    static eTutorial Tutorial() { return _tutorial; }
    static bool IsInGuidedFight() {
        return _tutorial == eTutorial::GAMEPLAY_1 || _tutorial == eTutorial::GAMEPLAY_2 ||
               _tutorial == eTutorial::GAMEPLAY_3;
    }
    static bool IsInMenuLesson() { return Active() && _tutorial != eTutorial::NONE && !IsInGuidedFight(); }
    static eTutorialControlState TutorialControlState() { return tutorialCS; }

    static inline Event<bool /*on*/> OnTutorialDpadEnableEvent;
    static inline Event<eTutorialControlState> OnTutorialControlState;
    static inline Event<eTutorialControlState> OnTutorialControlButtonClick;
    static inline Event<> OnSpTutorial;
    static inline Event<> OnStartGameplayTutorial;
};

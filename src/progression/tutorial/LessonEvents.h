#pragma once
#include "engine/base/Event.h"

enum class GachaType : int;
class LevelUpMaterial;
enum class eHealKitType : int;
enum class eTutorial : int;
enum class eTutorialControlState : int;

// Events between the screens and the code that gives the lessons.
struct LessonEvents {
    static inline Event<eTutorial> OnStartLesson;         // asks the tutorial to start this lesson
    static inline Event<eTutorial> OnPrepareGuidedFight;  // prepares the guided fight, which the caller then enters
    static inline Event<> OnFightEntered;
    static inline Event<eTutorialControlState> OnMoveDone;  // the player has done what the first guided fight asked for
    static inline Event<eTutorial> OnLessonBegins;
    static inline Event<eTutorial> OnLessonEnds;
    static inline Event<> OnRobotsShown;                           // the player is to choose a robot and upgrade it
    static inline Event<GachaType> OnCaseWaits;                    // the player has a loot case of this type to open
    static inline Event<eTutorial> OnFightWaits;                   // the player is one press away from the fight
    static inline Event<const LevelUpMaterial&> OnMaterialChosen;  // the player has chosen material for an upgrade
    static inline Event<eHealKitType> OnKitGiven;                  // a player who had no such kit gets one
};

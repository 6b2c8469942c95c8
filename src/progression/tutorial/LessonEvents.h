#pragma once
#include "engine/base/Event.h"

enum class GachaType : int;
class LevelUpMaterial;
enum class eHealKitType : int;
enum class eTutorial : int;
enum class eTutorialControlState : int;

// What the screens tell those who give the lessons, and hear of them.
struct LessonEvents {
    static inline Event<eTutorial> OnStartLesson;                  // this one, in the menu
    static inline Event<eTutorial> OnPrepareGuidedFight;           // whoever tells it enters the fight
    static inline Event<> OnFightEntered;                          // a lesson that led here ends
    static inline Event<eTutorialControlState> OnMoveDone;         // as the first guided fight has asked
    static inline Event<eTutorial> OnLessonBegins;                 // in the menu
    static inline Event<eTutorial> OnLessonEnds;                   // there
    static inline Event<> OnRobotsShown;                           // he is to choose one, and make it stronger
    static inline Event<GachaType> OnCaseWaits;                    // for the player to open it
    static inline Event<eTutorial> OnFightWaits;                   // he is one press away from it
    static inline Event<const LevelUpMaterial&> OnMaterialChosen;  // for an upgrade
    static inline Event<eHealKitType> OnKitGiven;                  // to a player who had none
};

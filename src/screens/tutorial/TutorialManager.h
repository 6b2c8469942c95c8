#pragma once
#include <string>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "ui/events/PanelTutorialEvents.h"
#include "ui/events/TutorialEvents.h"

enum class CharacterState : int;
enum class GachaType : int;
enum class eCharacterNames : int;
enum class eHealKitType : int;
enum class eRarity : int;
class CharacterDetails;
class PanelMenuSquadInfo;
struct Thing;

// Runs the first-time tutorial: three guided fights, and between them the steps of the menu. It does not decide which
// step is due; the screens' owner does. A step counts as complete once the player has done what it is about, and starts
// anew after a restart until then.
class TutorialManager : public Component, public TutorialEvents {
public:
    void StartMenuTutorial(eTutorial tutorial);
    // The player has had enough of a lesson in the menu. It counts as learnt, and waits among his objectives.
    void LeaveLesson();
    void EnterLessonsFight();                       // a lesson that led here ends with the fight that is entered now
    void InitGameplayTutorial(eTutorial tutorial);  // prepares that guided fight; the caller enters the fight
    void StartGameplayTutorial();                   // the fight begins
    void CompleteTutorial();
    void GiveUpTutorial();  // the fight was lost or left

    // Ends when the host has said it all.
    Routine DelayedTutorialText(std::vector<std::string> text, bool block, bool continueEnabled,
                                eTutorialTextType TutorialNPCType);
    void PlayLightAttackPrompt(const std::string& key, float delay);
    static void AddCharacterToTeam(eCharacterNames id, eRarity rarity, int slot);

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    // The lessons of the menu: screens/tutorial.
    Routine BeginMenuTutorial(eTutorial tutorial);
    void EndMenuTutorial(bool isLearnt = true);
    bool LeadsAway(eTutorial lesson) const;
    void TakeUpPutOff();
    Routine WaitForTurn();
    Routine WaitForPopups();
    static eTutorialTextType HostsFace();
    Routine Say(const char* key);                 // until the player goes on
    void Hint(const char* key);                   // stays while he does it
    static constexpr float TextAboveSquad = 368;  // below the player's bar
    void Suggest(const char* key);                // likewise, but he may touch anything
    void PointAt(SceneObject& target, const char* anim);
    void Release(SceneObject& target);
    static bool ConfirmPressed(SceneObject& pointedAt);  // by key; not while a window lies over it
    void UpdateFTUECharacter();
    Routine DelayedMenuTutorialLoot_1();
    Routine DelayedMenuTutorialLootBuy(GachaType gacha, Currency price);
    Routine DelayedMenuTutorialLootOpen(GachaType gacha);
    Routine DelayedMenuTutorialStory(eTutorial tutorial);
    Routine DelayedMenuTutorialTeam_1();
    Routine OpenTeamBuilder();
    Routine DelayedMenuTutorialUpgrade_1();
    static Routine GiveMaterial(Thing material, int count);
    Routine UseMaterial(Ref<PanelMenuSquadInfo> squad);
    Routine WaitForUpgrade(Ref<PanelMenuSquadInfo> squad);
    Routine DelayedMenuTutorialRepair(eTutorial tutorial);
    Routine UseKit(Ref<PanelMenuSquadInfo> squad, Ptr<CharacterDetails> robot, float before, eHealKitType kit);

    // The guided fights: TutorialManager_Fights.cpp.
    void InitGamePlayTutorial_1();
    void InitGamePlayTutorial_2();
    void InitGameplayTutorial_3();
    Routine CompleteGuidedFight();
    Routine DelayedGameplayTutorial_1();
    Routine DelayedGameplayTutorial_2();
    Routine DelayedGameplayTutorial_3();
    void UpdateGamePlay_1();
    void UpdateGamePlay_2();
    void GameControlPlay_1(eTutorialControlState state);
    void GameControlPlay_2(eTutorialControlState state);
    void OnTap();

    CharacterState cachedPrevStateOpp{};
    bool _tutorialText = false;
    bool isWaiting_ = false;  // the lesson, for its turn
    bool _tapped = false;     // what a lesson points at
    Ref<SceneObject> pointed_;
    eTutorial putOff_ = eTutorial::NONE;  // until he comes to the home screen, or to the lesson's own one
};

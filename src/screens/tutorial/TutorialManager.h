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

// Runs the tutorials: three guided fights, and the ones in the menu.
class TutorialManager : public Component, public TutorialEvents {
public:
    void StartMenuTutorial(eTutorial tutorial);
    // Ends the current menu tutorial early. It counts as learnt all the same.
    void LeaveLesson();
    void EnterLessonsFight();  // ends a tutorial that has led the player into the fight that begins now
    void InitGameplayTutorial(eTutorial tutorial);  // prepares a guided fight, which the caller enters
    void StartGameplayTutorial();                   // begins the lesson of the guided fight, once that fight has begun
    void CompleteTutorial();
    void GiveUpTutorial();  // ends the tutorial, which then doesn't count as learnt

    // Lets the host say `text`, and ends when everything is said.
    Routine DelayedTutorialText(std::vector<std::string> text, bool block, bool continueEnabled,
                                eTutorialTextType TutorialNPCType);
    void PlayLightAttackPrompt(const std::string& key, float delay);
    static void AddCharacterToTeam(eCharacterNames id, eRarity rarity, int slot);

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    Routine BeginMenuTutorial(eTutorial tutorial);
    void EndMenuTutorial(bool isLearnt = true);
    bool LeadsAway(eTutorial lesson) const;
    void TakeUpPutOff();
    Routine WaitForTurn();
    Routine WaitForPopups();
    static eTutorialTextType HostsFace();
    Routine Say(const char* key);
    void Hint(const char* key);                   // shows a text that stays while the player does what it says
    static constexpr float TextAboveSquad = 368;  // vertical position of the text, below the player's bar
    void Suggest(const char* key);                // shows a text that stays while the player may touch anything
    void PointAt(SceneObject& target, const char* anim);
    void Release(SceneObject& target);
    // True if the player has pressed a key that acts as a press on this object. False if a popup covers the object.
    static bool ConfirmPressed(SceneObject& pointedAt);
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
    bool isWaiting_ = false;  // the tutorial waits until nothing else is shown
    bool _tapped = false;
    Ref<SceneObject> pointed_;
    // A postponed tutorial, which begins on the home page or on the screen that it is about.
    eTutorial putOff_ = eTutorial::NONE;
};

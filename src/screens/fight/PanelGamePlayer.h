#pragma once
#include "fight/events/PanelGamePlayerEvents.h"
#include "screens/fight/PanelGamePlayerObject.h"
#include "ui/PanelBase.h"

class ZELTTagTeam;
enum class eAbilityCategoryType : int;
enum class eCharacterAbility : int;

class PanelGameDodgeMeter : public engine::UIView {
public:
    void Start() override { dodgeBar->SetValue(1); }

protected:
    WIDGET(UIProgressBar, dodgeBar);
};

// The bars above a fight: health, teams, energy and abilities of both sides, the clock and the pause button.
class PanelGamePlayer : public PanelBase, public PanelGamePlayerEvents {
public:
    HANDLER(OnButton_Pause);
    HANDLER(OnButton_Cheat);

private:
    WIDGET(SceneObject, objPlayer);
    WIDGET(SceneObject, objOpponent);
    WIDGET(SceneObject, playerWidget);
    WIDGET(SceneObject, opponentWidget);
    WIDGET(PanelGamePlayerObject, playerObj);
    WIDGET(PanelGamePlayerObject, opponentObj);
    WIDGETS(PanelGamePlayerTagObject, playerTagObjs);
    WIDGETS(PanelGamePlayerTagObject, opponentTagObjs);
    WIDGET(PanelGameDodgeMeter, playerDodgeObj, Optional);
    WIDGET(PanelGameDodgeMeter, opponentDodgeObj, Optional);
    WIDGET(SceneObject, buttonPause);
    WIDGET(SceneObject, buttonCheat, Optional);
    WIDGET(UILabel, m_roundNumberText);
    WIDGET(UIGrid, gridMiddle);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objLadder);
    WIDGET(UISprite, spriteLadderFill);
    WIDGET(ParticleSpawnner, vfxLadderInit);
    WIDGET(ParticleSpawnner, vfxLadderActive);
    WIDGET(UIGrid, gridTagPlayer);
    WIDGET(UIGrid, gridTagOpponent);
    WIDGET(UIGrid, gridAbilityPlayer);
    WIDGET(UIGrid, gridAbilityOpponent);
    WIDGET(UIProgressBar, spProgressBar);
    WIDGET(UIProgressBar, spProgressBarOpp);
    WIDGET(UIProgressBar, spFillBar);
    WIDGET(UIProgressBar, spFillBarOpp);
    WIDGETS(SceneObject, spBarPlayer);
    WIDGETS(SceneObject, spBarOpp);
    WIDGETS(SceneObject, spLockPlayer);  // shown for a level of special moves that the robot hasn't unlocked yet
    WIDGETS(SceneObject, spLockOpp);
    WIDGET(SceneObject, m_Ftue_bar);
    VALUE(std::vector<Color>, spColor);

    void InitializePanel() override;
    void PrepareDisablePanel(bool) override { StopAllRoutines(); }
    void Update() override;

    struct Side {
        PanelGamePlayerObject* health;
        const std::vector<Ref<PanelGamePlayerTagObject>>* tags;
        UIGrid *tagGrid, *abilityGrid;
        std::vector<Ref<PanelGamePlayerAbilityObject>>* abilities;
        UIProgressBar *gauge, *level;
        const std::vector<Ref<SceneObject>>* marks;
        int* index;
        ZELTTagTeam* team;
    };
    Side Of(bool player);
    void Subscribe();
    bool HasLadder() const { return matchType == eMatchType::LADDER || matchType == eMatchType::SPECIAL_9; }

    void InitAbilities();
    void InitHealth(eMatchType match);
    void InitTimer(eMatchType match);
    void InitTags(bool player);
    void SetSpBar(bool isPlayer, int index);
    // The robot that comes into the arena if the player presses the key for changing robots; null if there is none.
    PanelGamePlayerTagObject* NextRobot();
    void ShowTagKey();

    void OnEnableHud(bool show, bool showPause);
    void OnHealthInit(bool player, Ptr<CharacterDetails> details, float health, float value);
    void OnHealthDamage(bool player, int damage, float health, float current);
    void OnBattleMeterInit(bool player, bool sp1Locked, bool sp2Locked, float points);
    void OnUpdateBattleMeter(bool player, float fill);
    void OnSpUpdate(bool player, int level);
    void OnBattelGuageMeter(bool player, float fill, eSP_LEVEL level);
    void OnPinAdjust(bool player, float value);
    void OnTagCharacter3v3(bool player, int tagIn, int tagOut);
    void OnAttemptTag(bool player);
    void OnAbilityInit(int owner, AbilityBase* ability);
    void OnAbilityEnd(int owner, eCharacterAbility ability, eAbilityCategoryType category);
    void OnAbilityPower(int owner, eCharacterAbility ability, eAbilityCategoryType category, int power);
    void OnAbilityRefresh(int side) { Of(side == 1).abilityGrid->Reposition(); }
    void OnResetAllAbilities();
    PanelGamePlayerAbilityObject* FindAbility(bool player, eCharacterAbility ability);
    void OnToggleCinematic(bool on, float time);
    void OnTutorialDpadEnable(bool value);

    void ShowTime(float seconds);
    void ShowClock(bool isShown);
    void onStartShowTimer();
    void onTimerOverEvent();
    Routine DelayedTimer();
    void OnTimer(float left);
    void OnLadderDamage(float damage, bool dead);
    void OnLadderReset(bool enable);

    eMatchType matchType = eMatchType::NONE;
    float timerMatch = 0;
    int timerSeconds = 0;
    bool ladderDamageFull = false, ladderDamageActive = false, cinematicActive = false;
    float ladderDamage = 0, ladderDamageMax = 0;
    int indexPlayer = 0, indexOpponent = 0;
    std::vector<Ref<PanelGamePlayerAbilityObject>> abilityPlayerObjects, abilityOpponentObjects;
};

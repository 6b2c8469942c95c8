#pragma once
#include <string>

#include "engine/base/Ptr.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "ui/PanelBase.h"

class AnimationController;
enum class eAbilityCategoryType : int;
enum class eCharacterAbility : int;

// A line that says that an ability has started, or that abilities were removed.
struct AbilityNotification {
    eCharacterAbility Ability{};  // NONE: the line is about a removal
    eAbilityCategoryType Category{};
    std::string Text;
    float Timer = 0;  // seconds for which the line is still shown
    int Buff = 0;     // 1: good for the robot on this side; -1: bad for it; 0: the line is about a removal
    float Shown = 0;  // seconds for which the line has been shown
};

// The short notices during a fight, such as damage numbers, warnings, combos, names of moves, and abilities.
class PanelGameNotification : public PanelBase, public PanelGameNotificationEvents {
public:
    static constexpr int INIT_LABELS = 4;  // labels on each side, for words and damage numbers
    static constexpr float TIME_DAMAGE_MOVE = 0.75f, TIME_DAMAGE_ALPHA = 0.75f;

private:
    WIDGET(SceneObject, objLeft);
    WIDGET(SceneObject, objRight);
    WIDGET(SceneObject, objAbilityPlayer);
    WIDGET(SceneObject, objAbilityOpponent);
    WIDGETS(UILabel, labelAbilityPlayer, OwnHolder);
    WIDGETS(UILabel, labelAbilityOpponent, OwnHolder);
    WIDGET(SceneObject, objDamagePlayer);
    WIDGET(SceneObject, objDamageOpponent);
    WIDGET(UILabel, labelTickPlayer);
    WIDGET(UILabel, labelTickOpponent);
    WIDGET(UIWidget, objComboPlayer);
    WIDGET(UISprite, spriteComboPlayer);
    WIDGET(SceneObject, objComboPlayerScale);
    WIDGET(UILabel, labelComboPlayer);
    WIDGET(UIWidget, objComboOpponent);
    WIDGET(UISprite, spriteComboOpponent);
    WIDGET(SceneObject, objComboOpponentScale);
    WIDGET(UILabel, labelComboOpponent);
    WIDGET(UIWidget, objActionPlayer);
    WIDGET(UISprite, spriteActionPlayer);
    WIDGET(UILabel, labelActionPlayer);
    WIDGET(UIWidget, objActionOpponent);
    WIDGET(UISprite, spriteActionOpponent);
    WIDGET(UILabel, labelActionOpponent);
    WIDGET(UIWidget, objMovePlayer);
    WIDGET(UISprite, spriteMovePlayer);
    WIDGET(UILabel, labelMovePlayer);
    WIDGET(UIWidget, objMoveOpponent);
    WIDGET(UISprite, spriteMoveOpponent);
    WIDGET(UILabel, labelMoveOpponent);
    WIDGET(UIWidget, objSpeciaAction);
    WIDGET(UILabel, labelSpecial);
    WIDGET(UISprite, spriteSpecilaBg);
    WIDGET(UIWidget, objSlideDown);
    WIDGET(UILabel, labelSlideDown);
    WIDGET(UILabel, labelKnockOut);
    VALUE(Color, colorNotifDefault);
    VALUE(Color, colorNotifMelee);
    VALUE(Color, colorNotifAttacked);
    VALUE(Color, colorDamagePositive);
    VALUE(Color, colorDamageNegative);
    VALUE(Color, colorDamageCritical);

    void InitializePanel() override;
    void LateUpdate() override;

    struct Side {
        int number = 1;  // 1: the player; 2: the opponent
        float rest = 0;  // position outside the screen where the boxes wait
        std::vector<Ref<UILabel>>* abilityLines = nullptr;
        std::vector<Ref<UILabel>> damage;
        std::size_t nextDamage = 0;
        bool isWarned = false;                   // the latest word above this side's robot was a warning
        std::vector<AbilityNotification> queue;  // lines about abilities, the oldest first
        std::string toldMove;
        double toldMoveUntil = 0;
    };
    Side& Of(int number) { return number == 1 ? player : opponent; }
    void InitLabels(SceneObject& obj, std::vector<Ref<UILabel>>& labels);
    void PlaceSides();

    void OnUpdateAbility(int side, eCharacterNames owner, AbilityBase* ability, float seconds);
    void OnAbilityEnd(int owner, eCharacterAbility ability, eAbilityCategoryType category);
    void OnRemoveAbility(int side, eAbilityCategoryType category);
    void RefreshAbility(Side& side);
    static void FitGrounds(const Side& side);
    Routine DelayedUpdateAbility();

    void OnUpdateCombo(int playerCount, int opponentCount);
    void ShowCombo(Side& side, UIWidget& box, SceneObject& scaled, UILabel& label, int count);
    void OnUpdateDamage(int side, int amount, bool critical, bool tally);
    void OnWord(int side, const std::string& word, bool isDanger);
    void OnAlarm(int side, const std::string& word);
    void OnAdvice(int number, const std::string& advice, float seconds);
    void OnOpen(int number, float seconds);
    void OnWordOver(int number);
    void OnState(AnimationController* fighter, CharacterState before, CharacterState now);
    void RiseNext(Side& side, float scale = 1);
    static std::vector<UILabel*> StillRead(const Side& side, bool areWords);
    static float MakeRoom(const Side& side, float from);
    static glm::vec2 BesideStruck(const Side& side);
    // Moves words of this side off the robots. `farthest`: how far they move at most.
    void KeepOffBodies(const Side& side, float farthest);
    void SetUpdateDamage(UILabel& label, int amount, bool critical, bool tally);
    void OnHealthTick(int side, int amount);
    static void Rise(UILabel& label, float aside, float height, float from = 0, float scale = 1);
    void OnUpdateAction(int side, const std::string& text, float seconds);
    void OnUpdateMove(int side, const std::string& text, float seconds);
    void ShowBox(const std::string& name, UIWidget& box, float rest, float seconds);
    Routine DelayedBox(Ref<UIWidget> box, float rest, float seconds);
    void OnSlideDown(const std::string& text, float seconds);
    Routine PlaySlideDown();
    void SpecialPerform(CharacterState state, eRobotType robot, bool perform);
    void ShowSpecial(bool isShown);
    void OnUpdateReset();
    void StandAlone(bool isAlone);
    void OnLastWord(const std::string& word);
    Routine ShowLastWord();
    void OnToggleCinematic(bool on, float time);
    void PutAwayBlows();
    void RestBoxes();

    Side player, opponent;
    // Texts that wait for their turn, with the seconds for which they are shown.
    std::vector<std::pair<std::string, float>> slidesDown;
};

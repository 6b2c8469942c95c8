#pragma once
#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"

class QV_Session;
class Team;
enum class eCharacterColors : int;

// A slot of the player's defence team. It holds a robot, or is empty or still locked.
class PanelMenuVersusDefenseObject : public PanelMenuSquadSelectTeamObject {
public:
    void InitTeam(int index, Callback<int> select);
    void EnableTeam(Team& team);
    void OnButton_Select() override;
    void OnButton_Synergy() override;
    HANDLER(OnButton_Bonus);

private:
    WIDGET(UIWidget, objBonus);  // the slot's bonus for one class of robots; bright if the robot gets it
    WIDGET(UISprite, spriteBonus);
    WIDGET(UILabel, labelBonus);

    void InitBonus(eCharacterColors color, float bonus);

    eCharacterColors _color{};
    int _bonus = 0;  // in percent
    Robots _team;
    Callback<int> _select;
};

// An attack on the player's defence team. If it was successful, the player can take revenge.
class PanelMenuVersusRevengeObject : public engine::UIView {
public:
    void EnableRaid(const QV_Session& raid);
    HANDLER(OnButton_Select);
    HANDLER(OnButton_Profile);

private:
    WIDGET(UITexture, textureUser);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelTime);
    WIDGET(SceneObject, buttonRevenge);
    WIDGET(SceneObject, labelHeld);

    std::string sessionID, _userName;
};

// The page of the rivals: the player's defence team, and attacks on other players.
class PanelMenuVersusRivals : public engine::UIView {
public:
    MEMBER_ENUM(eVersusRivalsState, DEFENSE, OPPONENT)
    void EnableRivals();          // shows the tab where the player was last
    static bool ShowsRevenges();  // the list of attackers is visible

    Event<const std::string& /*user name; empty: anybody*/> OnFind;
    Event<> OnContinue, OnQuit;
    HANDLER(OnButton_ClaimIncome);
    HANDLER(OnButton_AttemptFindMatch);
    HANDLER(OnSearchSubmit);
    HANDLER(OnButton_Continue) { OnContinue(); }
    HANDLER(OnButton_Quit) { OnQuit(); }

private:
    WIDGET(SceneObject, panelRivalsDefense);
    WIDGET(UIScrollView, scrollDefense);
    WIDGET(UIGrid, gridDefense);
    WIDGET(UILabel, labelDefense);
    WIDGET(UILabel, labelIncome);
    WIDGET(UILabel, labelIncomeTime);
    WIDGET(SceneObject, objIncomeClaim);
    WIDGET(UILabel, labelIncomeTween);

    WIDGET(SceneObject, panelRivalsMatch);
    WIDGET(UIScrollView, scrollRevenge);
    WIDGET(UIGrid, gridRevenge);
    WIDGET(SceneObject, labelRevengeEmpty);
    WIDGET(SceneObject, objSearch);
    WIDGET(UIInput, inputRivalsSearch);

    // The search for a rival, or the rival that the player is attacking; visible on both tabs.
    WIDGET(SceneObject, objMatch);
    WIDGET(SceneObject, objMatchInactive);
    WIDGET(UIWidget, buttonFind);  // faint if the player has no defence team
    WIDGET(UILabel, labelFind);
    WIDGET(SceneObject, objFindCost);
    WIDGET(UISprite, spriteFindCost);
    WIDGET(UILabel, labelFindCost);
    WIDGET(SceneObject, objMatchActive);
    WIDGET(UILabel, labelRival);
    WIDGET(UILabel, labelProgress);

    // `isNew`: false if the player is already looking at this tab.
    void ChangeState(eVersusRivalsState state, bool isNew = true);
    void LoadDefense();
    void LoadMatch();
    void ShowCompany();
    void LoadRevenge();
    Routine UpdateIncome();

    static Ref<PanelMenuVersusRivals> _instance;
    eVersusRivalsState _state = eVersusRivalsState::DEFENSE;
    std::vector<Ref<PanelMenuVersusDefenseObject>> defenseObjects;
    std::vector<Ref<PanelMenuVersusRevengeObject>> revengeObjects;
};

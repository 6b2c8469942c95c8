#pragma once
#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"

class QV_Session;
class Team;
enum class eCharacterColors : int;

// A place in the player's line of defence: a robot, a free place, or one that opens later. Most are made for a class.
class PanelMenuVersusDefenseObject : public PanelMenuSquadSelectTeamObject {
public:
    void InitTeam(int index, Callback<int> select);
    void EnableTeam(Team& team);  // the place of its own in it
    void OnButton_Select() override;
    void OnButton_Synergy() override;
    HANDLER(OnButton_Bonus);

private:
    WIDGET(UIWidget, objBonus);  // bright when the robot has it
    WIDGET(UISprite, spriteBonus);
    WIDGET(UILabel, labelBonus);

    void InitBonus(eCharacterColors color, float bonus);

    eCharacterColors _color{};
    int _bonus = 0;  // percent
    Robots _team;
    Callback<int> _select;
};

// Somebody who has attacked that line. Who has beaten it can be fought back.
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

// Rivals: who defends the player's garage and what that brings, and the way to the lines of others.
class PanelMenuVersusRivals : public engine::UIView {
public:
    MEMBER_ENUM(eVersusRivalsState, DEFENSE, OPPONENT)
    void EnableRivals();          // on the page where the player was
    static bool ShowsRevenges();  // he looks at the list of those who have attacked his line

    Event<const std::string& /*of whom; empty: anybody*/> OnFind;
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
    WIDGET(UILabel, labelDefense);  // how strong the line is
    WIDGET(UILabel, labelIncome);
    WIDGET(UILabel, labelIncomeTime);
    WIDGET(SceneObject, objIncomeClaim);
    WIDGET(UILabel, labelIncomeTween);  // what has just been taken

    WIDGET(SceneObject, panelRivalsMatch);
    WIDGET(UIScrollView, scrollRevenge);
    WIDGET(UIGrid, gridRevenge);
    WIDGET(SceneObject, labelRevengeEmpty);
    WIDGET(SceneObject, objSearch);
    WIDGET(UIInput, inputRivalsSearch);

    WIDGET(SceneObject, objMatch);  // beside the robot, or below the line
    WIDGET(SceneObject, objMatchInactive);
    WIDGET(UIWidget, buttonFind);  // faint while nobody stands on guard
    WIDGET(UILabel, labelFind);
    WIDGET(SceneObject, objFindCost);  // hidden where it is free
    WIDGET(UISprite, spriteFindCost);
    WIDGET(UILabel, labelFindCost);
    WIDGET(SceneObject, objMatchActive);  // a run is under way
    WIDGET(UILabel, labelRival);
    WIDGET(UILabel, labelProgress);

    void ChangeState(eVersusRivalsState state, bool isNew = true);  // else he looks at it already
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

#pragma once
#include <algorithm>

#include "core/GameTypes.h"
#include "robots/SquadInfo.h"
#include "screens/items/FilterTypes.h"
#include "screens/menu/TabBar.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squad/RobotPlate.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "screens/squadselect/TeamRequest.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"
#include "ui/UIGridWrap.h"

enum class eMatchGenderWarningType : int;
class CharacterDetails;
class EventData;
class FeaturedCharacters;
class PanelMenuFilterObject;
class PanelMenuSquadSelectListObject;
class PanelMenuSquadSelectOpponentObject;
class PanelMenuSquadSelectTeamListObject;
class PanelMenuSquadSelectTeamObject;
class Team;

// The page on which the player builds a team.
class PanelMenuSquadSelectTeam : public PanelBase, public PanelMenuSquadSelectTeamEvents {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    bool ListActive() const { return _listActive; }
    bool IsFiltering() const;
    bool IsFull() const;
    Robots Members() const;
    const SceneObject* NextStep() const;  // what to press next to change the team; may be null

    HANDLER(OnButton_SelectTeam);
    HANDLER(OnButton_SelectList);
    HANDLER(OnButton_FeaturedCharacter);
    HANDLER(OnButton_ClassInfo);
    HANDLER(OnButton_ReqInfo);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Preview);
    HANDLER(OnButton_SeasonPass);
    HANDLER(OnButton_Heal);

private:
    WIDGET(SceneObject, panelTeam);
    WIDGET(UILabel, labelEpisode);
    WIDGET(UIGrid, gridTeam);
    WIDGET(SceneObject, panelOpponents);
    WIDGET(UIGrid, gridOpponents);
    WIDGET(UILabel, oppMale);
    WIDGET(UILabel, oppFemale);
    WIDGET(SceneObject, objReq);
    WIDGET(UILabel, oppReq);  // number of map nodes that only admit certain robots
    WIDGET(UILabel, labelRatingTarget);
    WIDGET(UILabel, labelRatingTotal);
    WIDGET(UILabel, labelRatingTotalTitle);
    WIDGET(UILabel, labelWorth);  // the points that this team would get for a win in a versus event
    WIDGET(UIWidget, widgetButton);
    WIDGET(UILabel, labelReady);
    WIDGET(SceneObject, buttonPass);
    WIDGET(UILabel, labelRules);
    WIDGET(UILabel, labelChoose);  // tells the player why no robot can be chosen, or what to do
    WIDGET(UIGrid, gridButtonsCenter);
    WIDGET(SceneObject, buttonRewards);
    WIDGET(SceneObject, buttonPreview);
    WIDGET(SceneObject, buttonFeaturedHeadliner);
    WIDGET(SceneObject, buttonHeal);
    WIDGET(SceneObject, objCost);
    WIDGET(UISprite, spriteCost);
    WIDGET(UILabel, labelCost);

    WIDGET(SceneObject, panelList);
    WIDGET(RobotPlate, plate);
    WIDGET(SceneObject, objSelected);
    WIDGET(UIGrid, gridSelected);
    WIDGET(SceneObject, objOpponent);
    WIDGET(PanelMenuSquadCardObject, cardOpponent);
    WIDGET(UILabel, labelStronger);
    WIDGET(UIScrollView, scrollList);
    WIDGET(UIScrollBarWrap, objScrollbar);
    WIDGET(UIGridWrap, gridList);
    WIDGET(SceneObject, objFilterPanel);
    WIDGET(UIWidget, buttonList);
    WIDGET(SceneObject, objCostList);
    WIDGET(UISprite, spriteCostList);
    WIDGET(UILabel, labelCostList);
    WIDGET(SceneObject, buttonHealList);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool instant) override;
    void DestroyPanel() override;
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    void OnListBack();

    // INIT_TEAM: the most slots that any team has, which is the defence team in versus.
    static constexpr int INIT_TEAM = 8, Rows = 4;

    Team& CurrentTeam() const;
    // How many robots the team needs. In a versus event every slot must be filled.
    int LeastRobots() const { return request.mode == eGameMode::PVP_EVENT ? std::max(request.places, 1) : 1; }

    void LoadTeam();
    void LoadOpponents();
    void LoadRules();
    std::string WhoMayCome() const;
    std::string WhatToDo() const;
    bool MayCome(const Ptr<CharacterDetails>& robot) const;
    void RefreshTeam();
    void SuggestUpgrades() const;
    void OnTeamSelect(int index);
    void OnTeamSynergy(int index);
    void OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup);

    bool IsForBout() const { return IsAgainstPlayer(request.mode); }
    // The most damaged robot that could fight, or null if none needs a repair.
    Ptr<CharacterDetails> WhoNeedsRepair() const;
    void ShowRepair();
    void TellOfWounds();
    void OnRepaired();
    void OnRested();

    Ptr<EventData> PlayedEvent() const;  // null outside of events
    bool LacksPass() const;
    bool IsOver() const;
    void LeaveOver();
    Routine WatchEvent();
    static void Say(const std::string& title, const std::string& text);
    void SayTooFew();
    const char* MissingGender() const;
    eMatchGenderWarningType AskedGender() const;  // which gender the map says that the team needs
    bool Needs(bool male) const;
    bool IsMixedForVersus() const;
    bool MayJoin(const CharacterDetails& robot) const;
    // Whether the list shows the robots' gender. On a map, a fight may admit only one gender. In a versus event, all
    // robots of a team must have the same gender.
    bool IsChosenByGender() const { return request.episode || LeastRobots() > 1; }
    void ConfirmVersus();
    // The robots that the alliance's season features; null if there are none, and outside of alliance events.
    const FeaturedCharacters* Stars() const;
    void AskForStars();
    void ConfirmRating(float tolerance);
    // On a map, leaves only the robots that may fight in at least one of its fights.
    Robots WhoMayFight(const Robots& robots) const;
    bool CanBeStronger() const;
    void OnPopupRatingMismatch(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void SelectTeam();

    void Measure();
    void OnResize();
    void PlaceSelected();
    void AddCells();
    void EnableList(bool enable);
    void OpenList(int slot) { OpenList(slot, TeamByPlace()); }
    void OpenList(int slot, Robots robots);  // opens the list of robots, in which `robots` are already chosen
    Robots PickedInList() const;             // the robots chosen in the list, which aren't the team yet
    void ShowChosen();
    void ShowOpponent();
    Robots TeamByPlace() const;
    void LoadSquadSelect();
    void Choose(const SquadInfo& robot);
    void ShowCell(int cell, int item);
    void WrapSquadSelect(int index, int row);
    void RefreshCells();
    void OnListSelect(int index);
    bool IsBusy(const CharacterDetails& robot) const;
    bool NeedsFree() const;         // whether resting robots, and those of other versus teams, can't be chosen
    std::string WhyNobody() const;  // says that all robots are busy or resting; empty if that isn't so
    std::string RestInDuel() const;
    Routine DelayedUpdateRest();
    void OnTeamSelectIndex(int index);
    void MoveToClass(eCharacterColors robotsClass);
    int FindSelected(const SquadInfo& robot) const;  // the slot for which this robot is chosen in the list; -1: none
    void SelectList();

    static FilterSorts filterSort;  // how the player has sorted the list; remembered while the program runs
    static FilterChoices filterTypes;

    TeamRequest request;
    int teamMax = 0;
    int teamIndex = -1;  // the slot for the robot that the player chooses next; -1: no slot is free
    bool isPlacePressed = false;
    int recommendedRating = 0, totalRating = 0;
    Ptr<CharacterDetails> missing;  // a robot that the proposed team leaves out because of its damage
    bool _listActive = false;
    int listColumns = 1, listMax = 999;  // listMax: number of tiles in full rows
    Robots opponents;                    // all opponents of the map
    Robots listCharacters;
    Robots picked;
    std::vector<Ref<PanelMenuSquadSelectTeamObject>> teamObjects;
    std::vector<Ref<PanelMenuSquadSelectTeamListObject>> listSelectedObjects;
    std::vector<Ref<PanelMenuSquadSelectOpponentObject>> opponentObjects;
    std::vector<Ref<PanelMenuSquadSelectListObject>> listObjects;
    Ref<PanelMenuFilterObject> filterObj;
    TabBar tabs;
};

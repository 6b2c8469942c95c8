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

// The team's builder. One view shows the team beside what the episode asks for, the other the robots to choose from.
// What is chosen there becomes the team when the player says so.
class PanelMenuSquadSelectTeam : public PanelBase, public PanelMenuSquadSelectTeamEvents {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    void EnableTeamSelect(const TeamRequest& team) { request = team, picked.clear(); }  // before it is enabled
    bool ListActive() const { return _listActive; }
    bool IsFiltering() const;
    bool IsFull() const;  // nobody else has a place
    Robots Members() const;
    const SceneObject* NextStep() const;  // what leads to another team
    void OnListBack();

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
    WIDGET(UILabel, oppReq);  // places that ask for certain robots
    WIDGET(UILabel, labelRatingTarget);
    WIDGET(UILabel, labelRatingTotal);
    WIDGET(UILabel, labelRatingTotalTitle);
    WIDGET(UILabel, labelWorth);  // what a win in a versus event brings this team
    WIDGET(UIWidget, widgetButton);
    WIDGET(UILabel, labelReady);
    WIDGET(SceneObject, buttonPass);  // in its place, where the player needs one first
    WIDGET(UILabel, labelRules);      // who may come
    WIDGET(UILabel, labelChoose);     // the same beside the list, where the others are missing
    WIDGET(UIGrid, gridButtonsCenter);
    WIDGET(SceneObject, buttonRewards);
    WIDGET(SceneObject, buttonPreview);
    WIDGET(SceneObject, buttonFeaturedHeadliner);
    WIDGET(SceneObject, buttonHeal);
    WIDGET(SceneObject, objCost);
    WIDGET(UISprite, spriteCost);
    WIDGET(UILabel, labelCost);

    WIDGET(SceneObject, panelList);
    WIDGET(RobotPlate, plate);  // of who was chosen last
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

    static constexpr int INIT_TEAM = 8, Rows = 4;  // defenders are the most

    Team& CurrentTeam() const;
    // A versus event is fought by as many as it has places.
    int LeastRobots() const { return request.mode == eGameMode::PVP_EVENT ? std::max(request.places, 1) : 1; }

    // --- the team
    void LoadTeam();
    void LoadOpponents();
    void LoadRules();
    std::string WhoMayCome() const;
    std::string WhatToDo() const;  // where no rule says who may come
    bool MayCome(const Ptr<CharacterDetails>& robot) const;
    void RefreshTeam();
    void SuggestUpgrades() const;
    void OnTeamSelect(int index);
    void OnTeamSynergy(int index);
    void OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup);

    // --- wounds; on a map the page before the fight is about them
    bool IsForBout() const { return IsAgainstPlayer(request.mode); }
    Ptr<CharacterDetails> WhoNeedsRepair() const;  // most, of those chosen and who is missing; none: all are whole
    void ShowRepair();
    void TellOfWounds();
    void OnRepaired();
    void OnRested();

    // --- ready?
    Ptr<EventData> PlayedEvent() const;  // none in other modes
    bool LacksPass() const;
    bool IsOver() const;
    void LeaveOver();
    Routine WatchEvent();
    static void Say(const std::string& title, const std::string& text);
    void SayTooFew();  // for a league's team
    const char* MissingGender() const;
    eMatchGenderWarningType AskedGender() const;  // by the map itself
    bool Needs(bool male) const;
    bool IsMixedForVersus() const;
    bool MayJoin(const CharacterDetails& robot) const;
    // On a map each opponent wants somebody of his own, and a league's team is all male or all female.
    bool IsChosenByGender() const { return request.episode || LeastRobots() > 1; }
    void ConfirmVersus();
    const FeaturedCharacters* Stars() const;  // who bring more points here; null when nobody does
    void AskForStars();
    void ConfirmRating(float tolerance);
    Robots WhoMayFight(const Robots& robots) const;  // those of them that the map lets in anywhere
    bool CanBeStronger() const;
    void OnPopupRatingMismatch(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void SelectTeam();

    // --- the list
    void Measure();
    void OnResize();
    void PlaceSelected();
    void AddCells();
    void EnableList(bool enable);
    void OpenList(int slot) { OpenList(slot, TeamByPlace()); }
    void OpenList(int slot, Robots robots);  // who stand beside it
    Robots PickedInList() const;             // they stand there, and become the team when he says so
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
    bool NeedsFree() const;         // robots that neither rest nor fight for another team
    std::string WhyNobody() const;  // can be chosen now; empty when one can
    bool IsForPointsAlone() const;
    Routine DelayedUpdateRest();
    void OnTeamSelectIndex(int index);
    void MoveToClass(eCharacterColors robotsClass);
    int FindSelected(const SquadInfo& robot) const;  // its place among the selected; -1: it is none of them
    void SelectList();

    static FilterSorts filterSort;  // stay as the player left them
    static FilterChoices filterTypes;

    TeamRequest request;
    int teamMax = 0;              // places that are open
    int teamIndex = -1;           // the place beside the list that is filled next
    bool isPlacePressed = false;  // by the player, in the list
    int recommendedRating = 0, totalRating = 0;
    Ptr<CharacterDetails> missing;  // because of its wounds
    bool _listActive = false;
    int listColumns = 1, listMax = 999;  // cells in use
    Robots opponents;                    // that wait in the episode
    Robots listCharacters;
    Robots picked;  // in the list, before the player went to look at something else: he finds them again
    std::vector<Ref<PanelMenuSquadSelectTeamObject>> teamObjects;
    std::vector<Ref<PanelMenuSquadSelectTeamListObject>> listSelectedObjects;
    std::vector<Ref<PanelMenuSquadSelectOpponentObject>> opponentObjects;
    std::vector<Ref<PanelMenuSquadSelectListObject>> listObjects;
    Ref<PanelMenuFilterObject> filterObj;
    TabBar tabs;
};

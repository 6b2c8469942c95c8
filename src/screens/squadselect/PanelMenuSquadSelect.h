#pragma once
#include <optional>

#include "core/GameTypes.h"
#include "core/MatchTypes.h"
#include "player/items/Thing.h"
#include "progression/MatchUp.h"
#include "progression/mapfight/FreeRepair.h"
#include "robots/SquadInfo.h"
#include "screens/menu/TabBar.h"
#include "screens/nodemap/PanelMenuNodeSelectBadgeObject.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"
#include "screens/squadselect/PanelMenuSquadSelectVersusObject.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelNotificationEvents.h"

class EpisodeData;
class PanelMenuSquadSelectObject;

// The last page before a fight.
class PanelMenuSquadSelect : public PanelBase, public PanelMenuSquadSelectEvents {
public:
    using Robots = MatchUp::Robots;

    HANDLER(OnButton_Fight);
    HANDLER(OnButton_AutoFight);
    HANDLER(OnButton_Heal);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Class);
    HANDLER(OnButton_Upgrade);
    HANDLER(OnButton_Swap);
    HANDLER(OnButton_Team);
    HANDLER(OnButton_VersusBoosts);

private:
    WIDGET(UIWidget, widgetScreen);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelMatch);
    WIDGET(UISprite, spriteRule);
    WIDGET(UILabel, labelRule);
    WIDGET(UILabel, labelPrizes);
    WIDGET(UILabel, labelClock);  // time left until other members of the alliance may take this map node
    WIDGET(PanelMenuNodeSelectBadgeObject, badgeMatch);  // the rule of the match, or else the kind of fight
    WIDGET(SceneObject, panelSingle);
    WIDGET(PanelMenuSquadSelectVersusObject, versusObj);
    WIDGET(SceneObject, spriteMeter);
    WIDGET(SceneObject, panelTag);
    WIDGET(UIGrid, gridVSTag);
    WIDGET(SceneObject, spriteMeterTag);
    WIDGET(UIGrid, gridTeam);
    WIDGET(UIGrid, gridActions);
    WIDGET(SceneObject, buttonHeal);
    WIDGET(SceneObject, buttonUpgrade);
    WIDGET(SceneObject, buttonSwap);
    WIDGET(SceneObject, buttonTeam);
    WIDGET(SceneObject, buttonVersusBoost);
    WIDGET(UISprite, spriteBoosts);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UIWidget, widgetRewards);
    WIDGET(SceneObject, buttonFight);
    WIDGET(UIWidget, buttonFightAuto);
    WIDGET(SceneObject, buttonFightInvalid);
    WIDGET(UILabel, labelFightInvalid);
    WIDGET(SceneObject, buttonChange);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool instant) override;

    void EnableSquadSelect(const SquadRequest& request);
    void OnBack();
    // A versus fight, whose opponent was found on another page.
    bool IsMatched() const { return selectMode == eGameMode::PVP_EVENT; }
    // In a surprise fight the player gets a robot for this fight only.
    bool IsRobotLent() const { return selectFight == eFightType::FIGHT_SURPRISE; }
    bool IsTeamFixed() const { return IsMatched() || selectMode == eGameMode::PVP_RIVAL || IsRobotLent(); }
    bool IsSingle() const;  // whether one robot fights against one
    const NodeFight& ThisFight() const;
    void LoadTeam();
    Routine DelayedRepair(FreeRepair::Healths healths);
    void LoadRules(const NodeFight& fight);
    void OnSquadSelect(int index);
    void SelectSquad(int index, bool instant);
    void LoadSingle();
    int FirstPick() const;  // position in the team of the robot that is selected at first
    void PulseHeal(bool pulse);
    void ShowTeam(int slot);
    void ShowMap();
    Ptr<CharacterDetails> RobotAt(int index) const;         // null for an empty slot
    int PlaceOf(const Ptr<CharacterDetails>& robot) const;  // position in the team; -1: not in it
    Ptr<CharacterDetails> PickedRobot() const { return RobotAt(selectIndex); }

    void LoadTag();
    void OnSquadSelectCard(int index);
    void OnSquadSelectTag(int slot);
    void SelectSquadTag(int slot, int index);
    void ClearTagSelection();
    void RefreshTag();
    bool IsMixedPair(const Robots& placed) const;
    Robots PlacedRobots() const;

    // Shows all robots of `team` except the first one on the stage, behind that one.
    static void ShowFriends(const Robots& team, bool player);
    void ShowOpponent();
    Ptr<CharacterDetails> Leader() const;
    void LoadPreview(bool instant);
    Routine DelayedLoadPreview();
    void OnUnitPreview(bool player);

    static int AutoFightUnlockLevel();
    static bool AutoFightUnlocked();
    void AskForTicket(const Thing& ticket, const Robots& robots);
    void LeaveFightToItself(const Robots& robots);
    void FightByItself(const Robots& robots, std::optional<Thing> ticket = {});
    void BeginByItself(const Robots& robots, std::optional<Thing> ticket);
    bool OffersAutoFight() const;
    std::string WhyNot() const;
    void SetFightButtonVisibility(bool allowed);
    Robots Fighters() const;
    bool CanFight(const Robots& robots) const;
    // Whether the player is still on this page when an answer of the service arrives.
    bool IsOpen() const { return _callback && IsShown(); }
    bool OfferForTitle();
    void FightSquad(const Robots& robots);
    void BeginFight(const Robots& robots);
    Routine DelayedFight(Robots robots);
    void OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    bool MayHeal() const;
    void OpenRepair(const Ptr<CharacterDetails>& robot);
    Ptr<CharacterDetails> MostHurt() const;
    void OfferRevival();
    Ptr<CharacterDetails> WhoIsMissing() const;
    void TellWhoIsMissing();
    void GatherAgain();
    void GatherTeam();
    void FollowTeam();
    bool IsOver() const;  // whether the event or the map of this fight has ended
    void LeaveOver();
    Routine WatchEvent();
    void TakePlaceAgain(const Robots& robots);
    void BeginAnswer(const Robots& robots);
    void KeepPlace(const Robots& robots);
    void LosePlace(const std::string& why);
    bool HasOthers() const;
    Routine DelayedFollowGroup();
    void FollowOthers();
    Routine DelayedGiveUpPlace();

    Callback<const Robots&> _callback;  // receives the robots that fight
    eGameMode selectMode = eGameMode::NONE;
    eDifficulty selectDifficulty{};
    Ptr<EpisodeData> selectEpisode;
    EpisodeNode* selectNode = nullptr;
    int selectFightIndex = 0;
    eFightType selectFight = eFightType::NONE;
    std::optional<MatchUp> match;
    Robots selectDetails, opponentDetails;
    // The robots that the player has chosen for this fight, in order of their positions. Kept while another page is
    // open.
    Robots chosen;
    Ptr<CharacterDetails> stageLeader;  // the robot that begins a team fight
    SquadInfo onStage;                  // the player's robot on the stage; empty while another one walks in
    int selectIndex = -1;
    bool loadedPlayer = false, loadedOpponent = false;
    std::optional<NotificationPause> quiet;
    std::vector<Ref<PanelMenuSquadSelectObject>> selectObjects;
    std::vector<Ref<PanelMenuSquadSelectVersusTagObject>> versusTagObjs;
    TabBar tabs;
};

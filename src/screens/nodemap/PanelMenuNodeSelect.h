#pragma once
#include <optional>

#include "core/GameTypes.h"
#include "core/ProgressionTypes.h"
#include "screens/nodemap/PanelMenuNodeSelectEvents.h"
#include "screens/nodemap/PanelMenuNodeSelectPrizes.h"
#include "screens/nodemap/PanelMenuNodeSelectShardObject.h"
#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"

class DifficultyProgressionData;
class EpisodeData;
class EventData;
class PanelMenuNodeSelectObject;
class PanelMenuNodeSelectTeamObject;

// The map of an episode, on which the player goes from node to node and fights there.
class PanelMenuNodeSelect : public PanelBase, public PanelMenuNodeSelectEvents {
public:
    MEMBER_ENUM(eNodeZoom, ZOOM_MINI, ZOOM_TINY, ZOOM_SMALL, ZOOM_MEDIUM, ZOOM_LARGE)
    using NodeCallback = Callback<int /*node*/, int /*fight*/>;
    struct Place {  // maps of events use neither season nor episode
        int season = 0, episode = 0, difficulty = 0, node = 0;
        bool operator==(const Place&) const = default;
    };

    static PanelMenuNodeSelect* Instance() { return _instance.Get(); }
    // With `progress`, a fight was won at `place`, and the map shows the old state until ShowProgress is called.
    void EnableNodeSelect(eGameMode mode, const Ptr<EpisodeData>& data, const Place& place, bool progress,
                          NodeCallback callback);
    Routine ShowProgress();
    // A check before the player enters a node, which may ask the service.
    using NodeGate = Callback<int /*node*/, Callback<bool> /*answer*/>;
    void SetGate(NodeGate gate) { _gate = std::move(gate); }
    void RefreshNodes();
    // Marks the defender on the map, or the robot of the team, that will be placed next. -1: none.
    void MarkPlacement(int node, int teamSlot);
    // Null beyond the last object; an unused object has the index -1.
    PanelMenuNodeSelectObject* GetNodeObject(int index);
    eStatus GetNodeStatus(int index) const;
    void CenterNode(int index, bool instant = false);

    HANDLER(OnButton_Zoom);
    static void AskToQuit(Callback<> quit);
    HANDLER(OnButton_Quit);

private:
    WIDGET(UITexture, textureArena);
    WIDGETS(UISprite, spriteLights);
    WIDGET(UILabel, labelStorySeason);
    WIDGET(UILabel, labelStoryEpisode);
    WIDGET(UILabel, labelEventTimer);
    WIDGET(SceneObject, objTitle);
    WIDGET(SceneObject, objEpisode);
    WIDGET(SceneObject, objBeside);
    WIDGET(SceneObject, objTimer);
    WIDGET(UIWidget, widgetShade);
    WIDGET(SceneObject, objMap);
    WIDGET(UIScrollView, panelNodeScroll);
    WIDGET(UIWidget, widgetScrollBkg);
    WIDGET(SceneObject, objNodes);
    WIDGET(SceneObject, objFocus);
    WIDGET(SceneObject, buttonZoom);
    WIDGET(UILabel, labelZoom);
    WIDGET(PanelMenuNodeSelectShardObject, shardObject);
    WIDGET(SceneObject, objBonus);
    WIDGET(PanelMenuNodeSelectBeltObject, beltBonus);
    WIDGET(PanelMenuNodeSelectBoxObject, boxObject);
    WIDGET(PanelMenuNodeSelectRivalObject, rivalObject);
    WIDGET(RobotPlate, bossPlate);
    WIDGET(UIGrid, gridTeam);
    WIDGET(SceneObject, buttonQuit);

    void InitializePanel() override;
    void PrepareDisablePanel(bool instant) override;

    static constexpr float WIDTH_MAP = 1040;
    static constexpr float TIME_TRANSITION = 0.25f, TIME_REWARD = 0.5f, TIME_UNLOCK = 0.25f, TIME_PROGRESS = 0.25f;

    bool InStory() const { return mode == eGameMode::STORY_MODE; }
    // The page for placing an alliance's defenders shows a map without fights.
    bool IsPlacement() const { return mode == eGameMode::ALLIANCE_DEFENSE; }
    bool IsWar() const { return IsPlacement() || mode == eGameMode::ALLIANCE_WAR; }
    bool IsShared() const;                      // an alliance's map: other nodes stay open when one is taken
    DifficultyProgressionData* Record() const;  // null if the record was deleted to make room for later episodes
    Ptr<EventData> ShownEvent() const;          // null for maps outside of events
    std::string Heading() const;                // the small line above the title
    std::string Title() const;
    void LoadInfo();
    void LoadLights();
    Routine DelayedUpdateEventTimer(Ptr<EventData> event);
    void LoadCorners();
    void ShowBoss();
    void PlaceMap(float left);  // keeps this much space free on the left side
    void PlaceTitle();
    void FadeAtEdges();
    void AddNodes(int count);
    void LoadNodes();
    void MakeRoomForTeams();
    void ShowNode(int index);
    eStatus GetStatusShown(int index) const;
    bool GetNodeNext(int indexCurrent, int index) const;
    bool GetNodeInactive(int index) const;
    void ShowCosts();                               // shows the energy that each open node costs
    std::vector<int> GetChildren(int index) const;  // the next nodes, from bottom to top

    struct Bounds {
        glm::vec2 low, high;
    };
    Bounds NodeBounds() const;
    void SetNodeScrolling();
    float ScaleOf(eNodeZoom zoom) const;
    eNodeZoom Overview() const;
    glm::vec2 KeepInView(glm::vec2 middle, glm::vec2 halfBefore, glm::vec2 half);
    void LookAt(glm::vec2 place, bool instant);
    void ScaleNodeScrolling(eNodeZoom zoom);

    void MeetTeam();
    void LoadTeam();
    engine::SceneObject& TeamsMiddle() const;
    void RefreshTeam();
    Routine DelayedRepair();
    void ShowWayOut();
    void OnSelectTeam(int index);
    void OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void ResetProgress();

    void OnSelectNode(int index);
    Routine DelayedSelectNode(int index);
    Routine DelayedVisitNode(int index, bool isNew);
    Routine DelayedTellService();
    void ExplainNode(int index);
    void GatherBoxes(int index);
    void ChooseFight(int index);
    void EnterFight(int fight) { _callback(place.node, fight); }
    void CloseNode(int index);
    Routine DelayedTransitionNode(int index);
    Routine DelayedRewardNode(int index);
    void SetTransition(bool active);
    void BreakOff();

    static Ref<PanelMenuNodeSelect> _instance;
    static eNodeZoom nodeBranchZoom;
    NodeCallback _callback;
    NodeGate _gate;
    std::optional<bool> _gateAnswer;
    eGameMode mode{};
    Ptr<EpisodeData> episodeData;
    Place place;
    int nodeCount = 0;
    bool nodeProgress = false, nodeBranching = false, nodeTransitionActive = false;
    bool _isOutdated = false;
    float nodeScale = 1;
    std::vector<Ref<PanelMenuNodeSelectObject>> nodeObjects;
    std::vector<Ref<PanelMenuNodeSelectTeamObject>> teamObjects;
};

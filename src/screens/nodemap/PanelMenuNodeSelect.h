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

// The map of an episode: its nodes and the ways between them, on which the player goes from fight to fight. A screen of
// the story shows it, and is told which fight was chosen.
class PanelMenuNodeSelect : public PanelBase, public PanelMenuNodeSelectEvents {
public:
    MEMBER_ENUM(eNodeZoom, ZOOM_MINI, ZOOM_TINY, ZOOM_SMALL, ZOOM_MEDIUM, ZOOM_LARGE)
    using NodeCallback = Callback<int /*node*/, int /*fight*/>;
    struct Place {  // an event's map has neither seasons nor episodes
        int season = 0, episode = 0, difficulty = 0, node = 0;
        bool operator==(const Place&) const = default;
    };

    static PanelMenuNodeSelect* Instance() { return _instance.Get(); }
    // The map of that mode comes in, or changes where it stands, and is played from now on. progress: a fight was won
    // at that node, and its screen awaits ShowProgress.
    void EnableNodeSelect(eGameMode mode, const Ptr<EpisodeData>& data, const Place& place, bool progress,
                          NodeCallback callback);
    Routine ShowProgress();  // what the fight has changed
    // Asked before the player goes to a node, and answered when it likes: what members of an alliance share is one's at
    // a time. Without it he may.
    using NodeGate = Callback<int /*node*/, Callback<bool> /*answer*/>;
    void SetGate(NodeGate gate) { _gate = std::move(gate); }
    void RefreshNodes();                                  // others have changed what stands there
    void MarkPlacement(int node, int teamSlot);           // who will be moved on an alliance's own map; below 0: none
    PanelMenuNodeSelectObject* GetNodeObject(int index);  // null where there is none
    eStatus GetNodeStatus(int index) const;
    void CenterNode(int index, bool instant = false);

    HANDLER(OnButton_Zoom);
    static void AskToQuit(Callback<> quit);  // the map on which he stands
    HANDLER(OnButton_Quit);

private:
    WIDGET(UITexture, textureArena);
    WIDGETS(UISprite, spriteLights);  // of an event, in the colour of its last opponent
    WIDGET(UILabel, labelStorySeason);
    WIDGET(UILabel, labelStoryEpisode);
    WIDGET(UILabel, labelEventTimer);
    WIDGET(SceneObject, objTitle);
    WIDGET(SceneObject, objEpisode);
    WIDGET(SceneObject, objBeside);
    WIDGET(SceneObject, objTimer);
    WIDGET(UIWidget, widgetShade);  // the arena lies darker behind the places
    WIDGET(SceneObject, objMap);
    WIDGET(UIScrollView, panelNodeScroll);
    WIDGET(UIWidget, widgetScrollBkg);
    WIDGET(SceneObject, objNodes);
    WIDGET(SceneObject, objFocus);  // what a map with several ways is centred on
    WIDGET(SceneObject, buttonZoom);
    WIDGET(UILabel, labelZoom);
    WIDGET(PanelMenuNodeSelectShardObject, shardObject);
    WIDGET(SceneObject, objBonus);  // what there is beside the shards
    WIDGET(PanelMenuNodeSelectBeltObject, beltBonus);
    WIDGET(PanelMenuNodeSelectBoxObject, boxObject);
    WIDGET(PanelMenuNodeSelectRivalObject, rivalObject);
    WIDGET(RobotPlate, bossPlate);
    WIDGET(UIGrid, gridTeam);
    WIDGET(SceneObject, buttonQuit);

    void InitializePanel() override;
    void PrepareDisablePanel(bool instant) override;

    static constexpr float WIDTH_MAP = 1040;  // for the places and what lies below
    static constexpr float TIME_TRANSITION = 0.25f, TIME_REWARD = 0.5f, TIME_UNLOCK = 0.25f, TIME_PROGRESS = 0.25f;

    bool InStory() const { return mode == eGameMode::STORY_MODE; }
    // Nobody fights on an alliance's own map: its screen hears where the player presses, and moves defenders.
    bool IsPlacement() const { return mode == eGameMode::ALLIANCE_DEFENSE; }
    bool IsWar() const { return IsPlacement() || mode == eGameMode::ALLIANCE_WAR; }
    bool IsShared() const;  // members take its places side by side: none is left behind, and no way closes
    DifficultyProgressionData* Record() const;  // of the map that is shown; null when it made room for later ones
    Ptr<EventData> ShownEvent() const;          // null for other maps
    std::string Heading() const;                // the small line above the title
    std::string Title() const;
    void LoadInfo();
    void LoadLights();
    Routine DelayedUpdateEventTimer(Ptr<EventData> event);
    void LoadCorners();
    void ShowBoss();
    void PlaceMap(float left);  // so much stays free there
    void PlaceTitle();
    void FadeAtEdges();
    void AddNodes(int count);
    void LoadNodes();
    void MakeRoomForTeams();
    void ShowNode(int index);
    eStatus GetStatusShown(int index) const;
    bool GetNodeNext(int indexCurrent, int index) const;
    bool GetNodeInactive(int index) const;
    void ShowCosts();                               // in energy, of the nodes that are open
    std::vector<int> GetChildren(int index) const;  // from the lowest to the highest on the screen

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
    void RefreshTeam();  // somebody has changed it, perhaps after the map was left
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
    void BreakOff();  // what moves on the map

    static Ref<PanelMenuNodeSelect> _instance;
    static eNodeZoom nodeBranchZoom;  // stays from visit to visit
    NodeCallback _callback;
    NodeGate _gate;
    std::optional<bool> _gateAnswer;
    eGameMode mode{};
    Ptr<EpisodeData> episodeData;
    Place place;
    int nodeCount = 0;
    bool nodeProgress = false, nodeBranching = false, nodeTransitionActive = false;
    bool _isOutdated = false;  // others have changed it during a transition
    float nodeScale = 1;
    std::vector<Ref<PanelMenuNodeSelectObject>> nodeObjects;
    std::vector<Ref<PanelMenuNodeSelectTeamObject>> teamObjects;
};

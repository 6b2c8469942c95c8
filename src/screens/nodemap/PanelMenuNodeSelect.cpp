#include "screens/nodemap/PanelMenuNodeSelect.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>
#include <span>

#include "config/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "online/records/QV_League.h"
#include "player/PlayerInventory.h"
#include "player/items/EconomyEvents.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/NightlyRepair.h"
#include "progression/PlayedMap.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/liveevents/UIEvent.h"
#include "screens/nodemap/MapFight.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "screens/squad/RobotPlate.h"
#include "screens/squad/SquadLook.h"
#include "screens/story/NextStoryFight.h"
#include "screens/story/StoryTitles.h"

LAYOUT_CLASS(PanelMenuNodeSelect);

Event<int> PanelMenuNodeSelectEvents::OnSelectNodeEvent, PanelMenuNodeSelectEvents::OnSelectTeamEvent;
Event<> PanelMenuNodeSelectEvents::OnProgressResetEvent;

Ref<PanelMenuNodeSelect> PanelMenuNodeSelect::_instance;
PanelMenuNodeSelect::eNodeZoom PanelMenuNodeSelect::nodeBranchZoom = eNodeZoom::ZOOM_MEDIUM;

void PanelMenuNodeSelect::InitializePanel() {
    _instance = this;
    // Each mode has its own map, and only the visible one reacts.
    OnSelectNodeEvent.Add(this, [this](int index) {
        if (Object().IsActiveInScene()) OnSelectNode(index);
    });
    OnSelectTeamEvent.Add(this, [this](int index) {
        if (Object().IsActiveInScene()) OnSelectTeam(index);
    });
    auto showPrizes = [this] {
        for (int i = 0; Active() && i < nodeCount; ++i) nodeObjects[std::size_t(i)]->ShowPrize();
    };
    PlayerInventory::OnBoostsChangedEvent.Add(this, showPrizes);
    auto showTeam = [this](auto&&...) { RefreshTeam(); };
    EconomyEvents::OnRobotGiven.Add(this, [this](auto&&...) {
        RefreshTeam();
        for (int i = 0; Active() && i < nodeCount; ++i) nodeObjects[std::size_t(i)]->ShowWhoFits();
    });
    NightlyRepair::OnRepaired.Add(this, showTeam);
    UIRoot::OnResize.Add(this, [this] {
        if (Active() && episodeData) ShowBoss(), ScaleNodeScrolling(nodeBranchZoom);
    });
    panelNodeScroll->Panel().OnClipMove.Add(this, [this](UIPanel*) { FadeAtEdges(); });
}

void PanelMenuNodeSelect::PrepareDisablePanel(bool) { BreakOff(); }

void PanelMenuNodeSelect::BreakOff() {
    StopAllRoutines();
    _isOutdated = false;
    if (nodeTransitionActive) SetTransition(false);
}

void PanelMenuNodeSelect::SetTransition(bool active) {
    nodeTransitionActive = active;
    if (!active && std::exchange(_isOutdated, false)) RefreshNodes();
    if (!UIManager::Instance) return;
    if (active) UIManager::Instance->ShowBlocker();
    else UIManager::Instance->HideBlocker();
}

void PanelMenuNodeSelect::EnableNodeSelect(eGameMode of, const Ptr<EpisodeData>& data, const Place& at, bool progress,
                                           NodeCallback callback) {
    BreakOff();
    Enable(progress || IsShown());  // slides in, unless the map was already shown or the player comes from a won fight
    _instance = this;
    MapPosition::Current().m_gameMode = mode = of;
    episodeData = data;
    place = at;
    nodeProgress = progress;
    _callback = std::move(callback);
    if (MapProgress* way = PlayedMap::Progress()) way->FollowLevel();
    LoadInfo();
    LoadCorners();
    ShowBoss();
    MeetTeam();
    LoadNodes();
    LoadTeam();
    if (!nodeProgress) StartRoutine("DelayedRepair", DelayedRepair());
}

DifficultyProgressionData* PanelMenuNodeSelect::Record() const {
    return InStory()
               ? StoryModeProgressionData::Current()->GetDifficultyData(place.season, place.episode, place.difficulty)
               : PlayedMap::Progress()->GetDifficultyData(place.difficulty);
}

Ptr<EventData> PanelMenuNodeSelect::ShownEvent() const {
    const MapPosition& here = MapPosition::Current();
    return mode == eGameMode::PVE_EVENT        ? here.m_PvEEvent
           : mode == eGameMode::ALLIANCE_EVENT ? here.m_AllianceEvent
                                               : nullptr;
}

std::string PanelMenuNodeSelect::Heading() const {
    if (const auto* story = StoryModeProgressionData::Current();
        InStory() && place.season == story->m_currentSeasonIndex && place.episode == story->m_currentEpisodeIndex)
        return NextStoryFight().Season();
    if (InStory()) return StoryTitles::Season(StoryModeManager::Instance().m_storyIndex, place.season);
    if (mode == eGameMode::PVP_RIVAL)
        return Localize("k_VS_RIVAL_LINE", PvPRivalProgressionData::Current().RivalLevel());
    if (IsWar()) return Localize(IsPlacement() ? "k_WAR_OWN_MAP" : "k_WAR_RIVALS_MAP");
    auto event = ShownEvent();
    return event && event->league ? event->league->name : "";
}

std::string PanelMenuNodeSelect::Title() const {
    if (InStory()) return StoryTitles::Episode(StoryModeManager::Instance().m_storyIndex, place.season, place.episode);
    if (mode == eGameMode::PVP_RIVAL) return PvPRivalProgressionData::Current().Title();
    if (IsWar()) return PlayedMap::Progress()->Title();
    if (auto event = ShownEvent(); event && event->IsCoopBased()) return event->coopTargets->HowFar();
    return episodeData->GetDifficulty(place.difficulty).Name(place.difficulty);
}

void PanelMenuNodeSelect::LoadInfo() {
    labelStorySeason->SetText(Heading());
    labelStoryEpisode->SetText(Title());
    labelEventTimer->SetText(mode == eGameMode::PVP_RIVAL ? PvPRivalProgressionData::Current().RivalAlliance() : "");
    if (auto event = ShownEvent()) StartRoutine(DelayedUpdateEventTimer(event));
    textureArena->SetPicture(StoryTitles::Picture(*episodeData, place.difficulty));
    LoadLights();
}

void PanelMenuNodeSelect::LoadLights() {
    const EpisodeNode* last = episodeData->GetDifficulty(place.difficulty).GetLastFight();
    auto boss = last ? last->GetOpponent(0, 0) : Ptr<OpponentData>();
    bool isLit = !InStory() && boss && boss->m_characterDetails;
    for (auto& light : spriteLights) {
        SetActive(light, isLit);
        if (isLit) light->SetColor(SquadLook::GetTypeColor(boss->m_characterDetails->m_characterColors));
    }
}

void PanelMenuNodeSelect::ShowBoss() {
    const bool isRival = rivalObject->Object().IsActive();
    auto last =
        isRival ? NextStoryFight().Rival() : StoryTitles::BossRobot(episodeData->GetDifficulty(place.difficulty), mode);
    SquadInfo boss = last ? last->Info() : SquadInfo();
    float room = std::min(RobotPlate::Room(), UIRoot::Screen().x - WIDTH_MAP);
    bool isShown = !episodeData->m_IsBranchNode && boss.Valid() && room > 300;
    textureArena->Object().SetActive(!isShown);
    PlaceMap(isShown ? room : 0);
    SetActive(bossPlate, isShown && !isRival);
    if (last) bossPlate->Show(*last);
    if (!isShown) return MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
    MenuManagerEvents::OnStageArenaEvent(StoryTitles::Arena(*episodeData));
    MenuManagerEvents::ShowBesidePage({boss});
}

void PanelMenuNodeSelect::PlaceMap(float left) {
    const float wide = UIRoot::Screen().x;
    SetActive(widgetShade, left > 0);
    widgetShade->SetPlace({left - wide / 2, 0});
    const float top = episodeData->m_IsBranchNode ? 78 : 0;  // below the title
    // Defenders can be placed at all nodes, so no corner element may cover one.
    const float bottom = IsPlacement() ? 64 : 0;
    objMap->transform.SetLocalPosition({left / 2, (bottom - top) / 2, 0});
    panelNodeScroll->Panel().SetSize({wide - left, 800 - top - bottom});
    objTitle->transform.SetLocalPosition({std::max(left - 96, 0.0f), 0, 0});
    float besideRival = rivalObject->Object().IsActive() ? RobotPlate::Room() : 0;
    if (besideRival > 0) rivalObject->EndAt(besideRival - wide / 2);
    gridTeam->transform().SetLocalPosition(
        {std::max({left, besideRival, 36.0f}) - wide / 2 + 40, gridTeam->transform().LocalPosition().y, 0});
    gridTeam->transform().SetLocalScale(glm::vec3(top > 0 ? 0.72f : 1));
    objBonus->transform.SetLocalPosition(top > 0 ? glm::vec3(-244, -81, 0) : glm::vec3(0));
    const bool isCornerFree = !shardObject->Object().IsActive() && !IsPlacement();
    const glm::vec3 aboveTeam = gridTeam->transform().LocalPosition() + glm::vec3(75, 84, 0);
    buttonZoom->transform.SetLocalPosition(isCornerFree ? shardObject->transform().LocalPosition() : aboveTeam);
    // Space before the title, and between it and the node in the middle.
    constexpr float Before = 150 + PanelMenuNodeSelectObject::BESIDE_TITLE;
    labelStoryEpisode->SetWidth((wide + left) / 2 - Before - objTitle->transform.LocalPosition().x);
    PlaceTitle();
}

void PanelMenuNodeSelect::PlaceTitle() {
    const bool inLine = episodeData->m_IsBranchNode;
    const float beside = labelStoryEpisode->PrintedSize().x + 24;
    const bool hasRoom = beside + labelEventTimer->PrintedSize().x <= labelStoryEpisode->Width();
    objEpisode->transform.SetLocalPosition({0, inLine ? 32 : 0, 0});
    const float line = labelEventTimer->Text().empty() ? -26 : -12;
    objBeside->transform.SetLocalPosition(inLine ? glm::vec3(beside, line, 0) : glm::vec3(0));
    objTimer->transform.SetLocalPosition(inLine    ? glm::vec3(0, 90, 0)
                                         : hasRoom ? glm::vec3(beside, 56, 0)
                                                   : glm::vec3(0));
}

// On a map with a single row, cards that the window would cut off fade out before its edge.
void PanelMenuNodeSelect::FadeAtEdges() {
    constexpr float StoryButtons = 320;  // width of the buttons for episodes and difficulty at the top right
    UIRect window = panelNodeScroll->Panel().ClipRect();
    float start = objNodes->transform.LocalPosition().x;
    float title = labelStoryEpisode->RectIn(*objNodes).left + labelStoryEpisode->PrintedSize().x;
    if (!labelEventTimer->Text().empty())
        title = std::max(title, labelEventTimer->RectIn(*objNodes).left + labelEventTimer->PrintedSize().x);
    const float rival =
        rivalObject->Object().IsActive() ? window.right - start + RobotPlate::Room() - UIRoot::Screen().x : -INFINITY;
    const float buttons = InStory() ? window.right - start - StoryButtons : INFINITY;
    for (int i = 0; i < nodeCount; ++i) {
        PanelMenuNodeSelectObject& node = *nodeObjects[std::size_t(i)];
        node.FadeOutside(nodeBranching ? -INFINITY : window.left - start,
                         nodeBranching ? INFINITY : window.right - start);
        node.FadeBesideRival(rival);
        node.FadeOutsideTop(nodeBranching ? -INFINITY : title, nodeBranching ? INFINITY : buttons);
    }
}

Routine PanelMenuNodeSelect::DelayedUpdateEventTimer(Ptr<EventData> event) {
    for (;; co_await Seconds(1)) {
        const bool isSetOver = event->IsAllianceEventSet() && !UIEvent::HasSet(*event);
        labelEventTimer->SetText(isSetOver ? Localize("k_EVENT_ENDED") : UIEvent::TimeLine(*event));
        if (event->IsCoopBased()) labelStoryEpisode->SetText(event->coopTargets->HowFar());
        PlaceTitle();
    }
}

void PanelMenuNodeSelect::LoadCorners() {
    const EpisodeDifficulty& map = episodeData->GetDifficulty(place.difficulty);
    const StoryModeProgressionData& story = *StoryModeProgressionData::Current();
    const EpisodeNode* node = map.GetNode(place.node);
    const MapProgress* played = nodeProgress && node && node->HasFight() ? PlayedMap::Progress() : nullptr;
    const int difficulty = Number(map.GetTargetDifficulty(eDifficulty(place.difficulty)));
    shardObject->SetShards(mode, played ? played->PaidShards(difficulty) : 0);
    beltBonus->InitBelt(mode);
    const DifficultyProgressionData* record = Record();
    boxObject->SetRewardBoxes(record ? record->GetRewardBoxCount(place.node, *episodeData) : 0);
    if (InStory() && place.season == story.m_currentSeasonIndex && story.CurrentRivalCharacterValid())
        rivalObject->EnableRival(NextStoryFight().Rival());
    else rivalObject->DisableRival();
}

// Each node draws the paths that lead to it. Earlier nodes lie in front, so that no path covers their names.
void PanelMenuNodeSelect::AddNodes(int count) {
    while (int(nodeObjects.size()) < count)
        nodeObjects.insert(nodeObjects.begin(), &Layout::Make<PanelMenuNodeSelectObject>(*objNodes));
    for (std::size_t i = 0; i < nodeObjects.size(); ++i) nodeObjects[i]->Object().name = fmt::format("{:02}_Node", i);
}

PanelMenuNodeSelectObject* PanelMenuNodeSelect::GetNodeObject(int index) {
    return index >= 0 && index < int(nodeObjects.size()) ? nodeObjects[std::size_t(index)].Get() : nullptr;
}

void PanelMenuNodeSelect::LoadNodes() {
    const auto& nodes = episodeData->GetDifficulty(place.difficulty).Nodes;
    nodeBranching = episodeData->m_IsBranchNode;
    nodeCount = int(nodes.size());
    if (nodeCount == 0) return Log::Error("PanelMenuNodeSelect", "No EpisodeNode data!");
    AddNodes(nodeCount);
    glm::vec2 pos(0);
    float width = 0;
    // Stretches the map upwards, so that the prizes of one path end above the text of the path below.
    const float rows = IsWar() ? 1 : 1.1f;
    for (int i = 0; i < nodeCount; ++i) {
        const auto& node = nodes[std::size_t(i)];
        if (!nodeProgress) PlayedMap::SetFights(*node);
        if (nodeBranching) pos = {node->m_positionX, node->m_positionY * rows};
        PanelMenuNodeSelectObject& object = *GetNodeObject(i);
        object.EnableNode(i, pos, width, node, *episodeData, place.difficulty);
        pos = object.Pos(), width = object.Width();
    }
    if (nodeBranching) MakeRoomForTeams();
    for (int i = 0; i < nodeCount; ++i) ShowNode(i);
    for (int i = nodeCount; i < int(nodeObjects.size()); ++i) nodeObjects[std::size_t(i)]->DisableNode();
    if (nodeProgress) nodeObjects[std::size_t(std::clamp(place.node, 0, nodeCount - 1))]->HideNodeFightInfo();
    ShowCosts();
    if (auto* map = Record(); map && nodeBranching)
        for (int i = 0; i < nodeCount; ++i)
            nodeObjects[std::size_t(i)]->SetLinesCompletePrevious(map->GetTraversedPathNodeList());
    SetNodeScrolling();
    CenterNode(place.node, true);
}

// Maps with several paths are designed for single robots, so their nodes are moved apart if teams need more room.
void PanelMenuNodeSelect::MakeRoomForTeams() {
    constexpr float CardHeight = 280;
    std::span<const Ref<PanelMenuNodeSelectObject>> shown(nodeObjects.data(), std::size_t(nodeCount));
    float factor = 1;
    for (const auto& left : shown)
        for (const auto& right : shown) {
            glm::vec2 way = right->Pos() - left->Pos();
            if (way.x > 0 && std::abs(way.y) < CardHeight)
                factor = std::max(factor, ((left->Room() + right->Room()) / 2 + right->BadgeRoom()) / way.x);
        }
    for (const auto& node : shown) node->Spread(std::min(factor, 1.6f));
}

// The status of a node. If the record of its episode was deleted to make room for later ones, it was completed.
eStatus PanelMenuNodeSelect::GetNodeStatus(int index) const {
    auto* map = Record();
    if (!map || !map->GetNode(index)) return eStatus::COMPLETED;
    if (!InStory()) return map->GetNode(index)->m_status;
    return StoryModeProgressionData::Current()->GetNodeStatus(StoryModeManager::Instance().m_storyIndex, place.season,
                                                              place.episode, place.difficulty, index);
}

void PanelMenuNodeSelect::RefreshNodes() {
    if (nodeTransitionActive) return void(_isOutdated = true);
    for (int i = 0; i < nodeCount; ++i) {
        PlayedMap::SetFights(*episodeData->GetNode(place.difficulty, i));
        ShowNode(i);
    }
    ShowCosts();
}

void PanelMenuNodeSelect::ShowNode(int index) {
    nodeObjects[std::size_t(index)]->ChangeStatus(GetStatusShown(index), false);
    // The rewards are for attackers, not for the defenders who are placed.
    if (IsPlacement()) nodeObjects[std::size_t(index)]->HideNodeFightInfo();
}

eStatus PanelMenuNodeSelect::GetStatusShown(int index) const {
    eStatus status = GetNodeStatus(index);
    if (IsPlacement()) return status != eStatus::COMPLETED ? eStatus::LOCKED : status;
    if (nodeProgress && index == place.node) return eStatus::ACTIVE;  // the node is drawn as it was during the fight
    if (nodeProgress && GetNodeNext(place.node, index)) return eStatus::LOCKED;
    bool isLeft = status == eStatus::COMPLETED && !IsShared() && (nodeProgress || GetNodeInactive(index));
    return isLeft ? eStatus::INACTIVE : status;
}

bool PanelMenuNodeSelect::IsShared() const { return MapFight().IsShared(); }

bool PanelMenuNodeSelect::GetNodeNext(int indexCurrent, int index) const {
    return std::ranges::count(GetChildren(indexCurrent), index) > 0;
}

// Whether the player has gone on from this node.
bool PanelMenuNodeSelect::GetNodeInactive(int index) const {
    return std::ranges::any_of(GetChildren(index),
                               [this](int child) { return GetNodeStatus(child) > eStatus::UNLOCKED; });
}

std::vector<int> PanelMenuNodeSelect::GetChildren(int index) const {
    if (!nodeBranching) return index + 1 < nodeCount ? std::vector<int>{index + 1} : std::vector<int>{};
    const EpisodeNode* node = episodeData->GetNode(place.difficulty, index);
    auto children = node ? node->m_childrenID : std::vector<int>{};
    StableSort(children, {}, [this](int child) { return episodeData->GetNode(place.difficulty, child)->m_positionY; });
    return children;
}

void PanelMenuNodeSelect::ShowCosts() {
    if (const auto* here = GetNodeObject(place.node)) MainButton::Prefer(here->Object());
    const MapFight next;
    for (int i = 0; i < nodeCount; ++i) {
        PanelMenuNodeSelectObject& node = *nodeObjects[std::size_t(i)];
        if (i == place.node) node.ShowCost(nodeProgress ? 0 : next.EnergyCost(), !nodeProgress && next.IsPaid());
        else if (GetNodeStatus(i) == eStatus::UNLOCKED) node.ShowCost(episodeData->GetEnergy(place.difficulty, i));
    }
}

void PanelMenuNodeSelect::SetNodeScrolling() {
    panelNodeScroll->movement = nodeBranching ? ScrollMovement::Free : ScrollMovement::Horizontal;
    objNodes->GetOrAdd<UICenterOnChild>()->SetEnabled(!nodeBranching);
    buttonZoom->SetActive(nodeBranching);
    if (!nodeBranching) {
        nodeScale = 1;
        panelNodeScroll->MoveRelative({0, panelNodeScroll->Panel().ClipOffset().y});
    }
    ScaleNodeScrolling(nodeBranching ? std::max(nodeBranchZoom, Overview()) : nodeBranchZoom);
}

PanelMenuNodeSelect::Bounds PanelMenuNodeSelect::NodeBounds() const {
    Bounds bounds{glm::vec2(0), glm::vec2(0)};
    for (int i = 0; i < nodeCount; ++i) {
        bounds.low = glm::min(bounds.low, nodeObjects[std::size_t(i)]->Pos());
        bounds.high = glm::max(bounds.high, nodeObjects[std::size_t(i)]->Pos());
    }
    if (nodeBranching) bounds.low.y -= IsWar() ? 60 : 170, bounds.high.y += 430;
    return bounds;
}

// Size of the map at a zoom level, as a factor to its usual size.
static float Share(PanelMenuNodeSelect::eNodeZoom zoom) {
    static constexpr float parts[] = {0.1f, 0.25f, 0.5f, 1, 1.5f};
    return parts[Number(zoom)];
}

float PanelMenuNodeSelect::ScaleOf(eNodeZoom zoom) const {
    auto [low, high] = NodeBounds();
    constexpr float Cards = 500;  // room for the cards at the first and last node, and their prizes
    const UIPanel& window = panelNodeScroll->Panel();
    const float fits = std::min(window.Height() / (high.y - low.y), window.Width() / (high.x - low.x + Cards));
    return Share(zoom) * std::clamp(fits, 0.45f, 0.75f);
}

// The scroll area reaches half a window beyond the outer nodes on the left and right, so that each can be centred.
void PanelMenuNodeSelect::ScaleNodeScrolling(eNodeZoom zoom) {
    panelNodeScroll->StopMomentum();
    if (auto* spring = panelNodeScroll->Get<UISpring>()) spring->SetEnabled(false);
    float before = nodeScale;
    if (nodeBranching) {
        nodeScale = ScaleOf(zoom);
        labelZoom->SetText(FormatText("{0}%", int(std::lround(Share(zoom) * 100))));
    }
    objNodes->transform.SetLocalScale({nodeScale, nodeScale, 1});

    auto [low, high] = NodeBounds();
    UIPanel& window = panelNodeScroll->Panel();
    glm::vec2 nodes(objNodes->transform.LocalPosition());
    constexpr float Below = 150;  // room to scroll, so that the player can see the paths behind the corner elements
    widgetScrollBkg->SetSize(
        {(high.x - low.x) * nodeScale + window.Width(),
         std::max(window.Height(), (high.y - low.y) * nodeScale) + (nodeBranching ? 2 * Below : 0)});
    widgetScrollBkg->SetPlace(
        {nodes.x + (low.x + high.x) / 2 * nodeScale, nodeBranching ? nodes.y + (low.y + high.y) / 2 * nodeScale : 0});
    panelNodeScroll->InvalidateBounds();
    FadeAtEdges();
    if (nodeScale != before) panelNodeScroll->MoveRelative(window.ClipOffset() * (1 - nodeScale / before));
    nodeBranchZoom = zoom;
}

PanelMenuNodeSelect::eNodeZoom PanelMenuNodeSelect::Overview() const {
    auto [low, high] = NodeBounds();
    auto zoom = eNodeZoom::ZOOM_MEDIUM;
    while (zoom != eNodeZoom::ZOOM_MINI && (high.x - low.x) * ScaleOf(zoom) > panelNodeScroll->Panel().Width())
        zoom = eNodeZoom(Number(zoom) - 1);
    return zoom;
}

void PanelMenuNodeSelect::OnButton_Zoom() {
    if (!nodeBranching || InTransition()) return;
    const UIPanel& window = panelNodeScroll->Panel();
    const glm::vec2 seen = (window.ClipOffset() - glm::vec2(objNodes->transform.LocalPosition())) / nodeScale;
    const glm::vec2 half = glm::vec2(window.Width(), window.Height()) / 2.0f;
    if (nodeBranchZoom == eNodeZoom::ZOOM_LARGE) {  // after the largest zoom level comes the smallest useful one
        auto [low, high] = NodeBounds();
        ScaleNodeScrolling(Overview());
        return LookAt((low + high) / 2.0f, false);
    }
    const float before = nodeScale;
    ScaleNodeScrolling(eNodeZoom(Number(nodeBranchZoom) + 1));
    LookAt(KeepInView(seen, half / before, half / nodeScale), false);
}

// Where to centre the map after it has grown. If the next fight was visible before, it stays visible.
glm::vec2 PanelMenuNodeSelect::KeepInView(glm::vec2 middle, glm::vec2 halfBefore, glm::vec2 half) {
    constexpr glm::vec2 Card{200, 250};
    const PanelMenuNodeSelectObject* next = GetNodeObject(place.node);
    if (!next || glm::any(glm::greaterThan(glm::abs(next->Pos() - middle), halfBefore))) return middle;
    const glm::vec2 room = glm::max(half - Card, glm::vec2(0));
    return glm::clamp(middle, next->Pos() - room, next->Pos() + room);
}

void PanelMenuNodeSelect::CenterNode(int index, bool instant) {
    PanelMenuNodeSelectObject* node = GetNodeObject(index);
    if (node && Object().IsActiveInScene()) LookAt(node->Pos(), instant);
}

// The value nearest to `at` for which the view doesn't reach beyond the edges, or the middle if everything fits.
static float Within(float at, float low, float high, float half) {
    return low + half >= high - half ? (low + high) / 2 : std::clamp(at, low + half, high - half);
}

// Centres the map on a point. A map with several paths is moved only as far as it has something to show.
void PanelMenuNodeSelect::LookAt(glm::vec2 place, bool instant) {
    if (nodeBranching) {
        constexpr float Beside = 200;  // half a card and a margin
        auto [low, high] = NodeBounds();
        const UIPanel& window = panelNodeScroll->Panel();
        const glm::vec2 half = glm::vec2(window.Width(), window.Height()) / 2.0f / nodeScale;
        place = {Within(place.x, low.x - Beside, high.x + Beside, half.x), Within(place.y, low.y, high.y, half.y)};
        const float free = low.y + half.y - (low.y + high.y) / 2;
        // Leaves room for the corner elements.
        if (!IsPlacement()) place.y -= std::min(36 / nodeScale, std::max(free, 0.f));
    }
    objFocus->transform.SetLocalPosition({place, 0});
    auto* center = objNodes->GetOrAdd<UICenterOnChild>();
    center->springStrength = 12;
    center->CenterOn(objFocus.Get(), instant);
}

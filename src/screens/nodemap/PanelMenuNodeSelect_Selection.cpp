#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapEvents.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "progression/events/ScoreSubmission.h"
#include "progression/events/ScoreWait.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/nodemap/MapFight.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "screens/nodemap/PanelPopUpEnhancementChoices.h"
#include "screens/story/PanelPopupNodeChoice.h"
#include "screens/story/PanelPopupRivalChoice.h"
#include "ui/Gains.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelTooltipEvents.h"

// Ignores a press on a node while the map changes, or if another screen has taken the player away from the map in the
// same frame.
void PanelMenuNodeSelect::OnSelectNode(int index) {
    bool isHere = PlayedMap::Progress() && !InTransition() && !nodeTransitionActive;
    if (isHere && !IsPlacement() && GetNodeObject(index)) RestartRoutine("DelayedSelectNode", DelayedSelectNode(index));
}

static void TellRule(const std::string& info) { PopupManager::Tell(Localize("k_NODE_REQ_TITLE"), info); }

void PanelMenuNodeSelect::ExplainNode(int index) {
    PanelMenuNodeSelectObject& node = *GetNodeObject(index);
    if (node.Status() != eStatus::LOCKED) return;
    std::string info = node.Data()->GetEligibilityInfo(node.Data()->m_nodeType == eNodeType::GATE_NODE);
    if (!info.empty()) return TellRule(info);
    if (node.HasAbility()) return node.OnButton_AbilityBadge();
    bool isBox = node.Data()->m_nodeType == eNodeType::REWARD_BOX;
    PanelTooltipEvents::AttemptShowTooltip(&node.Object(), 2, Localize(isBox ? "k_NODE_REWARD_BOX" : "k_NODE_LOCKED"),
                                           32, 512, isBox ? 0.33f : 0, 1.5f);
}

Routine PanelMenuNodeSelect::DelayedSelectNode(int index) {
    MapProgress& progress = *PlayedMap::Progress();
    if (!progress.GetNodePlayable(index)) {
        co_await NextFrame();  // on maps that players share, a list of the players at the node may open first
        if (!PopupManager::Instance->PopupActive() && GetNodeObject(index)) ExplainNode(index);
        co_return;
    }
    auto showRival = [this] {
        RefreshNodes();
        LoadCorners();
        ShowBoss();
        rivalObject->Reveal();
    };
    if (InStory() && PanelPopupRivalChoice::Offer({this, showRival})) co_return;
    Ptr<EpisodeNode> node = GetNodeObject(index)->Data();
    // Checks the node's rule first, so that nobody chooses an advantage for a fight that can't be entered.
    if (std::string rule; !node->Admits(PlayerData::Instance->AllCharacters(), rule)) {
        MapEvents::OnNodeRefused(progress, *node, index);
        TellRule(rule);
        co_return;
    }
    if (progress.MayChooseEnhancement(index)) {
        _gateAnswer.reset();
        PanelPopUpEnhancementChoices::Open(node, false, "EnhancementChoices",
                                           {this, [this](auto&&...) { _gateAnswer = true; }});
        while (PopupManager::Instance->PopupActive()) co_await NextFrame();
        // The popup was closed with the back key; its button continues even without a choice.
        if (!_gateAnswer) co_return;
    }
    if (_gate) {  // the gate reserves the node for this player
        int here = std::exchange(progress.m_currentNodeIndex, index);
        bool canPay = MapFight().CanPayEntry();
        progress.m_currentNodeIndex = here;
        if (!canPay) co_return;
        _gateAnswer.reset();
        _gate(index, {this, [this](bool isOpen) { _gateAnswer = isOpen; }});
        while (!_gateAnswer) co_await NextFrame();
        if (!*_gateAnswer) co_return;
    }
    int previous = std::exchange(progress.m_currentNodeIndex, index);
    bool isNew = !progress.GetNodeActive(index);
    if (!MapFight().PayEntry()) {
        progress.m_currentNodeIndex = previous;
        co_return;
    }
    co_await DelayedVisitNode(index, isNew);
}

Routine PanelMenuNodeSelect::DelayedTellService() {
    _gateAnswer.reset();
    ScoreWait::BeforePrize(ShownEvent(), {this, [this](bool isKnown) { _gateAnswer = isKnown; }});
    while (!_gateAnswer) co_await NextFrame();
}

Routine PanelMenuNodeSelect::DelayedVisitNode(int index, bool isNew) {
    MapProgress& progress = *PlayedMap::Progress();
    Ptr<EpisodeNode> node = GetNodeObject(index)->Data();
    SetTransition(true);
    GetNodeObject(index)->ShowPaid();
    if (isNew) co_await DelayedTransitionNode(index);
    place.node = index;
    ShowCosts();
    // Node types without a special meaning are treated alike: if there are opponents, the player fights, otherwise the
    // reward is given.
    if (node->HasFight() && !node->m_nodeFightList.empty()) {
        SetTransition(false);
        if (node->m_nodeType == eNodeType::CHOICE_NODE && node->m_nodeFightList.size() > 1) ChooseFight(index);
        else EnterFight(0);
        co_return;
    }
    co_await DelayedTellService();
    if (!*_gateAnswer) {
        SetTransition(false);
        RefreshNodes();
        co_return;
    }
    if (node->m_nodeType == eNodeType::REWARD_BOX) GatherBoxes(index);
    const bool flies = node->m_nodeType == eNodeType::REWARD_ONLY;
    if (flies) PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    const bool goesOn = MapFight::Collect(progress, *node);
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    ShowGains();
    if (flies && !PopupManager::Instance->TellsOfGains()) PanelMenuPlayerEvents::OnToggleTallyEvent(true);
    while (PopupManager::Instance->PopupActive() || boxObject->TweenActive()) co_await NextFrame();
    if (node->m_nodeType == eNodeType::EMPTY_NODE) co_await RealSeconds(0.75f);
    co_await DelayedRewardNode(index);
    // False if this was the last node, or if other players have beaten the opponents at the next one.
    const bool isNextHere = goesOn && GetNodeNext(index, progress.m_currentNodeIndex);
    if (isNextHere) {
        place.node = progress.m_currentNodeIndex;
        ShowCosts();
        LoadTeam();
    }
    SetTransition(false);
    if (!isNextHere) UIManager::Instance->AttemptShowProgress(false);
}

// Boxes of one node fly together. The number is that of the boxes, since an item's quantity tells how much is inside.
void PanelMenuNodeSelect::GatherBoxes(int index) {
    PanelMenuNodeSelectObject& node = *GetNodeObject(index);
    std::vector<RewardItem> boxes = node.Data()->m_nodeReward.m_ItemList;
    std::erase_if(boxes, [](auto& item) { return item.m_ItemCategory != eItemCategory::REWARD_BOX; });
    if (boxes.empty()) return;
    const std::string icon = ItemLook::GetIcon({eItemCategory::REWARD_BOX, boxes[0].m_subType1, -1});
    boxObject->AddRewardBox(node.transform().ToWorld({0, 64, 0}), icon, int(boxes.size()));
}

void PanelMenuNodeSelect::ChooseFight(int index) {
    MapFight().Introduce(false, Callback<>(this, [this, index] {
                             PanelPopupNodeChoice::Ask(*GetNodeObject(index)->Data(),
                                                       Callback<int>(this, &PanelMenuNodeSelect::EnterFight));
                         }));
}

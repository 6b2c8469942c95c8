#include "progression/EpisodeData.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"

// Closes a node, and the paths that lead on from it. Those are drawn by the next nodes.
void PanelMenuNodeSelect::CloseNode(int index) {
    GetNodeObject(index)->ChangeStatus(eStatus::INVALID, true);
    for (int child : GetChildren(index)) {
        const auto& parents = GetNodeObject(child)->Data()->m_parentID;
        GetNodeObject(child)->UpdateLine(int(std::ranges::find(parents, index) - parents.begin()), eStatus::INVALID);
    }
}

// Shows how the player goes to a node. The paths that the player hasn't taken close, except on an alliance's map.
Routine PanelMenuNodeSelect::DelayedTransitionNode(int index) {
    PanelMenuNodeSelectObject& target = *GetNodeObject(index);
    int line = 0, from = index - 1;
    if (nodeBranching) {
        const auto& parents = target.Data()->m_parentID;
        auto left = std::ranges::find(parents, eStatus::COMPLETED, [this](int node) { return GetNodeStatus(node); });
        from = left == parents.end() ? -1 : *left;
        line = from < 0 ? -1 : int(left - parents.begin());  // index of the path among the lines of the node
        if (!IsShared())
            for (int closed : episodeData->GetDifficulty(place.difficulty).GetInvalidChildren(from, index))
                CloseNode(closed);
    }
    if (auto* left = GetNodeObject(from); left && !IsShared()) left->ChangeStatus(eStatus::INACTIVE, true);
    CenterNode(index);
    target.TransitionNode(TIME_TRANSITION, line);
    co_await RealSeconds(TIME_TRANSITION);
    target.ChangeStatus(target.Data()->HasFight() ? eStatus::ACTIVE : eStatus::COMPLETED, true);
    co_await RealSeconds(TIME_TRANSITION);
}

Routine PanelMenuNodeSelect::DelayedRewardNode(int index) {
    GetNodeObject(index)->ChangeStatus(eStatus::COMPLETED, true);
    if (index == 0) co_await RealSeconds(TIME_REWARD);
    for (int child : GetChildren(index)) {
        CenterNode(child);
        GetNodeObject(child)->ChangeStatus(GetNodeStatus(child), true);
        co_await RealSeconds(nodeBranching ? TIME_REWARD : TIME_UNLOCK);
    }
}

Routine PanelMenuNodeSelect::ShowProgress() {
    SetTransition(true);
    co_await RealSeconds(2 * TIME_PROGRESS);
    PanelMenuNodeSelectObject& fought = *GetNodeObject(place.node);
    fought.ChangeStatus(eStatus::COMPLETED, true);
    co_await RealSeconds(TIME_PROGRESS);
    shardObject->TallyShards(fought.transform().ToWorld({0, 64, 0}));
    while (shardObject->TallyActive()) co_await NextFrame();
    // Opens the next nodes last, because their buttons ask the player to go on.
    for (int child : GetChildren(place.node)) {
        CenterNode(child);
        GetNodeObject(child)->ChangeStatus(GetNodeStatus(child), true);
        co_await RealSeconds(nodeBranching ? TIME_REWARD : TIME_UNLOCK);
    }
    nodeProgress = false;
    SetTransition(false);
}

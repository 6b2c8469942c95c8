#include <algorithm>

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "progression/PlayedMap.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectLineObject.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"

PanelMenuNodeSelectLineObject* PanelMenuNodeSelectObject::GetLineObject(std::size_t index) {
    while (lineObjects.size() <= index) {
        auto& line = Layout::Make<PanelMenuNodeSelectLineObject>(*objLine);
        lineObjects.push_back(&line);
    }
    return lineObjects[index].Get();
}

// The part of a path that an open node's button covers, minus the gap at the path's end.
static glm::vec2 UnderButton(glm::vec2 way, float scale) {
    const glm::vec2 half = glm::vec2(118, 40) * scale;
    constexpr float Free = 30;
    glm::vec2 share = half / glm::max(glm::abs(way), 1.0f);
    return way * std::clamp(std::min(share.x, share.y) - Free / std::max(glm::length(way), 1.0f), 0.0f, 1.0f);
}

// Where a path ends at this node. `other` is the position of the path's other end.
static glm::vec2 EndAt(PanelMenuNodeSelectObject& place, eStatus status, glm::vec2 other) {
    bool hasButton = status == eStatus::UNLOCKED || status == eStatus::ACTIVE;
    return place.Pos() + (hasButton ? UnderButton(other - place.Pos(), place.MapScale()) : glm::vec2(0));
}

void PanelMenuNodeSelectObject::LayLines(eStatus status) {
    std::size_t shown = 0;
    auto* map = PanelMenuNodeSelect::Instance();
    for (int parent : _nodeData->m_parentID) {
        PanelMenuNodeSelectObject* from = map ? map->GetNodeObject(parent) : nullptr;
        PanelMenuNodeSelectLineObject* line = from && from->Data() ? GetLineObject(shown) : nullptr;
        if (!line) continue;
        eStatus before = map->GetNodeStatus(parent);
        line->EnableLine(_pos, EndAt(*from, before, _pos));
        line->ToggleLine(before, status);
        ++shown;
    }
    if (_before > 0 && GetLineObject(0)) {
        // The node before is completed, so it has no button that covers the path.
        bool isWon = map && map->GetNodeStatus(_index - 1) == eStatus::COMPLETED;
        float button = status == eStatus::LOCKED && !isWon ? 130.0f : 0.0f;
        lineObjects[0]->EnableLine(_pos, _pos - glm::vec2(_before - button, 0));
        lineObjects[0]->SetStatus(status);
        shown = 1;
    }
    if (status <= eStatus::ACTIVE)
        for (const EpisodeNode* from : PlayedMap::GetInfluencers(*_nodeData))
            if (auto* lender = map ? map->GetNodeObject(from->m_id) : nullptr)
                if (auto* line = GetLineObject(shown++))
                    line->EnableLinkLine(_pos, lender->Pos(), EndAt(*this, status, lender->Pos()));
    for (; shown < lineObjects.size(); ++shown) lineObjects[shown]->DisableLine();
}

void PanelMenuNodeSelectObject::UpdateLine(int index, eStatus newStatus) {
    if (index >= 0 && std::size_t(index) < lineObjects.size())
        lineObjects[std::size_t(index)]->ToggleLine(newStatus, newStatus);
}

void PanelMenuNodeSelectObject::SetLinesCompletePrevious(const std::vector<int>& completed) {
    auto isTaken = [&](int node) { return std::ranges::count(completed, node) > 0; };
    _completePrevious = isTaken(_index);
    // The first lines are the paths from these nodes. Other lines are arrows from nodes that lend their ability.
    const auto& parents = _nodeData->m_parentID;
    for (std::size_t i = 0; i < std::min(lineObjects.size(), parents.size()); ++i)
        if (lineObjects[i]->Object().IsActive())
            lineObjects[i]->SetLineCompletePrevious(_completePrevious && isTaken(parents[i]));
    HighlightNode(_status);
}

void PanelMenuNodeSelectObject::TransitionNode(float time, int line) {
    StartRoutine("DelayedTransitionNode", DelayedTransitionNode(time, line));
}

Routine PanelMenuNodeSelectObject::DelayedTransitionNode(float time, int line) {
    if (line < 0 || std::size_t(line) >= lineObjects.size() || !lineObjects[std::size_t(line)]->Object().IsActive())
        co_return;
    PanelMenuNodeSelectLineObject& way = *lineObjects[std::size_t(line)];
    for (float left = time; left > 0; left -= Time::UnscaledDelta()) {
        way.ShowWalked(1 - left / time);
        co_await NextFrame();
    }
    way.ShowWalked(1);
    vfxComplete->PlayParticle();
}

#include "screens/alliance/events/PanelMenuBattleGroupMapObject.h"

#include <algorithm>

#include "alliance/events/EventSetData.h"
#include "engine/widgets/Layout.h"
#include "progression/EpisodeData.h"
#include "screens/alliance/MemberName.h"
#include "screens/nodemap/PanelMenuNodeSelectLineObject.h"

LAYOUT_CLASS(PanelMenuBattleGroupPlaceObject);
LAYOUT_CLASS(PanelMenuBattleGroupMapObject);

void PanelMenuBattleGroupPlaceObject::EnablePlace(glm::vec2 pos, const std::string& capturedBy, bool isOpen,
                                                  const Ways& ways) {
    transform().SetLocalPosition({pos, 0});
    spriteNode->SetSprite(capturedBy.empty() ? "NodeInactive" : "NodeActive");
    spriteNode->SetAlpha(isOpen || !capturedBy.empty() ? 1 : 0.4f);
    objCheck->SetActive(!capturedBy.empty());
    labelUserName->SetText(capturedBy.empty() ? "" : MemberName(capturedBy));
    PlaceName(pos, ways);
}

static bool RunsThrough(const std::pair<glm::vec2, glm::vec2>& way, const UIRect& box) {
    constexpr int Steps = 100;
    for (int i = 0; i <= Steps; ++i)
        if (box.Contains(glm::mix(way.first, way.second, float(i) / Steps))) return true;
    return false;
}

// Places the name below its node, or elsewhere if a path would cross the name there.
void PanelMenuBattleGroupPlaceObject::PlaceName(glm::vec2 pos, const Ways& ways) {
    constexpr float Apart = 72, Free = 8;  // distance from the middle of the node, and margin around the letters
    const glm::vec2 half = glm::vec2(labelUserName->PrintedSize().x, labelUserName->FittedLetterSize()) / 2.0f + Free;
    const std::initializer_list<glm::vec2> sides = {{0, -1}, {0, 1}, {-0.5f, -1}, {0.5f, -1}, {-0.5f, 1}, {0.5f, 1}};
    auto at = [&](glm::vec2 side) { return side * glm::vec2(half.x, Apart); };
    auto isFree = [&](glm::vec2 side) {
        const glm::vec2 low = pos + at(side) - half, high = pos + at(side) + half;
        return std::ranges::none_of(ways, [&](auto& way) { return RunsThrough(way, {low.x, low.y, high.x, high.y}); });
    };
    auto free = std::ranges::find_if(sides, isFree);
    labelUserName->SetPlace(at(free == sides.end() ? *sides.begin() : *free));
}

std::vector<glm::vec2> PanelMenuBattleGroupMapObject::Places(const EpisodeData& episode, int map) const {
    std::vector<glm::vec2> places;
    for (const auto& node : episode.GetDifficulty(map).Nodes)
        places.push_back(episode.m_IsBranchNode ? glm::vec2(node->m_positionX, node->m_positionY)
                                                : glm::vec2(places.size(), 0));
    if (places.empty()) return places;
    glm::vec2 low = places[0], high = places[0];
    for (glm::vec2 place : places) low = glm::min(low, place), high = glm::max(high, place);
    glm::vec2 scale = glm::vec2(widgetArea->Width(), widgetArea->Height()) / glm::max(high - low, glm::vec2(1));
    for (glm::vec2& place : places) place = (place - (low + high) / 2.0f) * scale;
    return places;
}

void PanelMenuBattleGroupMapObject::ShowMap(const EpisodeData& episode, const BattleGroupData& group) {
    for (SceneObject* parts : {objLines.Get(), objPlaces.Get()})
        for (SceneObject* old : parts->Children()) Destroy(old);
    const BattleMap map(episode, group.m_mapIndex);
    std::vector<glm::vec2> places = Places(episode, group.m_mapIndex);
    auto isCaptured = [&](std::size_t i) { return i < group.nodes.size() && group.nodes[i].IsCaptured(); };
    places.resize(std::min(places.size(), map.places.size()));
    PanelMenuBattleGroupPlaceObject::Ways ways;
    for (std::size_t i = 0; i < places.size(); ++i)
        for (int next : map.places[i].next) {
            auto& line = Layout::Make<PanelMenuNodeSelectLineObject>(*objLines);
            glm::vec2 end = places[std::size_t(next)];
            line.EnableLine(end, places[i]);
            line.transform().SetLocalPosition({end, 0});
            line.SetStatus(isCaptured(i) && isCaptured(std::size_t(next)) ? eStatus::COMPLETED : eStatus::LOCKED);
            ways.emplace_back(places[i], end);
        }
    for (std::size_t i = 0; i < places.size(); ++i)
        Layout::Make<PanelMenuBattleGroupPlaceObject>(*objPlaces)
            .EnablePlace(places[i], isCaptured(i) ? group.nodes[i].capturedBy : "", group.IsOpen(map, int(i)), ways);
}

#pragma once
#include <utility>
#include <vector>

#include "engine/widgets/Widgets.h"

class EpisodeData;
struct BattleGroupData;

// A node on the small map of a battle group, with the name of the member who has captured it.
class PanelMenuBattleGroupPlaceObject : public engine::UIView {
public:
    // Paths between nodes, each with the positions of its two ends.
    using Ways = std::vector<std::pair<glm::vec2, glm::vec2>>;
    void EnablePlace(glm::vec2 pos, const std::string& capturedBy, bool isOpen, const Ways& ways);

protected:
    WIDGET(UISprite, spriteNode);
    WIDGET(SceneObject, objCheck);
    WIDGET(UILabel, labelUserName);

private:
    void PlaceName(glm::vec2 pos, const Ways& ways);
};

class PanelMenuBattleGroupMapObject : public engine::UIView {
public:
    void ShowMap(const EpisodeData& episode, const BattleGroupData& group);

private:
    WIDGET(UIWidget, widgetArea);
    WIDGET(SceneObject, objLines);
    WIDGET(SceneObject, objPlaces);

    std::vector<glm::vec2> Places(const EpisodeData& episode, int map) const;
};

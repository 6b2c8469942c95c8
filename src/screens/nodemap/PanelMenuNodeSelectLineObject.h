#pragma once
#include "core/ProgressionTypes.h"
#include "engine/widgets/Widgets.h"

// A path between two nodes, drawn from the later node back to the earlier one, or the arrow from a node that lends its
// ability to another.
class PanelMenuNodeSelectLineObject : public engine::UIView {
public:
    // Gaps at both ends of a path.
    static constexpr float OFFSET_LINE = 40, OFFSET_LINE_COMPLETE = 30, OFFSET_LINE_LINK = 30;
    static constexpr const char *SPRITE_LINE = "NodeLineInactive", *SPRITE_LINE_DASH = "NodeLineInactiveDashed";

    void EnableLine(glm::vec2 posInit, glm::vec2 posTarget);
    void EnableLinkLine(glm::vec2 posNode, glm::vec2 posLender, glm::vec2 posTarget);
    void DisableLine() { Object().SetActive(false); }
    void ToggleLine(eStatus statusParent, eStatus statusNew);
    void SetStatus(eStatus statusNew);
    void SetLineCompletePrevious(bool complete);  // the player took this path when playing the map before
    void ShowWalked(float share);                 // shows this share of the path as walked, from 0 to 1

private:
    WIDGET(UISprite, spriteLine);
    WIDGET(UISprite, spriteLineComplete);
    WIDGET(UISprite, spriteLineLink);
    WIDGET(UISprite, textureArrowLink);

    float _widthLine = 0, _widthLineComplete = 0;
    eStatus _statusLine = eStatus::LOCKED;
    bool _completePrevious = false;
};

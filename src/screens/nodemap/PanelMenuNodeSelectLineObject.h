#pragma once
#include "core/ProgressionTypes.h"
#include "engine/widgets/Widgets.h"

// The way that leads to a node. It begins at the node's centre and runs back to the one before. Or an arrow from a node
// that lends this one its ability.
class PanelMenuNodeSelectLineObject : public engine::UIView {
public:
    static constexpr float OFFSET_LINE = 40, OFFSET_LINE_COMPLETE = 30, OFFSET_LINE_LINK = 30;  // free at each end
    static constexpr const char *SPRITE_LINE = "NodeLineInactive", *SPRITE_LINE_DASH = "NodeLineInactiveDashed";

    void EnableLine(glm::vec2 posInit, glm::vec2 posTarget);
    void EnableLinkLine(glm::vec2 posNode, glm::vec2 posLender, glm::vec2 posTarget);
    void DisableLine() { Object().SetActive(false); }
    void ToggleLine(eStatus statusParent, eStatus statusNew);
    void SetStatus(eStatus statusNew);
    void SetLineCompletePrevious(bool complete);  // a way that was taken at an earlier visit
    void ShowWalked(float share);                 // while the player goes along it, 0 to 1

private:
    WIDGET(UISprite, spriteLine);
    WIDGET(UISprite, spriteLineComplete);
    WIDGET(UISprite, spriteLineLink);
    WIDGET(UISprite, textureArrowLink);

    float _widthLine = 0, _widthLineComplete = 0;
    eStatus _statusLine = eStatus::LOCKED;
    bool _completePrevious = false;
};

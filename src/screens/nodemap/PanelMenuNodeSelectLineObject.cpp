#include "screens/nodemap/PanelMenuNodeSelectLineObject.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

LAYOUT_CLASS(PanelMenuNodeSelectLineObject);

void PanelMenuNodeSelectLineObject::EnableLine(glm::vec2 posInit, glm::vec2 posTarget) {
    glm::vec2 way = posInit - posTarget;
    _widthLine = std::max(0.0f, std::floor(glm::length(way) - 2 * OFFSET_LINE));
    _widthLineComplete = std::max(0.0f, std::floor(glm::length(way) - 2 * OFFSET_LINE_COMPLETE));
    transform().SetLocalPosition({0, 0, 0});
    transform().SetLocalAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
    spriteLine->SetPlace({-OFFSET_LINE, 0});
    spriteLineComplete->SetPlace({-OFFSET_LINE_COMPLETE - _widthLineComplete, 0});
    spriteLine->SetWidth(_widthLine);
    spriteLineComplete->SetWidth(_widthLineComplete);
    for (auto& sprite : {spriteLineLink, textureArrowLink}) SetActive(sprite, false);
    Object().SetActive(true);
}

void PanelMenuNodeSelectLineObject::EnableLinkLine(glm::vec2 posNode, glm::vec2 posLender, glm::vec2 posTarget) {
    EnableLine(posLender, posTarget);
    transform().SetLocalPosition({posLender - posNode, 0});
    for (auto& sprite : {spriteLine, spriteLineComplete}) SetActive(sprite, false);
    for (auto& sprite : {spriteLineLink, textureArrowLink}) SetActive(sprite, true);
    spriteLineLink->SetWidth(std::max(0.0f, std::floor(glm::length(posLender - posTarget) - 2 * OFFSET_LINE_LINK)));
    textureArrowLink->SetPlace({-OFFSET_LINE_LINK - spriteLineLink->Width(), 0});
}

// A node may be reached from several others. Only paths from nodes that the player has completed count as taken.
void PanelMenuNodeSelectLineObject::ToggleLine(eStatus statusParent, eStatus statusNew) {
    auto isTaken = [](eStatus status) { return status == eStatus::COMPLETED || status == eStatus::INACTIVE; };
    bool isWalked = isTaken(statusParent) && (isTaken(statusNew) || statusNew == eStatus::ACTIVE);
    if (statusParent == eStatus::INVALID || statusNew == eStatus::INVALID) SetStatus(eStatus::INVALID);
    else SetStatus(isWalked ? statusNew : eStatus::LOCKED);
}

void PanelMenuNodeSelectLineObject::SetStatus(eStatus statusNew) {
    _statusLine = statusNew;
    bool isWalked = statusNew > eStatus::UNLOCKED && statusNew != eStatus::INVALID;
    SetActive(spriteLine, !isWalked);
    SetActive(spriteLineComplete, isWalked);
    if (isWalked) return;
    spriteLine->SetSprite(_completePrevious ? SPRITE_LINE : SPRITE_LINE_DASH);
    spriteLine->SetDraw(_completePrevious ? SpriteDraw::Sliced : SpriteDraw::Tiled);
    Color taken{8 / 255.0f, 1, 1 / 255.0f, 1}, closed{128 / 255.0f, 21 / 255.0f, 19 / 255.0f, 1};
    spriteLine->SetColor(_completePrevious ? taken : statusNew == eStatus::INVALID ? closed : Color::White);
}

void PanelMenuNodeSelectLineObject::SetLineCompletePrevious(bool complete) {
    _completePrevious = complete;
    SetStatus(_statusLine);
}

void PanelMenuNodeSelectLineObject::ShowWalked(float share) {
    SetActive(spriteLineComplete, true);
    SetActive(spriteLine, share < 1);
    spriteLine->SetWidth(_widthLine * (1 - share));
    spriteLineComplete->SetWidth(_widthLineComplete * share);
}

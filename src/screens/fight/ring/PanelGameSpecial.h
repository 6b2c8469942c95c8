#pragma once
#include "engine/widgets/Widgets.h"
#include "fight/ring/RingTypes.h"

class ControlsScript;
class RingMatch;

// The button for one of the player's three cards.
class PanelGameSpecialObject : public engine::UIView {
public:
    void InitSpecial(eButton map, const ControlsScript& robot);
    void UpdateSpecial(const ControlsScript& robot);
    static void Press(ControlsScript& robot, eButton card);

private:
    WIDGET(SceneObject, objScale);
    WIDGET(UISprite, spriteButton);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteGlow);
    WIDGET(UISprite, spriteReversalFill);  // time that is left to answer a hold
    WIDGET(UISprite, spriteFill);          // share of the card's price that the player has in energy
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelNote);  // says that the card is slow, or that it answers the hold
    WIDGET(UILabel, labelCost);
    VALUE(std::vector<Color>, cardColor);
    HANDLER(OnButton_Select);

    void ShowPrice(float price, float energy, bool isOfUse);

    eButton map_ = eButton::MAX;
    float light_ = 1;
    bool isStolen_ = false;
};

class PanelGameSpecial : public engine::UIView {
public:
    void Update() override;

private:
    WIDGETS(PanelGameSpecialObject, specialObjects);
    WIDGET(SceneObject, objAnswer);
    WIDGET(UILabel, labelAnswer);
    WIDGET(UISprite, spriteTime);
    WIDGET(UILabel, labelNext);     // shown if the hold can't be answered, but the player can still reduce the damage
    WIDGET(SceneObject, objAsked);  // shown if the player can answer the hold now or soon
    WIDGET(SceneObject, objPartner);
    WIDGETS(SceneObject, objKey, Optional);

    void ShowAnswer(const ControlsScript& robot);
    void ShowGoal(const RingMatch& match);
    void ShowWhoLies(bool isAnyDown);
    void PlaceAnswer(bool wasShown);
    Ref<ControlsScript> robot_;
    bool isAnyDown_ = false;
    float usualPlaceFree_ = 0;  // seconds for which no robot has been where the text usually stands
};

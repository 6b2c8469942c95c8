#pragma once
#include "engine/widgets/Widgets.h"
#include "fight/ring/RingTypes.h"

class ControlsScript;
class RingMatch;

// One card of the player's, as a button. It shines when it can be played; while he is held, when it answers.
class PanelGameSpecialObject : public engine::UIView {
public:
    void InitSpecial(eButton map, const ControlsScript& robot);
    void UpdateSpecial(const ControlsScript& robot);
    static void Press(ControlsScript& robot, eButton card);  // and it is heard

private:
    WIDGET(SceneObject, objScale);
    WIDGET(UISprite, spriteButton);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteGlow);
    WIDGET(UISprite, spriteReversalFill);  // the time for an answer, running out
    WIDGET(UISprite, spriteFill);          // the energy on the way to its price
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelNote);  // why it is slow, or cheap
    WIDGET(UILabel, labelCost);
    VALUE(std::vector<Color>, cardColor);
    HANDLER(OnButton_Select);

    void ShowPrice(float price, float energy, bool isOfUse);

    eButton map_ = eButton::MAX;
    float light_ = 1;
    bool isStolen_ = false;
};

// The three cards, and what the hold of this moment asks of the player.
class PanelGameSpecial : public engine::UIView {
public:
    void Update() override;

private:
    WIDGETS(PanelGameSpecialObject, specialObjects);
    WIDGET(SceneObject, objAnswer);
    WIDGET(UILabel, labelAnswer);
    WIDGET(UISprite, spriteTime);
    WIDGET(UILabel, labelNext);     // there is no answer, but hands aren't idle
    WIDGET(SceneObject, objAsked);  // an answer counts now, or soon
    WIDGET(SceneObject, objPartner);
    WIDGETS(SceneObject, objKey, Optional);  // the keys of the cards, on a desktop

    void ShowAnswer(const ControlsScript& robot);
    void ShowGoal(const RingMatch& match);
    void ShowWhoLies(bool isAnyDown);
    Ref<ControlsScript> robot_;  // whose cards are shown
    bool isAnyDown_ = false;
};

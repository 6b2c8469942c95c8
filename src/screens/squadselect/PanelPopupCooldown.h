#pragma once
#include "ui/PopUpBase.h"

class COwnedCharacter;

// A robot rests after a versus fight. The player can wait, pay to end the rest, or shorten it with a sponsor's film if
// there is one.
class PanelPopupCooldown : public PopUpBase {
public:
    static void Open(Ptr<COwnedCharacter> robot, Callback<> rested);  // rested: called when the robot may fight again
    HANDLER(OnButton_Pay);
    HANDLER(OnButton_SpeedUp);

private:
    WIDGET(SceneObject, objCharacter);
    WIDGET(UILabel, labelCharacter);
    WIDGET(UILabel, labelTimer);
    WIDGET(UISprite, spriteCost);
    WIDGET(UILabel, labelCost);
    WIDGET(UILabel, labelSeasonPass);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonSpeedUp);
    WIDGET(UILabel, labelSpeedUpTime);

    void ShowPopup();
    void Appear() override;
    void LoadButtons();
    void Shorten(int seconds);
    void End();
    Routine DelayedUpdateCooldown();

    Ptr<COwnedCharacter> character;
    Callback<> _rested;
};

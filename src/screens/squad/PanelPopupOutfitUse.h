#pragma once
#include "ui/PopUpBase.h"

class CharacterDetails;
enum class eCharOutFitIDs : int;

// Lets the player try, buy or put on an outfit. The caller dresses the robot.
class PanelPopupOutfitUse : public PopUpBase {
public:
    using Dress = Callback<eCharOutFitIDs, bool /*for good*/>;
    static void Open(const CharacterDetails& robot, eCharOutFitIDs outfit, Dress dress);

    HANDLER(OnButton_Preview) { Close(false); }
    HANDLER(OnButton_Use) { Close(true); }
    HANDLER(OnButton_Buy);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelStatus);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonUse);
    WIDGET(SceneObject, buttonBuy);
    WIDGET(UILabel, labelCost);
    WIDGET(UISprite, spriteCost);
    VALUE(Color, colorSelected, Color::White);
    VALUE(Color, colorUnlocked, Color::White);
    VALUE(Color, colorLocked, Color::White);

    void ShowPopup(const std::string& title, const std::string& info, const std::string& icon, bool selected,
                   bool locked);
    void ShowPrice(bool locked);
    void Buy();
    void Close(bool forGood);

    eCharOutFitIDs _outfit{};
    Dress _dress;
};

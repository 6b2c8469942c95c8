#pragma once
#include "ui/PopUpBase.h"

class NextStoryFight;

// Announces that the next fight is for a championship belt, which the player may already hold.
class PanelPopupTitleShot : public PopUpBase {
public:
    static void Open(const NextStoryFight& fight);  // does nothing if the fight isn't for a belt

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);

private:
    void ShowBelt();
    std::string champion;
};

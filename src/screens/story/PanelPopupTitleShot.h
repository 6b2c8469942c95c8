#pragma once
#include "ui/PopUpBase.h"

class NextStoryFight;

// The next fight is for a belt, maybe the one that the player holds: told when the way there has just opened.
class PanelPopupTitleShot : public PopUpBase {
public:
    static void Open(const NextStoryFight& fight);  // nothing for a fight without a belt

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);

private:
    void ShowBelt();
    std::string champion;
};

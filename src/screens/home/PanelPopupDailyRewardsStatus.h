#pragma once
#include <cstdint>

#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class ItemInfo;

// One day of a calendar: what it brings, and whether it was taken, was missed or is still to come.
class PanelPopupDailyRewardsStatus : public PopUpBase {
public:
    static bool Open(const ItemInfo& info, int day, bool claimed, bool missed, std::int64_t secondsLeft);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItem);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelStatus);
    VALUE(Color, colorClaimed, 0.4f, 1, 0.5f, 1);
    VALUE(Color, colorMissed, 1, 0.35f, 0.3f, 1);
    VALUE(Color, colorAvailable, 1, 0.77f, 0.2f, 1);

private:
    void ShowPopup(const ItemInfo& info, int day, bool claimed, bool missed, std::int64_t secondsLeft);
};

#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;
class QV_DailyRewardManager;

// One day of the calendar.
class PanelMenuDailyRewardObject : public engine::UIView {
public:
    void EnableReward(const QV_DailyRewardManager& calendar, int day);

protected:
    WIDGET(UISprite, spriteHighlight);
    WIDGET(UILabel, labelDay);
    WIDGET(SceneObject, objItem);
    WIDGET(SceneObject, objClaimed);

private:
    Ref<PanelMenuItemObject> _item;
};

// The calendar of the rewards for coming back, with the one of today to be claimed.
class PanelPopupDailyRewards : public PopUpBase {
public:
    static QV_DailyRewardManager* Calendar();  // the first that runs; null when there is none
    static void Open();
    HANDLER(OnButton_Claim);

protected:
    WIDGET(UILabel, TitleLabel);
    WIDGET(UILabel, DescLabel);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, buttonClaim);
    WIDGET(SceneObject, buttonClose);
    WIDGET(UILabel, TimeForNextReward);
    void CompleteEnablePanel() override;

private:
    void ShowPopup();
    Routine UpdateTime();
};

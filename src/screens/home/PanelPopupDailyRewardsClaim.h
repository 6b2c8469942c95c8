#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;
class QV_DailyRewardManager;

// What one calendar gives today.
class PanelPopupDailyRewardsClaimObject : public engine::UIView {
public:
    void EnableReward(const QV_DailyRewardManager& calendar);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItem);
};

// Today's rewards, when a session begins: taken as they are, or several times for a film. What he leaves waits in the
// calendar.
class PanelPopupDailyRewardsClaim : public PopUpBase {
public:
    static void Open();
    HANDLER(OnButton_Claim);
    HANDLER(OnButton_Ad);
    HANDLER(OnButton_Calendar);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UIGrid, gridButtons);
    WIDGET(UILabel, labelButton);
    WIDGET(SceneObject, buttonAd);
    WIDGET(UILabel, labelAd);
    void Appear() override { InitButtons(); }

private:
    void InitRewards();
    void InitButtons();
};

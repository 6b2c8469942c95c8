#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;
class QV_DailyRewardManager;

// One day of the calendar.
class PanelMenuDailyRewardObject : public engine::UIView {
public:
    void EnableReward(const Ptr<const QV_DailyRewardManager>& calendar, int day);

private:
    WIDGET(UISprite, spriteHighlight);
    WIDGET(UILabel, labelDay);
    WIDGET(SceneObject, objItem);
    WIDGET(SceneObject, objClaimed);
    VALUE(Color, Day7Color, 0, 1, 0, 1);  // of the frame around what waits, and around what comes next
    VALUE(Color, ActiveColor, 1, 0.922f, 0.016f, 1);
    VALUE(Color, LaterColor, 1, 1, 1, 0.3f);

    Ref<PanelMenuItemObject> _item;
};

// A calendar: seven days in a row. Of a longer one a week, which is the running one until he turns the page, and its
// last day as well.
class PanelDailyRewardGrid : public engine::UIView {
public:
    void EnableCalendar(Ptr<const QV_DailyRewardManager> calendar);
    void ShowTime();  // until its next reward, or until one that waits is lost
    HANDLER(OnButton_Prev) { ShowWeek(_week - 1); }
    HANDLER(OnButton_Next) { ShowWeek(_week + 1); }

private:
    WIDGET(SceneObject, buttonPrev);
    WIDGET(SceneObject, buttonNext);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, DaysRemaining);
    WIDGET(UILabel, TimeForNextReward);
    WIDGET(UIGrid, Grid);

    void ShowWeek(int week);
    std::string Title(int week, int weeks) const;
    std::string DaysLeft() const;
    Ptr<const QV_DailyRewardManager> _calendar;
    int _week = 0;
    std::vector<Ref<PanelMenuDailyRewardObject>> RewardObjects;
};

// Where today's rewards are taken: all together, as they are, or several times for a film. What he sees is what he
// gets, also when the day ends meanwhile. It needs no connection: the calendars are in his save.
class PopupOfToday : public PopUpBase {
public:
    HANDLER(OnButton_Claim);
    HANDLER(OnButton_Ad);

protected:
    WIDGET(UIGrid, gridButtons);
    WIDGET(UILabel, labelButton);
    WIDGET(SceneObject, buttonAd);
    WIDGET(UILabel, labelAd);
    void CompleteEnablePanel() override;
    void ShowButtons();
    void Fill();  // and once more when the calendars have changed
    virtual void ShowToday() = 0;
    virtual void ShowTimes() {}  // each second

private:
    using Days = std::vector<std::pair<Ptr<QV_DailyRewardManager>, std::string /*state*/>>;
    static Days Now();
    Routine Follow();
    Days _shown;
};

// The calendars of the rewards for coming back, one below the other: none hides behind a tab.
class PanelPopupDailyRewards : public PopupOfToday {
public:
    static void Open();
    HANDLER(OnButton_Back);  // to today's rewards
    bool EscapeKeyHandler() override;

private:
    WIDGET(UILabel, TitleLabel);
    WIDGET(UILabel, DescLabel);
    WIDGET(UIGrid, gridCalendars);
    WIDGETS(PanelDailyRewardGrid, calendarObjects);
    WIDGET(SceneObject, buttonClose);
    WIDGET(SceneObject, buttonBack);

    void ShowPopup();
    void ShowToday() override;
    void ShowTimes() override;
};

// What one calendar gives today.
class PanelPopupDailyRewardsClaimObject : public engine::UIView {
public:
    void EnableReward(const QV_DailyRewardManager& calendar);
    void ShowTime(const QV_DailyRewardManager& calendar);  // until it is lost

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItem);
    WIDGET(UILabel, labelTime);

private:
    Ref<PanelMenuItemObject> _item;
};

// When a session begins. What he leaves waits in the calendar.
class PanelPopupDailyRewardsClaim : public PopupOfToday {
public:
    static void Open();
    HANDLER(OnButton_Calendar);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridRewards);
    void Appear() override { ShowButtons(); }
    void ShowToday() override;
    void ShowTimes() override;

    std::vector<Ref<PanelPopupDailyRewardsClaimObject>> _rewards;
};

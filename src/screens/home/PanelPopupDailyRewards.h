#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;
class QV_DailyRewardManager;

class PanelMenuDailyRewardObject : public engine::UIView {
public:
    void EnableReward(const Ptr<const QV_DailyRewardManager>& calendar, int day);

private:
    WIDGET(UISprite, spriteHighlight);
    WIDGET(UILabel, labelDay);
    WIDGET(SceneObject, objItem);
    WIDGET(SceneObject, objClaimed);
    // Colours of the frame around the next reward: on each seventh day, on other days, and while it can't be claimed
    // yet.
    VALUE(Color, Day7Color, 0, 1, 0, 1);
    VALUE(Color, ActiveColor, 1, 0.922f, 0.016f, 1);
    VALUE(Color, LaterColor, 1, 1, 1, 0.3f);

    Ref<PanelMenuItemObject> _item;
};

// A calendar of daily rewards: one week at a time and the last day, beginning with the current week.
class PanelDailyRewardGrid : public engine::UIView {
public:
    void EnableCalendar(Ptr<const QV_DailyRewardManager> calendar);
    void ShowTime();  // shows when the next reward comes, and when the calendar or a streak ends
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

// Base of the popups in which the player claims today's rewards, either as they are or multiplied for watching a film.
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
    void Fill();
    virtual void ShowToday() = 0;
    virtual void ShowTimes() {}

private:
    using Days = std::vector<std::pair<Ptr<QV_DailyRewardManager>, std::string /*state*/>>;
    static Days Now();
    Routine Follow();
    Days _shown;
};

class PanelPopupDailyRewards : public PopupOfToday {
public:
    static void Open();
    HANDLER(OnButton_Back);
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

class PanelPopupDailyRewardsClaimObject : public engine::UIView {
public:
    void EnableReward(const QV_DailyRewardManager& calendar);
    void ShowTime(const QV_DailyRewardManager& calendar);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItem);
    WIDGET(UILabel, labelTime);

private:
    Ref<PanelMenuItemObject> _item;
};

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

#pragma once
#include <functional>

#include "progression/events/EventPrizes.h"
#include "ui/PopUpBase.h"

// One line of prizes: what must be reached, how far the player is, and what it gives. All things are of one size, a
// robot too, so that several lines are seen at once.
class PanelPopupEventRewardsObject : public engine::UIView {
public:
    void EnableReward(const EventPrize& prize);
    void DisableReward() { Object().SetActive(false); }

protected:
    WIDGET(UISprite, spriteBackground);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelProgress);
    WIDGET(UIProgressBar, barProgress);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, objClaimed);
    WIDGET(SceneObject, objLocked);
};

// All that a live event pays: page by page for its map, its milestones and its board. A sponsor's event has the same
// pages: its prizes are read like all others, with points and places as they are, however many.
class PanelPopupEventRewards : public PopUpBase {
public:
    struct Page {
        std::string title, points;
        EventPrizes prizes;
        std::string notice;  // that opens with the page
    };
    using Fill = std::function<std::vector<Page>(const Ptr<EventData>&)>;  // at most four; asked again and again
    static void Open(const Ptr<EventData>& event);
    static void Open(const Ptr<EventData>& event, Fill fill);

    HANDLER(OnButton_Page0) { TurnTo(0); }
    HANDLER(OnButton_Page1) { TurnTo(1); }
    HANDLER(OnButton_Page2) { TurnTo(2); }
    HANDLER(OnButton_Page3) { TurnTo(3); }

private:
    void TurnTo(std::size_t page) {
        if (page != _page) ShowPage(page);
    }
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelPoints);
    WIDGET(UIGrid, gridPages);
    WIDGETS(UISprite, spritePages);
    WIDGETS(UILabel, labelPages);
    WIDGET(UIScrollView, scrollRewards);
    WIDGET(UIGrid, gridRewards);

    void Appear() override;
    Routine DelayedUpdatePages();
    void UpdatePages();
    void LoadPages();
    void ShowTabs();
    void ShowPage(std::size_t page);
    void ShowRows();
    void ScrollToNext();

    Ptr<EventData> _event;
    Fill _fill;
    std::vector<Page> pages;
    std::size_t _page = 0;
    std::vector<Ref<PanelPopupEventRewardsObject>> rewardObjects;
};

#pragma once
#include <functional>

#include "progression/events/EventPrizes.h"
#include "ui/PopUpBase.h"

// One prize: what must be reached for it, how far the player is, and what it gives.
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

// All prizes of a live event, on separate pages such as the map, the milestones and the leaderboard.
class PanelPopupEventRewards : public PopUpBase {
public:
    struct Page {
        std::string title, points;
        EventPrizes prizes;
        std::string notice;  // text of a popup that opens with the page
    };
    // Returns at most four pages.
    using Fill = std::function<std::vector<Page>(const Ptr<EventData>&)>;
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

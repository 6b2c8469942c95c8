#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "ui/PanelBase.h"

class EventData;
enum class eIngameOfferPlacement : int;

// The screen of a mode with pages of its own, from its list to the door of a fight. It shows one page at a time, knows
// the way back from each, and lets nothing be pressed while it tells what the last fight has changed.
class ModeHub : public PanelBase {
public:
    int Page() const { return page_; }
    virtual void GoBack();         // the back key
    virtual void ForgetFight() {}  // that was entered from here: nothing is told of it
    void EndTelling();

protected:
    static constexpr int NoPage = -2;
    struct PageRules {
        std::function<void()> open;
        std::function<void()> close;
        std::function<void()> back;  // none: the player asks to leave the game
        bool stays = false;          // while he looks at it, it opens anew without being closed
    };
    void AddPage(int page, PageRules rules) { pages_[page] = std::move(rules); }
    void ShowPage(int page);  // closes the one that is shown, and opens this one even if it is the same
    void HidePage();          // it stays the current one

    bool IsTelling() const { return isTelling_; }
    bool IsBusy() const { return InTransition() || isTelling_; }
    // What others have changed is shown at once, or when he has been told: the latest change for all before it.
    void WhenFree(Callback<> show) { RestartRoutine("DelayedShow", DelayedShow(std::move(show))); }
    static void Say(const char* title, const char* body);  // keys of texts
    bool MaySayOver() const;                               // what he has won there comes first
    static void SayOver(const EventData& event);
    // The event asks for robots that the player hasn't got: he is told which, or offered some.
    static bool LacksRobots(const EventData& event, eIngameOfferPlacement offer);

    // The service must hear that he enters. Who is in the event plays on without a connection.
    static bool LacksConnection(const EventData& event);

    // The event is for holders of the season pass: he is led to it.
    static bool LacksPass(const EventData& event);

    // A row of cards is seen from its first one on. The same ones loaded anew stay where the player has moved them.
    void ShowRow(std::vector<std::string> cards, engine::UIScrollView& scroll, const engine::UIGrid& grid);

    void LoadLeaderboard(Ptr<EventData> event);  // it opens by itself when its answer comes

    void PrepareDisablePanel(bool instant) override;
    void BeginTelling();  // what a fight has changed

private:
    static Routine DelayedLoadLeaderboard(Ptr<EventData> event);
    Routine DelayedShow(Callback<> show);
    std::map<int, PageRules> pages_;
    int page_ = NoPage;
    bool isShown_ = false, isTelling_ = false;
    std::vector<std::string> row_;  // on the page that is shown
};

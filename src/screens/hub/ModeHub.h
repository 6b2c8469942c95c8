#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "ui/PanelBase.h"

class EventData;
enum class eIngameOfferPlacement : int;

// The screen of a game mode with pages of its own: from the list of its events to the last page before a fight.
class ModeHub : public PanelBase {
public:
    int Page() const { return page_; }
    virtual void GoBack();         // called for the back key: goes back one page, or asks whether to leave the game
    virtual void ForgetFight() {}  // drops the results of the last fight
    void EndTelling();

protected:
    static constexpr int NoPage = -2;
    struct PageRules {
        std::function<void()> open;
        std::function<void()> close;
        std::function<void()> back;  // what the back key does; if empty, it asks whether to leave the game
        bool stays = false;  // if the page is shown again while it is open, it refreshes without being closed first
    };
    void AddPage(int page, PageRules rules) { pages_[page] = std::move(rules); }
    void ShowPage(int page);  // closes the shown page first, even the same one unless it `stays`
    void HidePage();          // hides the current page, but `Page` still returns it

    bool IsTelling() const { return isTelling_; }
    bool IsBusy() const { return InTransition() || isTelling_; }
    // Calls `show` as soon as no transition runs and no results are being shown, unless the screen has closed.
    void WhenFree(Callback<> show) { RestartRoutine("DelayedShow", DelayedShow(std::move(show))); }
    static void Say(const char* title, const char* body);  // shows a popup; `title` and `body` are text keys
    // Whether the screen may say now that an event is over. False while it opens or closes, and while results or prizes
    // are shown.
    bool MaySayOver() const;
    static void SayOver(const EventData& event);
    // Returns true if the player has no robot that the event allows. In that case, tells the player which robots are
    // needed, or offers some.
    static bool LacksRobots(const EventData& event, eIngameOfferPlacement offer);

    // If a missing connection keeps the player from entering the event, says so and returns true.
    static bool LacksConnection(const EventData& event);

    // Whether the event needs a season pass that the player lacks. Then asks whether to show the pass.
    static bool LacksPass(const EventData& event);

    // Shows a row of cards from its first card on. If the cards are the same as before, the row stays where the player
    // has scrolled it.
    void ShowRow(std::vector<std::string> cards, engine::UIScrollView& scroll, const engine::UIGrid& grid);

    // Asks the service for the leaderboard, which opens when the answer comes.
    void LoadLeaderboard(Ptr<EventData> event);

    void PrepareDisablePanel(bool instant) override;
    void BeginTelling();

private:
    static Routine DelayedLoadLeaderboard(Ptr<EventData> event);
    Routine DelayedShow(Callback<> show);
    std::map<int, PageRules> pages_;
    int page_ = NoPage;
    bool isShown_ = false, isTelling_ = false;
    std::vector<std::string> row_;  // the cards in the row that is shown
};

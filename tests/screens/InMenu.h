#pragma once
#include "Test.h"
#include "Ui.h"
#include "ui/events/TutorialEvents.h"

// Starts the whole game, and opens the menu as a player who knows all tutorials, or only some.
class InMenu : public testing::Test {
protected:
    ~InMenu() override { engine::Reset(); }
    bool Start(std::initializer_list<eTutorial> learnt = {});
    bool StartAgain();             // as after closing the program
    static void Reach(int level);  // raises the player's level, as if that had been reached some days ago
    static void HearOfLevels();    // marks the new levels and what they unlock as announced
    bool ShownWithin(std::string_view panel, float seconds) {
        return RunUntil([&] { return ui.Find(panel) != nullptr; }, seconds);
    }
    bool ComesIn(std::string_view panel) {  // and has stopped moving
        bool isShown = ShownWithin(panel, 10);
        engine::RunFrames(60);
        return isShown;
    }
    // Waits until the button can be pressed; otherwise fails, and says why.
    bool Press(std::string_view panel, std::string_view button) {
        RunUntil([&] { return ui.CanPress(panel, button); }, 10);
        return ui.Press(panel, button);
    }
    bool MapStays();                       // after a won fight, until the player can continue; the map slides in once
    bool OpenTab(std::string_view title);  // a tab of the current screen
    bool PutAway();                        // closes the current popup
    bool TakeRewards();                    // collects each new robot and item, until all have arrived
    bool PressFight() {                    // on the page before a fight, once it has opened
        bool isShown = ComesIn("PanelMenuSquadSelect");
        if (ui.CanPress("PanelPopupEpisodeUnlocked", "OnButton_Close"))  // automatic fights have just been unlocked
            Press("PanelPopupEpisodeUnlocked", "OnButton_Close"), engine::RunFrames(60);
        return isShown && Press("PanelMenuSquadSelect", "OnButton_Fight");
    }
    bool EnterFight();                       // from that page until the fight is loaded
    bool EnterFight(std::string_view node);  // from the map
    Ui ui;

private:
    bool PassTheTitle();
    bool Arrive();  // to the home page, and closes the popups of a new session
};

#pragma once
#include "Test.h"
#include "Ui.h"
#include "ui/events/TutorialEvents.h"

// Starts the whole game, and opens the menu as a player who knows all tutorials, or only some.
class InMenu : public testing::Test {
protected:
    ~InMenu() override { engine::Reset(); }
    bool Start(std::initializer_list<eTutorial> learnt = {});
    bool StartAgain();             // closes the game, and starts it again up to the home page
    static void Reach(int level);  // raises the player's level, and marks the new levels as announced
    static void HearOfLevels();    // marks the new levels and what they unlock as announced
    bool ShownWithin(std::string_view panel, float seconds) {
        return RunUntil([&] { return ui.Find(panel) != nullptr; }, seconds);
    }
    bool ComesIn(std::string_view panel) {  // waits for the panel, and one second for its movement
        bool isShown = ShownWithin(panel, 10);
        engine::RunFrames(60);
        return isShown;
    }
    // Waits up to ten seconds until the button can be pressed, and presses it. If that isn't possible, fails and says
    // why.
    bool Press(std::string_view panel, std::string_view button) {
        RunUntil([&] { return ui.CanPress(panel, button); }, 10);
        return ui.Press(panel, button);
    }
    bool MapStays();  // after a won fight: false if the map disappears again within ten seconds
    bool OpenTab(std::string_view title);
    bool PutAway();      // closes the current popup; false if there is none
    bool TakeRewards();  // waits for the popup about rewards, and collects them all
    bool PressFight() {  // waits for the page before a fight, and presses its fight button
        bool isShown = ComesIn("PanelMenuSquadSelect");
        if (ui.CanPress("PanelPopupEpisodeUnlocked", "OnButton_Close"))  // automatic fights have just been unlocked
            Press("PanelPopupEpisodeUnlocked", "OnButton_Close"), engine::RunFrames(60);
        return isShown && Press("PanelMenuSquadSelect", "OnButton_Fight");
    }
    bool EnterFight();                       // starts the fight from the page before it, and waits until it is loaded
    bool EnterFight(std::string_view node);  // the same from the map, where `node` is the card of the fight
    Ui ui;

private:
    bool PassTheTitle();
    bool Arrive();  // waits for the home page, and closes the popups of a new session
};

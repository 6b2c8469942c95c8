#pragma once
#include "Test.h"
#include "Ui.h"
#include "ui/events/TutorialEvents.h"

// The whole game, in the menu of a player who has learnt all lessons, or only some.
class InMenu : public testing::Test {
protected:
    ~InMenu() override { engine::Reset(); }
    bool Start(std::initializer_list<eTutorial> learnt = {});
    bool StartAgain();             // the program was closed
    static void Reach(int level);  // some days ago
    static void HearOfLevels();    // it has been told, and so has what they open
    bool ShownWithin(std::string_view panel, float seconds) {
        return RunUntil([&] { return ui.Find(panel) != nullptr; }, seconds);
    }
    bool ComesIn(std::string_view panel) {  // and stands there
        bool isShown = ShownWithin(panel, 10);
        engine::RunFrames(60);
        return isShown;
    }
    bool Press(std::string_view panel, std::string_view button) {  // once it can be pressed; else fails, and says why
        RunUntil([&] { return ui.CanPress(panel, button); }, 10);
        return ui.Press(panel, button);
    }
    bool MapStays();                       // from a won fight until he can go on: it comes in once
    bool OpenTab(std::string_view title);  // of the screen that is shown
    bool PutAway();                        // the popup that is shown
    bool TakeRewards();                    // looks at each new robot and at the things, until all has arrived
    bool PressFight() {                    // where the player says who fights, once that screen has come in
        bool isShown = ComesIn("PanelMenuSquadSelect");
        if (ui.CanPress("PanelPopupEpisodeUnlocked", "OnButton_Close"))  // robots can fight by themselves now
            Press("PanelPopupEpisodeUnlocked", "OnButton_Close"), engine::RunFrames(60);
        return isShown && Press("PanelMenuSquadSelect", "OnButton_Fight");
    }
    bool EnterFight();                       // from there until the fight's scene is there
    bool EnterFight(std::string_view node);  // of a map
    Ui ui;

private:
    bool PassTheTitle();
    bool Arrive();  // at home, and put away what a start tells
};

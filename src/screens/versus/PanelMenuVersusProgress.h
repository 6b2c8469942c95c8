#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/squad/RobotPlate.h"
#include "screens/versus/PanelMenuVersusSeasonObject.h"
#include "ui/ParticleSpawnner.h"

// One number of the player's record, with its title.
class PanelMenuVersusStatObject : public engine::UIView {
public:
    void EnableStat(const std::string& title, const std::string& stat);
    void ToggleStat(const std::string& stat);  // shows a new value

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelStat);
};

// The result of a fight: points, winning streak and record, the progress in the event and the season, and how long the
// robots have to rest. The first robot of the player's team stands beside it.
class PanelMenuVersusProgress : public engine::UIView {
public:
    void SetProgress();       // shows the values from before the fight
    void ShowSeason();        // shows the current season
    Routine TallyProgress();  // counts up to the present values

    Event<> OnNext, OnVersus, OnRevenge;
    HANDLER(OnButton_Next) { OnNext(); }
    HANDLER(OnButton_Versus) { OnVersus(); }
    HANDLER(OnButton_Revenge) { OnRevenge(); }

private:
    WIDGET(RobotPlate, plate);
    WIDGET(ParticleSpawnner, vfxSuccess);
    WIDGET(ParticleSpawnner, vfxComplete);  // effect after a victory over a rival
    WIDGET(SceneObject, labelVictory);
    WIDGET(SceneObject, labelDefeat);
    WIDGET(UILabel, labelPoints);
    WIDGET(UIGrid, gridStats);
    WIDGETS(PanelMenuVersusStatObject, statObjects);
    WIDGET(UIGrid, gridSeasons);
    WIDGET(PanelMenuVersusSeasonObject, objEvent);  // objEvent and objSeason lead to their own leaderboards
    WIDGET(PanelMenuVersusSeasonObject, objSeason);
    WIDGET(SceneObject, objSponsor);  // replaces the season in sponsored events, which don't count for it
    WIDGET(UILabel, labelRest);
    WIDGET(UIGrid, objButtons);
    WIDGET(SceneObject, buttonNext);
    WIDGET(SceneObject, buttonRevenge);  // Shown after a defeat. The player can attack the defence team of the winner.

    Routine DelayedUpdateRest();
};

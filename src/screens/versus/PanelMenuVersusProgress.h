#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/squad/RobotPlate.h"
#include "screens/versus/PanelMenuVersusSeasonObject.h"
#include "ui/ParticleSpawnner.h"

// One number of the player's record, with what it is.
class PanelMenuVersusStatObject : public engine::UIView {
public:
    void EnableStat(const std::string& title, const std::string& stat);
    void ToggleStat(const std::string& stat);  // it has changed

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelStat);
};

// What the last fight has changed: points, streak and record, what they bring in the event and the season, and how long
// the robots rest now. Beside it stands who has fought.
class PanelMenuVersusProgress : public engine::UIView {
public:
    void SetProgress();       // as it was before the fight
    void ShowSeason();        // the one that runs now
    Routine TallyProgress();  // as it is now

    Event<> OnNext, OnVersus, OnRevenge;
    HANDLER(OnButton_Next) { OnNext(); }
    HANDLER(OnButton_Versus) { OnVersus(); }
    HANDLER(OnButton_Revenge) { OnRevenge(); }

private:
    WIDGET(RobotPlate, plate);
    WIDGET(ParticleSpawnner, vfxSuccess);
    WIDGET(ParticleSpawnner, vfxComplete);  // a rival is beaten
    WIDGET(SceneObject, labelVictory);
    WIDGET(SceneObject, labelDefeat);
    WIDGET(UILabel, labelPoints);
    WIDGET(UIGrid, gridStats);
    WIDGETS(PanelMenuVersusStatObject, statObjects);
    WIDGET(UIGrid, gridSeasons);
    WIDGET(PanelMenuVersusSeasonObject, objEvent);  // each leads to its own board, in every mode
    WIDGET(PanelMenuVersusSeasonObject, objSeason);
    WIDGET(SceneObject, objSponsor);  // in its place: nothing counts for the season there
    WIDGET(UILabel, labelRest);
    WIDGET(UIGrid, objButtons);
    WIDGET(SceneObject, buttonNext);
    WIDGET(SceneObject, buttonRevenge);  // on whoever has won, where he lives: behind his line of defence

    Routine DelayedUpdateRest();
};

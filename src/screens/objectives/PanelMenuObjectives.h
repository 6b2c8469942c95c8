#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/events/PanelMenuObjectivesEvents.h"
#include "ui/PanelBase.h"

class PanelMenuObjectivesAchievements;

// What the player can do next, and what it brings: one page each for the season, the quests and the achievements.
class PanelMenuObjectives : public PanelBase, public PanelMenuObjectivesEvents {
public:
    eObjectivesState State() const { return _state; }
    void SetState(eObjectivesState state);  // while another screen is shown: the page that comes first
    void ChangeState(eObjectivesState newState, bool instant);
    HANDLER(OnButton_Lesson);  // that he has left

protected:
    WIDGET(PanelMenuObjectivesAchievements, panelAchievements);
    WIDGET(SceneObject, buttonLesson);
    WIDGET(UILabel, labelLesson);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    PanelBase* PageOf(eObjectivesState state) const;
    void OnObjectivesBack();

    eObjectivesState _state = eObjectivesState::ACHIEVEMENTS;
};

#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/events/PanelMenuObjectivesEvents.h"
#include "screens/menu/TabBar.h"
#include "screens/objectives/PanelMenuObjectivesAchievements.h"
#include "screens/objectives/PanelMenuObjectivesQuest.h"
#include "screens/objectives/PanelMenuObjectivesSeason.h"
#include "ui/PanelBase.h"

// What the player can do next, and what it brings: one page each for the season, the quests and the achievements.
class PanelMenuObjectives : public PanelBase, public PanelMenuObjectivesEvents {
public:
    eObjectivesState State() const { return _state; }
    void ShowTabs();
    void SetState(eObjectivesState state);  // while another screen is shown: the page that comes first
    void ChangeState(eObjectivesState newState, bool instant);
    HANDLER(OnButton_Lesson);  // that he has left

protected:
    WIDGET(PanelMenuObjectivesSeason, panelSeason);
    WIDGET(PanelMenuObjectivesQuest, panelQuest);
    WIDGET(PanelMenuObjectivesAchievements, panelAchievements);
    WIDGET(SceneObject, buttonLesson);
    WIDGET(UILabel, labelLesson);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;
    void RegisterListeners() override;
    void UnRegisterListeners() override;

private:
    PanelBase* PageOf(eObjectivesState state) const;
    void OnObjectivesBack();
    void OnObjectivesRefresh();

    eObjectivesState _state = eObjectivesState::NONE;  // until there is something to begin with
    TabBar tabs;
};

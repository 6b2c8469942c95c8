#pragma once
#include "engine/widgets/Widgets.h"

// The season that runs, on the home screen: until when, and how many of its rewards wait.
class PanelMenuHomeObjectives : public engine::UIView {
public:
    void EnableObjectives();
    HANDLER(OnButton_Season);

protected:
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objBadge);
    WIDGET(UILabel, labelBadge);

private:
    Routine DelayedUpdateObjectives();
};

// The quests that run, and how many of them are new.
class PanelMenuHomeQuest : public engine::UIView {
public:
    void EnableQuest();
    HANDLER(OnButton_Quests);

protected:
    WIDGET(UILabel, labelQuests);
    WIDGET(SceneObject, objBadge);
    WIDGET(UILabel, labelBadge);
};

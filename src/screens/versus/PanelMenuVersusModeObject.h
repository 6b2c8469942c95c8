#pragma once
#include "engine/widgets/Widgets.h"

class EventData;

// The card of a way to fight other players: one against one, which is always open, or a live event.
class PanelMenuVersusModeObject : public engine::UIView {
public:
    void EnableMode(Ptr<EventData> data);  // none: one against one
    void DisableMode();

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Leaderboard);

protected:
    WIDGET(UITexture, textureBackground);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDesc);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);
    WIDGET(UILabel, labelStreak);
    WIDGET(UILabel, labelRecord);
    WIDGET(SceneObject, objScore);
    WIDGET(UILabel, labelScore);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, buttonEnter);
    WIDGET(SceneObject, objButtons);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);

private:
    void LoadRecord();
    Routine DelayedUpdateEvent();

    Ptr<EventData> _data;
};

#pragma once
#include "engine/widgets/Widgets.h"

class EventData;
class RewardItem;
enum class eVersusMode : int;

// The card of a way to fight other players: one against one, a rival's line of defence, or a live event.
class PanelMenuVersusModeObject : public engine::UIView {
public:
    void EnableMode(eVersusMode mode, Ptr<EventData> data);  // the event of a team fight
    void DisableMode();
    void LoadRobots();  // who would go now

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Leaderboard);
    HANDLER(OnButton_Requirement);

private:
    WIDGET(UITexture, textureBackground);
    WIDGETS(UITexture, textureRobots);  // as many as fight on a side
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDesc);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);
    WIDGET(UILabel, labelStreak);
    WIDGET(UILabel, labelRecord);
    WIDGET(SceneObject, objRecord);
    WIDGET(SceneObject, objScore);
    WIDGET(UILabel, labelScore);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, objRequirement);
    WIDGET(UIGrid, gridRequirement);  // who may come
    WIDGET(SceneObject, buttonEnter);
    WIDGET(SceneObject, objCost);  // of the first entry, or else of each search
    WIDGET(UISprite, spriteCost);
    WIDGET(UILabel, labelCost);
    WIDGET(UILabel, labelEnter);
    WIDGET(SceneObject, objButtons);
    WIDGET(SceneObject, buttonBoard);
    WIDGET(SceneObject, buttonRewards);  // of an event
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(SceneObject, objTag);  // somebody waits for the player's revenge, or his guards' points for him
    WIDGET(UILabel, labelTag);
    WIDGET(SceneObject, objNew);  // he hasn't tried it, and the tab below counts it

    void ShowState(int opensAt, bool isRunning);
    bool IsNew() const;
    void LoadMode();
    void LoadEvent();
    std::vector<RewardItem> Prizes() const;
    void LoadRecord();
    void LoadScore(double score);
    void LoadRequirements();
    void LoadCost();
    Routine DelayedUpdateEvent();
    Routine DelayedUpdateTag();

    eVersusMode _mode{};
    Ptr<EventData> _data;
};

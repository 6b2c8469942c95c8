#pragma once
#include "engine/widgets/Widgets.h"

class EventData;
class RewardItem;
enum class eVersusMode : int;

// The card for a way to fight other players: single fights, rivals, or a live event.
class PanelMenuVersusModeObject : public engine::UIView {
public:
    void EnableMode(eVersusMode mode, Ptr<EventData> data);  // `data` is the event for team fights, otherwise null
    void DisableMode();
    void LoadRobots();  // the robots that would fight now; for rivals, the defence team

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Leaderboard);
    HANDLER(OnButton_Requirement);

private:
    WIDGET(UITexture, textureBackground);
    WIDGETS(UITexture, textureRobots);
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
    WIDGET(UIGrid, gridRequirement);
    WIDGET(SceneObject, buttonEnter);
    WIDGET(SceneObject, objCost);  // price of entering the event, or else of each search for an opponent
    WIDGET(UISprite, spriteCost);
    WIDGET(UILabel, labelCost);
    WIDGET(UILabel, labelEnter);
    WIDGET(SceneObject, objButtons);
    WIDGET(SceneObject, buttonBoard);
    WIDGET(SceneObject, buttonRewards);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(SceneObject, objTag);  // shown if the player can take revenge, or collect points of the defence team
    WIDGET(UILabel, labelTag);
    WIDGET(SceneObject, objNew);  // marks a new event, or single fights that the player hasn't tried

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

#pragma once
#include <vector>

#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"

class EventData;
class RwdData;
class TaskBase;

class PanelMenuObjectivesQuestTaskObject : public engine::UIView {
public:
    void EnableTask(const TaskBase& task);

protected:
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelProgress);
    WIDGET(UIProgressBar, barProgress);
    WIDGET(UILabel, labelPoints);
};

// One milestone of a quest: the points that it needs, and its first reward.
class PanelMenuObjectivesQuestMilestoneObject : public engine::UIView {
public:
    void EnableMilestone(const RwdData& reward, bool isReached, bool isNext);

protected:
    WIDGET(UISprite, spriteBackground);
    WIDGET(UILabel, labelLimit);
    WIDGET(UILabel, labelMore);  // number of further rewards
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, objClaimed);
};

// The running quests, one at a time. In a quest with many tasks the player collects points for milestones. A quest with
// a single task has a reward for that task.
class PanelMenuObjectivesQuest : public PanelBase {
public:
    void LoadQuest(int index);

    HANDLER(OnButton_Prev) { LoadQuest(_questIndex - 1); }
    HANDLER(OnButton_Next) { LoadQuest(_questIndex + 1); }
    HANDLER(OnButton_AttemptLogin);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Leaderboard);
    HANDLER(OnButton_Go);  // opens the screen where the single task can be done

private:
    WIDGET(RobotPlate, plate);
    WIDGET(SceneObject, objBase);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objNav);
    WIDGET(SceneObject, buttonPrev);
    WIDGET(UILabel, labelIndex);
    WIDGET(SceneObject, buttonNext);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelEmpty);
    WIDGET(SceneObject, objLogin);
    WIDGET(SceneObject, objDefault);
    WIDGET(UIScrollView, panelTask);
    WIDGET(UIGrid, tableTask);
    WIDGET(UIProgressBar, barProgress);
    WIDGET(UILabel, labelProgress);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, objSingle);
    WIDGET(UILabel, labelTaskDesc);
    WIDGET(UILabel, labelTaskProgress);
    WIDGET(UIProgressBar, barTaskProgress);
    WIDGET(UIGrid, gridTaskReward);
    WIDGET(SceneObject, buttonGo);
    WIDGET(SceneObject, objTaskClaimed);

    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool) override {
        StopRoutine("DelayedUpdateQuest");
        boardWanted = false;
    }
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    void RefreshQuest() { LoadQuest(_questIndex); }
    void ShowEmpty(const std::string& text, bool needsName);
    void ShowTasks();
    void ShowMilestones();
    void ShowSingle();
    void ShowTime();
    Routine DelayedUpdateQuest();
    Routine DelayedLoadLeaderboard();

    int _questIndex = 0, _questIndexMax = 0;
    bool boardWanted = false, isBoardMissing = false;
    Ptr<EventData> _quest;
    std::vector<Ref<PanelMenuObjectivesQuestTaskObject>> taskObjects;
    std::vector<Ref<PanelMenuObjectivesQuestMilestoneObject>> milestoneObjects;
};

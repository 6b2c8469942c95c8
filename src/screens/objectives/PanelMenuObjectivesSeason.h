#pragma once
#include <array>
#include <vector>

#include "ui/PanelBase.h"
#include "ui/UIGridWrap.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

class Quest;
class TaskBase;

// One day of the season: its task, the reward for everybody, and the additional reward for owners of the season pass.
class PanelMenuObjectivesSeasonObject : public engine::UIView {
public:
    static Event<int /*day*/, bool /*bonus*/> OnAttemptClaimRewardEvent;
    static Event<> OnAttemptGetPassEvent;

    void EnableDay(const TaskBase& task, bool passOwned);
    void DisableDay();
    bool UpdateDay();  // true if the day's task has become available since the row was filled

    HANDLER(OnButton_Claim);
    HANDLER(OnButton_ClaimSeason);
    HANDLER(OnButton_GetPass);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objObjectives);
    WIDGET(UILabel, labelObjective);
    WIDGET(UILabel, labelProgress);
    WIDGET(UIProgressBar, barProgress);
    WIDGET(UIGrid, gridReward);
    WIDGET(UIGrid, gridRewardSeason);
    WIDGET(SceneObject, objClaimed);
    WIDGET(SceneObject, objClaimedSeason);
    WIDGET(SceneObject, objClaim);
    WIDGET(SceneObject, objClaimSeasonValid);
    WIDGET(SceneObject, objClaimSeasonInvalid);
    // Says "With the season pass". Hidden if the player has the pass, or if the day's task is done.
    WIDGET(UILabel, labelRewardSeasonTitle);

    const TaskBase* taskData = nullptr;  // points into the quest that the page holds
    bool _unlocked = false;
};

// The season: a task for each day, and the season pass, which adds a second reward to each.
class PanelMenuObjectivesSeason : public PanelBase {
public:
    static std::vector<std::string> GetSeasonInfoKeys();
    static std::vector<std::string> GetSeasonInfoTextures();
    static void ShowSeasonInfo();
    void LoadInfo();

    HANDLER(OnButton_Info) { PanelMenuObjectivesEvents::OnSeasonPassPressed(false), ShowSeasonInfo(); }
    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_ClaimAll);
    HANDLER(OnButton_AttemptLogin);

private:
    WIDGET(SceneObject, objInfo);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objEmpty);
    WIDGET(SceneObject, objLogin);
    WIDGET(UILabel, labelEmpty);
    WIDGET(SceneObject, buttonClaimAll);
    WIDGET(SceneObject, objPurchaseActive);
    WIDGET(SceneObject, objPurchaseInactive);
    WIDGET(UIScrollView, scrollDays);
    WIDGET(UIGridWrap, gridDays);
    WIDGET(UIScrollBarWrap, objScrollbar);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool) override { StopRoutine("DelayedUpdateInfo"); }
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    static constexpr int Rows = 6;
    void ShowEmpty(const std::string& text, bool needsName);
    void LoadDays(bool reset);
    void GoToDueDay();
    float Progress() const;
    void WrapDays(int index, int row);
    struct Due {
        int day;
        bool isBonus;
    };
    void AttemptClaim(const std::vector<Due>& rewards);
    void Claim(const Quest& shown, const std::vector<Due>& rewards);
    void GetPass();
    Routine DelayedUpdateInfo();

    Ptr<Quest> _questData;
    bool _passOwned = false;
    float _progress = 0;
    float _top = 0;
    std::vector<Ref<PanelMenuObjectivesSeasonObject>> dayObjects;
    std::array<int, Rows> shownDays{};
};

#pragma once
#include <array>
#include <vector>

#include "ui/PanelBase.h"
#include "ui/UIGridWrap.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

class Quest;
class TaskBase;

// One day of the season: its goal, what everybody gets for it, and what the owner of the pass gets besides.
class PanelMenuObjectivesSeasonObject : public engine::UIView {
public:
    static Event<int /*day*/, bool /*bonus*/> OnAttemptClaimRewardEvent;
    static Event<> OnAttemptGetPassEvent;

    void EnableDay(const TaskBase& task, bool passOwned);
    void DisableDay();
    bool UpdateDay();  // true when its goal has opened since it was shown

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
    WIDGET(SceneObject, objClaimSeasonInvalid);  // it leads to the pass
    WIDGET(UILabel, labelRewardSeasonTitle);     // until then

    const TaskBase* taskData = nullptr;  // of the quest that the page holds
    bool _unlocked = false;
};

// The season: a goal for each day, and the pass that doubles what they bring.
class PanelMenuObjectivesSeason : public PanelBase {
public:
    // What the pass brings, page by page: texts, and a picture for each.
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
    float Done() const;  // of all days together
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
    float _done = 0;
    float _top = 0;  // where the list lies at its beginning
    std::vector<Ref<PanelMenuObjectivesSeasonObject>> dayObjects;
    std::array<int, Rows> shownDays{};  // by row
};

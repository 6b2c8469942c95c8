#pragma once
#include <string>
#include <vector>

#include "online/records/GoalCalls.h"
#include "ui/PanelBase.h"
#include "ui/PopUpBase.h"
#include "ui/UIGridWrap.h"

class AchivementBase;

class PanelMenuObjectivesAchievementsObject : public engine::UIView {
public:
    void EnableAchievement(const AchivementBase& achievement);
    void DisableAchievement() { Object().SetActive(false); }

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelObjective);
    WIDGET(UILabel, labelProgress);
    WIDGET(UIProgressBar, barProgress);
    WIDGET(UILabel, labelGold);
    WIDGET(SceneObject, objOpen);
    WIDGET(SceneObject, objClaimed);
};

class PanelMenuObjectivesAchievements : public PanelBase {
public:
    void LoadAchievements();

private:
    WIDGET(UIScrollView, scrollAchievements);
    WIDGET(UIScrollBarWrap, objScrollbar);
    WIDGET(UIGridWrap, gridAchievements);
    WIDGETS(PanelMenuObjectivesAchievementsObject, nextObjects);

    void InitializePanel() override;
    void PrepareEnablePanel(bool) override { LoadAchievements(); }

    static constexpr int Rows = 6;
    void WrapRow(int index, int row);

    std::vector<const AchivementBase*> achList;  // owned by the achievement manager, which outlives the menu
    std::vector<Ref<PanelMenuObjectivesAchievementsObject>> achObjects;
};

// The achievements of another player: the highest level of each kind.
class PanelPopupPlayerAchievements : public PopUpBase {
public:
    static void Open(const std::string& userName, const std::string& name);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelResult);  // says that the list is loading, is empty or can't be loaded
    WIDGET(UIScrollView, scrollAchievements);
    WIDGET(UIGrid, gridAchievements);

    void Show(const std::vector<QV_UserAchievement>& all);
};

#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "online/records/GoalCalls.h"
#include "ui/PopUpBase.h"

// What another player has achieved: of each kind the highest level.
class PanelPopupPlayerAchievements : public PopUpBase {
public:
    static void Open(const std::string& userName, const std::string& name);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelResult);  // in place of the list
    WIDGET(UIScrollView, scrollAchievements);
    WIDGET(UIGrid, gridAchievements);

private:
    void Show(const std::vector<QV_UserAchievement>& all);
};

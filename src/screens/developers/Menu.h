#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"

// A page for developers. It starts a fight directly, between two robots and in an arena of their choice.
class Menu : public engine::UIView {
public:
    std::vector<std::string> robots, arenalist;

    void onPlayerRobotSelect(int index);
    void onOpponentRobotSelect(int index);
    void onArenaSelected(int index);
    void Fight();

    void Start() override { Setup(); }

protected:
    WIDGET(UILabel, _PlayerRobotList);
    WIDGET(UILabel, _OpponentRobotList);
    WIDGET(UILabel, _arenaList);
    // Each press selects the next entry of its list.
    HANDLER(OnButton_Player);
    HANDLER(OnButton_Opponent);
    HANDLER(OnButton_Arena);
    HANDLER(OnButton_Fight);
    HANDLER(OnButton_Back);

private:
    void Setup();
    std::size_t player_ = 0, opponent_ = 0, arena_ = 0;
};

#pragma once
#include "ui/PanelBase.h"

// A page for developers, shown if settings.json contains "developer": true.
class PanelGameCheat : public PanelBase {
public:
    HANDLER(OnButton_Skip) { End(true); }
    HANDLER(OnButton_Lose) { End(false); }
    HANDLER(OnButton_Resume);
    HANDLER(OnButton_Menu);

    static bool IsAllowed();

private:
    WIDGETS(UIProgressBar, sliders);  // the player's energy, the opponent's energy, and the speed of the fight
    WIDGETS(UILabel, labels);
    WIDGET(UIToggle, toggleGodPlayer);
    WIDGET(UIToggle, toggleGodOpponent);
    WIDGET(UIToggle, toggleAIOff);
    VALUE(std::string, opponent);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    void End(bool hasPlayerWon);
};

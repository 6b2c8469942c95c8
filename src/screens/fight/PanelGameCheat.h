#pragma once
#include "ui/PanelBase.h"

// For developers, behind "developer": true in settings.json: what a fight would take minutes to come to. The fight
// stands still meanwhile. An opponent's mind is tuned in its files, docs/fight-ai.md: what is typed in here would be
// lost.
class PanelGameCheat : public PanelBase {
public:
    HANDLER(OnButton_Skip) { End(true); }
    HANDLER(OnButton_Lose) { End(false); }
    HANDLER(OnButton_Resume);
    HANDLER(OnButton_Menu);

    static bool IsAllowed();

private:
    WIDGETS(UIProgressBar, sliders);  // the player's energy, the opponent's, and the speed
    WIDGETS(UILabel, labels);
    WIDGET(UIToggle, toggleGodPlayer);
    WIDGET(UIToggle, toggleGodOpponent);
    WIDGET(UIToggle, toggleAIOff);
    VALUE(std::string, opponent);  // how well he fights just now

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    void End(bool hasPlayerWon);
};

#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"

// What the keys do in a fight, the punches that they lead to, and what the player wants otherwise.
class FightKeys : public engine::UIView {
public:
    // The names of the blows that a button leads to, by direction: none, forward, back, up, down.
    static std::vector<std::string> LightBlows();
    static std::vector<std::string> HeavyBlows();
    static std::vector<std::string> KeysOfBlows();  // "D + J": of the light ones, then of the heavy ones

    HANDLER(OnButton_Usual);

private:
    WIDGETS(UILabel, labelsLight);  // by direction: none, forward, back, up, down
    WIDGETS(UILabel, labelsHeavy);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleSteering);
    void Bound() override;

    void ShowSteering();
};

#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"

// The page of the settings about the keys in a fight, and the attacks that they start.
class FightKeys : public engine::UIView {
public:
    // Names of the light or heavy attacks, by the direction held: none, forward, back, up, down.
    static std::vector<std::string> LightBlows();
    static std::vector<std::string> HeavyBlows();
    static std::vector<std::string> KeysOfBlows();  // "D + J", for the light attacks and then for the heavy ones

    HANDLER(OnButton_Usual);

private:
    WIDGETS(UILabel, labelsLight);  // by direction: none, forward, back, up, down
    WIDGETS(UILabel, labelsHeavy);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleSteering);
    void Bound() override;

    void ShowSteering();
};

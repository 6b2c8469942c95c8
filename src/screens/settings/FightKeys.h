#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"

class FightKeys : public engine::UIView {
public:
    // Names of the light or heavy attacks, by the direction held: none, forward, back, up, down.
    static std::vector<std::string> LightBlows();
    static std::vector<std::string> HeavyBlows();
    // The keys of the light attacks and then of the heavy ones, for example "D + J".
    static std::vector<std::string> KeysOfBlows();

    HANDLER(OnButton_Usual);

private:
    WIDGETS(UILabel, labelsLight);  // names of the light attacks, by direction: none, forward, back, up, down
    WIDGETS(UILabel, labelsHeavy);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleSteering);
    void Bound() override;

    void ShowSteering();
};

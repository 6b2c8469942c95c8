#include "screens/settings/FightKeys.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/input/Input.h"
#include "fight/moves/CommonFightData.h"
#include "ui/UISounds.h"
#include "ui/settings/PlayerControls.h"

LAYOUT_CLASS(FightKeys);

static std::vector<std::string> Blows(std::string_view punch, CharacterState plain) {
    auto fights = CommonFightDataSO::Load();
    std::vector<std::string> names;
    for (std::string way : {"", "Right+", "Left+", "Up+", "Down+"}) {
        CharacterState move = fights->CommonFightData.GetControlMappingState(way.append(punch));
        std::string name(NameOf(move == CharacterState::None ? plain : move));
        names.push_back(Localize("k_Common_T2T_" + name + "_action"));
    }
    return names;
}
std::vector<std::string> FightKeys::LightBlows() { return Blows("LeftPunch", CharacterState::LeftPunch); }
std::vector<std::string> FightKeys::HeavyBlows() { return Blows("RightPunch", CharacterState::LeftUppercut); }

// Returns empty texts if the player uses a gamepad, or has touched the screen.
std::vector<std::string> FightKeys::KeysOfBlows() {
    constexpr Key Ways[] = {Key::None, Key::D, Key::A, Key::W, Key::S};
    auto cap = [](Key usual) { return PlayerControls::NameOnCap(PlayerControls::Chosen(usual)); };
    const bool hasKeys = !Input::HasTouch() && !Input::UsesPad();
    std::vector<std::string> keys;
    for (Key punch : {Key::J, Key::K})
        for (Key way : Ways)
            keys.push_back(!hasKeys ? "" : way == Key::None ? cap(punch) : cap(way) + " + " + cap(punch));
    return keys;
}

void FightKeys::Bound() {
    auto show = [](const std::vector<Ref<UILabel>>& labels, const std::vector<std::string>& blows) {
        for (std::size_t i = 0; i < std::min(labels.size(), blows.size()); ++i) labels[i]->SetText(blows[i]);
    };
    show(labelsLight, LightBlows());
    show(labelsHeavy, HeavyBlows());
    toggleSteering->OnSelect.Add(this, [](int index) { PlayerControls::SetSteering(PlayerControls::Steering(index)); });
    PlayerControls::OnChange.Add(this, &FightKeys::ShowSteering);
    ShowSteering();
}

void FightKeys::ShowSteering() { toggleSteering->SetActiveIndex(Number(PlayerControls::GetSteering())); }
void FightKeys::OnButton_Usual() {
    UISounds::Play("Toggle");
    PlayerControls::ResetKeys();
}

#include "screens/settings/FightKeys.h"

#include "fight/hud/PlayerControls.h"
#include "fight/moves/CommonFightData.h"

LAYOUT_CLASS(FightKeys);

// The keys lead where the fight's own data says.
void FightKeys::Bound() {
    constexpr std::string_view ways[] = {"", "Right+", "Left+", "Up+", "Down+"};
    auto fights = CommonFightDataSO::Load();
    auto show = [&](const std::vector<Ref<UILabel>>& labels, std::string_view punch, CharacterState plain) {
        for (std::size_t i = 0; i < std::min(labels.size(), std::size(ways)); ++i) {
            CharacterState move = fights->CommonFightData.GetControlMappingState(std::string(ways[i]) += punch);
            std::string name(NameOf(move == CharacterState::None ? plain : move));
            labels[i]->SetKey("k_Common_T2T_" + name + "_action");
        }
    };
    show(labelsLight, "LeftPunch", CharacterState::LeftPunch);
    show(labelsHeavy, "RightPunch", CharacterState::LeftUppercut);
    toggleSteering->OnSelect.Add(this, [](int index) { PlayerControls::SetSteering(PlayerControls::Steering(index)); });
    PlayerControls::OnChange.Add(this, &FightKeys::ShowSteering);
    ShowSteering();
}

void FightKeys::ShowSteering() { toggleSteering->SetActiveIndex(Number(PlayerControls::GetSteering())); }
void FightKeys::OnButton_Usual() { PlayerControls::Reset(); }

#include "screens/squadselect/TooHurtHint.h"

#include <algorithm>
#include <utility>

#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "player/PlayerData.h"
#include "progression/MapPosition.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "ui/events/PanelTooltipEvents.h"

TooHurtHint& TooHurtHint::OnMaps() {
    static TooHurtHint hint;
    return hint;
}

void TooHurtHint::Tell(engine::SceneObject& buttonHeal, const Ptr<CharacterDetails>& robot) {
    std::string name = robot ? robot->GetNameDisplay() : "";
    auto isNamesake = [&](auto& other) { return other != robot && other->GetNameDisplay() == name; };
    if (robot && std::ranges::any_of(PlayerData::Instance->AllCharacters(), isNamesake))
        name = RobotTexts::GetRarityName(robot->m_characterRarity) + " " + name;
    if (std::exchange(told_, name) == name || !robot) return;
    toldAt_ = engine::Time::Unscaled();
    const bool isHere = CharacterDetails::HasOwnHealth(MapPosition::Here());
    PanelTooltipEvents::ShowHint(buttonHeal, Localize(isHere ? "k_UI_TOO_HURT_HERE" : "k_UI_TOO_HURT", name));
}

void TooHurtHint::MayRepeat() {
    constexpr double Remembered = 20;  // seconds for which a hint isn't repeated
    if (engine::Time::Unscaled() > toldAt_ + Remembered) told_.clear();
}

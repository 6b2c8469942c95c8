#include "screens/squadselect/WhoRests.h"

#include <algorithm>
#include <utility>

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "progression/MapPosition.h"
#include "save/PlayerData.h"
#include "ui/events/PanelTooltipEvents.h"

WhoRests& WhoRests::OnMaps() {
    static WhoRests who;
    return who;
}

void WhoRests::Tell(engine::SceneObject& buttonHeal, const Ptr<CharacterDetails>& robot) {
    std::string name = robot ? robot->GetNameDisplay() : "";
    auto isNamesake = [&](auto& other) { return other != robot && other->GetNameDisplay() == name; };
    if (robot && std::ranges::any_of(PlayerData::Instance->AllCharacters(), isNamesake))
        name = GameVariables::GetRarityName(robot->m_characterRarity) + " " + name;
    if (std::exchange(told, name) != name && robot)
        PanelTooltipEvents::ShowHint(
            buttonHeal,
            Localize(CharacterDetails::HasOwnHealth(MapPosition::Here()) ? "k_UI_TOO_HURT_HERE" : "k_UI_TOO_HURT",
                     name));
}

#include "screens/menu/ProposedName.h"

#include <fmt/format.h>

#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "player/PlayerData.h"
#include "robots/CharMasterCollection.h"

std::string ProposedName() {
    if (!Input::UsesPad()) return "";
    return fmt::format("{}_{}",
                       CharMasterCollection::Instance().GetNameDisplay(PlayerData::Instance->m_bestCharacter.ID),
                       Random::Show.Range(100, 999));
}

#include "characters/CharacterBonus.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"

CharacterBonus::CharacterBonus(const engine::Json& json) : BonusPoint(ParseInt(json["bonusPoint"].Text())) {
    for (const engine::Json& robot : json["headLiners"].Items()) {
        eCharacterLst.push_back(ParseEnum(robot["char"].Text(), eCharacterNames::None));
        eRarityLst.push_back(ParseEnum(robot["rarity"].Text(), eRarity::NONE));
    }
}

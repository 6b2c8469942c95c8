#include "economy/ItemNumbers.h"

#include "characters/CharacterTypes.h"
#include "characters/OutfitIds.h"
#include "economy/BoostTypes.h"
#include "economy/GachaTypes.h"
#include "economy/ItemCategory.h"
#include "economy/ItemTypes.h"
#include "progression/MatchTypes.h"

template <class E>
static const engine::EnumTable& NamesOf() {
    return EnumTableOf(E{});
}

const ItemNumbers* ItemNumbers::Of(eItemCategory category) {
    using I = eItemCategory;
    static constexpr ItemNumbers rows[] = {
        {I::CHARACTERS, NamesOf<eCharacterNames>, NamesOf<eRarity>, 2},
        {I::CHAR_LEVELUP_MATERIAL, NamesOf<eTierType>, NamesOf<eCharacterColors>, 2},
        {I::CHAR_RANKUP_MATERIAL, NamesOf<eTierType>, NamesOf<eRankUpMaterialTypes>, 2},
        {I::HEAL_REVIVE_KIT, NamesOf<eHealKitType>, nullptr, 1},
        {I::BOOSTS, NamesOf<eBoostID>, nullptr, 1},
        {I::GACHA, NamesOf<GachaType>, nullptr, 1},
        {I::GACHA_SHARDS, NamesOf<GachaType>, nullptr, 1},
        {I::ENERGY_REFILLS, NamesOf<eEnergyRefillsTypes>, NamesOf<eEnergyMode>, 1},
        {I::OVERDRIVE_MATERIAL, NamesOf<eRarity>, NamesOf<eCharacterColors>, 2},
        {I::SKILL_MATERIAL_SMASH, NamesOf<eRarity>, NamesOf<eCharacterColors>, 2},
        {I::SKILL_MATERIAL_STYLE, NamesOf<eRarity>, NamesOf<eCharacterColors>, 2},
        {I::SKILL_MATERIAL_STEAL, NamesOf<eRarity>, NamesOf<eCharacterColors>, 2},
        {I::ALLIANCE_HEAL_REVIVE_KIT, NamesOf<eAllianceHealKitType>, nullptr, 1},
        {I::AUTO_WIN_TICKET, NamesOf<eDifficulty>, nullptr, 1},
        {I::CHAR_OUTFIT, NamesOf<eCharOutFitIDs>, nullptr, 1},
        {I::VERSUS_BOOST, NamesOf<eVSBoostID>, nullptr, 1},
        {I::ALLIANCE_POINT_MULTIPLIER, NamesOf<eAlliancePointMultiplierItemType>},
        {I::GACHA_SHARED_KEYS, NamesOf<eGachaSharedKeysType>},
        {I::SEASON_PASS, NamesOf<eSeasonPassType>},
        {I::GACHA_REROLL, NamesOf<eSeasonPassType>},
    };
    auto row = std::ranges::find(rows, category, &ItemNumbers::category);
    return row == std::end(rows) ? nullptr : &*row;
}

std::string ItemNumbers::Name(Table table, int number) {
    const engine::EnumTable::Member* member = table().Find(number);
    return member ? member->name : std::to_string(number);
}

#include "player/items/ItemNumbers.h"

#include <algorithm>

#include "core/BoostTypes.h"
#include "core/CharacterTypes.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "core/ProgressionTypes.h"
#include "robots/OutfitIds.h"

static const engine::EnumTable& SponsoredItems() {
    static const engine::EnumTable names = [] {
        std::vector<engine::EnumTable::Member> members;
        for (int id = 1; id <= 100; ++id) members.push_back({"BriskoItem" + std::to_string(id), id});
        return engine::EnumTable(std::move(members));
    }();
    return names;
}

const ItemNumbers* ItemNumbers::Of(eItemCategory category) {
    using I = eItemCategory;
    static constexpr std::pair<I, ItemNumbers> all[] = {
        {I::CHAR_LEVELUP_MATERIAL, {NamesOf<eTierType>, NamesOf<eCharacterColors>, 2, true}},
        {I::CHAR_RANKUP_MATERIAL, {NamesOf<eTierType>, NamesOf<eRankUpMaterialTypes>, 2, true}},
        {I::BOOSTS, {NamesOf<eBoostID>, nullptr, 1, true}},
        {I::HEAL_REVIVE_KIT, {NamesOf<eHealKitType>, nullptr, 1, true}},
        {I::ENERGY_REFILLS, {NamesOf<eEnergyRefillsTypes>, NamesOf<eEnergyMode>, 1, true}},
        {I::OVERDRIVE_MATERIAL, {NamesOf<eRarity>, NamesOf<eCharacterColors>, 2, true}},
        {I::AUTO_WIN_TICKET, {NamesOf<eDifficulty>, nullptr, 1, true}},
        {I::ALLIANCE_HEAL_REVIVE_KIT, {NamesOf<eAllianceHealKitType>, nullptr, 1, true}},
        {I::VERSUS_BOOST, {NamesOf<eVSBoostID>, nullptr, 1, true}},
        {I::SKILL_MATERIAL_STYLE, {NamesOf<eRarity>, NamesOf<eCharacterColors>, 2, true}},
        {I::SKILL_MATERIAL_SMASH, {NamesOf<eRarity>, NamesOf<eCharacterColors>, 2, true}},
        {I::SKILL_MATERIAL_STEAL, {NamesOf<eRarity>, NamesOf<eCharacterColors>, 2, true}},
        {I::CHAR_OUTFIT, {NamesOf<eCharOutFitIDs>, nullptr, 1, true}},
        {I::CHARACTERS, {NamesOf<eCharacterNames>, NamesOf<eRarity>, 2}},
        {I::GACHA, {NamesOf<GachaType>, nullptr, 1}},
        {I::GACHA_SHARDS, {NamesOf<GachaType>, nullptr, 1}},
        {I::ALLIANCE_POINT_MULTIPLIER, {NamesOf<eAlliancePointMultiplierItemType>}},
        {I::GACHA_SHARED_KEYS, {NamesOf<eGachaSharedKeysType>}},
        {I::BADGE, {NamesOf<eBadgeType>}},
        {I::SEASON_PASS, {NamesOf<eSeasonPassType>}},
        {I::GACHA_REROLL, {NamesOf<eSeasonPassType>}},
        {I::SPONSORED_EV_ITEM, {NamesOf<eItemSponsoredCategory>, SponsoredItems}},
    };
    auto row = std::ranges::find(all, category, [](auto& one) { return one.first; });
    return row == std::end(all) ? nullptr : &row->second;
}

std::string ItemNumbers::Name(Table table, int number) {
    const engine::EnumTable::Member* member = table().Find(number);
    return member ? member->name : std::to_string(number);
}

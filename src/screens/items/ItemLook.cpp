#include "screens/items/ItemLook.h"

#include <array>

#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "economy/Gacha.h"
#include "economy/store/BundleCollection.h"
#include "engine/base/Text.h"
#include "ui/SquadLook.h"

using Category = eItemCategory;

namespace {

std::string Numbered(const char* name, int number) { return name + std::to_string(number); }

std::string KitIcon(int kit) {
    static constexpr std::array<const char*, 4> names{"HealKit", "ReviveKit", "HealTeamKit", "ReviveTeamKit"};
    return kit >= 0 && kit < 16 ? Numbered(names[std::size_t(kit / 4)], kit % 4 + 1) : "Check";
}
std::string BoxIcon(int tier) {
    if (tier < 1 || tier > 40) return "EventRewardBox1";
    return Numbered("EventRewardBox", tier < 5 ? tier + 1 : tier < 15 ? 6 : 7);
}

}  // namespace

std::string ItemLook::GetCurrencyIcon(eCurrency type, bool small) {
    std::string name;
    switch (type) {
        case eCurrency::Gold:
            name = "IconGold";
            break;
        case eCurrency::Cash:
            name = "IconCash";
            break;
        case eCurrency::Mettle:
            name = "IconCurrencyAlliance";
            break;
        case eCurrency::MatchChips:
            name = "IconCurrencyVersus";
            break;
        case eCurrency::Respect:
            name = "IconRespect";
            break;
        case eCurrency::Special:
            name = GameVariables::Instance().m_SpecialCurrency.iconName;
            break;
        case eCurrency::Special2:
            name = GameVariables::Instance().m_Special2Currency.iconName;
            break;
        default:
            return "";
    }
    if (name.empty()) name = type == eCurrency::Special ? "IconSpecial" : "IconSpecial2";
    return small ? name + "Small" : name;
}

std::string ItemLook::GetBoostIcon(eBoostID id) {
    static constexpr std::array<const char*, 15> names{
        "Check",          "BoostBrawler", "BoostWildcard", "BoostTechnical", "BoostIronback",
        "BoostSkyleaper", "BoostDazzler", "BoostXP1",      "BoostHealth1",   "BoostAttack1",
        "BoostSuper1",    "BoostXP2",     "BoostHealth2",  "BoostAttack2",   "BoostSuper2"};
    int number = Number(id);
    if (id >= eBoostID::CASH_MULTIPLIER_1 && id <= eBoostID::CASH_MULTIPLIER_9)
        return Numbered("BoostCash", number - 14);
    return number > 0 && number < 15 ? names[std::size_t(number)] : "Check";
}

std::string ItemLook::GetIcon(Category category, int subType1, int subType2) {
    switch (category) {
        case Category::NONE:
            return "ItemNone";
        case Category::CHAR_LEVELUP_MATERIAL:
            return Numbered("LevelMatMisc", subType1);
        case Category::CHAR_RANKUP_MATERIAL:
            return Numbered(subType2 == Number(eRankUpMaterialTypes::ADVANCED) ? "RankMatAdvance" : "RankMatMisc",
                            subType1);
        case Category::CURRENCY:
            return GetCurrencyIcon(eCurrency(subType1), false);
        case Category::HEAL_REVIVE_KIT:
        case Category::ALLIANCE_HEAL_REVIVE_KIT:
            return KitIcon(subType1);
        case Category::BOOSTS:
            return GetBoostIcon(eBoostID(subType1));
        case Category::GACHA:
            return Gacha::GetSprite(GachaType(subType1));
        case Category::GACHA_SHARDS:
            return Gacha::GetShardSprite(GachaType(subType1));
        case Category::ENERGY_REFILLS:
            return subType2 == 1 || subType2 == 2 ? "EnergyRefillAlliance" : "EnergyRefill1";
        case Category::XP:
            return "IconXP";
        case Category::OVERDRIVE_MATERIAL:
            return Numbered("OverdriveMat", subType1);
        case Category::SKILL_MATERIAL_SMASH:
            return "SkillMatSmash1";
        case Category::SKILL_MATERIAL_STEAL:
            return "SkillSteal";
        case Category::AUTO_WIN_TICKET:
            return "EnergyRefill1";
        case Category::SPONSORED_EV_POINTS:
            return "SponsorBriskoPoints";
        case Category::ALLIANCE_LOYALTY_POINTS:
            return "IconLoyalty";
        case Category::ALLIANCE_POINT_MULTIPLIER:
            return "MultiplierAlliance";
        case Category::REWARD_BOX:
            return BoxIcon(subType1);
        case Category::VERSUS_BOOST:
            return Numbered("VersusBoost", subType1);
        case Category::SEASON_PASS:
            return "SeasonPass";
        case Category::GACHA_REROLL:
            return "GachaReroll";
        default:
            return "Check";
    }
}

Color ItemLook::GetIconColor(Category category, int, int subType2) {
    switch (category) {
        case Category::CHAR_LEVELUP_MATERIAL:
        case Category::OVERDRIVE_MATERIAL:
        case Category::SKILL_MATERIAL_SMASH:
        case Category::SKILL_MATERIAL_STEAL:
            return SquadLook::GetTypeColor(eCharacterColors(subType2));
        case Category::CHAR_RANKUP_MATERIAL:
            return SquadLook::GetTypeColor(eRankUpMaterialTypes(subType2));
        default:
            return Color::White;
    }
}

std::string ItemLook::GetIconOverlay(Category category, int subType1, int subType2) {
    if (category == Category::CHAR_LEVELUP_MATERIAL && subType2 != 7) return Numbered("LevelMatMask", subType1);
    if (category == Category::CHAR_RANKUP_MATERIAL && subType2 > 1) return Numbered("RankMatMask", subType1);
    if (category == Category::OVERDRIVE_MATERIAL) return Numbered("OverdriveMatMask", subType1);
    return "";
}

float ItemLook::GetIconScale(Category category) {
    switch (category) {
        case Category::CHARACTERS:
        case Category::GACHA:
        case Category::GACHA_SHARDS:
        case Category::ITEM_BUNDLE:
        case Category::GACHA_SHARED_KEYS:
            return 1;
        case Category::HEAL_REVIVE_KIT:
        case Category::ALLIANCE_HEAL_REVIVE_KIT:
            return 0.7f;
        case Category::BOOSTS:
        case Category::ENERGY_REFILLS:
        case Category::AUTO_WIN_TICKET:
        case Category::VERSUS_BOOST:
        case Category::GACHA_REROLL:
            return 0.6f;
        case Category::REWARD_BOX:
            return 1.2f;
        default:
            return 1.35f;
    }
}

// ---- names ----

std::string ItemLook::GetKitStem(int kit) {
    static constexpr std::array<const char*, 4> kinds{"HEALTH", "REVIVE", "TEAM_HEALTH", "TEAM_REVIVE"},
        sizes{"", "_XL", "_XXL", "_3XL"};
    if (kit < 0 || kit > 15) return "";
    return std::string(kinds[std::size_t(kit / 4)]) + sizes[std::size_t(kit % 4)];
}

std::string ItemLook::GetBoostTitle(eBoostID id) {
    static constexpr std::array<const char*, 15> keys{"",
                                                      "k_ITEM_SUPER_BOOST_BRAWLER",
                                                      "k_ITEM_SUPER_BOOST_WILDCARD",
                                                      "k_ITEM_SUPER_BOOST_TECHNICIAN",
                                                      "k_ITEM_SUPER_BOOST_IRONBACK",
                                                      "k_ITEM_SUPER_BOOST_SKYLEAPER",
                                                      "k_ITEM_SUPER_BOOST_DAZZLER",
                                                      "k_ITEM_XP_BOOST",
                                                      "k_ITEM_HP_BOOST",
                                                      "k_ITEM_ATK_BOOST",
                                                      "k_ITEM_SUPER_BOOST",
                                                      "k_ITEM_XP_BOOST_XL",
                                                      "k_ITEM_HP_BOOST_XL",
                                                      "k_ITEM_ATK_BOOST_XL",
                                                      "k_ITEM_SUPER_BOOST_XL"};
    if (id >= eBoostID::CASH_MULTIPLIER_1 && id <= eBoostID::CASH_MULTIPLIER_9) return Localize("k_ITEM_CASH_BOOST");
    int number = Number(id);
    return number > 0 && number < 15 ? Localize(keys[std::size_t(number)]) : "";
}

std::string ItemLook::GetShardTitle(int type) {
    const char* stem = nullptr;
    switch (GachaType(type)) {
        case GachaType::STORY_SHARDS:
            stem = "STORY";
            break;
        case GachaType::EVENT_SHARDS:
            stem = "EVENT";
            break;
        case GachaType::VERSUS_SHARDS:
            stem = "VERSUS";
            break;
        case GachaType::ALLIANCE_SHARDS:
            stem = "ALLIANCE";
            break;
        case GachaType::STAR1_SHARDS:
            stem = "STAR_1";
            break;
        case GachaType::STAR2_SHARDS:
            stem = "STAR_2";
            break;
        case GachaType::STAR3_SHARDS:
            stem = "STAR_3";
            break;
        case GachaType::STAR4_SHARDS:
            stem = "STAR_4";
            break;
        case GachaType::STAR5_SHARDS:
            stem = "STAR_5";
            break;
        case GachaType::STAR6_SHARDS:
            stem = "STAR_6";
            break;
        case GachaType::PREMIUM_SHARDS:
            stem = "PREMIUM";
            break;
        case GachaType::PREMIUM_SUPER_SHARDS:
            stem = "SUPER_PREMIUM";
            break;
        case GachaType::PPV_MAIN:
            stem = "PPV_MAIN";
            break;
        case GachaType::DUVIZIRUD:
            stem = "DUVIZIRUD";
            break;
        case GachaType::VEDEZADUZ:
            stem = "VEDEZADUZ";
            break;
        case GachaType::ZURERARIDUZ:
            stem = "LEGEND";
            break;
        case GachaType::RANK_UP_WEIGHTS:
            stem = "RANK_UP_WEIGHTS";
            break;
        case GachaType::RANK_UP_WEIGHTS_SUPER:
            stem = "RANK_UP_WEIGHTS_SUPER";
            break;
        case GachaType::OVERDRIVE:
            stem = "OVERDRIVE";
            break;
        case GachaType::OVERDRIVE_SUPER:
            stem = "OVERDRIVE_SUPER";
            break;
        default:
            return Localize("k_ITEM_SHARD");
    }
    return Localize(std::string("k_ITEM_SHARD_") + stem);
}

std::string ItemLook::GetTitle(Category category, int subType1, int subType2) {
    auto material = [&](const char* key) {
        return ToUpper(Localize(key, GameVariables::GetClassName(eCharacterColors(subType2))));
    };
    auto tiered = [&](std::string_view kind, const char* stem) {
        if (subType1 < 1 || subType1 > 5) return std::string();
        return Localize("k_CLASS_" + std::string(kind)) + " " + Localize("k_ITEM_" + (stem + std::to_string(subType1)));
    };
    auto currency = [](eCurrency type) -> const char* {
        switch (type) {
            case eCurrency::Gold:
                return "k_ITEM_CURRENCY_GOLD";
            case eCurrency::Cash:
                return "k_ITEM_CURRENCY_CASH";
            case eCurrency::Mettle:
                return "k_ITEM_CURRENCY_METTLE";
            case eCurrency::MatchChips:
                return "k_ITEM_CURRENCY_MATCH_CHIPS";
            case eCurrency::Respect:
                return "k_ITEM_CURRENCY_RESPECT";
            case eCurrency::Special:
                return "k_ITEM_CURRENCY_SPECIAL";
            case eCurrency::Special2:
                return "k_ITEM_CURRENCY_SPECIAL2";
            default:
                return nullptr;
        }
    };
    switch (category) {
        case Category::CHARACTERS: {
            auto robot =
                CharMasterCollection::Instance().GetCharacter(eCharacterNames(subType1), eRarity(subType2), false);
            return robot ? robot->GetNameDisplay() : "";
        }
        case Category::CHAR_LEVELUP_MATERIAL:
            return tiered(NameOf(eCharacterColors(subType2)), "CHAR_LEVELUP_T");
        case Category::CHAR_RANKUP_MATERIAL:
            return tiered(NameOf(eRankUpMaterialTypes(subType2)), "CHAR_RANKUP_T");
        case Category::CURRENCY: {
            const char* key = currency(eCurrency(subType1));
            return key ? Localize(key) : "";
        }
        case Category::HEAL_REVIVE_KIT:
        case Category::ALLIANCE_HEAL_REVIVE_KIT: {
            std::string stem = GetKitStem(subType1);
            if (stem.empty()) return "";
            return Localize((category == Category::HEAL_REVIVE_KIT ? "k_ITEM_" : "k_ITEM_ALLIANCE_") + stem);
        }
        case Category::BOOSTS:
            return GetBoostTitle(eBoostID(subType1));
        case Category::GACHA:
            return Localize("k_LOOT_" + std::string(NameOf(GachaType(subType1))));
        case Category::GACHA_SHARDS:
            return GetShardTitle(subType1);
        case Category::ENERGY_REFILLS:
            return Localize("k_ITEM_ENERGY_REFILL");
        case Category::XP:
            return Localize("k_ITEM_XP");
        case Category::OVERDRIVE_MATERIAL:
            return material("k_ITEM_OVERDRIVE_MATERIAL");
        case Category::SKILL_MATERIAL_SMASH:
            return material("k_ITEM_SKILL_SMASH_MATERIAL");
        case Category::SKILL_MATERIAL_STEAL:
            return material("k_ITEM_SKILL_STEAL_MATERIAL");
        case Category::AUTO_WIN_TICKET:
            return std::string(NameOf(category));
        case Category::SPONSORED_EV_POINTS:
            return Localize("k_ITEM_SPONSORED_EV_POINTS");
        case Category::ALLIANCE_LOYALTY_POINTS:
            return Localize("k_ITEM_AL_LOYALTY");
        case Category::ALLIANCE_POINT_MULTIPLIER:
            return Localize("k_ITEM_AL_MULTIPLIER");
        case Category::REWARD_BOX:
            return subType1 >= 1 && subType1 <= 8 ? Localize("k_ITEM_REWARD_BOX_" + std::to_string(subType1)) : "";
        case Category::VERSUS_BOOST:
            return Localize("k_ITEM_VERSUS_BOOST");
        case Category::GACHA_SHARED_KEYS:
            return Localize("k_SHARED_KEYS_" + std::string(NameOf(eGachaSharedKeysType(subType1))));
        case Category::SEASON_PASS:
            return Localize("k_ITEM_SEASON_PASS");
        case Category::GACHA_REROLL:
            return Localize("k_ITEM_GACHA_REROLL");
        default:
            return "";
    }
}

std::string ItemLook::GetTier(eTierType tier) {
    if (tier == eTierType::NONE || tier == eTierType::MAX) return "NONE";
    return Localize("k_TIER_VAL", Number(tier));
}
std::string ItemLook::GetRewardBoxTier(eRewardBoxTier tier) {
    if (tier == eRewardBoxTier::NONE || tier == eRewardBoxTier::MAX) return "NONE";
    return Localize("k_TIER_VAL", Number(tier));
}

std::string ItemLook::GetTimer(std::int64_t seconds) {
    return FormatText("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

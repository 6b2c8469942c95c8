#include <algorithm>
#include <array>

#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "economy/Boosts.h"
#include "economy/BriskoRwdCollection.h"
#include "economy/Gacha.h"
#include "economy/HealReviveKits.h"
#include "economy/TimedItems.h"
#include "economy/Warehouse.h"
#include "engine/base/Text.h"
#include "screens/items/ItemLook.h"

// What items are called, what they do, and where the player gets them.

using Category = eItemCategory;

namespace {

struct ItemText {
    int type;
    const char *stem, *source;  // of the text keys
};

constexpr std::array<ItemText, 7> Currencies{{{Number(eCurrency::Gold), "GOLD", "EpisodeEnd"},
                                              {Number(eCurrency::Cash), "CASH", "Fight"},
                                              {Number(eCurrency::Mettle), "METTLE", "METTLE"},
                                              {Number(eCurrency::MatchChips), "MATCH_CHIPS", "MATCHCHIPS"},
                                              {Number(eCurrency::Respect), "RESPECT", "RESPECT"},
                                              {Number(eCurrency::Special), "SPECIAL", "SPECIAL"},
                                              {Number(eCurrency::Special2), "SPECIAL2", "SPECIAL2"}}};

constexpr std::array<ItemText, 20> Shards{
    {{Number(GachaType::STORY_SHARDS), "STORY", "FightStory"},
     {Number(GachaType::EVENT_SHARDS), "EVENT", "FightEvent"},
     {Number(GachaType::VERSUS_SHARDS), "VERSUS", "FightVersus"},
     {Number(GachaType::ALLIANCE_SHARDS), "ALLIANCE", "Playing"},
     {Number(GachaType::STAR1_SHARDS), "STAR_1", "Quests"},
     {Number(GachaType::STAR2_SHARDS), "STAR_2", "GachaVersus"},
     {Number(GachaType::STAR3_SHARDS), "STAR_3", "FightEvent"},
     {Number(GachaType::STAR4_SHARDS), "STAR_4", "Playing"},
     {Number(GachaType::STAR5_SHARDS), "STAR_5", "Playing"},
     {Number(GachaType::STAR6_SHARDS), "STAR_6", "Playing"},
     {Number(GachaType::PREMIUM_SHARDS), "PREMIUM", "Playing"},
     {Number(GachaType::PREMIUM_SUPER_SHARDS), "SUPER_PREMIUM", "Playing"},
     {Number(GachaType::PPV_MAIN), "PPV_MAIN", "PPV"},
     {Number(GachaType::DUVIZIRUD), "DUVIZIRUD", "Playing"},
     {Number(GachaType::VEDEZADUZ), "VEDEZADUZ", "Playing"},
     {Number(GachaType::ZURERARIDUZ), "LEGEND", "Playing"},
     {Number(GachaType::RANK_UP_WEIGHTS), "RANK_UP_WEIGHTS", "Playing"},
     {Number(GachaType::RANK_UP_WEIGHTS_SUPER), "RANK_UP_WEIGHTS_SUPER", "Playing"},
     {Number(GachaType::OVERDRIVE), "OVERDRIVE", "Playing"},
     {Number(GachaType::OVERDRIVE_SUPER), "OVERDRIVE_SUPER", "Playing"}}};

template <std::size_t N>
const ItemText* TextOf(const std::array<ItemText, N>& table, int type) {
    auto row = std::ranges::find(table, type, &ItemText::type);
    return row == table.end() ? nullptr : &*row;
}

std::string CaseTitle(int type) { return Localize("k_LOOT_" + std::string(NameOf(GachaType(type)))); }

// One key's text, and below it another's.
std::string Both(const std::string& first, const std::string& second) { return first + "\n\n" + second; }

// ---- kits: heal, revive, the same for the team; four sizes each ----

constexpr int Kits = 16;

std::string KitKey(Category category, int kit) {
    static constexpr std::array<const char*, 4> kinds{"HEALTH", "REVIVE", "TEAM_HEALTH", "TEAM_REVIVE"},
        sizes{"", "_XL", "_XXL", "_3XL"};
    if (kit < 0 || kit >= Kits) return "";
    return std::string(category == Category::HEAL_REVIVE_KIT ? "k_ITEM_" : "k_ITEM_ALLIANCE_") +
           kinds[std::size_t(kit / 4)] + sizes[std::size_t(kit % 4)];
}

int HealValue(Category category, int kit) {
    const Warehouse& all = Warehouse::Instance();
    if (category == Category::HEAL_REVIVE_KIT) {
        auto found = all.MyHealKitMasterCollection->GetHealReviveKitRef(eHealKitType(kit));
        return found ? found->m_HealValue : 0;
    }
    auto found = all.MyAllianceHealKitMasterCollection->GetAllianceHealReviveKitRef(eAllianceHealKitType(kit));
    return found ? found->m_HealValue : 0;
}

const char* KitSource(Category category, int kit) {
    int size = kit % 4;
    if (kit < 0 || kit >= Kits) return "";
    if (category == Category::HEAL_REVIVE_KIT) return size == 0 ? "GachaHourly" : kit == 1 ? "Episode" : "Store";
    return size == 0 ? "GachaAlliance" : size == 1 ? "FightAlliance" : "AllianceEvent";
}

// ---- boosts ----

std::string BoostKey(eBoostID id) {
    auto boost = Warehouse::Instance().BoostMasterCollection->GetBoostByKey(id);
    return boost ? boost->m_Title : "";
}

std::string BoostDesc(eBoostID id) {
    auto boost = Warehouse::Instance().BoostMasterCollection->GetBoostByKey(id);
    if (!boost || boost->m_Title.empty()) return "";
    std::string desc =
        id == eBoostID::SUPER_BOOST_PRECISION_1 ? "k_ITEM_SUPER_BOOST_TECHNICAL_desc" : boost->m_Title + "_desc";
    int unit = boost->m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST ? 3600 : 60;
    return Localize(desc, boost->m_Param1, boost->m_ActiveDuration / float(unit));
}

// ---- materials ----

bool IsTier(int tier) { return tier >= 1 && tier <= 5; }

std::string MaterialKey(const ItemInfo& info) {
    return info.Item == Category::CHAR_LEVELUP_MATERIAL ? "k_ITEM_CHAR_LEVELUP_" : "k_ITEM_CHAR_RANKUP_";
}
std::string MaterialKind(const ItemInfo& info) {
    return std::string(info.Item == Category::CHAR_LEVELUP_MATERIAL ? NameOf(eCharacterColors(info.Subtype2))
                                                                    : NameOf(eRankUpMaterialTypes(info.Subtype2)));
}

const char* MaterialSource(const ItemInfo& info) {
    bool ofClass = info.Subtype2 != 0 && info.Subtype2 != 1;
    if (ofClass) return "EventDaily";
    if (!IsTier(info.Subtype1)) return "";
    if (info.Item == Category::CHAR_RANKUP_MATERIAL) return "GachaEvent";
    return info.Subtype1 <= 3 ? "GachaStory" : "Playing";
}

const char* SkillKey(Category category) {
    return category == Category::OVERDRIVE_MATERIAL     ? "k_ITEM_OVERDRIVE_MATERIAL"
           : category == Category::SKILL_MATERIAL_SMASH ? "k_ITEM_SKILL_SMASH_MATERIAL"
                                                        : "k_ITEM_SKILL_STEAL_MATERIAL";
}

// Which cases these keys open.
std::string SharedKeysDesc(int type) {
    auto* keys = type < 0
                     ? nullptr
                     : Warehouse::Instance().MyGachaWarehouse->GetGachaSharedKeysReference(eGachaSharedKeysType(type));
    if (!keys || keys->CompatibleGachas.empty()) return "";
    std::vector<std::string> cases;
    for (GachaType loot : keys->CompatibleGachas) cases.push_back(CaseTitle(Number(loot)));
    return Localize("k_SHARED_KEY_desc") + " " + engine::Join(cases, " / ") + " " + Localize("k_LOOTCASES_Text");
}

std::string ShardDesc(int type) {
    if (const ItemText* text = TextOf(Shards, type))
        return Localize("k_ITEM_SHARD_" + std::string(text->stem) + "_desc");
    std::string loot = CaseTitle(type);
    return loot.empty() ? Localize("k_ITEM_SHARD_desc") : Localize("k_ITEM_SHARD_KEY_desc", loot, loot);
}

}  // namespace

std::string ItemLook::GetTitle(Category category, int subType1, int subType2) {
    ItemInfo info(category, subType1, subType2);
    switch (category) {
        case Category::CHARACTERS: {
            auto robot =
                CharMasterCollection::Instance().GetCharacter(eCharacterNames(subType1), eRarity(subType2), false);
            return robot ? robot->GetNameDisplay() : "";
        }
        case Category::CHAR_LEVELUP_MATERIAL:
        case Category::CHAR_RANKUP_MATERIAL:
            if (!IsTier(subType1)) return "";
            return Localize("k_CLASS_" + MaterialKind(info)) + " " +
                   Localize(MaterialKey(info) + "T" + std::to_string(subType1));
        case Category::CURRENCY: {
            const ItemText* text = TextOf(Currencies, subType1);
            return text ? Localize(std::string("k_ITEM_CURRENCY_") + text->stem) : "";
        }
        case Category::HEAL_REVIVE_KIT:
        case Category::ALLIANCE_HEAL_REVIVE_KIT: {
            std::string key = KitKey(category, subType1);
            return key.empty() ? "" : Localize(key);
        }
        case Category::BOOSTS: {
            std::string key = BoostKey(eBoostID(subType1));
            return key.empty() ? "" : Localize(key);
        }
        case Category::GACHA:
            return CaseTitle(subType1);
        case Category::GACHA_SHARDS: {
            const ItemText* text = TextOf(Shards, subType1);
            return Localize(text ? std::string("k_ITEM_SHARD_") + text->stem : "k_ITEM_SHARD");
        }
        case Category::ENERGY_REFILLS:
            return Localize("k_ITEM_ENERGY_REFILL");
        case Category::XP:
            return Localize("k_ITEM_XP");
        case Category::OVERDRIVE_MATERIAL:
        case Category::SKILL_MATERIAL_SMASH:
        case Category::SKILL_MATERIAL_STEAL:
            return ToUpper(Localize(SkillKey(category), GameVariables::GetClassName(eCharacterColors(subType2))));
        case Category::AUTO_WIN_TICKET:
            return Localize("k_ITEM_AUTO_WIN_TICKET");
        case Category::SPONSORED_EV_POINTS:
            return Localize("k_ITEM_SPONSORED_EV_POINTS");
        case Category::SPONSORED_EV_ITEM: {
            auto item = Warehouse::Instance().m_BriskoRwds->GetBriskoRwdItem(subType1, subType2);
            return item ? ToUpper(item->m_RwdText) : "";
        }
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

std::string ItemLook::GetDesc(const ItemInfo& info, bool taught) {
    int type = info.Subtype1, kind = info.Subtype2;
    switch (info.Item) {
        case Category::CHAR_LEVELUP_MATERIAL:
        case Category::CHAR_RANKUP_MATERIAL:
            if (!IsTier(type)) return "";
            return Both(Localize(MaterialKey(info) + "T" + std::to_string(type) + "_desc"),
                        Localize(MaterialKey(info) + MaterialKind(info) + "_desc"));
        case Category::CURRENCY: {
            const ItemText* text = TextOf(Currencies, type);
            return text ? Localize(std::string("k_ITEM_CURRENCY_") + text->stem + "_desc") : "";
        }
        case Category::HEAL_REVIVE_KIT:
        case Category::ALLIANCE_HEAL_REVIVE_KIT: {
            std::string key = KitKey(info.Item, type);
            bool own = info.Item == Category::HEAL_REVIVE_KIT;
            return key.empty()
                       ? ""
                       : Both(Localize(key + "_desc", HealValue(info.Item, type)),
                              Localize(own ? "k_ITEM_HEALTH_REVIVE_desc" : "k_ITEM_ALLIANCE_HEALTH_REVIVE_desc"));
        }
        case Category::BOOSTS:
            return BoostDesc(eBoostID(type));
        case Category::GACHA_SHARDS:
            return ShardDesc(type);
        case Category::ENERGY_REFILLS:
            return Localize(kind == 1 || kind == 2 ? "k_ITEM_ALLIANCE_ENERGY_REFILL_desc"
                                                   : "k_ITEM_ENERGY_REFILL_desc");
        case Category::XP:
            return Localize("k_ITEM_XP_desc");
        case Category::OVERDRIVE_MATERIAL:
        case Category::SKILL_MATERIAL_SMASH:
        case Category::SKILL_MATERIAL_STEAL: {
            bool again = taught && info.Item != Category::OVERDRIVE_MATERIAL;
            return Localize(SkillKey(info.Item) + std::string(again ? "_desc2" : "_desc"),
                            GameVariables::GetRarityName(eRarity(type)),
                            GameVariables::GetClassName(eCharacterColors(kind)));
        }
        case Category::AUTO_WIN_TICKET:
            return Localize("k_ITEM_AUTO_WIN_TICKET_desc");
        case Category::SPONSORED_EV_POINTS:
            return Localize("k_ITEM_SPONSORED_EV_POINTS_desc");
        case Category::SPONSORED_EV_ITEM:
            return Localize("k_ITEM_SPONSORED_EV_ITEM_desc");
        case Category::ALLIANCE_LOYALTY_POINTS:
            return Localize("k_ITEM_AL_LOYALTY_desc");
        case Category::ALLIANCE_POINT_MULTIPLIER:
            return Localize("k_ITEM_AL_MULTIPLIER_desc");
        case Category::REWARD_BOX:
            return Localize("k_ITEM_REWARD_BOX_desc");
        case Category::VERSUS_BOOST: {
            auto boost = Warehouse::Instance().VsBoostCollection->GetBoostByKey(eVSBoostID(type));
            return boost ? Localize("k_ITEM_VERSUS_BOOST_desc", boost->m_Param1, boost->m_ActiveDuration / 60) : "";
        }
        case Category::GACHA_SHARED_KEYS:
            return SharedKeysDesc(type);
        case Category::SEASON_PASS:
            return Localize("k_ITEM_SEASON_PASS_desc");
        case Category::GACHA_REROLL:
            return Localize("k_ITEM_GACHA_REROLL_desc",
                            Warehouse::Instance().MySeasonPassCollection->GetSeasonPassName(eSeasonPassType(type)));
        default:
            return "";
    }
}

std::string ItemLook::GetSource(const ItemInfo& info) {
    auto source = [&]() -> const char* {
        switch (info.Item) {
            case Category::CHAR_LEVELUP_MATERIAL:
            case Category::CHAR_RANKUP_MATERIAL:
                return MaterialSource(info);
            case Category::CURRENCY: {
                const ItemText* text = TextOf(Currencies, info.Subtype1);
                return text ? text->source : "";
            }
            case Category::HEAL_REVIVE_KIT:
            case Category::ALLIANCE_HEAL_REVIVE_KIT:
                return KitSource(info.Item, info.Subtype1);
            case Category::GACHA_SHARDS: {
                auto loot = GachaType(info.Subtype1);
                const ItemText* text = TextOf(Shards, info.Subtype1);
                bool grand = loot == GachaType::PPV_DUVIZIRUD || loot == GachaType::PPV_VEDEZADUZ;
                return text ? text->source : grand ? "PPV" : "Playing";
            }
            case Category::ENERGY_REFILLS:
            case Category::SEASON_PASS:
                return "Store";
            case Category::XP:
                return "Fight";
            case Category::SPONSORED_EV_POINTS:
                return "Event";
            case Category::ALLIANCE_LOYALTY_POINTS:
            case Category::ALLIANCE_POINT_MULTIPLIER:
                return "AllianceEvent";
            case Category::CHAR_OUTFIT:
            case Category::GACHA_REROLL:
                return "";
            default:
                return "Playing";
        }
    };
    std::string key = source();
    return key.empty() ? "" : Localize("k_SOURCE_" + key);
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

#include "screens/items/ItemKind.h"

#include <algorithm>
#include <array>

#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Text.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/BriskoRwdCollection.h"
#include "player/items/Gacha.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/SeasonPass.h"
#include "player/items/Wardrobe.h"
#include "player/items/Warehouse.h"
#include "progression/EpisodeData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "screens/squad/SquadLook.h"

using Category = eItemCategory;
using InfoRow = ItemLook::InfoRow;

namespace {

std::string Numbered(const char* name, int number) { return name + std::to_string(number); }

std::string Both(const std::string& first, const std::string& second) { return first + "\n\n" + second; }

std::string Translated(const std::string& key) { return key.empty() ? "" : Localize(key); }

int ClassOfSecond(const ItemInfo& info) { return info.Subtype2; }
Color ColorOfClass(const ItemInfo& info) { return SquadLook::GetTypeColor(eCharacterColors(info.Subtype2)); }

struct ItemText {
    int type;
    const char *stem, *source;
};

constexpr std::array<ItemText, 20> Shards{
    {{Number(GachaType::STORY_SHARDS), "STORY", "FightStory"},
     {Number(GachaType::EVENT_SHARDS), "EVENT", "FightEvent"},
     {Number(GachaType::VERSUS_SHARDS), "VERSUS", "FightVersus"},
     {Number(GachaType::ALLIANCE_SHARDS), "ALLIANCE", "AllianceEvent"},
     {Number(GachaType::STAR1_SHARDS), "STAR_1", "Endless"},
     {Number(GachaType::STAR2_SHARDS), "STAR_2", "Endless"},
     {Number(GachaType::STAR3_SHARDS), "STAR_3", "Endless"},
     {Number(GachaType::STAR4_SHARDS), "STAR_4", "Endless"},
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

std::string MoneyText(const ItemInfo& info, const char* ending) {
    const auto currency = eCurrency(info.Subtype1);
    return Currencies::Has(currency) ? Localize("k_ITEM_CURRENCY_" + ToUpper(NameOf(currency)) + ending) : "";
}

std::string CaseTitle(int type) { return Localize("k_LOOT_" + std::string(NameOf(GachaType(type)))); }

std::string ShardDesc(const ItemInfo& info) {
    if (const ItemText* text = TextOf(Shards, info.Subtype1))
        return Localize("k_ITEM_SHARD_" + std::string(text->stem) + "_desc");
    std::string loot = CaseTitle(info.Subtype1);
    return loot.empty() ? Localize("k_ITEM_SHARD_desc") : Localize("k_ITEM_SHARD_KEY_desc", loot, loot);
}
std::string ShardSource(const ItemInfo& info) {
    auto loot = GachaType(info.Subtype1);
    const ItemText* text = TextOf(Shards, info.Subtype1);
    bool grand = loot == GachaType::PPV_DUVIZIRUD || loot == GachaType::PPV_VEDEZADUZ;
    return text ? text->source : grand ? "PPV" : "Playing";
}

// Names the loot cases that these keys open, and how many keys it takes.
std::string SharedKeysDesc(const ItemInfo& info) {
    const Warehouse& all = Warehouse::Instance();
    auto* keys = info.Subtype1 < 0
                     ? nullptr
                     : all.MyGachaWarehouse->GetGachaSharedKeysReference(eGachaSharedKeysType(info.Subtype1));
    if (!keys || keys->CompatibleGachas.empty()) return "";
    std::vector<std::string> cases;
    for (GachaType loot : keys->CompatibleGachas) cases.push_back(CaseTitle(Number(loot)));
    auto first = all.MyGachaWarehouse->GetGachaReference(keys->CompatibleGachas.front());
    return Localize("k_SHARED_KEY_desc", first ? first->ShardLimit() : 1) + " " + engine::Join(cases, " / ") + " " +
           Localize("k_LOOTCASES_Text");
}

InfoRow TitleRow(const ItemInfo& info) { return {ItemLook::GetTitle(info), ""}; }

// There are 16 kits: for healing and for reviving, each for one robot or for a whole team, in four sizes.

constexpr int Kits = 16;

bool IsOwnKit(const ItemInfo& info) { return info.Item == Category::HEAL_REVIVE_KIT; }

std::string KitIcon(const ItemInfo& info) {
    static constexpr std::array<const char*, 4> names{"HealKit", "ReviveKit", "HealTeamKit", "ReviveTeamKit"};
    int kit = info.Subtype1;
    return kit >= 0 && kit < Kits ? Numbered(names[std::size_t(kit / 4)], kit % 4 + 1) : "Check";
}

std::string KitKey(const ItemInfo& info) {
    static constexpr std::array<const char*, 4> kinds{"HEALTH", "REVIVE", "TEAM_HEALTH", "TEAM_REVIVE"},
        sizes{"", "_XL", "_XXL", "_3XL"};
    int kit = info.Subtype1;
    if (kit < 0 || kit >= Kits) return "";
    return std::string(IsOwnKit(info) ? "k_ITEM_" : "k_ITEM_ALLIANCE_") + kinds[std::size_t(kit / 4)] +
           sizes[std::size_t(kit % 4)];
}
std::string KitTitle(const ItemInfo& info) { return Translated(KitKey(info)); }

std::string KitDesc(const ItemInfo& info) {
    std::string key = KitKey(info);
    if (key.empty()) return "";
    const ItemInfo unit = ItemFamily::Unit(info);
    return Both(Localize(key + "_desc", std::to_string(unit.Value) + (unit.Subtype2 == 0 ? "%" : "")),
                Localize(IsOwnKit(info) ? "k_ITEM_HEALTH_REVIVE_desc" : "k_ITEM_ALLIANCE_HEALTH_REVIVE_desc"));
}

std::string KitSource(const ItemInfo& info) {
    int kit = info.Subtype1, size = kit % 4;
    if (kit < 0 || kit >= Kits) return "";
    if (IsOwnKit(info)) return size == 0 ? "GachaHourly" : size == 1 ? "Episode" : "Store";
    return kit < 4 ? "FightAlliance" : "GiftAlliance";  // alliance fights give only kits that heal one robot
}

InfoRow KitRow(const ItemInfo& info) {
    return {FormatText("+{0}", info.Value) + (info.Subtype2 == 0 ? "%" : ""), "IconHealth"};
}

Ptr<BoostBase> BoostOf(const ItemInfo& info) { return BoostCollection::GetBoostByKey(eBoostID(info.Subtype1)); }
auto VersusBoostOf(const ItemInfo& info) { return ItemFamily::Find(info).As<VersusBoostBase>(); }

std::string BoostDesc(const ItemInfo& info) {
    auto boost = BoostOf(info);
    if (!boost || boost->m_Title.empty()) return "";
    std::string desc = eBoostID(info.Subtype1) == eBoostID::SUPER_BOOST_PRECISION_1
                           ? "k_ITEM_SUPER_BOOST_TECHNICAL_desc"
                           : boost->m_Title + "_desc";
    int unit = boost->m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST ? 3600 : 60;
    return Localize(desc, boost->m_Param1, boost->m_ActiveDuration / float(unit));
}

std::string Percent(float value) { return FormatText("+{0}%", value); }

// Marks what the running boosts add: "500 + [00FF00]100".
std::string WithBoosts(const ItemInfo& info) {
    int more = RewardAnalyser::WithBoosts(info, info.Value) - info.Value;
    return FormatText(more ? "{0} + [00FF00]{1}" : "{0}", info.Value, more);
}

bool IsTier(int tier) { return tier >= 1 && tier <= 5; }

std::string MaterialKey(const ItemInfo& info) {
    return info.Item == Category::CHAR_LEVELUP_MATERIAL ? "k_ITEM_CHAR_LEVELUP_" : "k_ITEM_CHAR_RANKUP_";
}
std::string MaterialKind(const ItemInfo& info) {
    return std::string(info.Item == Category::CHAR_LEVELUP_MATERIAL ? NameOf(eCharacterColors(info.Subtype2))
                                                                    : NameOf(eRankUpMaterialTypes(info.Subtype2)));
}
std::string MaterialTitle(const ItemInfo& info) {
    if (!IsTier(info.Subtype1)) return "";
    return Localize("k_CLASS_" + MaterialKind(info)) + " " +
           Localize(MaterialKey(info) + "T" + std::to_string(info.Subtype1));
}
// If the player has no robot of the material's class yet: a note to keep it for the first one.
std::string ForLater(const ItemInfo& info) {
    const auto color = engine::ParseEnum(MaterialKind(info), eCharacterColors::TRANSPERENT);
    auto isOfIt = [=](auto& entry) { return entry.second->m_character->m_characterColors == color; };
    if (color == eCharacterColors::TRANSPERENT || color == eCharacterColors::MAX || !PlayerData::Instance ||
        std::ranges::any_of(PlayerData::Instance->m_ownedCharacters, isOfIt))
        return "";
    return " " + Localize("k_ITEM_FOR_LATER", RobotTexts::GetClassName(color));
}
std::string MaterialDesc(const ItemInfo& info) {
    if (!IsTier(info.Subtype1)) return "";
    return Both(Localize(MaterialKey(info) + "T" + std::to_string(info.Subtype1) + "_desc") + ForLater(info),
                Localize(MaterialKey(info) + MaterialKind(info) + "_desc"));
}
std::string MaterialSource(const ItemInfo& info) {
    bool isChip = info.Item == Category::CHAR_LEVELUP_MATERIAL;
    // The first two kinds of gear and the first of chips fit every class.
    bool ofClass = info.Subtype2 > (isChip ? 0 : 1);
    if (ofClass) return "EventDaily";
    if (!IsTier(info.Subtype1)) return "";
    if (!isChip) return "GachaEvent";
    // Larger chips are rarely won, so the player finds them in the store.
    return info.Subtype1 <= 3 ? "GachaStory" : "Store";
}

std::string SkillKey(const ItemInfo& info) { return ItemKind::Of(info.Item).key; }
std::string SkillTitle(const ItemInfo& info) {
    return Localize(SkillKey(info), RobotTexts::GetClassName(eCharacterColors(info.Subtype2)));
}
std::string SkillText(const ItemInfo& info, const char* ending) {
    return Localize(SkillKey(info) + ending, RobotTexts::GetRarityName(eRarity(info.Subtype1)),
                    RobotTexts::GetClassName(eCharacterColors(info.Subtype2)));
}
std::string SkillDesc(const ItemInfo& info) { return SkillText(info, "_desc"); }
std::string CoreDesc(const ItemInfo& info) {
    bool isForAll = eCharacterColors(info.Subtype2) == eCharacterColors::TRANSPERENT;
    return SkillText(info, isForAll ? "_desc_all" : "_desc");
}
std::string SkillTaught(const ItemInfo& info) { return SkillText(info, "_desc2"); }
InfoRow SkillRow(const ItemInfo& info) {
    return {ToUpper(RobotTexts::GetRarityName(eRarity(info.Subtype1))),
            SquadLook::GetTypeSprite(eCharacterColors(info.Subtype2))};
}

std::string RobotTitle(const ItemInfo& info) {
    auto robot =
        CharMasterCollection::Instance().GetCharacter(eCharacterNames(info.Subtype1), eRarity(info.Subtype2), false);
    return robot ? robot->GetNameDisplay() : "";
}

std::string OutfitDesc(const ItemInfo& info) {
    auto outfit = eCharOutFitIDs(info.Subtype1);
    return Both(Localize(Wardrobe::NameKey(outfit) + "_desc"),
                Localize("k_SQUAD_OUTFITS_FITS", Wardrobe::WhoWears(outfit)));
}

bool IsAllianceEnergy(const ItemInfo& info) { return info.Subtype2 == 1 || info.Subtype2 == 2; }
InfoRow EnergyRow(const ItemInfo& info) {
    return {info.Subtype1 == 1 ? Localize("k_MAX") : FormatText("+{0}", info.Value),
            IsAllianceEnergy(info) ? "IconStaminaAlliance" : "IconStaminaSmall"};
}

std::string BoxIcon(const ItemInfo& info) {
    int tier = info.Subtype1;
    if (tier < 1 || tier > 40) return "EventRewardBox1";
    return Numbered("EventRewardBox", tier < 5 ? tier + 1 : tier < 15 ? 6 : 7);
}

auto SponsorsItem(const ItemInfo& info) {
    return Warehouse::Instance().m_BriskoRwds->GetBriskoRwdItem(info.Subtype1, info.Subtype2);
}

InfoRow ValueRow(const ItemInfo& info) { return {FormatText("{0}", info.Value), ""}; }

using Info = const ItemInfo&;
using Tile = ItemKind::Tile;

constexpr ItemKind SkillMaterial(Category category, const char* icon, const char* key) {
    return {.category = category,
            .key = key,
            .icon = icon,
            .color = ColorOfClass,
            .title = SkillTitle,
            .desc = SkillDesc,
            .taught = SkillTaught,
            .row = SkillRow,
            .filter = Category::OVERDRIVE_MATERIAL,
            .classOf = ClassOfSecond};
}
constexpr ItemKind Kit(Category category, const char* badge) {
    return {.category = category,
            .icon = KitIcon,
            .title = KitTitle,
            .desc = KitDesc,
            .source = KitSource,
            .row = KitRow,
            .badge = badge,
            .filter = Category::HEAL_REVIVE_KIT};
}

// Everything that can be given needs a picture and a name, even tickets, style chips, outfits, badges and the prizes of
// a sponsor.
constexpr ItemKind Kinds[] = {
    {.category = Category::NONE, .icon = "ItemNone"},
    {.category = Category::CHARACTERS, .title = RobotTitle, .tile = Tile::CHARACTER},
    {.category = Category::CHAR_OUTFIT,
     .icon = "ItemBadgeOutfit",
     .title = [](Info info) { return Localize(Wardrobe::NameKey(eCharOutFitIDs(info.Subtype1))); },
     .desc = OutfitDesc,
     .source = "Outfit",
     .tile = Tile::CHARACTER,
     .badge = "ItemBadgeOutfit"},
    {.category = Category::CHAR_LEVELUP_MATERIAL,
     .icon = [](Info info) { return Numbered("LevelMatMisc", info.Subtype1); },
     .overlay = [](Info info) { return info.Subtype2 == 7 ? "" : Numbered("LevelMatMask", info.Subtype1); },
     .color = ColorOfClass,
     .title = MaterialTitle,
     .desc = MaterialDesc,
     .source = MaterialSource,
     .row = [](Info info) -> InfoRow {
         return {FormatText("{0}", info.Value), SquadLook::GetTypeSprite(eCharacterColors(info.Subtype2))};
     },
     .classOf = ClassOfSecond},
    {.category = Category::CHAR_RANKUP_MATERIAL,
     .icon =
         [](Info info) {
             bool advanced = info.Subtype2 == Number(eRankUpMaterialTypes::ADVANCED);
             return Numbered(advanced ? "RankMatAdvance" : "RankMatMisc", info.Subtype1);
         },
     .overlay = [](Info info) { return info.Subtype2 > 1 ? Numbered("RankMatMask", info.Subtype1) : ""; },
     .color = [](Info info) { return SquadLook::GetTypeColor(eRankUpMaterialTypes(info.Subtype2)); },
     .title = MaterialTitle,
     .desc = MaterialDesc,
     .source = MaterialSource,
     .row = [](Info info) -> InfoRow {
         return {ItemLook::GetTier(eTierType(info.Subtype1)),
                 SquadLook::GetTypeSprite(eRankUpMaterialTypes(info.Subtype2))};
     },
     .filter = Category::CHAR_LEVELUP_MATERIAL,
     // The subtypes of this gear are one higher than the numbers of the classes.
     .classOf = [](Info info) { return std::max(info.Subtype2 - 1, 0); }},
    {.category = Category::OVERDRIVE_MATERIAL,
     .key = "k_ITEM_OVERDRIVE_MATERIAL",
     .icon = [](Info info) { return Numbered("OverdriveMat", info.Subtype1); },
     .overlay = [](Info info) { return Numbered("OverdriveMatMask", info.Subtype1); },
     .color = ColorOfClass,
     .title = SkillTitle,
     .desc = CoreDesc,
     .row = SkillRow,
     .classOf = ClassOfSecond},
    SkillMaterial(Category::SKILL_MATERIAL_SMASH, "SkillMatSmash1", "k_ITEM_SKILL_SMASH_MATERIAL"),
    SkillMaterial(Category::SKILL_MATERIAL_STEAL, "SkillSteal", "k_ITEM_SKILL_STEAL_MATERIAL"),
    SkillMaterial(Category::SKILL_MATERIAL_STYLE, "SkillStyle", "k_ITEM_SKILL_STYLE_MATERIAL"),
    {.category = Category::CURRENCY,
     .icon = [](Info info) { return ItemLook::GetCurrencyIcon(eCurrency(info.Subtype1), false); },
     .title = [](Info info) { return MoneyText(info, ""); },
     .desc = [](Info info) { return MoneyText(info, "_desc"); },
     .source = [](Info info) -> std::string {
         const auto currency = eCurrency(info.Subtype1);
         return Currencies::Has(currency) ? ToUpper(NameOf(currency)) : "";
     },
     .row = [](Info info) -> InfoRow {
         bool cash = info.Subtype1 == Number(eCurrency::Cash);
         return cash ? InfoRow{WithBoosts(info), ""} : ValueRow(info);
     }},
    {.category = Category::XP,
     .icon = "IconXP",
     .title = "k_ITEM_XP",
     .source = "Fight",
     .row = [](Info info) -> InfoRow {
         return {WithBoosts(info), ""};
     }},
    Kit(Category::HEAL_REVIVE_KIT, ""),
    Kit(Category::ALLIANCE_HEAL_REVIVE_KIT, "ItemBadgeAlliance"),
    {.category = Category::BOOSTS,
     .icon = [](Info info) { return BoostOf(info) ? BoostOf(info)->m_Icon : "Check"; },
     .title = [](Info info) { return BoostOf(info) ? Translated(BoostOf(info)->m_Title) : ""; },
     .desc = BoostDesc,
     .source = [](Info info) -> std::string {
         bool isStrong = info.Subtype1 >= Number(eBoostID::CASH_MULTIPLIER_4);
         return isStrong ? "Store" : "Playing";
     },
     .row = [](Info info) -> InfoRow {
         return {BoostOf(info) ? Percent(BoostOf(info)->m_Param1) : "", ""};
     },
     .classOf = [](Info info) { return Number(BoostCollection::GetBoostClass(eBoostID(info.Subtype1))); }},
    {.category = Category::VERSUS_BOOST,
     .icon = [](Info info) { return Numbered("VersusBoost", info.Subtype1); },
     .title = "k_ITEM_VERSUS_BOOST",
     .desc =
         [](Info info) {
             auto boost = VersusBoostOf(info);
             return boost ? Localize("k_ITEM_VERSUS_BOOST_desc", boost->m_Param1, boost->m_ActiveDuration / 60) : "";
         },
     .source = "Store",
     .row = [](Info info) -> InfoRow {
         return {VersusBoostOf(info) ? Percent(VersusBoostOf(info)->m_Param1) : "", ""};
     }},
    {.category = Category::GACHA,
     .icon = [](Info info) { return Gacha::GetSprite(GachaType(info.Subtype1)); },
     .title = [](Info info) { return CaseTitle(info.Subtype1); },
     .tile = Tile::LOOT},
    {.category = Category::GACHA_SHARDS,
     .icon = [](Info info) { return Gacha::GetShardSprite(GachaType(info.Subtype1)); },
     .title =
         [](Info info) {
             const ItemText* text = TextOf(Shards, info.Subtype1);
             return Localize(text ? std::string("k_ITEM_SHARD_") + text->stem : "k_ITEM_SHARD");
         },
     .desc = ShardDesc,
     .source = ShardSource,
     .row = TitleRow,
     .tile = Tile::LOOT},
    {.category = Category::GACHA_SHARED_KEYS,
     .title =
         [](Info info) {
             return Localize("k_SHARED_KEYS_" + std::string(NameOf(eGachaSharedKeysType(info.Subtype1))));
         },
     .desc = SharedKeysDesc,
     .source = "GachaHourly",
     .row = TitleRow,
     .tile = Tile::LOOT},
    {.category = Category::GACHA_REROLL,
     .icon = "GachaReroll",
     .title = "k_ITEM_GACHA_REROLL",
     .desc =
         [](Info info) {
             auto pass = eSeasonPassType(info.Subtype1);
             return Localize("k_ITEM_GACHA_REROLL_desc",
                             Warehouse::Instance().MySeasonPassCollection->GetSeasonPassName(pass));
         },
     .source = ""},
    {.category = Category::ENERGY_REFILLS,
     .icon = [](Info info) -> std::string { return IsAllianceEnergy(info) ? "EnergyRefillAlliance" : "EnergyRefill1"; },
     .title = "k_ITEM_ENERGY_REFILL",
     .desc =
         [](Info info) {
             return Localize(IsAllianceEnergy(info) ? "k_ITEM_ALLIANCE_ENERGY_REFILL_desc"
                                                    : "k_ITEM_ENERGY_REFILL_desc");
         },
     .source = "Store",
     .row = EnergyRow},
    {.category = Category::AUTO_WIN_TICKET,
     .icon = "WalkoverTicket",
     .title = "k_ITEM_AUTO_WIN_TICKET",
     .row = [](Info info) -> InfoRow {
         return {ToUpper(EpisodeDifficulty::GetDifficultyText(eDifficulty(info.Subtype1))), ""};
     }},
    {.category = Category::ITEM_BUNDLE, .icon = "BundleCommon"},
    {.category = Category::CONTAINER, .icon = "BundleCommon"},
    {.category = Category::CONTAINER_OFFER, .icon = "BundleCommon"},
    {.category = Category::SPONSORED_EV_POINTS,
     .icon = "SponsorBriskoPoints",
     .title = "k_ITEM_SPONSORED_EV_POINTS",
     .source = "Event",
     .row = ValueRow},
    {.category = Category::SPONSORED_EV_ITEM,
     .icon = [](Info info) { return SponsorsItem(info) ? SponsorsItem(info)->m_Icon : "IconGift"; },
     .title = [](Info info) { return SponsorsItem(info) ? ToUpper(SponsorsItem(info)->m_RwdText) : ""; },
     .desc = [](Info) { return Localize("k_ITEM_SPONSORED_EV_ITEM_desc"); }},
    {.category = Category::ALLIANCE_LOYALTY_POINTS,
     .icon = "IconLoyalty",
     .title = "k_ITEM_AL_LOYALTY",
     .source = "AllianceEvent",
     .row = ValueRow},
    {.category = Category::ALLIANCE_POINT_MULTIPLIER,
     .icon = "MultiplierAlliance",
     .title = "k_ITEM_AL_MULTIPLIER",
     .source = "AllianceEvent"},
    {.category = Category::REWARD_BOX,
     .icon = BoxIcon,
     .title =
         [](Info info) {
             bool named = info.Subtype1 >= 1 && info.Subtype1 <= 8;
             return named ? Localize("k_ITEM_REWARD_BOX_" + std::to_string(info.Subtype1)) : "";
         },
     .desc = [](Info) { return Localize("k_ITEM_REWARD_BOX_desc"); },
     .row = [](Info info) -> InfoRow {
         return {ItemLook::GetRewardBoxTier(eRewardBoxTier(info.Subtype1)), ""};
     }},
    {.category = Category::BADGE,
     .icon = [](Info info) { return Numbered("Badge", info.Subtype1); },
     .title = [](Info info) { return Localize(Numbered("k_BADGE_TITLE_", info.Subtype1)); },
     .desc = [](Info info) { return Localize(Numbered("k_BADGE_DESCP_", info.Subtype1)); },
     .source = "Deed"},
    {.category = Category::SEASON_PASS,
     .icon = "SeasonPass",
     .title = "k_ITEM_SEASON_PASS",
     .source = "Store",
     .row = TitleRow},
};

}  // namespace

const ItemKind& ItemKind::Of(eItemCategory category) {
    static constexpr ItemKind plain{};
    auto kind = std::ranges::find(Kinds, category, &ItemKind::category);
    return kind == std::end(Kinds) ? plain : *kind;
}

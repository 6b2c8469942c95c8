#include "screens/items/ItemLook.h"

#include <array>

#include "config/GameVariables.h"
#include "economy/Boosts.h"
#include "economy/BriskoRwdCollection.h"
#include "economy/Gacha.h"
#include "economy/Warehouse.h"
#include "economy/store/BundleCollection.h"
#include "engine/widgets/Widgets.h"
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
    auto boost = Warehouse::Instance().BoostMasterCollection->GetBoostByKey(id);
    return boost ? boost->m_Icon : "Check";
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
        case Category::ITEM_BUNDLE:
            return "BundleCommon";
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
        case Category::SPONSORED_EV_ITEM: {
            auto item = Warehouse::Instance().m_BriskoRwds->GetBriskoRwdItem(subType1, subType2);
            return item ? item->m_Icon : "IconGift";
        }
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

void ItemLook::ShowCase(engine::UISprite& sprite, engine::UISprite* mark, const Gacha& loot) {
    sprite.SetSprite(loot.m_Path2DBase);
    sprite.SetColor(loot.m_ColorBase);
    if (mark) mark->SetSprite(loot.m_Path2DOverlay1);
}

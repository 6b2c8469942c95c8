#include "screens/items/ItemLook.h"

#include <algorithm>
#include <ranges>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Widgets.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Wardrobe.h"
#include "player/items/Warehouse.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemKind.h"
#include "screens/squad/SquadLook.h"

const char* ItemLook::GetEnergyIcon(eEnergyMode energy) {
    if (energy == eEnergyMode::ALLIANCE_WAR) return "IconStaminaWar";
    return energy == eEnergyMode::ALLIANCE_EVENTS ? "IconStaminaAlliance" : "IconStaminaSmall";
}

std::string ItemLook::GetCurrencyIcon(eCurrency type, bool small) {
    if (!Currencies::Has(type)) return "";
    const GameVariables& rules = GameVariables::Instance();
    std::string name = type == eCurrency::Special    ? rules.m_SpecialCurrency.iconName
                       : type == eCurrency::Special2 ? rules.m_Special2Currency.iconName
                                                     : "";
    if (name.empty()) name = fmt::format("Icon{}", NameOf(type));
    return small ? name + "Small" : name;
}

std::string ItemLook::GetIcon(const ItemInfo& info) { return ItemKind::Of(info.Item).icon(info); }

std::string ItemLook::GetPortrait(const ItemInfo& info) {
    std::string name = CharacterDetails::GetNoneCharacterTexture();
    if (info.Item == eItemCategory::CHAR_OUTFIT) {
        if (auto outfit = Wardrobe::Find(eCharOutFitIDs(info.Subtype1))) name = outfit->m_strIcon;
    } else if (info.IsRobot()) {
        auto robot =
            CharMasterCollection::Instance().GetCharacter(eCharacterNames(info.Subtype1), eRarity(info.Subtype2));
        if (robot) name = robot->GetCharacterIcon();
    } else return "";
    return SquadLook::Portrait(name);
}

Color ItemLook::GetIconColor(const ItemInfo& info) {
    auto* color = ItemKind::Of(info.Item).color;
    return color ? color(info) : Color::White;
}
std::string ItemLook::GetIconOverlay(const ItemInfo& info) { return ItemKind::Of(info.Item).overlay(info); }

static LootPicture PictureOfLoot(const ItemInfo& info) {
    const bool isCase = info.Item == eItemCategory::GACHA;
    if (!isCase && info.Item != eItemCategory::GACHA_SHARDS) return {};
    auto loot = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(info.Subtype1));
    return !loot ? LootPicture() : isCase ? loot->Picture() : loot->ShardPicture();
}

void ItemLook::Show(const ItemInfo& info, engine::UISprite& icon, engine::UISprite& mark, engine::UITexture& portrait) {
    std::string picture = GetPortrait(info);
    const LootPicture loot = PictureOfLoot(info);
    portrait.Object().SetActive(!picture.empty());
    icon.Object().SetActive(picture.empty());
    mark.Object().SetActive(!loot.base.empty());
    if (!picture.empty()) return portrait.SetPicture(picture);
    if (!loot.base.empty()) return ShowLoot(icon, &mark, loot);
    ShowLoot(icon, nullptr, {GetIcon(info), GetIconOverlay(info), "", GetIconColor(info)});
}

static void ShowOver(engine::UISprite& under, const char* name, const std::string& picture, const Color& color) {
    SceneObject* over = under.Object().FindChild(name);
    if (!over && picture.empty()) return;
    if (!over) over = &SceneObject::New(name, &under.Object())->Add<engine::UISprite>()->Object();
    auto* sprite = over->Get<engine::UISprite>();
    sprite->SetSize(under.Size());
    sprite->SetSprite(picture);
    sprite->SetColor(color);
}

void ItemLook::ShowLoot(engine::UISprite& sprite, engine::UISprite* mark, const LootPicture& picture,
                        const Color& tint) {
    sprite.SetSprite(picture.base);
    sprite.SetColor(picture.color * tint);
    ShowOver(sprite, "_mark", mark ? "" : picture.mark, picture.markColor * tint);
    if (mark) mark->SetSprite(picture.mark), mark->SetColor(picture.markColor * tint);
    ShowOver(mark ? *mark : sprite, "_top", picture.top, tint);
}

std::string ItemLook::GetTitle(const ItemInfo& info) {
    const ItemKind::Text& title = ItemKind::Of(info.Item).title;
    if (title.of) return title.of(info);
    return title ? Localize(title.fixed) : "";
}

std::string ItemLook::GetDesc(const ItemInfo& info, bool taught) {
    const ItemKind& kind = ItemKind::Of(info.Item);
    if (taught && kind.taught) return kind.taught(info);
    if (kind.desc) return kind.desc(info);
    return *kind.title.fixed ? Localize(std::string(kind.title.fixed) + "_desc") : "";
}

bool ItemLook::IsForAlliances(const ItemInfo& info) {
    return info.Item == eItemCategory::ALLIANCE_HEAL_REVIVE_KIT ||
           (info.Item == eItemCategory::ENERGY_REFILLS && info.Subtype2 > Number(eEnergyMode::DEFAULT));
}

std::string ItemLook::GetSource(const ItemInfo& info) {
    std::string key = ItemKind::Of(info.Item).source(info);
    return key.empty() ? "" : Localize("k_SOURCE_" + key);
}

ItemLook::InfoRow ItemLook::GetInfoRow(const ItemInfo& info) {
    auto* row = ItemKind::Of(info.Item).row;
    return row ? row(info) : InfoRow();
}

std::string ItemLook::GetTier(eTierType tier) {
    if (tier == eTierType::NONE || tier == eTierType::MAX) return "NONE";
    return Localize("k_TIER_VAL", Number(tier));
}
std::string ItemLook::GetRewardBoxTier(eRewardBoxTier tier) {
    if (tier == eRewardBoxTier::NONE || tier == eRewardBoxTier::MAX) return "NONE";
    return Localize("k_TIER_VAL", Number(tier));
}

std::string ItemLook::GetContents(const Gacha& gacha, const std::vector<ItemInfo>& possible) {
    if (!possible.empty() && possible.front().Item == eItemCategory::NONE) return Localize("k_LOOT_SECRET");
    const bool isAboutRobots = !possible.empty() && std::ranges::all_of(possible, &ItemInfo::IsRobot);
    if (!isAboutRobots)
        return Localize(possible.size() > 1 ? "k_POP_ITEM_CONTENTS_ONE" : "k_POP_ITEM_CONTENTS_MIN", possible.size());
    auto stars = [](const ItemInfo& robot) { return SquadLook::GetStars(eRarity(robot.Subtype2)); };
    auto [least, most] = std::ranges::minmax(possible | std::views::transform(stars));
    const PlayerInventory* player = PlayerInventory::Instance;
    if (player && player->m_ItemsInventory->IsNewRobotCertain(gacha)) return Localize("k_UI_STORE_NEW_ROBOT_OF", most);
    return Localize(least == most ? "k_UI_STORE_ONE_ROBOT_OF" : "k_UI_STORE_ONE_ROBOT", least, most);
}

std::string ItemLook::GetPage(int page, int pages) {
    return pages > 1 ? Localize("k_POP_ITEM_CONTENTS_PAGE", page + 1, pages) : "";
}

std::string ItemLook::GetTimer(std::int64_t seconds) {
    return FormatText("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

#include "player/items/ItemFamily.h"

#include "config/GameVariableAPI.h"
#include "config/iCDNZuvioJSON.h"
#include "core/BoostTypes.h"
#include "core/Currency.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "core/ProgressionTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "player/items/Boosts.h"
#include "player/items/BriskoRwdCollection.h"
#include "player/items/Catalogue.h"
#include "player/items/HealReviveKits.h"
#include "player/items/StockItem.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Warehouse.h"
#include "robots/OutfitIds.h"

namespace {

using Category = eItemCategory;

// Reads the items of a catalogue file that stand under the name `list`.
template <class T>
struct CatalogueFile {
    std::string_view list;
    std::vector<Ptr<T>> items;
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
        for (std::uint32_t i = 0; node.kind == Json::Kind::Object && i < node.size; ++i)
            if (node.members[i].name == list) reader.Read(node.members[i].value, items);
    }
};

template <class T>
std::vector<Ptr<StockItem>> Read(const ItemFamily& family) {
    CatalogueFile<T> catalogue{family.list};
    iCDNZuvioJSON::ReadInto(std::string(family.file), catalogue);
    std::erase(catalogue.items, nullptr);
    return {catalogue.items.begin(), catalogue.items.end()};
}

std::vector<Ptr<StockItem>> ReadBoosts(const ItemFamily& family) {
    std::vector<Ptr<StockItem>> boosts = Read<BoostBase>(family);
    // Leaves out boosts of types that only a newer version of the game knows, because they have no slot to run in.
    std::erase_if(boosts, [](const Ptr<StockItem>& one) {
        int slot = one.As<BoostBase>()->Slot();
        return slot < 0 || slot >= Number(eBoostType::MAX);
    });
    CatalogueFile<BoostBase> shipped{family.list};
    (void)ReadJson(GameVariableAPI::GetLocalFileData(std::string(family.file)), shipped);
    for (const auto& one : boosts) {
        auto boost = one.As<BoostBase>();
        auto row = Catalogue::Find(shipped.items, [&](auto& other) { return other.m_eBoostID == boost->m_eBoostID; });
        if (row) boost->FillFrom(*row);
    }
    return boosts;
}

// Items that sorting leaves equal stand in this order on the inventory screen.
// clang-format off
constexpr ItemFamily ItemFamilies[] = {
    {Category::CHAR_LEVELUP_MATERIAL, Read<LevelUpMaterial>, 0.2f,
     "ItemCollections/LevelUpMaterials/LevelUpCollection.txt", "m_LevelUpMaterialCollection", 0, "a|b|e"},
    {Category::CHAR_RANKUP_MATERIAL, Read<RankUpMaterial>, 0.4f,
     "ItemCollections/RankUpMaterials/RankUpCollection.txt", "m_rankUpMatCollection", 1},
    {Category::BOOSTS, ReadBoosts, 0.08f,
     "ItemCollections/Boosts/BoostCollection.txt", "m_BoostList", 6, "a|n|e|t"},
    {Category::HEAL_REVIVE_KIT, Read<HealReviveKit>, 0.05f,
     "ItemCollections/HealReviveKits/HealReviveCollection.txt", "m_HealReviveList", 2, "a_n|e"},
    {Category::ENERGY_REFILLS, Read<EnergyRefills>, 0.05f,
     "ItemCollections/EnergyRefills/EnergyRefillsCollection.txt", "m_ListEnergyRefills", 3, "a_n|e_b"},
    {Category::OVERDRIVE_MATERIAL, Read<OverDriveMaterial>, 0.4f,
     "ItemCollections/OverDriveMaterials/OverDriveCollection.txt", "m_ODMatCollection", 8},
    {Category::AUTO_WIN_TICKET, Read<AutoWinTicket>, 0.1f,
     "ItemCollections/AutoWinTicket/AutoWinTicketCollection.txt", "m_autoWinTicketCollection", 13, "a_n|e"},
    {Category::ALLIANCE_HEAL_REVIVE_KIT, Read<AllianceHealReviveKit>, 0.05f,
     "ItemCollections/AllianceHealReviveKits/AllianceHealReviveCollection.txt", "m_AllianceHealReviveList", 11, "a_n|e"},
    {Category::VERSUS_BOOST, Read<VersusBoostBase>, 0,
     "ItemCollections/Boosts/VersusBoostCollection.txt", "m_BoostList", 16, "a|n|e|t"},
    {Category::SKILL_MATERIAL_STYLE, Read<ClassMaterial>, 0.4f,
     "ItemCollections/Skills/StyleSkillsCollection.txt", "m_StyleSkillsCollection", 10},
    {Category::SKILL_MATERIAL_SMASH, Read<ClassMaterial>, 0.4f,
     "ItemCollections/Skills/SmashingSkillsCollection.txt", "m_SmashingSkillsCollection"},
    {Category::SKILL_MATERIAL_STEAL, Read<ClassMaterial>, 0,
     "ItemCollections/Skills/StealSkillsCollection.txt", "m_StealSkillsCollection"},
    {Category::CHAR_OUTFIT, Read<CharOutfit>, 0,
     "CharacterFiles/CharOutFits/CharOutFitCollection.txt", "m_CharOutFits"},
};
// clang-format on

}  // namespace

static void LoadThings(Warehouse& all) {
    all.Things.clear();
    for (const ItemFamily& family : ItemFamilies)
        for (const auto& definition : family.read(family)) {
            definition->m_ItemCategory = family.category;
            definition->InitItem();
            Ptr<StockItem>& first = all.Things[definition->Unit()];
            if (!first) first = definition;
            else Log::Error("Items", "{} has a second row, which doesn't count", definition->m_ItemKey);
        }
}
[[maybe_unused]] static const bool holdsThings = (Warehouse::OnLoad.Add(&LoadThings), true);

std::span<const ItemFamily> ItemFamily::All() { return ItemFamilies; }

const ItemFamily* ItemFamily::Of(eItemCategory category) {
    auto family = std::ranges::find(ItemFamilies, category, &ItemFamily::category);
    return family == std::end(ItemFamilies) ? nullptr : family;
}

Ptr<StockItem> ItemFamily::Find(const Thing& thing) { return StockItem::Find(thing); }

ItemInfo ItemFamily::Unit(const Thing& thing) {
    auto definition = Find(thing);
    return definition ? definition->Unit() : ItemInfo();
}

std::string ItemFamily::Print(const SavedThing& held, char mark) const {
    std::string text;
    for (char sign : record) switch (sign) {
            case 'a':
                text += std::to_string(held.thing.a);
                break;
            case 'b':
                text += std::to_string(held.thing.b);
                break;
            case 'n':
                text += std::to_string(held.count);
                break;
            case 'e':
                text += std::to_string(held.end);
                break;
            case 't':
                text += "-1";
                break;
            default:
                text += sign == '_' ? mark : sign;
        }
    return text;
}

std::optional<SavedThing> ItemFamily::Read(std::string_view text, char mark) const {
    int a = 0, b = 0;
    SavedThing held;
    for (char sign : record) {
        if (sign == '_' || sign == '|' || text.empty()) continue;
        std::size_t end = std::min({text.find('|'), text.find(mark), text.size()});
        std::optional<std::int64_t> number = engine::ReadLong(text.substr(0, end));
        if (!number) return {};
        if (sign == 'a') a = int(*number);
        if (sign == 'b') b = int(*number);
        if (sign == 'n') held.count = int(*number);
        if (sign == 'e') held.end = *number;
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    held.thing = {category, a, b};
    return held;
}

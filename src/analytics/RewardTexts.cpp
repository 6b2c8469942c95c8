#include "analytics/RewardTexts.h"

#include "analytics/PlayerState.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInfo.h"
#include "player/items/ItemNumbers.h"
#include "player/store/BundleTypes.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace QVA {

using I = eItemCategory;

static std::string Name(I category, bool first, int number) {
    if (category == I::REWARD_BOX) return Value(eRewardBoxTier(number)).Text();
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    ItemNumbers::Table table = !numbers ? nullptr : first ? numbers->first : numbers->second;
    return table ? ItemNumbers::Name(table, number) : std::string();
}

bool IsMaterial(I category) {
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    return numbers && numbers->isCounted && numbers->inProduct == 2;
}

bool IsNamed(I category) {
    static constexpr I named[] = {I::CHARACTERS,     I::CURRENCY, I::HEAL_REVIVE_KIT,
                                  I::BOOSTS,         I::GACHA,    I::GACHA_SHARDS,
                                  I::ENERGY_REFILLS, I::XP,       I::AUTO_WIN_TICKET};
    return IsMaterial(category) || std::ranges::count(named, category);
}

std::string GetItemNameQty(const RewardItem& item) {
    I category = item.m_ItemCategory;
    std::string first = Name(category, true, item.m_subType1), second = Name(category, false, item.m_subType2);
    switch (category) {
        case I::CHARACTERS:
            return Bars(first, second);
        case I::CHAR_LEVELUP_MATERIAL: {
            int xp = ItemFamily::Unit({category, item.m_subType1, item.m_subType2}).Value;
            return Bars(second, first, item.m_quantity) + (xp > 0 ? "|" + std::to_string(xp) : "");
        }
        case I::CHAR_RANKUP_MATERIAL:
            return Bars(second, first, item.m_quantity);
        case I::CURRENCY: {
            auto currency = eCurrency(item.m_subType1);
            bool isNamed = currency == eCurrency::Gold || currency == eCurrency::Cash || currency == eCurrency::Respect;
            return Bars(isNamed ? Value(currency) : "", item.m_quantity);
        }
        case I::XP:
            return Bars("XP", item.m_quantity);
        case I::GACHA:
        case I::GACHA_SHARDS:
        case I::REWARD_BOX:
        case I::GACHA_SHARED_KEYS:
            return Bars(first, item.m_quantity);
        case I::CHAR_OUTFIT:
            return Value(category).Text();
        default:
            if (IsMaterial(category)) return Bars(category, first, second, item.m_quantity);
            return ItemFamily::Of(category) ? Bars(first, item.m_quantity) : Value(category).Text();
    }
}

std::string GetItemNameQtyFull(const RewardItem& item) {
    I category = item.m_ItemCategory;
    std::string first = Name(category, true, item.m_subType1), second = Name(category, false, item.m_subType2);
    std::string count = "|" + std::to_string(item.m_quantity), kind(NameOf(category));
    switch (category) {
        case I::CHARACTERS:
            return first + "|" + second + count;
        case I::CHAR_LEVELUP_MATERIAL:
        case I::CHAR_RANKUP_MATERIAL:
            return second + "|" + first + count;
        case I::ALLIANCE_HEAL_REVIVE_KIT:
        case I::REWARD_BOX:
        case I::GACHA_SHARED_KEYS:
            return kind;
        default: {
            if (IsMaterial(category)) return kind + "_" + first + "|" + kind + "_" + second + count;
            std::string text = GetItemNameQty(item);  // "Cash|500", or only the category
            std::size_t bar = text.rfind('|');
            return bar == text.npos ? text : text.insert(bar, "|");
        }
    }
}

std::string GetItemNames(I category, int subType1, int subType2) {
    if (category == I::CURRENCY) return Value(eCurrency(subType1)).Text();
    if (category == I::XP) return "XP";
    std::string second = category == I::ENERGY_REFILLS ? "" : Name(category, false, subType2);
    std::string first =
        category == I::ITEM_BUNDLE ? Value(eBundleCollectionType(subType1)).Text() : Name(category, true, subType1);
    return second.empty() ? first : Bars(first, second);
}

std::string GetSubTypeName(int which, I category, int subType1, int subType2) {
    if (category == I::CURRENCY) return which == 1 ? ToLower(Value(eCurrency(subType1)).Text()) : "";
    if (category == I::ITEM_BUNDLE) return which == 1 ? ToLower(GetItemNames(category, subType1, subType2)) : "";
    const bool isKnown =
        ItemFamily::Of(category) || category == I::CHARACTERS || category == I::GACHA || category == I::GACHA_SHARDS;
    const bool isTold = isKnown && (category != I::ENERGY_REFILLS || which == 1);
    return isTold ? ToLower(Name(category, which == 1, which == 1 ? subType1 : subType2)) : "";
}

int XpOf(const Rewards& rewards) {
    int sum = 0;
    for (const RewardItem& item : rewards) sum += item.m_ItemCategory == I::XP ? item.m_quantity : 0;
    return sum;
}

int LastXpOf(const Rewards& rewards) {
    int last = 0;
    for (const RewardItem& item : rewards)
        if (item.m_ItemCategory == I::XP) last = item.m_quantity;
    return last;
}

namespace {

using Kinds = std::initializer_list<I>;
constexpr Kinds skills = {I::SKILL_MATERIAL_SMASH, I::SKILL_MATERIAL_STEAL};

std::string Joined(const std::vector<std::string>& texts, const char* separator) {
    std::vector<std::string> there = texts;
    std::erase(there, "");
    return Join(there, separator);
}

std::string ListOf(const Rewards& rewards, Kinds kinds) {
    std::vector<std::string> texts;
    for (const RewardItem& item : rewards)
        if (std::ranges::count(kinds, item.m_ItemCategory)) texts.push_back(GetItemNameQty(item));
    return Join(texts, "||");
}

std::string ListOfAll(const Rewards& rewards, std::initializer_list<Kinds> groups) {
    std::vector<std::string> texts;
    for (Kinds kinds : groups) texts.push_back(ListOf(rewards, kinds));
    return Joined(texts, "||");
}

// The materials of one class. Equal ones are added up.
std::string Materials(const Rewards& rewards, I category, int kind) {
    std::vector<std::string> texts;
    for (int tier = 1; tier <= 5; ++tier) {
        RewardItem sum(category, tier, kind, 0);
        for (const RewardItem& item : rewards)
            if (item.Equals(sum)) sum.m_quantity += item.m_quantity;
        if (sum.m_quantity > 0) texts.push_back(GetItemNameQty(sum));
    }
    return Join(texts, "||");
}

std::string WithTeam(const std::string& text, const EventData* event) { return Joined({text, TeamSelect(event)}, "|"); }
std::string XpField(const Rewards& rewards) { return GetXPStatus(XpOf(rewards)); }

std::string Ended(const std::vector<std::string>& fields) { return Join(fields, ";") + ";"; }

bool HasMaterials(const Rewards& rewards, I category) {
    const int last = category == I::CHAR_LEVELUP_MATERIAL ? 6 : 7;
    for (int kind = 0; kind <= last; ++kind)
        if (!Materials(rewards, category, kind).empty()) return true;
    return false;
}

}  // namespace

std::string GetParamList_RewardOthers(const Rewards& rewards, const EventData* event, bool always) {
    std::vector<std::string> fields;
    for (I kind : {I::CHARACTERS, I::HEAL_REVIVE_KIT, I::BOOSTS, I::ENERGY_REFILLS, I::GACHA, I::GACHA_SHARDS,
                   I::OVERDRIVE_MATERIAL})
        fields.push_back(ListOf(rewards, {kind}));
    fields.push_back(WithTeam(ListOf(rewards, skills), event));
    fields.push_back(ListOf(rewards, {I::GACHA_SHARED_KEYS}));
    if (!always && Join(fields, "").empty()) return {};
    fields.insert(fields.end() - 1, XpField(rewards));
    return Ended(fields);
}

std::string GetParamList_RewardLvlUp(const Rewards& rewards, const EventData* event) {
    if (!HasMaterials(rewards, I::CHAR_LEVELUP_MATERIAL)) return {};
    std::vector<std::string> fields;
    for (int kind = 0; kind <= 6; ++kind) fields.push_back(Materials(rewards, I::CHAR_LEVELUP_MATERIAL, kind));
    fields.push_back(TeamSelect(event));
    fields.push_back(XpField(rewards));
    return Ended(fields);
}

std::string GetParamList_RewardRankUp(const Rewards& rewards, const EventData* event) {
    if (!HasMaterials(rewards, I::CHAR_RANKUP_MATERIAL)) return {};
    std::vector<std::string> fields;
    for (int kind = 0; kind <= 7; ++kind) fields.push_back(Materials(rewards, I::CHAR_RANKUP_MATERIAL, kind));
    fields.back() = WithTeam(fields.back(), event);
    fields.push_back(XpField(rewards));
    return Ended(fields);
}

static std::vector<std::string> VersusFields(const Rewards& rewards) {
    std::vector<std::string> fields(8);
    fields[0] = ListOf(rewards, {I::GACHA});
    fields[1] = ListOf(rewards, {I::GACHA_SHARDS});
    fields[2] = ListOfAll(rewards, {{I::CHARACTERS},
                                    {I::HEAL_REVIVE_KIT},
                                    {I::BOOSTS},
                                    {I::ENERGY_REFILLS},
                                    {I::OVERDRIVE_MATERIAL},
                                    skills,
                                    {I::VERSUS_BOOST}});
    return fields;
}

std::string GetParamList_RewardOthers_1v1(const Rewards& rewards) {
    auto fields = VersusFields(rewards);
    if (Join(fields, "").empty()) return {};
    fields[4] = XpField(rewards);
    return Ended(fields);
}

std::string GetParamList_RewardOthers_MileStoneTagNew(const Rewards& rewards) {
    auto fields = VersusFields(rewards);
    return Join(fields, "").empty() ? "" : Ended(fields);
}

std::string GetParamList_RewardOthers_RankTagNew(const Rewards& rewards) {
    std::vector<std::string> robots;
    for (const RewardItem& item : rewards) {
        if (!item.IsRobot()) continue;
        auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames(item.m_subType1),
                                                                   eRarity(item.m_subType2), false);
        if (robot)
            robots.push_back(Bars(robot->m_eNames, robot->m_characterRarity, robot->m_characterColors,
                                  robot->m_IsMale ? "Male" : "Female"));
    }
    return Ended({Join(robots, "||"), ListOf(rewards, {I::GACHA}), XpField(rewards), ListOf(rewards, {I::GACHA_SHARDS}),
                  ListOfAll(rewards, {{I::HEAL_REVIVE_KIT},
                                      {I::BOOSTS},
                                      {I::ENERGY_REFILLS},
                                      {I::OVERDRIVE_MATERIAL},
                                      skills,
                                      {I::VERSUS_BOOST}}),
                  ""});
}

std::string GetParamList_RewardRankUp_TagNew(const Rewards& rewards, const EventData* event) {
    if (!HasMaterials(rewards, I::CHAR_RANKUP_MATERIAL)) return {};
    std::vector<std::string> fields;
    for (int kind = 0; kind <= 7; ++kind) fields.push_back(Materials(rewards, I::CHAR_RANKUP_MATERIAL, kind));
    if (!fields.back().empty()) fields.back() = WithTeam(fields.back(), event);
    fields.insert(fields.begin() + 4, XpField(rewards));
    return Ended(fields);
}

std::string GetParamList_RewardAll_FTUE(const Rewards& rewards) {
    std::vector<std::string> fields;
    for (I kind : {I::CHARACTERS, I::HEAL_REVIVE_KIT, I::BOOSTS, I::ENERGY_REFILLS, I::GACHA, I::GACHA_SHARDS,
                   I::CHAR_LEVELUP_MATERIAL, I::CHAR_RANKUP_MATERIAL})
        fields.push_back(ListOf(rewards, {kind}));
    return Join(fields, "").empty() ? "" : Ended(fields);
}

void SendBox(const std::string& base, const std::string& head, eRewardBoxTier tier, int index, const Rewards& contents,
             const EventData* event) {
    std::string box = head + ";" + (tier == eRewardBoxTier::NONE ? "" : Bars(tier, index)) + ";",
                xp = XpField(contents);
    std::vector<std::string> items;
    for (I kind : {I::HEAL_REVIVE_KIT, I::BOOSTS, I::ENERGY_REFILLS, I::OVERDRIVE_MATERIAL})
        items.push_back(ListOf(contents, {kind}));
    items.push_back(WithTeam(ListOf(contents, skills), event));
    std::vector<std::string> loot = {ListOf(contents, {I::CHARACTERS}), ListOf(contents, {I::GACHA}),
                                     ListOf(contents, {I::GACHA_SHARDS})};
    if (!Join(items, "").empty()) SendText(base + "_Item", box + Ended(items) + xp + ";");
    if (auto list = GetParamList_RewardLvlUp(contents, event); !list.empty()) SendText(base + "_Level_Up", box + list);
    if (auto list = GetParamList_RewardRankUp(contents, event); !list.empty()) SendText(base + "_Rank_Up", box + list);
    if (!Join(loot, "").empty()) SendText(base + "_Gacha", box + Ended(loot) + ";;" + xp + ";");
}

void SendRewards(const std::string& base, const std::string& head, const Rewards& rewards, const EventData* event,
                 bool always) {
    auto send = [&](const char* kind, const std::string& list) {
        if (!list.empty()) SendText(base + kind, head + ";" + list);
    };
    send("_Reward_Others", GetParamList_RewardOthers(rewards, event, always));
    send("_Level_Up_Rewards", GetParamList_RewardLvlUp(rewards, event));
    send("_Rank_Up_Rewards", GetParamList_RewardRankUp(rewards, event));
}

void SendForMoney(std::string_view name, const Places& places, const Rewards& rewards, Purses purses,
                  std::string_view nameWithout) {
    auto isMain = [](const RewardItem& item) { return item.IsMoney(eCurrency::Gold) || item.IsMoney(eCurrency::Cash); };
    auto isPaid = [&](const RewardItem& item) {
        bool hasPurse = item.IsMoney() && !item.IsMoney(eCurrency::InApp) && !item.IsMoney(eCurrency::Reward);
        return purses == Purses::All ? hasPurse : isMain(item);
    };
    if (std::ranges::none_of(rewards, isPaid)) return Send(nameWithout.empty() ? name : nameWithout, places);
    for (const RewardItem& item : rewards)
        if (purses == Purses::All ? item.IsMoney() : isMain(item))
            SendText(name, places.Text() + "Source", {eCurrency(item.m_subType1), item.m_quantity});
}

}  // namespace QVA

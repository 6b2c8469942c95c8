#include "player/offers/UpgradeOffer.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/iCDNZuvioJSON.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Random.h"
#include "engine/resources/Settings.h"
#include "player/AccountLevel.h"
#include "player/MaterialNeed.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInfo.h"
#include "player/items/ItemInventory.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr const char* LastUpgradeOffer = "UPGRADE_OFFER_DISPLAY_TIME";

template <class List, class Weight>
auto DrawWeighted(List& list, Weight weight) -> decltype(&*list.begin()) {
    float total = 0;
    for (auto& entry : list) total += weight(entry);
    float draw = Random::Game.Range(0.0f, total);
    for (auto& entry : list)
        if (float own = weight(entry); own > 0 && (draw -= own) <= 0) return &entry;
    return nullptr;
}

template <class List, class Number>
float SumOf(const List& list, Number number) {
    float sum = 0;
    for (auto& entry : list) sum += entry.*number;
    return sum;
}

bool HasReward(const UpgradeOfferItem& offer, const RewardItem& item) {
    return std::ranges::any_of(offer.RewardsItemList, [&](const RewardItem& other) { return other.Equals(item); });
}

bool IsMaterial(eItemCategory item) {
    return item == eItemCategory::CHAR_LEVELUP_MATERIAL || item == eItemCategory::CHAR_RANKUP_MATERIAL;
}

// Revive kits are needed while a robot is knocked out, and healing kits while none is but a robot is hurt.
bool IsNeeded(const RewardItem& kit) {
    bool revives = HealthReviveKitCollection::GetHealKitRevive(eHealKitType(kit.m_subType1));
    auto robots = PlayerData::Instance->AllCharacters();
    bool isAnyOut = std::ranges::any_of(robots, [](auto& robot) { return robot->CurrentHealth() <= 0; });
    return revives == isAnyOut && std::ranges::any_of(robots, [](auto& robot) { return robot->IsHurt(); });
}

// An item helps if there is room for it. Material must also be of use to one of the player's robots. `beaten` are
// robots that have just lost a fight: then material must be of use to one of them, and kits only help while a robot
// needs them.
bool Helps(const RewardItem& item, const OfferRewardTable::Robots* beaten) {
    if (!PlayerData::Instance) return true;
    const ItemInventory& held = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    if (ItemFamily::Of(item.m_ItemCategory) && !held.Fits(ItemInfo(item), item.m_quantity)) return false;
    if (item.m_ItemCategory == eItemCategory::HEAL_REVIVE_KIT) return !beaten || IsNeeded(item);
    if (!IsMaterial(item.m_ItemCategory)) return true;
    const MaterialNeed need =
        beaten ? MaterialNeed::ForNextStep(ItemInfo(item), *beaten) : MaterialNeed::Of(ItemInfo(item));
    return need.robot && (need.quantity < 1 || held.Count(ItemInfo(item)) < need.quantity);
}

}  // namespace

bool UpgradeOfferItem::Valid() const {
    bool whole = std::ranges::none_of(RewardsItemList, [](const RewardItem& item) {
        return item.m_ItemCategory == eItemCategory::NONE || item.m_quantity < 1;
    });
    return !isPurchased && CostBase > 0 && CostTotal > 0 && !RewardsItemList.empty() && whole;
}

std::string UpgradeOfferItem::Pack() const { return TextRecord::Pack(*this, "02;"); }
void UpgradeOfferItem::Load(std::string_view data) { TextRecord::Load(data, *this, "02;"); }
void UpgradeOfferItem::Saved(TextRecord::Fields& text) {
    TextRecord::Part tiers = TextRecord::PackList(RewardTiers, "|", ";");
    TextRecord::Part rewards = TextRecord::PackList(RewardsItemList, "|", "7;");
    text(isPurchased, CostBase, CostTotal, tiers, rewards);
    if (!text.reads) return;
    TextRecord::LoadList(tiers, RewardTiers, "|", ";");
    TextRecord::LoadList(rewards, RewardsItemList, "|", "7;");
}

void OfferRewardTable::LeaveOutKits() {
    auto isKit = [](auto& option) { return option.GetRewardItem().m_ItemCategory == eItemCategory::HEAL_REVIVE_KIT; };
    for (auto& group : m_ListOfTiers) std::erase_if(group.m_RewardList.m_rewardItemOptionList, isKit);
}

UpgradeOfferItem OfferRewardTable::Draw(int count, int level, const Robots* beaten) const {
    struct Choice {
        const UpgradeRewardGroup* group;
        const UpgradeTier* tier;
        const RewardItemOption* option;
        RewardItem item;  // a pool may give a different item each time
        float weight;
        bool helps;
    };
    std::vector<Choice> choices;
    // The number of lines in a group doesn't change its weight.
    for (const UpgradeRewardGroup& group : m_ListOfTiers) {
        const auto& options = group.m_RewardList.m_rewardItemOptionList;
        float share =
            SumOf(group.m_ListOfTiers, &UpgradeTier::m_Weight) * SumOf(options, &RewardItemOption::m_probability);
        for (const UpgradeTier& tier : group.m_ListOfTiers)
            for (const RewardItemOption& option : options)
                if (tier.Fits(level) && share > 0) {
                    const RewardItem item = option.GetRewardItem();
                    choices.push_back({&group, &tier, &option, item,
                                       group.m_Weight * tier.m_Weight * option.m_probability / share,
                                       Helps(item, beaten)});
                }
    }
    UpgradeOfferItem offer;
    // The number of attempts is limited, because a pool may have nothing new left.
    for (int attempts = 9999; attempts > 0 && int(offer.RewardsItemList.size()) < count; --attempts) {
        const Choice* choice = DrawWeighted(choices, [](const Choice& it) { return it.helps ? it.weight : 0; });
        if (!choice && !beaten) choice = DrawWeighted(choices, [](const Choice& it) { return it.weight; });
        if (!choice) break;
        const RewardItem& item = choice->item;
        if (item.m_ItemCategory != eItemCategory::NONE && !HasReward(offer, item)) {
            offer.CostBase += choice->group->m_CostBase;
            offer.CostTotal += choice->tier->m_GoldValue;
            offer.RewardTiers.push_back(choice->tier->m_ValueTier);
            offer.RewardsItemList.push_back(item);
        }
        // A line of the table is used only once, unless it draws from a pool.
        const RewardItemOption* option = choice->option;
        if (option->m_rewardOptionType == eRewardItemOptionType::REWARD_ITEM)
            std::erase_if(choices, [=](const Choice& it) { return it.option == option; });
        else
            for (Choice& it : choices)
                if (it.option == option) it.item = option->GetRewardItem(), it.helps = Helps(it.item, beaten);
    }
    return offer;
}

void UpgradeOfferData::Initialize() {
    iCDNZuvioJSON::ReadInto<OfferRewardTable>("UpgradeOffer/UpgradeOfferRewards.txt", *this);
    isUpgradeOfferEnable = GameSwitches::Now().m_UpgradeOffers;
    offerDurationInMins = GameSwitches::Now().m_UpgradeOfferMinutes;
}

bool UpgradeOfferData::CanShowOffer() const {
    std::int64_t last = GameClock::Past(ParseLong(Settings::GetText(LastUpgradeOffer)));
    return GameClock::Seconds() - last >= std::int64_t(offerDurationInMins) * 60;
}

UpgradeOfferItem UpgradeOfferData::GetUpgradeOffer(int count, const Robots& beaten, bool force) const {
    if (!isUpgradeOfferEnable || (!force && !CanShowOffer())) return {};
    UpgradeOfferItem offer = Draw(count, AccountLevel::OfPlayer(), &beaten);
    if (offer.Valid()) Settings::SetText(LastUpgradeOffer, std::to_string(GameClock::Seconds()));
    return offer;
}

void TitleOfferData::Initialize() {
    iCDNZuvioJSON::ReadInto<OfferRewardTable>("TitleOffer/TitleOfferRewards.txt", *this);
    isTitleOfferEnable = GameSwitches::Now().m_TitleOffers;
}

TitleMatchOfferItem TitleOfferData::GenerateTitleOffer(int count) const {
    return Draw(count, AccountLevel::OfPlayer());
}

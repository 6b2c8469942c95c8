#include "alliance/economy/DonationRequestData.h"

#include <algorithm>
#include <cmath>

#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"
#include "core/PerRun.h"
#include "player/PlayerData.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemInfo.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "player/pricing/PricingPlugin.h"
#include "progression/PlayerProfileData.h"

// Whether the player may send or ask for these gifts. For XP, the total counts, and not the XP since the last level.
bool ItemRequestData::IsOpen() const {
    const XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    std::int64_t reached = DonationFilter == eRequestFilter::XP      ? std::int64_t(levels.m_CurrentTotalXp)
                           : DonationFilter == eRequestFilter::LEVEL ? levels.GetCurrentXpLevel()
                                                                     : PlayerProfileData::Mine->allianceLoyaltyEarned;
    return reached >= MinValue && (MaxValue < 0 || reached <= MaxValue);
}

// Members may request as many normal kits as alliance kits.
int DonationRequestRule::GetCardCount(const RewardItem& item) const {
    if (item.m_ItemCategory == eItemCategory::BOOSTS) return boost;
    bool isKit = item.m_ItemCategory == eItemCategory::ALLIANCE_HEAL_REVIVE_KIT ||
                 item.m_ItemCategory == eItemCategory::HEAL_REVIVE_KIT;
    auto type = eAllianceHealKitType(item.m_subType1);
    if (!isKit || !AllianceHealthReviveKitCollection::GetAllianceHealKitTier(type)) return 0;
    return AllianceHealthReviveKitCollection::GetAllianceHealKitRevive(type) ? reviveKit : healKit;
}

int DonationRequestData::UnitsToAskFor(const RewardItem& item, int rating) const {
    for (const DonationRequestRule& rule : RequestRules)
        if (rule.IsInsideMyBucket(rating)) return std::max(1, rule.GetCardCount(item));
    return 1;
}

std::int64_t DonationRequestData::LoyaltyOf(eCurrency currency, std::int64_t given) const {
    std::int64_t wholeGold = PlayerData::Instance->m_wallet->GetGoldAmount(given + 1, currency) - 1;
    return wholeGold * PerGold.LoyaltyEarned;
}

// A gift that the shop sells for a currency of the game gets the shop's price, unless `m_Weight` is set.
static void FollowPriceSheet(ItemRequest& gift) {
    auto priced = PricingPlugin::Instance().GetItem(ItemInfo(gift.Item).ProductId());
    const Currency cost = priced && gift.Item.m_Weight == 0 ? priced->Cost() : Currency();
    if (cost.Type != eCurrency::None && cost.Type != eCurrency::InApp && cost.Type != eCurrency::Reward)
        gift.Price = {cost.Type, std::floor(cost.Amount)};
}

const DonationRequestData& DonationRequestData::Get() {
    static DonationRequestData rules;
    static PerRun<bool> isRead;
    if (!isRead) {
        isRead = true;
        auto file = iCDNZuvioJSON::GetObject<DonationRequestData>("Alliance/DonationData.txt");
        rules = file ? *file : DonationRequestData();
        std::erase_if(rules.ItemRequestData, [](auto& group) { return engine::NameOf(group.DonationFilter).empty(); });
        for (::ItemRequestData& group : rules.ItemRequestData)
            for (ItemRequest& gift : group.ItemRequests) {
                FollowPriceSheet(gift);
                gift.Item.m_quantity = 1;  // gifts are sent one by one
            }
    }
    return rules;
}

#include "player/offers/OfferRules.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/backend/QV_SignedIn.h"
#include "player/PlayerData.h"
#include "player/offers/OfferSaveData.h"
#include "player/offers/OfferWarehouse.h"
#include "player/pricing/PricingItem.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreRecords.h"

OfferRules::OfferRules() : customer(StoreCustomer::Now()) {
    if (customer.player) session = int(customer.player->m_sessionCount);
    if (!customer.player) return;
    std::int64_t last = ParseLong(customer.player->m_prevLaunchDate, customer.now);
    daysAway = int(customer.now / 86400 - last / 86400);
}

namespace {

bool IsSold(const Ptr<StoreDataItem>& product) {
    StoreDataItem item = *product;
    StoreDataManager::BindPrices(item);
    return item.m_StoreItemRef && item.m_StoreItemRef->IsOnSale() && item.GetState().unitsLeft != 0;
}

bool IsOfAge(const IngameOfferItem& offer, int days) {
    switch (offer.m_InstalledDays_Type) {
        case eInstallDays::GREATER:
            return days >= offer.m_InstalledDays_Range1;
        case eInstallDays::LESS:
            return days <= offer.m_InstalledDays_Range1;
        case eInstallDays::EQUALS:
            return days == offer.m_InstalledDays_Range1;
        case eInstallDays::RANGE:
            return days >= offer.m_InstalledDays_Range1 && days <= offer.m_InstalledDays_Range2;
    }
    return false;
}

bool IsForSpender(const IngameOfferItem& offer, double spent) {
    if (offer.m_playerType == ePlayerSpendingType::PU) return offer.fromAmt <= spent && spent <= offer.toAmt;
    return offer.m_playerType == ePlayerSpendingType::ALL || spent <= 0;
}

}  // namespace

bool OfferRules::Allow(const IngameOfferItem& offer) const {
    const auto& tiers = offer.m_TierList;
    return std::ranges::all_of(offer.m_lstStoreDataItem, IsSold) && IsOfAge(offer, customer.installDays) &&
           offer.m_InactiveDays <= std::max(0, daysAway) && IsForSpender(offer, customer.amountSpent) &&
           customer.level >= offer.m_minLevel && (offer.m_maxLevel < 1 || customer.level <= offer.m_maxLevel) &&
           customer.now >= offer.m_fromEpoch && (offer.m_toEpoch < 1 || customer.now <= offer.m_toEpoch) &&
           (tiers.empty() || std::ranges::count(tiers, customer.countryTier) > 0);
}

bool OfferRules::MayShowAgain(const ActiveIngameOfferItem& running) const {
    const IngameOfferItem& offer = *running.offeritem;
    if (running.isPuchased || (offer.m_Count >= 1 && running.triggerCount >= offer.m_Count)) return false;
    if (offer.m_SessionFreq > 1 && (session - running.treggeredSessionNo) % offer.m_SessionFreq != 0) return false;
    if (offer.m_ActiveHrs <= 0) return true;
    double hours = double(customer.now - running.triggeredTimeInSecs) / 3600;
    return std::fmod(hours, offer.m_ActiveHrs + offer.m_CoolDownHrs) <= offer.m_ActiveHrs;
}

namespace {

template <class T>
bool SameKinds(const std::vector<T>& wanted, const std::vector<T>& there) {
    return wanted.size() == there.size() &&
           std::ranges::all_of(wanted, [&](T kind) { return std::ranges::count(there, kind) > 0; });
}

struct MomentRule {
    const IngameOfferItem& offer;

    bool operator()(std::monostate) const { return true; }
    bool operator()(const StoryOfferCondition& it) const {
        bool isIt = offer.m_UnlockedEpisode == -1 ? it.isLast : offer.m_UnlockedEpisode == it.m_UnlockedEpisode;
        return offer.m_SeasonNo == it.m_UnlockedSeason && isIt;
    }
    bool operator()(const StoryStartOfferCondition& it) const {
        return offer.m_StoryStartSeasonNo == it.m_Season && offer.m_StoryStartEpisode == it.m_Episode;
    }
    bool operator()(const EventStartOfferCondition& it) const {
        const std::string kind =
            it.m_leagueId.substr(0, it.m_leagueId.size() - std::min<std::size_t>(4, it.m_leagueId.size()));
        // Each repetition of an event has its own four digits at the end of its id.
        const bool isIt = offer.m_EventId == it.m_leagueId || offer.m_EventId == kind;
        return isIt && offer.m_EventDifficulty == it.m_Difficulty;
    }
    bool operator()(const SurpriseFightOfferCondition& it) const {
        return offer.eCharName == it.m_eCharName && offer.m_Rarity == it.m_Rarity;
    }
    bool operator()(const VaultOfferCondition& it) const {
        return offer.m_Rarity == it.m_StarHeadlinerRarity &&
               (!offer.m_isClassSpecific || offer.m_StarHeadlinerClass == it.m_StarHeadlinerClass);
    }
    bool operator()(const CharacterRankUpCondition& it) const {
        return offer.m_Rarity == it.m_StarHeadlinerRarity && offer.m_StarHeadlinerClass == it.m_StarHeadlinerClass &&
               offer.m_StarHeadlinerRank == it.m_StarHeadlinerRank;
    }
    bool operator()(const CharacterOverdriveAndSkillCondition& it) const {
        return offer.m_Rarity == it.m_StarHeadlinerRarity && offer.m_StarHeadlinerClass == it.m_StarHeadlinerClass;
    }
    bool operator()(const CharacterUpsaleCondition& it) const {
        switch (offer.m_eligibility) {
            case eEligibilityType::RARITY:
                return SameKinds(offer.m_RarityList, it.m_RarityList);
            case eEligibilityType::COLOR:
                return SameKinds(offer.m_ColorList, it.m_ColorList);
            case eEligibilityType::SHOWTYPE:
                return SameKinds(offer.m_showTypeList, it.m_showTypeList);
            default:
                return true;
        }
    }
    bool operator()(const LevelUpOfferCondition& it) const { return offer.m_LevelUpNo == it.m_LevelUpNo; }
};

// Some offers follow another one, after the player has bought it or has let it expire.
bool FollowsOtherOffer(const IngameOfferItem& offer) {
    const auto& all = OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList;
    auto found = std::ranges::find_if(all, [&](const auto& other) {
        return other->m_lstStoreDataItem.front()->m_ItemID == offer.m_PurchasedProductId;
    });
    const Ptr<IngameOfferItem> previous = found == all.end() ? nullptr : *found;
    const ActiveIngameOfferItem* record =
        previous ? StoreRecords::Instance->m_OfferData->GetActiveIngameOffer(previous->m_OfferId) : nullptr;
    // `ProductPurchases` lacks purchases on other devices, but the record of the offer contains them.
    const bool isRecorded = record && record->isPuchased && previous->m_lstStoreDataItem.size() == 1;
    const bool isBought = isRecorded || ProductPurchases::Of(offer.m_PurchasedProductId) > 0;
    return offer.m_isOfferNotPurchased ? !isBought && record && !record->isOfferActive : isBought;
}

}  // namespace

bool OfferRules::Fits(const IngameOfferItem& offer, const IngameOfferCondition& condition) const {
    if (offer.m_OfferPlacement == eIngameOfferPlacement::LAYERED_HOME_SCREEN) return FollowsOtherOffer(offer);
    return std::visit(MomentRule{offer}, condition);
}

// The purchases of each product are saved as "id:count|id:count".

namespace ProductPurchases {
namespace {

constexpr const char* Key = "ProductPurchaseCount";

OrderedMap<std::string, int> Counts() {
    OrderedMap<std::string, int> counts;
    for (const std::string& entry : Split(Settings::GetText(QV_SignedIn::OwnSetting(Key)), '|'))
        if (std::size_t colon = entry.rfind(':'); colon != entry.npos)
            counts[Trim(entry.substr(0, colon))] = ParseInt(entry.substr(colon + 1));
    return counts;
}

}  // namespace

int Of(const std::string& productId) {
    auto counts = Counts();
    const int* count = counts.Find(productId);
    return count ? *count : 0;
}

void Add(const std::string& productId, int count) {
    auto counts = Counts();
    counts[productId] += count;
    std::string text;
    for (const auto& [id, bought] : counts) text += (text.empty() ? "" : "|") + id + ":" + std::to_string(bought);
    Settings::SetText(QV_SignedIn::OwnSetting(Key), text);
}

}  // namespace ProductPurchases

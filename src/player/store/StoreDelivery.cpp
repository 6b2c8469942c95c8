#include "player/store/StoreDelivery.h"

#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "player/PlayerData.h"
#include "player/items/Gacha.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/Warehouse.h"
#include "player/store/BundleCollection.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataProgression.h"
#include "player/store/StoreRecords.h"
#include "player/store/StoreSubscriptionSaveData.h"

static std::vector<RewardItem> PartsOf(const StoreDataItem& storeItem, const ItemInfo& info, int units) {
    const bool isChosen = info.Item == eItemCategory::CONTAINER;
    if (!isChosen && info.Item != eItemCategory::ITEM_BUNDLE)
        return {{info.Item, storeItem.m_subType1, storeItem.m_subType2, units}};
    std::vector<RewardItem> parts;
    auto pack = Warehouse::Instance().BundleCollection->GetBundlePack(isChosen ? info.Value : info.Subtype1);
    for (const Ptr<GachaItem>& part : pack ? pack->GetBundleItemList() : GachaItems())
        parts.emplace_back(part->m_ItemCategory, part->m_subType1, part->m_subType2, part->m_quantity * units);
    return parts;
}

std::vector<RewardItem> ProcessStoreItem(const StoreDataItem& storeItem, int count, int choice,
                                         const StoreCustomer& customer) {
    StoreRecords* records = StoreRecords::Instance;
    if (!PlayerData::Instance || !records) return {};
    const ItemInfo info = storeItem.Info(choice);
    int units = count * storeItem.GetQuantity(customer);
    RewardAnalyser::ProcessItem(info, units);
    std::vector<RewardItem> given = PartsOf(storeItem, info, units);
    if (storeItem.IsValidBonusReward()) {
        RewardAnalyser::ProcessRewardList(storeItem.bonusRewardList, float(count));
        for (RewardItem bonus : storeItem.bonusRewardList)
            if (bonus.m_probability >= 1) bonus.m_quantity *= count, given.push_back(bonus);
    }
    const bool isPaidOnce = storeItem.m_inhouseSubscription;
    if (isPaidOnce || storeItem.m_PurchaseType == QVPurchaseType::SUBSCRIPTION)
        records->m_SubscriptionData->AddSubscription(
            storeItem.m_ItemID, isPaidOnce ? storeItem.m_inhouseSubscriptionDays : storeItem.m_SubscriptionDays,
            customer.now, !isPaidOnce);
    if (storeItem.m_PurchaseLimitCount >= 0)
        records->m_StoreData->SetPurchaseCount(storeItem.m_ItemID, count, storeItem.GetPurchaseLimitId(customer.now));
    SaveChanges::Changed(SaveChanges::PROGRESSION);
    return given;
}

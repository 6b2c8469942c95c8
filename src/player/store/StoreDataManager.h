#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "player/store/StoreData.h"

class ItemInfo;
class StoreDataProgression;
struct StoreCustomer;

// The products of the store. The catalogue lists them, and the price sheet has their prices.
class StoreDataManager {
public:
    StoreDataManager() { Instance = this; }
    ~StoreDataManager() {
        if (Instance == this) Instance = nullptr;
    }
    static inline StoreDataManager* Instance = nullptr;

    void Initialize();

    StoreData m_StoreData;
    bool m_DisableSlashedPricing = false;  // a discount doesn't show the old price

    // Null if there is no such product.
    Ptr<StoreDataItem> GetStoreDataItem(std::string_view id) const;
    Ptr<StoreDataItem> GetStoreDataItem(const ItemInfo& info) const;
    Ptr<StoreDataItem> SearchStoreDataItem(std::string_view productId) const;  // also finds the products of offers
    // The product that a buyer of this id gets, even if its offer has ended or had a choice of two products.
    Ptr<StoreDataItem> GetBoughtItem(std::string_view productId) const;
    bool GetStoreDataItemValid(const ItemInfo& info) const;
    void BindChoices(StoreDataItem& item) const;
    void ForEachItem(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const;
    void ForEachProduct(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const;

    void ValidateData(StoreDataProgression& purchases) const;  // forgets the purchases of products without a limit

    // Sections are named by their index. -1 means that there is none.
    const StoreSection* GetStoreSectionData(int section) const;
    // The first section collects the featured products.
    std::vector<StoreSectionGroup> GetStoreSectionGroups(int section, eStoreDisplay display = eStoreDisplay::ALL) const;
    int GetStoreSection(std::string_view productID, eStoreDisplay* display = nullptr) const;
    int GetStoreSectionOffer() const;
    int GetStoreSectionDefault(eStoreDisplay display = eStoreDisplay::ALL) const;
    // False if the section has nothing to show.
    bool GetStoreSectionValid(int section, eStoreDisplay display = eStoreDisplay::ALL) const;
    // Counts gifts that the player hasn't taken, and products with a timer that the player hasn't seen yet. Products
    // that the first section shows count only there.
    int GetStoreSectionBadge(int section, bool giftsOnly = false) const;
    void SeeStoreSection(int section) const;
    std::vector<Ptr<StoreDataItem>> ShownIn(int section, const StoreCustomer& customer) const;

    Ptr<StoreDataItem> GetStoreDataItemVARDO() const;  // the first advertised product
    std::vector<Ptr<StoreDataItem>> GetAllStoreDataItemVARDO() const;
    bool GetStoreDataItemVARDOValid() const { return bool(GetStoreDataItemVARDO()); }
    bool IsValidStoreNewsFeed(int id) const;

    static void BindPrices(StoreDataItem& item);
    static void SetParam1Parameters(StoreDataItem& item);
    static void SetParam2Parameters(StoreDataItem& item);
};

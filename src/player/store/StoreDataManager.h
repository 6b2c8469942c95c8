#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "player/store/StoreData.h"

class ItemInfo;
class StoreDataProgression;
struct StoreCustomer;

// The products of the store. The catalogue lists them, and the price sheet has their prices. The offer section also
// shows daily and in-game offers.
class StoreDataManager {
public:
    StoreDataManager() { Instance = this; }
    ~StoreDataManager() {
        if (Instance == this) Instance = nullptr;
    }
    static inline StoreDataManager* Instance = nullptr;

    void Initialize();  // reads the files, with the prices that are known now

    StoreData m_StoreData;
    bool m_DisableSlashedPricing = false;  // a discount doesn't show the old price

    // --- products. Null if there is none.
    Ptr<StoreDataItem> GetStoreDataItem(std::string_view id) const;
    Ptr<StoreDataItem> GetStoreDataItem(const ItemInfo& info) const;           // the product that sells this item
    Ptr<StoreDataItem> SearchStoreDataItem(std::string_view productId) const;  // includes offers
    // The product that a buyer of this id gets, even if its offer has ended or had a choice of two products.
    Ptr<StoreDataItem> GetBoughtItem(std::string_view productId) const;
    bool GetStoreDataItemValid(const ItemInfo& info) const;
    void BindChoices(StoreDataItem& item) const;  // finds the products of a container by their ids
    // Visits all products in the catalogue.
    void ForEachItem(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const;
    // Visits all products in the catalogue and in all offers.
    void ForEachProduct(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const;

    void ValidateData(StoreDataProgression& purchases) const;  // forgets those of products without a limit

    // --- sections, by their index. -1 means that there is none.
    const StoreSection* GetStoreSectionData(int section) const;
    // The content of the section with its offers. The first section collects the featured products.
    std::vector<StoreSectionGroup> GetStoreSectionGroups(int section, eStoreDisplay display = eStoreDisplay::ALL) const;
    int GetStoreSection(std::string_view productID, eStoreDisplay* display = nullptr) const;
    int GetStoreSectionOffer() const;
    int GetStoreSectionDefault(eStoreDisplay display = eStoreDisplay::ALL) const;
    // The section has something to show.
    bool GetStoreSectionValid(int section, eStoreDisplay display = eStoreDisplay::ALL) const;
    // Counts gifts that the player hasn't taken, and products with a timer that the player hasn't seen yet. Products in
    // the first section count only there.
    int GetStoreSectionBadge(int section, bool giftsOnly = false) const;
    void SeeStoreSection(int section) const;  // the player sees the section now
    std::vector<Ptr<StoreDataItem>> ShownIn(int section, const StoreCustomer& customer) const;

    // --- products that are advertised elsewhere
    Ptr<StoreDataItem> GetStoreDataItemVARDO() const;  // beside the player's name
    std::vector<Ptr<StoreDataItem>> GetAllStoreDataItemVARDO() const;
    bool GetStoreDataItemVARDOValid() const { return bool(GetStoreDataItemVARDO()); }
    bool IsValidStoreNewsFeed(int id) const;  // the news with this id advertise something that is for sale

    // Take the product's price and its extra parameters from the price sheet.
    static void BindPrices(StoreDataItem& item);
    static void SetParam1Parameters(StoreDataItem& item);
    static void SetParam2Parameters(StoreDataItem& item);
};

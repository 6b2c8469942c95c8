#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "player/store/StoreData.h"

class ItemInfo;
struct StoreCustomer;

// What the store sells. The catalogue says what there is, the price sheet what it costs; offers of the day and of the
// moment stand among the goods of the offer section.
class StoreDataManager {
public:
    StoreDataManager() { Instance = this; }
    ~StoreDataManager() {
        if (Instance == this) Instance = nullptr;
    }
    static inline StoreDataManager* Instance = nullptr;  // of this run

    void Initialize();  // from the files, with the prices that are known now

    StoreData m_StoreData;
    bool m_DisableSlashedPricing = false;  // a discount does not show the old price

    // --- products. None when there is no such one
    Ptr<StoreDataItem> GetStoreDataItem(std::string_view id) const;
    Ptr<StoreDataItem> GetStoreDataItem(const ItemInfo& info) const;           // that sells this
    Ptr<StoreDataItem> SearchStoreDataItem(std::string_view productId) const;  // offers too
    // What somebody gets who has bought this, whenever that was: its offer may have ended, or have been one of two.
    Ptr<StoreDataItem> GetBoughtItem(std::string_view productId) const;
    bool GetStoreDataItemValid(const ItemInfo& info) const;
    void BindChoices(StoreDataItem& item) const;  // of a container that names products: those that there are
    void ForEachItem(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const;     // of the catalogue
    void ForEachProduct(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const;  // and of all offers

    // --- sections, by their place. -1 and false: no such section
    const StoreSection* GetStoreSectionData(int section) const;
    // What is in it, offers included; the featured one gathers what the sections of that display feature.
    std::vector<StoreSectionGroup> GetStoreSectionGroups(int section, eStoreDisplay display = eStoreDisplay::ALL) const;
    int GetStoreSection(std::string_view productID, eStoreDisplay* display = nullptr) const;
    int GetStoreSectionOffer() const;
    int GetStoreSectionDefault(eStoreDisplay display = eStoreDisplay::ALL) const;
    bool GetStoreSectionValid(int section, eStoreDisplay display = eStoreDisplay::ALL) const;  // something to show
    // Gifts that he hasn't taken, and goods whose time runs out and that he hasn't seen yet. What the first section
    // features counts there alone: he finds it there first.
    int GetStoreSectionBadge(int section, bool giftsOnly = false) const;
    void SeeStoreSection(int section) const;  // he sees them now
    std::vector<Ptr<StoreDataItem>> ShownIn(int section, const StoreCustomer& customer) const;

    // --- advertised elsewhere
    Ptr<StoreDataItem> GetStoreDataItemVARDO() const;  // beside the player's name
    std::vector<Ptr<StoreDataItem>> GetAllStoreDataItemVARDO() const;
    bool GetStoreDataItemVARDOValid() const { return bool(GetStoreDataItemVARDO()); }
    bool IsValidStoreNewsFeed(int id) const;  // the news of that id advertise something that is for sale

    // Prices of a product, and what the price sheet says of it beyond them.
    static void BindPrices(StoreDataItem& item);
    static void SetParam1Parameters(StoreDataItem& item);
    static void SetParam2Parameters(StoreDataItem& item);
};

#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

// Purchases of one product within a period.
struct PurchaseData {
    int purchaseCount = 0;
    std::int64_t purchaseLimitId = 0;  // names the period: its end, or what the catalogue calls it
};

// How often the player has bought what has a limit. Products are known with and without their prefix "zelt2.".
class StoreDataProgression {
public:
    int GetPurchaseCount(std::string_view productID, std::int64_t purchaseLimitID) const;
    void SetPurchaseCount(std::string_view productID, int count, std::int64_t purchaseLimitID);  // so many more
    void ResetPurchaseCount(std::string_view productID);
    // The end of the period that runs at that time. Periods begin at whole multiples of their length since 1970: those
    // of a day at midnight, universal time.
    static std::int64_t GetPurchaseExpireTime(int hours, std::int64_t now);

    std::string Pack() const;
    void Load(std::string_view data);

private:
    void ValidateData();  // forgets what has no limit any more
    OrderedMap<std::string, PurchaseData> m_PurchaseCount;
};

#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Fields.h"

struct PurchaseData {
    int purchaseCount = 0;
    std::int64_t purchaseLimitId = 0;  // identifies the period: its end, or another number if it never ends
    FIELDS(purchaseCount, purchaseLimitId)
};

// How often the player has bought each product with a limit.
class StoreDataProgression {
public:
    int GetPurchaseCount(std::string_view productID, std::int64_t purchaseLimitID) const;
    void SetPurchaseCount(std::string_view productID, int count, std::int64_t purchaseLimitID);
    void ResetPurchaseCount(std::string_view productID);
    // The end of the current period. A day begins at midnight UTC.
    static std::int64_t GetPurchaseExpireTime(int hours, std::int64_t now);

    std::string Pack() const;
    void Load(std::string_view data);

private:
    OrderedMap<std::string, PurchaseData> m_PurchaseCount;
};

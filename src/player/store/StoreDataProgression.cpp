#include "player/store/StoreDataProgression.h"

#include "core/TextRecord.h"

namespace {
std::string ShortProductId(std::string_view id) { return engine::Replace(id, "zelt2.", ""); }
}  // namespace

int StoreDataProgression::GetPurchaseCount(std::string_view productID, std::int64_t purchaseLimitID) const {
    const PurchaseData* data = m_PurchaseCount.Find(ShortProductId(productID));
    return data && data->purchaseLimitId == purchaseLimitID ? data->purchaseCount : 0;
}

void StoreDataProgression::SetPurchaseCount(std::string_view productID, int count, std::int64_t purchaseLimitID) {
    PurchaseData& data = m_PurchaseCount[ShortProductId(productID)];
    if (data.purchaseLimitId != purchaseLimitID) data = {0, purchaseLimitID};
    data.purchaseCount += count;
}

void StoreDataProgression::ResetPurchaseCount(std::string_view productID) {
    m_PurchaseCount.erase(ShortProductId(productID));
}

std::int64_t StoreDataProgression::GetPurchaseExpireTime(int hours, std::int64_t now) {
    std::int64_t period = std::int64_t(hours) * 3600;
    return period > 0 ? period * (now / period + 1) : 0;
}

// Format: "id29;count30;period30;29;" for each product.
std::string StoreDataProgression::Pack() const {
    std::string text;
    for (const auto& [id, data] : m_PurchaseCount) text += id + "29;" + TextRecord::Pack(data, "30;") + "29;";
    return text;
}

void StoreDataProgression::Load(std::string_view data) {
    m_PurchaseCount.clear();
    std::string id;
    bool isValue = false;
    TextRecord::ForEachPiece(data, "29;", [&](std::string_view piece) {
        if (!isValue) id = piece;
        else if (!id.empty() && !m_PurchaseCount.contains(id)) TextRecord::Load(piece, m_PurchaseCount[id], "30;");
        isValue = !isValue;
    });
}

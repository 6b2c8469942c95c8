#include "player/offers/OfferSaveData.h"

#include "core/TextRecord.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/offers/OfferWarehouse.h"
#include "player/store/StoreRecords.h"
#include "player/store/StoreSubscriptionSaveData.h"

std::int64_t ActiveIngameOfferItem::EndTime() const {
    return triggeredTimeInSecs + std::int64_t(offeritem->m_DurationHrs * 3600);
}

bool ActiveIngameOfferItem::Begin(std::int64_t now, int session) {
    if (offeritem->m_maxLifeTimeCount >= 1 && lifeTimeCounter >= offeritem->m_maxLifeTimeCount) return false;
    int chance = lifeTimeFrequecyCount++;
    if (offeritem->m_lifeTimeFrequency > 1 && chance % offeritem->m_lifeTimeFrequency != 0) return false;
    isOfferActive = true;
    isPuchased = false;
    triggeredTimeInSecs = now;
    treggeredSessionNo = session;
    triggerCount = 1;
    ++lifeTimeCounter;
    return true;
}

ActiveIngameOfferItem& OfferSaveData::AddActiveIngameOffers(const Ptr<IngameOfferItem>& offer) {
    ActiveIngameOfferItem& record = m_ActiveIngameOffers[offer->m_OfferId];
    record.offeritem = offer, record.offerId = offer->m_OfferId;
    return record;
}

std::vector<ActiveIngameOfferItem*> OfferSaveData::GetAllActiveIngameOffer(std::int64_t secsNow) {
    CheckForExpieredOffers(secsNow);
    std::vector<ActiveIngameOfferItem*> active;
    for (auto& [id, record] : m_ActiveIngameOffers)
        if (record.isOfferActive) active.push_back(&record);
    return active;
}

namespace {

// The player has bought the offer's subscription and still gets its daily rewards.
bool IsStillCollected(const ActiveIngameOfferItem& record, std::int64_t now) {
    const StoreRecords* records = StoreRecords::Instance;
    if (!record.isPuchased || !records) return false;
    const StoreDataItem& item = *record.offeritem->m_lstStoreDataItem.front();
    const SavedSubscription* subscription = records->m_SubscriptionData->GetSubscription(item.m_ItemID);
    return item.m_inhouseSubscription && subscription && subscription->GetStatus(now) != eSubscriptionState::INACTIVE;
}

}  // namespace

void OfferSaveData::CheckForExpieredOffers(std::int64_t secsNow) {
    for (auto& [id, record] : m_ActiveIngameOffers) {
        // The clock may have been ahead when the offer began. The start of a bought offer stays, because it identifies
        // the purchase.
        if (!record.isPuchased && record.triggeredTimeInSecs > secsNow + QVAsyncTimer::WrongZone)
            record.triggeredTimeInSecs = secsNow;
        // A clock that was ahead may have ended the offer too early. Then it continues.
        const bool isRunning = record.triggeredTimeInSecs > 0 && secsNow < record.EndTime();
        record.isOfferActive = isRunning || (record.isOfferActive && IsStillCollected(record, secsNow));
    }
}

// Each record is followed by "31;". After all of them and after the day of the daily offer comes "32;".
std::string OfferSaveData::Pack() const {
    std::string text;
    for (const auto& [id, it] : m_ActiveIngameOffers) text += TextRecord::Pack(it, "|") + "31;";
    return text + fmt::format("32;{}32;", m_dailyOfferPurchaseDate);
}

void OfferSaveData::Load(std::string_view data) {
    const std::vector<std::string> parts = engine::Split(data, "32;");
    // If the text lacks the day, it becomes 0. The day from another save would block today's offer.
    m_dailyOfferPurchaseDate = parts.size() > 1 ? engine::ParseLong(parts[1]) : 0;
    std::vector<ActiveIngameOfferItem> records;
    TextRecord::LoadList(parts[0], records, "31;", "|");
    m_ActiveIngameOffers.clear();
    for (ActiveIngameOfferItem& read : records) {
        read.triggerCount = 0;  // only counts the current session
        read.offeritem = OfferWarehouse::Instance().m_IngameOfferCollection->GetIngameOfferItem(read.offerId);
        if (read.offeritem && !m_ActiveIngameOffers.contains(read.offerId))
            m_ActiveIngameOffers[read.offerId] = std::move(read);
    }
}

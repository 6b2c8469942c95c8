#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/OneARun.h"
#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"

class EventData;

ENUM(ePromotionType, NONE = -1, WHATS_NEW, EVENT, OFFER)

class BasePromotion {
public:
    ePromotionType PromoType = ePromotionType::NONE;
    std::string PromoID;
    std::string subject;  // the event's league or type, the product, or the version of the game that the news are about
    std::string DescriptionStr, ImageURL;
    int AppearingCount = 0, Priority = 0;  // `Priority`: announcements with lower numbers come first
    std::int64_t AppearingInterval = -1;   // hours before the announcement is shown again
    std::int64_t AppearingTimeRangeMin = -1, AppearingTimeRangeMax = -1;  // seconds since 1970; both -1: always

    int AppearedCount = 0;
    std::int64_t AppearedLastTime = -1;
    Ptr<EventData> m_EventData;

    // "id;subject;count;interval;from;until;text;priority", and for news the address of a picture. An event without a
    // text here is announced with the event's own text.
    static std::optional<BasePromotion> Read(ePromotionType type, std::string_view text);
    bool MayAppear(std::int64_t now) const;
};

// The announcements of this session. This machine remembers how often each was shown.
class PromotionEvent : public OneARun<PromotionEvent> {
public:
    void LoadAndInit();

    // Returns the news to show now, and counts them as shown.
    std::optional<BasePromotion> TakeNews();
    std::optional<BasePromotion> TakePriority();  // as TakeNews(), for events and offers

private:
    using List = std::vector<BasePromotion>;
    List& Of(ePromotionType type) { return lists_[std::size_t(Number(type))]; }
    void Load(ePromotionType type);
    void Save(ePromotionType type);
    std::optional<BasePromotion> Take(BasePromotion* promotion);

    std::array<List, 3> lists_;
};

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

// Something that the player may be told of when he comes: how often, how far apart, and from when until when.
class BasePromotion {
public:
    ePromotionType PromoType = ePromotionType::NONE;
    std::string PromoID;
    std::string subject;  // the event's league or its kind, the product, or the version that the news are about
    std::string DescriptionStr, ImageURL;
    int AppearingCount = 0, Priority = 0;                                 // lower ones come first
    std::int64_t AppearingInterval = -1;                                  // hours
    std::int64_t AppearingTimeRangeMin = -1, AppearingTimeRangeMax = -1;  // seconds since 1970; both -1: always

    int AppearedCount = 0;
    std::int64_t AppearedLastTime = -1;
    Ptr<EventData> m_EventData;

    // "id;subject;count;interval;from;until;text;priority", and of news the address of a picture. An event without a
    // text is announced with its own.
    static std::optional<BasePromotion> Read(ePromotionType type, std::string_view text);
    bool MayAppear(std::int64_t now) const;
};

// The promotions of a session. The service's variables list them; how often each was shown stays with the player.
class PromotionEvent : public OneARun<PromotionEvent> {
public:
    void LoadAndInit();

    // The one to show now, which then counts as shown. None: there is nothing to tell.
    std::optional<BasePromotion> TakeNews();
    std::optional<BasePromotion> TakePriority();  // an event or an offer

private:
    using List = std::vector<BasePromotion>;
    List& Of(ePromotionType type) { return lists_[std::size_t(Number(type))]; }
    void Load(ePromotionType type);
    void Save(ePromotionType type);
    std::optional<BasePromotion> Take(BasePromotion* promotion);

    std::array<List, 3> lists_;
};

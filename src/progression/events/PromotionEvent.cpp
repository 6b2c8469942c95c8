#include "progression/events/PromotionEvent.h"

#include <algorithm>

#include "config/PluginsManager.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/GameVersion.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "online/records/QV_League.h"
#include "platform/util/QVImageUtil.h"
#include "player/items/XpLevels.h"
#include "player/store/StoreDataManager.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"

using Promotion = BasePromotion;
using Type = ePromotionType;

namespace {

constexpr const char *Variables[] = {"WHATSNEW_PROMO_PAYLOAD", "EVENT_PROMO_PAYLOAD", "OFFER_PROMO_PAYLOAD"},
                     *Records[] = {"whatsnew_promo_data", "event_promo_data", "offer_promo_data"};

// An event that returns has a new league each time, so it can be named by its type, too.
Ptr<EventData> RunningEvent(std::string_view subject) {
    EventManager& events = *EventManager::Instance;
    for (eGameMode mode : {eGameMode::PVE_EVENT, eGameMode::PVP_EVENT})
        for (auto& event : events.GetEvents(mode, QV_LeagueStatus::Started))
            if (event->LeagueID() == subject || event->league->type_id == subject) return event;
    return {};
}

// A player who is playing the event, or has played it, needs no announcement.
bool IsNews(const EventData& event) {
    const auto& map = event.m_PvEMode;
    return map ? !map->IsUnderWay() && map->GetTotalCompletions() == 0 : !event.bIsSelected;
}

// Null if the event isn't running, isn't for this player, or needs no announcement.
Ptr<EventData> EventToTell(std::string_view subject) {
    Ptr<EventData> event = XpLevels::IsModeOpen(eGameMode::PVE_EVENT) ? RunningEvent(subject) : nullptr;
    if (!event || !XpLevels::IsModeOpen(event->mode) || !event->IsPlayerLevelEligible() || event->IsHiddenWithoutPass())
        return {};
    if (event->mode == eGameMode::PVE_EVENT) EventManager::Instance->LoadPVE_EventEpisodeData(*event);
    return IsNews(*event) ? event : nullptr;
}

bool IsOffered(std::string_view product) {
    auto item = StoreDataManager::Instance->SearchStoreDataItem(product);
    return item && item->GetItemValid();
}

bool TellsOfThisVersion(const Promotion& news) {
    return news.subject == GameVersion && news.MayAppear(GameClock::Seconds());
}

}  // namespace

std::optional<Promotion> Promotion::Read(Type type, std::string_view text) {
    auto fields = Split(text, ";");
    if (fields.size() < 8 || fields[0].empty()) return {};
    Promotion read;
    read.PromoType = type;
    read.PromoID = fields[0], read.subject = fields[1], read.DescriptionStr = fields[6];
    read.AppearingCount = ParseInt(fields[2], 0), read.AppearingInterval = ParseInt(fields[3], 0);
    read.AppearingTimeRangeMin = ParseLong(fields[4], 0), read.AppearingTimeRangeMax = ParseLong(fields[5], 0);
    read.Priority = ParseInt(fields[7], 0);
    if (fields.size() > 8) read.ImageURL = fields[8];
    return read;
}

bool Promotion::MayAppear(std::int64_t now) const {
    bool hasRange = AppearingTimeRangeMin != -1 || AppearingTimeRangeMax != -1;
    if (AppearedCount >= AppearingCount) return false;
    if (hasRange && (now <= AppearingTimeRangeMin || now >= AppearingTimeRangeMax)) return false;
    return AppearedCount == 0 || (now - GameClock::Past(AppearedLastTime, now)) / 3600 >= AppearingInterval;
}

// This machine stores what was shown before: "id_count_time" for each announcement, separated by "~".

void PromotionEvent::LoadAndInit() {
    for (Type type : {Type::EVENT, Type::OFFER, Type::WHATS_NEW}) Load(type);
    std::vector<std::string> pictures;  // loaded now, because the news are shown at once
    for (const Promotion& news : Of(Type::WHATS_NEW))
        if (TellsOfThisVersion(news)) pictures.push_back(news.ImageURL);
    QVImageUtil::FetchAhead(std::move(pictures));
}

void PromotionEvent::Load(Type type) {
    std::string text = PluginsManager::GetVariableValue(Variables[Number(type)]);
    Of(type).clear();
    // Keeps the record of what was shown, for when there are announcements again.
    if (text.empty() || text == "-1") return;
    auto records = Split(Settings::GetText(Records[Number(type)]), "~");
    for (auto& entry : Split(text, "~")) {
        auto promotion = Promotion::Read(type, entry);
        if (!promotion) continue;
        for (std::string_view record : records) {
            std::size_t time = record.rfind('_'), count = time ? record.rfind('_', time - 1) : record.npos;
            if (time == record.npos || count == record.npos || record.substr(0, count) != promotion->PromoID) continue;
            promotion->AppearedCount = ParseInt(record.substr(count + 1, time - count - 1), 0);
            promotion->AppearedLastTime = ParseLong(record.substr(time + 1), 0);
            break;
        }
        Of(type).push_back(std::move(*promotion));
    }
    Save(type);
}

void PromotionEvent::Save(Type type) {
    std::vector<std::string> records;
    for (const Promotion& promotion : Of(type))
        records.push_back(
            fmt::format("{}_{}_{}", promotion.PromoID, promotion.AppearedCount, promotion.AppearedLastTime));
    Settings::SetText(Records[Number(type)], engine::Join(records, "~"));
}

std::optional<Promotion> PromotionEvent::Take(Promotion* promotion) {
    if (!promotion) return {};
    promotion->AppearedLastTime = GameClock::Seconds();
    ++promotion->AppearedCount;
    Save(promotion->PromoType);
    return *promotion;
}

std::optional<Promotion> PromotionEvent::TakeNews() {
    auto news = std::ranges::find_if(Of(Type::WHATS_NEW), TellsOfThisVersion);
    return Take(news == Of(Type::WHATS_NEW).end() ? nullptr : &*news);
}

std::optional<Promotion> PromotionEvent::TakePriority() {
    Promotion* first = nullptr;
    for (Type type : {Type::EVENT, Type::OFFER})
        for (Promotion& promotion : Of(type)) {
            if (!promotion.MayAppear(GameClock::Seconds()) || (first && promotion.Priority >= first->Priority))
                continue;
            if (type == Type::EVENT) promotion.m_EventData = EventToTell(promotion.subject);
            if (type == Type::EVENT ? bool(promotion.m_EventData) : IsOffered(promotion.subject)) first = &promotion;
        }
    return Take(first);
}

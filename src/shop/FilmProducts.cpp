#include "shop/FilmProducts.h"

#include "core/ItemCategory.h"
#include "player/items/HealReviveKits.h"
#include "player/store/StoreDataItem.h"
#include "shop/adverts/Adverts.h"

std::string GetItemAdPlacement(const StoreDataItem& item) {
    if (!item.m_IsAvailableOnAds) return "";
    if (item.m_ItemCategory == eItemCategory::BOOSTS) return Adverts::PLACEMENT_FREE_BOOST;
    if (item.m_ItemCategory == eItemCategory::HEAL_REVIVE_KIT)
        return HealthReviveKitCollection::GetHealKitRevive(eHealKitType(item.m_subType1))
                   ? Adverts::PLACEMENT_FREE_REVIVE_KIT
                   : Adverts::PLACEMENT_FREE_HEALTH_KIT;
    return item.GetItemMatch(eItemCategory::CURRENCY, Number(eCurrency::Gold)) ? Adverts::PLACEMENT_FREE_GOLD : "";
}

bool GetItemAdAvailable(const StoreDataItem& item) {
    std::string placement = GetItemAdPlacement(item);
    return !placement.empty() && Adverts::Offer(placement) > 0;
}

bool IsThereForFilms(const StoreDataItem& item) {
    return GetItemAdAvailable(item) ||
           (GetItemAdPlacement(item) == Adverts::PLACEMENT_FREE_GOLD && Adverts::IsOfferwallEnabled());
}

std::int64_t SecondsUntilFilm(const StoreDataItem& item) {
    return IsThereForFilms(item) ? 0 : Adverts::SecondsUntilMore(GetItemAdPlacement(item));
}

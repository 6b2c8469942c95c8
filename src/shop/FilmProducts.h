#pragma once
#include <cstdint>
#include <string>

class StoreDataItem;

// For products with m_IsAvailableOnAds: the player can get them for watching a sponsor's film.
// Place of its films in the rules (Adverts.h); empty if no film gives it.
std::string GetItemAdPlacement(const StoreDataItem& item);
bool GetItemAdAvailable(const StoreDataItem& item);  // a film can be watched now
bool IsThereForFilms(const StoreDataItem& item);     // the same, or the offerwall has films for it
// Until there are new films, if the player has seen all of today's; otherwise 0.
std::int64_t SecondsUntilFilm(const StoreDataItem& item);

#pragma once
#include <cstdint>
#include <string>

class StoreDataItem;

// These functions are for products that the player can get by watching a sponsor's film (m_IsAvailableOnAds). This one
// returns the name of the film's place in the rules (Adverts.h), or an empty text if no film gives the product.
std::string GetItemAdPlacement(const StoreDataItem& item);
bool GetItemAdAvailable(const StoreDataItem& item);  // a film can be watched now
bool IsThereForFilms(const StoreDataItem& item);     // a film can be watched now, here or in the offerwall
// Seconds until there are new films, if the player has seen all of today's. Otherwise 0.
std::int64_t SecondsUntilFilm(const StoreDataItem& item);

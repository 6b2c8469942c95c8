#pragma once
#include <cstdint>
#include <string>

class StoreDataItem;

// The name under which sponsors' films are offered for this product (their "placement"). Empty if no film gives it.
std::string GetItemAdPlacement(const StoreDataItem& item);
bool GetItemAdAvailable(const StoreDataItem& item);
bool IsThereForFilms(const StoreDataItem& item);  // whether a sponsor's film for this product can be watched now
// Seconds until there are new films for this product, if the player has seen all of today's. Otherwise 0.
std::int64_t SecondsUntilFilm(const StoreDataItem& item);

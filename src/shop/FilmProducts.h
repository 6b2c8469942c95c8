#pragma once
#include <cstdint>
#include <string>

class StoreDataItem;

// The placement whose film gives this product; empty if no film gives it.
std::string GetItemAdPlacement(const StoreDataItem& item);
bool GetItemAdAvailable(const StoreDataItem& item);
bool IsThereForFilms(const StoreDataItem& item);  // a film can be watched now, here or in the offerwall
// Seconds until there are new films, if the player has seen all of today's. Otherwise 0.
std::int64_t SecondsUntilFilm(const StoreDataItem& item);

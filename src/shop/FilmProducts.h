#pragma once
#include <cstdint>
#include <string>

class StoreDataItem;

// Products that a sponsor's film brings, only or also: those with m_IsAvailableOnAds.
std::string GetItemAdPlacement(const StoreDataItem& item);  // where it is shown; empty: none brings this
bool GetItemAdAvailable(const StoreDataItem& item);         // one can be seen now
bool IsThereForFilms(const StoreDataItem& item);            // or more are to be seen for it
std::int64_t SecondsUntilFilm(const StoreDataItem& item);   // who has seen all of today comes again; otherwise 0

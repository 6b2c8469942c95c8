#pragma once
#include <optional>
#include <string>

namespace localservice {

// A city and its country. A service on the net guesses them by a player's address; this one by the machine's time zone.
struct Whereabouts {
    std::string city, country, countryCode;
    double latitude = 0, longitude = 0;  // degrees
};
std::optional<Whereabouts> FindWhereabouts();  // none for a zone that is no place, such as UTC

}  // namespace localservice

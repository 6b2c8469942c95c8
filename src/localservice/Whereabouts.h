#pragma once
#include <optional>
#include <string>

namespace localservice {

// A city and its country. Services on the internet guess them from a player's address. This one uses the machine's time
// zone.
struct Whereabouts {
    std::string city, country, countryCode;
    double latitude = 0, longitude = 0;  // degrees
};
std::optional<Whereabouts> FindWhereabouts();  // null if the time zone has no city, such as UTC

}  // namespace localservice

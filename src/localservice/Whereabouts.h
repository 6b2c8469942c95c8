#pragma once
#include <optional>
#include <string>

namespace localservice {

// The city of the machine's time zone.
struct Whereabouts {
    std::string city, country, countryCode;
    double latitude = 0, longitude = 0;  // degrees
};
std::optional<Whereabouts> FindWhereabouts();  // null if the time zone has no city, such as UTC

}  // namespace localservice

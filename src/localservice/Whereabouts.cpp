#include "localservice/Whereabouts.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace localservice {
namespace {

const std::string Zones = "/usr/share/zoneinfo/";

// Returns a name such as "Europe/Berlin".
std::string ZoneName() {
    std::error_code error;
    const char* set = std::getenv("TZ");
    std::string zone = set && *set ? set : std::filesystem::read_symlink("/etc/localtime", error).string();
    std::size_t begin = zone.find("zoneinfo/");
    return begin == zone.npos ? zone.substr(zone.starts_with(':')) : zone.substr(begin + 9);
}

std::vector<std::string> Find(const std::string& table, std::size_t column, const std::string& value) {
    for (const std::string& line : Split(engine::Files::Read(Zones + table).Or({}), '\n')) {
        auto cells = Split(line, '\t');
        if (!line.starts_with('#') && cells.size() > column && cells[column] == value) return cells;
    }
    return {};
}

// "+5230": 52 degrees and 30 minutes. "+404251" also has seconds.
double Degrees(const std::string& text) {
    bool isLong = text.size() > 6;
    std::int64_t number = ParseLong(text.substr(1)), seconds = isLong ? number % 100 : 0;
    if (isLong) number /= 100;
    double degrees = double(number / 100) + double(number % 100) / 60 + double(seconds) / 3600;
    return text.starts_with('-') ? -degrees : degrees;
}

}  // namespace

std::optional<Whereabouts> FindWhereabouts() {
    std::string zone = ZoneName();
    auto place = Find("zone.tab", 2, zone);
    if (place.empty()) return {};
    std::size_t middle = place[1].find_first_of("+-", 1);
    std::string city = zone.substr(zone.rfind('/') + 1);
    std::ranges::replace(city, '_', ' ');
    auto country = Find("iso3166.tab", 0, place[0]);
    return Whereabouts{city, country.size() > 1 ? country[1] : "", place[0], Degrees(place[1].substr(0, middle)),
                       Degrees(place[1].substr(middle))};
}

}  // namespace localservice

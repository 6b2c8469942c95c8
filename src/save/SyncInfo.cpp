#include "save/SyncInfo.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

SyncInfo::SyncInfo(std::string uID, std::string uName, double timeSec)
    : uniqueID(std::move(uID)), userName(std::move(uName)), timeStampSec(timeSec) {}

SyncInfo::SyncInfo(std::string_view data) { Load(data); }

std::string SyncInfo::Pack() const {
    std::string all = played.empty() ? "-" : "";
    for (auto& [machine, save] : played) all += fmt::format("{}{}={}", all.empty() ? "" : ",", machine, save);
    return fmt::format("{}#{}#0#{}#{:.6f}#{}#{}#{}#{}#{}#", userName, NumberText(timeStampSec), int(bIsCompressed),
                       progression, uniqueID, saves, revision, device, all);
}

void SyncInfo::Load(std::string_view data) {
    std::vector<std::string> fields = Split(data, '#');
    if (fields.size() < 2) return;
    userName = Trim(fields[0]);
    for (std::size_t number : {1, 3, 4})
        if (number < fields.size() && !fields[number].empty() && !engine::ReadDouble(fields[number]))
            Log::Warn("Save", "its head can't be read: {}", fields[number]);
    timeStampSec = ParseDouble(fields[1], timeStampSec);
    if (fields.size() > 3) bIsCompressed = ParseInt(fields[3]) == 1;
    if (fields.size() > 4) progression = ParseDouble(fields[4], progression);
    if (fields.size() > 5) uniqueID = Trim(fields[5]);
    bool isCounted = fields.size() > 8;  // saves from older versions of the game have no number, so their time is used
    saves = isCounted ? ParseLong(fields[6]) : std::int64_t(timeStampSec);
    if (isCounted) revision = ParseLong(fields[7]), device = Trim(fields[8]);
    played.clear();
    // A save without a list of machines only knows the one that wrote it.
    if (fields.size() <= 9 || fields[9].empty()) played[device] = saves;
    else
        for (const std::string& one : Split(fields[9], ','))
            if (std::vector<std::string> entry = Split(one, '='); entry.size() == 2)
                played[entry[0]] = ParseLong(entry[1]);
}

void SyncInfo::Follow(const SyncInfo& other) {
    saves = std::max(saves, other.saves), progression = std::max(progression, other.progression);
    for (auto& [machine, save] : other.played) played[machine] = std::max(played[machine], save);
    Play();
}
// A save knows the latest starts of the game. Of older starts, it only knows that they came before these.
constexpr std::size_t MaxKnownStarts = 200;
static auto Oldest(auto& played) {
    return std::ranges::min_element(played, {}, [](auto& one) { return one.second; });
}

void SyncInfo::Play() {
    played[device + "." + Start] = ++saves;
    if (played.size() > MaxKnownStarts) played.erase(Oldest(played));
}
bool SyncInfo::HasAllOf(const SyncInfo& other) const {
    const std::int64_t known = played.size() < MaxKnownStarts ? 0 : Oldest(played)->second;
    return std::ranges::all_of(other.played, [&](auto& theirs) {
        auto ours = played.find(theirs.first);
        return ours != played.end() ? ours->second >= theirs.second : theirs.second < known;
    });
}

bool SyncInfo::KnowsLastOf(const SyncInfo& other) const {
    const auto last = std::ranges::max_element(other.played, {}, [](auto& one) { return one.second; });
    return last == other.played.end() || played.contains(last->first);
}

bool SyncInfo::IsMatched(std::string_view id, std::string_view name, std::string_view previousName) const {
    if (!uniqueID.empty() && uniqueID == id) return true;
    if (userName.empty()) return false;
    if (IgnoresCase ? engine::EqualsIgnoreCase(userName, name) : userName == name) return true;
    return !previousName.empty() && engine::EqualsIgnoreCase(userName, previousName);
}

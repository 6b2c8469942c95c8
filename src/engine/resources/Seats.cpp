#include "engine/resources/Seats.h"

#include <cstdint>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"

namespace engine::Seats {
namespace {

struct {
    std::string home, folder;
} now;
// The folder of the player who stopped playing with `GetUp`. It counts as left even if its file "here" can't be
// removed.
std::string left;

std::string Here(const std::string& folder) { return folder + "/here"; }
std::int64_t TurnOf(const std::string& folder) {
    // At most the file "here" is left, so the player's files are gone.
    const bool isLost = Files::List(folder).size() < 2;
    return folder == left || isLost ? 0 : ParseLong(Files::Read(Here(folder)).Or({}));
}

std::string LastToSitDown() {
    std::string last = Files::DataFolder();
    for (const std::string& folder : Folders())
        if (TurnOf(folder) > TurnOf(last)) last = folder;
    return last;
}

}  // namespace

std::string Folder() {
    static const bool resets = (OnReset([] { now = {}; }), true);
    (void)resets;
    if (const std::string home = Files::DataFolder(); now.home != home) now = {home, LastToSitDown()};
    return now.folder;
}
std::vector<std::string> Folders() {
    std::vector<std::string> all = Files::PlacesBeside(Files::DataFolder() + "/player", "visitor");
    all.insert(all.begin(), Files::DataFolder());
    return all;
}
std::string NewFolder() { return Files::FreePlaceBeside(Files::DataFolder() + "/player", "visitor"); }
bool IsVisitor() { return Folder() != Files::DataFolder(); }

Result<void> SitDown(const std::string& folder) {
    left.clear();
    if (folder != Files::DataFolder())
        return Files::WriteWhole(Here(folder), fmt::format("{}", TurnOf(LastToSitDown()) + 1));
    for (const std::string& visitor : Folders())
        if (!Files::Remove(Here(visitor))) return Fail("can't remove {}", Here(visitor));
    return {};
}
void GetUp() { Files::Remove(Here(left = Folder())); }

}  // namespace engine::Seats

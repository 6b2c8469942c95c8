// Checks that each folder of src/ includes only folders below it, so that it can be read from the bottom up.
// docs/design.md describes the folders.
#include <regex>

#include "Test.h"
#include "engine/base/Files.h"

namespace {

// The folders of src/, the lowest first. If a path matches several entries, the longest one counts.
const std::vector<std::string> floors = {"engine/base",    "engine/scene",
                                         "engine/input",   "engine/resources",
                                         "engine/audio",   "engine/render",
                                         "engine/widgets", "engine/desktop",
                                         "engine/net",     "core",
                                         "platform",       "config/inbox",
                                         "config",         "config/services",
                                         "ui/events",      "ui",
                                         "ui/settings",    "ui/panels",
                                         "online",         "robots",
                                         "player",         "fight",
                                         "progression",    "alliance",
                                         "save",           "shop",
                                         "localservice",   "hub",
                                         "screens",        "analytics",
                                         "GameScenes",     "main"};

int FloorOf(const std::string& file) {
    int floor = -1;
    for (int i = 0; i < int(floors.size()); ++i)
        if (file.starts_with(floors[i]) && (floor < 0 || floors[i].size() > floors[floor].size())) floor = i;
    return floor;
}

void EachInclude(const std::function<void(const std::string& file, const std::string& include)>& check) {
    const std::string sources = Files::ContentFolder() + "/../src/", mark = "\n#include \"";
    for (const std::string& file : Files::List(sources, true)) {
        if (!file.ends_with(".h") && !file.ends_with(".cpp")) continue;
        const std::string text = "\n" + *Files::Read(sources + file);
        for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos;) {
            at += mark.size();
            check(file, text.substr(at, text.find('"', at) - at));
        }
    }
}

TEST(Includes, EachSourceFolderIncludesOnlyLowerLayers) {
    EachInclude([](const std::string& file, const std::string& include) {
        EXPECT_GE(FloorOf(include), 0) << include << " is in no folder of the list";
        EXPECT_LE(FloorOf(include), FloorOf(file)) << file << " includes " << include;
    });
}

// Game logic may use the user interface only through a few headers without widgets.
TEST(Includes, GameLogicIncludesNoWidgets) {
    const std::regex game("(online|robots|player|fight|progression|alliance|save|shop)/.*"),
        widget("ui/(?!events/|settings/|PopupManager.h|UISounds.h).*");
    EachInclude([&](const std::string& file, const std::string& include) {
        EXPECT_FALSE(std::regex_match(file, game) && std::regex_match(include, widget))
            << file << " includes " << include;
    });
}

}  // namespace

// Which part of the game includes which. Parts that include each other in a circle can only be understood, built and
// tested together.
#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "Test.h"
#include "engine/base/Files.h"

namespace {

struct File {
    std::string name;
    std::vector<std::string> includes;  // of ours
};

const std::string& Sources() {
    static const std::string folder = Files::ContentFolder() + "/../src/";
    return folder;
}

std::vector<File> ReadSources() {
    std::vector<File> files;
    for (const std::string& name : Files::List(Sources(), true)) {
        if (!name.ends_with(".h") && !name.ends_with(".cpp")) continue;
        std::string text = "\n" + *Files::Read(Sources() + name);
        const std::string mark = "\n#include \"";
        File& file = files.emplace_back(name);
        for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos;) {
            at += mark.size();
            file.includes.push_back(text.substr(at, text.find('"', at) - at));
        }
    }
    return files;
}

// A header and its sources are one component: "fight/tag/ZELTTagManager" has two.
class Components {
public:
    explicit Components(const std::vector<File>& files) {
        for (const File& file : files)
            if (file.name.ends_with(".h")) headers_.insert(Stem(file.name));
        for (const File& file : files)
            for (const std::string& include : file.includes) Link(NumberOf(file.name), NumberOf(include));
    }
    int Count() const { return int(names_.size()); }
    const std::string& Name(int component) const { return names_[std::size_t(component)]; }

    // The shortest way from a component to another one, or back to itself; empty: there is none.
    std::vector<int> Way(int start, int end) const {
        std::vector<int> from(names_.size(), -1), queue{start};
        for (std::size_t i = 0; i < queue.size() && from[std::size_t(end)] < 0; ++i)
            for (int next : links_[std::size_t(queue[i])])
                if (from[std::size_t(next)] < 0) from[std::size_t(next)] = queue[i], queue.push_back(next);
        if (from[std::size_t(end)] < 0) return {};
        std::vector<int> way{end};
        do way.insert(way.begin(), from[std::size_t(way.front())]);
        while (way.front() != start);
        return way;
    }
    std::string Text(const std::vector<int>& way) const {
        std::string text;
        for (int step : way) text += "\n  " + Name(step);
        return text;
    }
    std::string Way(const std::string& start, const std::string& end) const {
        return Text(Way(numbers_.at(start), numbers_.at(end)));
    }

private:
    static std::string Stem(const std::string& file) { return file.substr(0, file.rfind('.')); }
    int NumberOf(const std::string& file) {
        std::string name = Stem(file);
        for (std::string part = name; part.find('_', part.rfind('/') + 1) != part.npos && !headers_.contains(name);) {
            part.resize(part.rfind('_'));
            if (headers_.contains(part)) name = part;
        }
        auto [at, isNew] = numbers_.try_emplace(name, Count());
        if (isNew) names_.push_back(name), links_.emplace_back();
        return at->second;
    }
    void Link(int from, int to) {
        if (from != to) links_[std::size_t(from)].insert(to);
    }

    std::set<std::string> headers_;
    std::map<std::string, int> numbers_;
    std::vector<std::string> names_;
    std::vector<std::set<int>> links_;
};

TEST(Includes, NoNewCircle) {
    constexpr int known = 269;  // It may only fall. When it has fallen far, write the new number here.
    Components all(ReadSources());
    int count = 0;
    std::string last;  // the way round of whatever was changed last: most likely it is the new one
    auto lastChange = std::filesystem::file_time_type::min();
    for (int component = 0; component < all.Count(); ++component) {
        std::vector<int> way = all.Way(component, component);
        if (way.empty()) continue;
        ++count;
        std::error_code none;
        auto changed = std::filesystem::last_write_time(Sources() + all.Name(component) + ".h", none);
        if (none || changed < lastChange) continue;
        lastChange = changed;
        last = all.Text(way);
    }
    EXPECT_LE(count, known) << "components lie in circles of includes, such as" << last;
    EXPECT_GT(count, known - 10) << "fewer components lie in circles: write the new number here";
}

// What the player owns knows nothing of his way through the game, that way nothing of the hub, and none of them a
// fighter.
TEST(Includes, EachPartOfTheModelStandsOutsideTheNext) {
    Components all(ReadSources());
    EXPECT_EQ(all.Way("player/PlayerWallet", "progression/events/EventManager"), "");
    EXPECT_EQ(all.Way("save/PlayerSaveData", "hub/GameManager"), "");
    EXPECT_EQ(all.Way("hub/GameManager", "fight/match/Fight"), "");
}

bool IsIn(std::string_view file, std::initializer_list<std::string_view> folders) {
    return std::ranges::any_of(folders, [&](std::string_view folder) { return file.starts_with(folder); });
}
bool IsScreen(std::string_view file) { return IsIn(file, {"screens/", "ui/"}); }
bool IsMadeForTheModel(std::string_view file) {
    return IsIn(file, {"ui/events/", "ui/settings/", "ui/PopupManager.h", "ui/UISounds.h"});
}

// docs/design.md: the engine includes nothing of the game. The hub and the record of what players do know the screens,
// and nobody else does.
TEST(Includes, EachLayerKnowsOnlyThoseBelow) {
    for (const File& file : ReadSources()) {
        bool isEngine = IsIn(file.name, {"engine/"});
        bool mayShow = IsScreen(file.name) || IsIn(file.name, {"app/", "hub/", "analytics/", "main.cpp"});
        for (const std::string& include : file.includes)
            EXPECT_FALSE((!mayShow && IsScreen(include) && !IsMadeForTheModel(include)) ||
                         (isEngine && !IsIn(include, {"engine/"})))
                << file.name << " includes " << include;
    }
}

}  // namespace

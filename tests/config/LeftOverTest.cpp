// Finds unused content: texts that no screen shows, numbers without an effect, and pictures that nobody sees. The code
// may build a name from pieces, such as "k_ITEM_", "GOLD" and "_desc". Then each piece must occur somewhere.
#include <algorithm>
#include <cctype>
#include <unordered_map>
#include <unordered_set>

#include "Test.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

namespace {

bool IsOfName(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

template <class F>
void ForEachName(std::string_view text, F visit) {
    for (std::size_t at = 0; at < text.size();) {
        std::size_t end = at;
        while (end < text.size() && IsOfName(text[end])) ++end;
        if (end > at) visit(text.substr(at, end - at));
        at = std::max(end, at + 1);
    }
}

// Returns all sources without comments and FIELDS lists, because those lists repeat every field.
std::string Code() {
    std::string code;
    const std::string folder = Files::ContentFolder() + "/../src/";
    for (const std::string& name : Files::List(folder, true)) {
        if (!name.ends_with(".h") && !name.ends_with(".cpp")) continue;
        bool isList = false;
        for (const std::string& line : Split(*Files::Read(folder + name), '\n')) {
            std::string_view text = std::string_view(line).substr(0, line.find("//"));
            isList = isList || text.find(" FIELDS") != text.npos;
            if (!isList) code.append(text) += '\n';
            else if (text.ends_with(")")) isList = false;
        }
    }
    return code;
}

class Names {
public:
    Names() {
        std::string code = Code();
        ForEachName(code, [&](std::string_view name) {
            ++counts_[std::string(name)];
            if (name.size() > 1) pieces_.insert(engine::ToLower(std::string(name)));
        });
        for (const std::string& line : Split(code, '\n')) AddQuoted(line);
        for (const std::string& name : Files::List(Files::ContentFolder(), true))
            if ((name.ends_with(".json") || name.ends_with(".ui")) && !name.starts_with("text/"))
                ForEachName(*Files::Read(Files::ContentFolder() + "/" + name),
                            [&](std::string_view word) { Add(word); });
    }
    // A field's name occurs once where the field is declared. If it occurs anywhere else, the field counts as read.
    bool IsRead(const std::string& field) const {
        auto found = counts_.find(field);
        return (found != counts_.end() && found->second > 1) || whole_.contains(field);
    }
    bool IsAskedFor(std::string_view name) const {
        if (whole_.contains(std::string(name))) return true;
        for (std::size_t head = name.size() - 1; head > 3; --head)
            if (whole_.contains(std::string(name.substr(0, head))) && IsMade(name.substr(head), 4)) return true;
        return false;
    }

private:
    void AddQuoted(std::string_view line) {
        std::size_t begin = line.npos;
        for (std::size_t at = 0; at < line.size(); ++at) {
            if (line[at] == '\\') ++at;
            else if (line.substr(at).starts_with("'\"'")) at += 2;
            else if (line[at] != '"') continue;
            else if (begin == line.npos) begin = at + 1;
            else {
                std::string_view text = line.substr(begin, at - begin);
                whole_.insert(std::string(text));
                ForEachName(text, [&](std::string_view name) { Add(name); });
                begin = line.npos;
            }
        }
    }
    void Add(std::string_view name) {
        whole_.insert(std::string(name));
        pieces_.insert(engine::ToLower(std::string(name)));
    }
    bool IsMade(std::string_view rest, int pieces) const {
        if (rest.empty() || pieces == 0) return rest.empty();
        for (std::size_t length = rest.size(); length > 0; --length)
            if (IsPiece(engine::ToLower(std::string(rest.substr(0, length)))) &&
                IsMade(rest.substr(length), pieces - 1))
                return true;
        return false;
    }
    bool IsPiece(const std::string& text) const {
        bool isNumber = std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
        return isNumber || pieces_.contains(text) ||
               (text.size() > 2 && text[0] == '_' && pieces_.contains(text.substr(1)));
    }

    std::unordered_map<std::string, int> counts_;  // how often each name occurs in the code
    std::unordered_set<std::string> whole_;        // names in quotes in the code, and names in the content
    std::unordered_set<std::string> pieces_;       // all names of the code and the content, in lower case
};

const Names& Known() {
    static const Names names;
    return names;
}

// "Button{Gold,Blue}" stands for two names: ButtonGold and ButtonBlue.
std::vector<std::string> NamesIn(const std::string& word) {
    std::size_t open = word.find('{'), close = word.find('}');
    if (open == word.npos) return {word};
    std::vector<std::string> names = Split(word.substr(open + 1, close - open - 1), ',');
    for (std::string& name : names) name = word.substr(0, open) + name + word.substr(close + 1);
    return names;
}

void FindUnread(const Json& value, const std::string& file, std::unordered_set<std::string>& told) {
    for (const auto& [name, member] : value.Members()) {
        EXPECT_TRUE(!told.insert(name).second || Known().IsRead(name)) << name << " in " << file;
        FindUnread(member, file, told);
    }
    for (const Json& item : value.Items()) FindUnread(item, file, told);
}

}  // namespace

TEST(LeftOver, EveryTextOfTheMenusIsUsed) {
    for (const char* family : {"items", "squad", "store", "loot", "menu", "events", "story"})
        for (const std::string& line : Split(*Files::Read(Files::ContentFolder() + "/text/" + family + ".csv"), '\n')) {
            std::string key = line.substr(0, line.find(','));
            EXPECT_TRUE(!key.starts_with("k_") || Known().IsAskedFor(key)) << family << ".csv: " << key;
        }
}

TEST(LeftOver, EveryFieldOfTheItemFilesIsUsed) {
    const std::string folder = Files::ContentFolder() + "/QuorvelGamesData/game_variable_api_files/cdn_files/";
    std::unordered_set<std::string> told;
    for (const char* family : {"CharacterFiles", "ItemCollections", "Offers", "StoreData", "Bundle", "Gacha",
                               "SeasonPass", "DailyRewards", "TitleOffer", "UpgradeOffer"})
        for (const std::string& name : Files::List(folder + family, true))
            FindUnread(Json::Parse(*Files::Read(folder + family + "/" + name)).Or({}), name, told);
    EXPECT_GT(told.size(), 80u);
}

TEST(LeftOver, EverySpriteOfTheThemesIsUsed) {
    const std::string folder = Files::ContentFolder() + "/ui/theme/";
    for (const std::string& file : Files::List(folder))
        for (const std::string& line : Split(*Files::Read(folder + file), '\n')) {
            if (!line.starts_with("sprite ")) continue;
            for (const std::string& word : Split(line.substr(7), ' ')) {
                if (word.find('=') != word.npos) break;
                for (const std::string& name : NamesIn(word))
                    EXPECT_TRUE(Known().IsAskedFor(name)) << file << ": " << name;
            }
        }
}

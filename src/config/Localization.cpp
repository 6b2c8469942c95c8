#include "config/Localization.h"

#include <memory>
#include <set>
#include <unordered_map>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/resources/Settings.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/CSVFileReader.h"

namespace Localization {
namespace {

struct Texts {
    std::vector<std::string> languages;
    std::unordered_map<std::string, std::vector<std::string>> byKey;
    std::set<std::string, std::less<>> missing;  // keys without a text; each is logged only once
    std::size_t current = 0;
};
std::unique_ptr<Texts> texts;

std::size_t Column(std::string_view language) {
    for (std::size_t i = 0; i < texts->languages.size(); ++i)
        if (texts->languages[i] == language) return i;
    texts->languages.emplace_back(language);
    return texts->languages.size() - 1;
}

// Whether a column has notes for translators, and no texts.
bool IsNote(std::string_view title) {
    return title.empty() || title == "Type" || title == "Desc" || title == "Comment";
}

bool Add(std::string_view csv) {
    std::vector<std::vector<std::string>> rows = CSVFileReader::ReadCSV(csv, ',');
    if (rows.empty() || rows[0].size() < 2 || !rows[0][0].starts_with("Key")) return false;
    std::vector<int> columns(rows[0].size(), -1);
    for (std::size_t i = 1; i < columns.size(); ++i)
        if (!IsNote(Trim(rows[0][i]))) columns[i] = int(Column(Trim(rows[0][i])));
    for (std::size_t r = 1; r < rows.size(); ++r) {
        if (rows[r][0].empty()) continue;
        if (rows[r].size() > columns.size())
            Log::Error("Localization", "{}: more texts than languages, so quotation marks are missing", rows[r][0]);
        std::vector<std::string>& entry = texts->byKey[rows[r][0]];
        for (std::size_t i = 1; i < rows[r].size() && i < columns.size(); ++i) {
            if (columns[i] < 0 || rows[r][i].empty()) continue;
            if (entry.size() <= std::size_t(columns[i])) entry.resize(std::size_t(columns[i]) + 1);
            entry[std::size_t(columns[i])] = std::move(rows[r][i]);
        }
    }
    return true;
}

void Load() {
    if (texts) return;
    texts = std::make_unique<Texts>();
    Column("English");
    std::string folder = Files::ContentFolder() + "/text/";
    for (const std::string& name : Files::List(folder)) {
        if (!name.ends_with(".csv")) continue;
        Result<std::string> csv = CSVFileReader::ReadCSVfile(folder + name);
        if (!csv) Log::Error("Localization", "{}", csv.Error());
        else if (!Add(*csv)) Log::Error("Localization", "{}{} has no line of titles", folder, name);
    }
    texts->current = Column(Settings::GetText("language", "English"));
}

const std::string* Find(std::string_view key) {
    Load();
    auto entry = texts->byKey.find(std::string(key));
    if (entry == texts->byKey.end()) return nullptr;
    const std::vector<std::string>& byLanguage = entry->second;
    if (texts->current < byLanguage.size() && !byLanguage[texts->current].empty()) return &byLanguage[texts->current];
    return byLanguage.empty() || byLanguage[0].empty() ? nullptr : &byLanguage[0];
}

}  // namespace

engine::Event<> OnChanged;

std::string Text(std::string_view key) {
    if (const std::string* text = Find(key)) return *text;
    if (!key.empty() && texts->missing.emplace(key).second) Log::Error("Localization", "{} has no text", key);
    return std::string(key);
}
bool Has(std::string_view key) { return Find(key); }

const std::string& CurrentLanguage() {
    Load();
    return texts->languages[texts->current];
}
const std::vector<std::string>& Languages() {
    Load();
    return texts->languages;
}
bool SetLanguage(std::string_view name) {
    Load();
    for (std::size_t i = 0; i < texts->languages.size(); ++i) {
        if (texts->languages[i] != name) continue;
        texts->current = i;
        Settings::SetText("language", name);
        DeviceInfoManager::language = name;
        OnChanged();
        return true;
    }
    return false;
}

bool Merge(std::string_view csv) {
    Load();
    if (!Add(csv)) return false;
    texts->missing.clear();
    OnChanged();
    return true;
}
void Reload() { texts.reset(); }

}  // namespace Localization

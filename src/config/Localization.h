#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Text.h"

// The texts that players read, by key ("k_NAV_HOME"), in the language chosen.
namespace Localization {

std::string Text(std::string_view key);  // a key without a text gives itself, and an error in the log
bool Has(std::string_view key);

const std::string& CurrentLanguage();  // "English"
bool SetLanguage(std::string_view name);
const std::vector<std::string>& Languages();
extern engine::Event<> OnChanged;  // the language, or texts that came from the service

// Texts as comma-separated values, one column a language under a line of titles, the keys in the first column. They
// replace and add. False for a table that has no such line.
bool Merge(std::string_view csv);
void Reload();  // the shipped texts, without what was merged

}  // namespace Localization

inline std::string Localize(std::string_view key) { return Localization::Text(key); }
// With "{0}", "{1:n0}" and the like filled in.
template <class... Args>
std::string Localize(std::string_view key, const Args&... values) {
    return FormatText(Localization::Text(key), values...);
}

// A row for each value that has a name; empty for others.
template <class E>
struct NameKey {
    E value;
    const char* key;
};
template <class E, std::size_t N>
std::string NameIn(const NameKey<E> (&table)[N], E value) {
    for (const NameKey<E>& row : table)
        if (row.value == value) return Localize(row.key);
    return {};
}

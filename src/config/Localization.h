#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Text.h"

// The texts that players read, in the chosen language. Each has a key, such as "k_NAV_HOME".
namespace Localization {

std::string Text(std::string_view key);  // returns the key itself and logs an error if there is no text
bool Has(std::string_view key);

const std::string& CurrentLanguage();  // such as "English"
bool SetLanguage(std::string_view name);
const std::vector<std::string>& Languages();
extern engine::Event<> OnChanged;  // the language has changed, or new texts have arrived from the service

// Adds texts from a CSV table and replaces existing ones. The first line names the languages, and the first column has
// the keys. Returns false if the first line is missing.
bool Merge(std::string_view csv);
void Reload();  // restores the shipped texts, without merged ones

}  // namespace Localization

inline std::string Localize(std::string_view key) { return Localization::Text(key); }
template <class... Args>
std::string Localize(std::string_view key, const Args&... values) {
    return FormatText(Localization::Text(key), values...);
}

// One row of a table that gives enumeration values a localised name. Values without a row have an empty name.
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

/*
 * Builds the tables that translate between an enumeration's values and names. Begin opens a list
 * on this thread's stack, each EnumCounter constructed afterwards appends its value to the top
 * list, and End pairs these values in order with the names cut from the macro's argument text.
 */
#include "engine/base/Enum.h"

#include <algorithm>
#include <charconv>

namespace engine {
namespace {

// A stack, because making one enumeration's table may ask for another's.
thread_local std::vector<std::vector<long long>> recording;

std::string_view WithoutBlanks(std::string_view text) {
    // For a text of blanks only, `from` is the length and the count wraps around or is 0, so
    // substr returns an empty view.
    constexpr const char* blanks = " \t\r\n";
    const std::size_t from = std::min(text.find_first_not_of(blanks), text.size());
    return text.substr(from, text.find_last_not_of(blanks) + 1 - from);
}

}  // namespace

EnumTable::EnumTable(std::vector<Member> members) : members_(std::move(members)) {
    for (std::size_t i = 0; i < members_.size(); ++i) {
        // Emplace keeps an existing entry, so of several members with one value the first is
        // found.
        byValue_.emplace(members_[i].value, i);
        byName_.emplace(members_[i].name, i);
    }
}

const EnumTable::Member* EnumTable::Find(int value) const {
    auto at = byValue_.find(value);
    return at == byValue_.end() ? nullptr : &members_[at->second];
}

const EnumTable::Member* EnumTable::Find(std::string_view name) const {
    auto at = byName_.find(WithoutBlanks(name));
    return at == byName_.end() ? nullptr : &members_[at->second];
}

// Counts as C++ does: after NONE = -1, the next member gets 0.
EnumCounter::EnumCounter() : EnumCounter(recording.back().empty() ? 0 : recording.back().back() + 1) {}
EnumCounter::EnumCounter(long long value) : value_(value) { recording.back().push_back(value); }

void EnumCounter::Begin() { recording.emplace_back(); }

EnumTable EnumCounter::End(std::string_view names) {
    std::vector<EnumTable::Member> members;
    std::size_t at = 0;
    for (long long value : recording.back()) {
        while (at < names.size() && !isalpha(names[at]) && names[at] != '_') ++at;
        std::size_t end = at;
        while (end < names.size() && (isalnum(names[end]) || names[end] == '_')) ++end;
        std::string name(names.substr(at, end - at));
        // NULL_ becomes "NULL", while a lone underscore stays.
        if (name.size() > 1 && name.back() == '_') name.pop_back();
        members.push_back({std::move(name), int(value)});
        int depth = 0;
        // Commas inside parentheses belong to a member's initialiser and don't end it.
        for (at = end; at < names.size() && (names[at] != ',' || depth > 0); ++at)
            depth += (names[at] == '(') - (names[at] == ')');
    }
    recording.pop_back();
    return EnumTable(std::move(members));
}

bool ParseEnumNumber(std::string_view text, int& number) {
    text = WithoutBlanks(text);
    if (!text.empty() && text.front() == '+') text.remove_prefix(1);
    // `number` may change even if the result is false: "12a" stores 12.
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && !text.empty();
}

}  // namespace engine

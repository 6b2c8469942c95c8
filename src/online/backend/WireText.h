#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class Json;
}

// Texts in the forms that the service agrees on.
std::string WireJson(const engine::Json& value);  // compact; signs outside 32 to 126 as "\u00e4"
// An identifier as 32 lower-case digits. Read bare, with hyphens, in braces or parentheses, or as numbers in braces;
// empty when it is none.
std::string GuidDigits(std::string_view text);
std::string NewGuidDigits();
std::string GuidWithHyphens(std::string_view text);  // 36 signs; empty when it is none
std::string IdAttribute(std::string_view mode);      // of a profile, that holds the id of this mode: "fbid" for "fb"
bool IsWireDate(const engine::Json& date);           // also one that isn't there
std::int64_t WireSeconds(const engine::Json& date);  // since 1970, of a date or a count of milliseconds
// A condition of a search: "level>=5", "name=Ana". The value may begin with > < >= <= = or ~= (contains).
std::string QueryText(const std::string& name, const std::string& value);

#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/JsonForward.h"

// JSON in which characters outside 32 to 126 are escapes such as "\u00e4".
std::string WireJson(const engine::Json& value);
// A GUID in any usual form as 32 lower-case digits, or an empty text if `text` is none.
std::string GuidDigits(std::string_view text);
std::string NewGuidDigits();
std::string GuidWithHyphens(std::string_view text);  // 36 characters; empty if `text` is no GUID
// The attribute of a profile that holds the id for this kind of login: "fbid" for "fb".
std::string IdAttribute(std::string_view mode);
bool IsWireDate(const engine::Json& date);           // true for a readable date, and also if there is none
std::int64_t WireSeconds(const engine::Json& date);  // seconds since 1970, from a date or from milliseconds
// A condition of a search: "level>=5", "name=Ana". The value may begin with > < >= <= = or ~= (contains).
std::string QueryText(const std::string& name, const std::string& value);

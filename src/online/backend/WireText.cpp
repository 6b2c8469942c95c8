/*
 * Converts between the game's values and the text forms used with the service: JSON, GUIDs, dates,
 * search conditions and login attributes. The functions share no changing state and can be called
 * in any order. GuidDigits does the checking for GUIDs: NewGuidDigits and GuidWithHyphens pass
 * their text through it, and an empty result stands for unreadable input.
 */
#include "online/backend/WireText.h"

#include <map>

#include "engine/base/Dates.h"
#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

std::string WireJson(const Json& value) {
    std::string plain = value.Print(), wire;
    std::size_t at = 0;
    while (at < plain.size()) {
        std::size_t start = at;
        while (at < plain.size() && plain[at] >= 32 && plain[at] <= 126) ++at;
        wire.append(plain, start, at - start);
        start = at;
        while (at < plain.size() && (plain[at] < 32 || plain[at] > 126)) ++at;
        // A character of several bytes has only bytes above 127, so it lies in one run as a whole
        // and Decode gets complete characters.
        for (char32_t sign : Utf8::Decode(std::string_view(plain).substr(start, at - start))) {
            // A JSON escape holds 16 bits, so a larger character needs two. U+1F600 leaves 0xf600
            // after the subtraction and is written as d83d and de00.
            if (sign > 0xffff) {
                wire += fmt::format("\\u{:04x}", 0xd800 + ((sign - 0x10000) >> 10));
                sign = 0xdc00 + ((sign - 0x10000) & 0x3ff);
            }
            wire += fmt::format("\\u{:04x}", std::uint32_t(sign));
        }
    }
    return wire;
}

// The digits of a GUID written as "{0x1a2b3c4d,0x5e6f,0x7081,{0x92,0xa3,...}}". Each number may lack leading zeros.
static std::string DigitsOfNumbers(std::string_view text) {
    std::string digits;
    for (const std::string& part : Split(text, ',')) {
        // The first number fills 8 digits, the next two 4 each and the others 2 each. "0x7" in
        // third place becomes "0007".
        const std::size_t width = digits.empty() ? 8 : digits.size() < 16 ? 4 : 2, start = part.find("0x");
        const std::string number = start == part.npos ? "" : part.substr(start + 2, part.find('}') - start - 2);
        if (number.empty() || number.size() > width) return "";
        digits += std::string(width - number.size(), '0') + number;
    }
    return digits;
}

std::string GuidDigits(std::string_view text) {
    // The joined digits run through this function again, which checks their count and characters.
    // An empty text from a bad number stays empty.
    if (text.starts_with("{0x")) return GuidDigits(DigitsOfNumbers(text));
    if (text.size() > 2 && ((text.front() == '{' && text.back() == '}') || (text.front() == '(' && text.back() == ')')))
        text = text.substr(1, text.size() - 2);
    std::string digits;
    bool grouped = text.size() == 36;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (grouped && (i == 8 || i == 13 || i == 18 || i == 23)) {
            if (text[i] != '-') return "";
        } else if (std::isxdigit(static_cast<unsigned char>(text[i]))) {
            digits += char(std::tolower(static_cast<unsigned char>(text[i])));
        } else {
            return "";
        }
    }
    return digits.size() == 32 ? digits : "";
}

std::string NewGuidDigits() { return GuidDigits(engine::NewGuid()); }
std::string GuidWithHyphens(std::string_view text) {
    std::string guid = GuidDigits(text);
    // The places count the hyphens already inserted, so they must stay in ascending order.
    for (std::size_t at : {8, 13, 18, 23})
        if (!guid.empty()) guid.insert(at, "-");
    return guid;
}

// True for an empty text, too, which is how IsWireDate accepts a missing date.
static bool IsWhole(const std::string& text) { return text.find_first_not_of("0123456789") == text.npos; }
bool IsWireDate(const Json& date) {
    const std::string text = date.Text();
    return IsWhole(text) || DateTime::Parse(text);
}
std::int64_t WireSeconds(const Json& date) {
    std::string text = date.Text();
    // Digits alone are milliseconds. The division drops the rest, so "1999" gives 1.
    if (IsWhole(text)) return ParseLong(text) / 1000;
    auto parsed = DateTime::Parse(text);
    return parsed && parsed->Year() > 1 ? parsed->UnixSeconds() : 0;  // the year 1 means "no date"
}

std::string QueryText(const std::string& name, const std::string& value) {
    // ">" and "<" also cover ">=" and "<=". The value ">=5" for "level" gives "level>=5", and "5"
    // gives "level=5".
    for (const char* comparison : {">", "<", "=", "~="})
        if (value.starts_with(comparison)) return name + value;
    return name + "=" + value;
}

std::string IdAttribute(std::string_view mode) {
    static const std::map<std::string_view, std::string_view> attributes{
        {"fb", "fbid"},          {"facebook", "fbid"},       {"g+", "googleid"},      {"google", "googleid"},
        {"google+", "googleid"}, {"googleplus", "googleid"}, {"tw", "twitterid"},     {"twitter", "twitterid"},
        {"email", "email"},      {"emailid", "email"},       {"username", "username"}};
    // The spelling must match exactly, in lower case. Any other mode falls back to the device's
    // id.
    auto found = attributes.find(mode);
    return std::string(found == attributes.end() ? "deviceid" : found->second);
}

/*
 * Escapes and unescapes text for addresses and web forms, builds POST requests and looks up reply
 * headers. It works byte by byte, so a letter of several UTF-8 bytes becomes several escapes.
 * Splitting a form comes before unescaping, which lets names and values contain "&" and "=".
 */
#include "engine/base/Text.h"
#include "engine/net/Http.h"

namespace engine {
namespace {

constexpr std::string_view Unreserved = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";

int HexValue(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    // Setting this bit turns "A" to "F" into "a" to "f", and no other character ends up in that
    // range.
    c = char(c | 0x20);
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}
bool IsEscape(std::string_view text, std::size_t at) {
    return at + 2 < text.size() && text[at] == '%' && HexValue(text[at + 1]) >= 0 && HexValue(text[at + 2]) >= 0;
}
void AppendEscaped(std::string& out, char c) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    // Without the cast, a byte above 127 could be negative and give a wrong index. "é" is C3 A9 in
    // UTF-8 and becomes "%C3%A9".
    auto byte = static_cast<unsigned char>(c);
    out += {'%', digits[byte >> 4], digits[byte & 15]};
}
std::string EscapeFor(std::string_view text, std::string_view allowed, bool blankAsPlus = false) {
    std::string out;
    out.reserve(text.size() + 8);
    for (char c : text) {
        if (c == ' ' && blankAsPlus) out += '+';
        else if (allowed.find(c) != allowed.npos) out += c;
        else AppendEscaped(out, c);
    }
    return out;
}

}  // namespace

bool Http::IsOnThisMachine(std::string_view url) {
    std::string_view host = url.substr(std::min(url.find("//"), url.size()));
    host = host.substr(0, host.find_first_of("/:?#", 2));
    return host == "//localhost" || host.starts_with("//127.");
}

std::string Http::EscapePart(std::string_view text) { return EscapeFor(text, Unreserved); }

std::string Http::EscapeAddress(std::string_view text) {
    constexpr std::string_view reserved = ":/?#[]@!$&'()*+,;=";
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        // A "%" stays only if two hex digits follow, so "a%20b c%" becomes "a%20b%20c%25".
        // Escaping the result again changes nothing.
        if (Unreserved.find(c) != Unreserved.npos || reserved.find(c) != reserved.npos || IsEscape(text, i)) out += c;
        else AppendEscaped(out, c);
    }
    return out;
}

std::string Http::Unescape(std::string_view text, bool plusIsBlank) {
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // The result isn't read again: "%2541" gives "%41", not "A". An incomplete escape such as
        // "%4" stays as it is, and "%2B" gives a plus even if `plusIsBlank` is set.
        if (IsEscape(text, i)) out += char(HexValue(text[i + 1]) * 16 + HexValue(text[i + 2])), i += 2;
        else out += text[i] == '+' && plusIsBlank ? ' ' : text[i];
    }
    return out;
}

std::string Http::EncodeForm(const HttpFields& fields) {
    std::string out;
    for (auto& [name, value] : fields) {
        if (!out.empty()) out += '&';
        out += EscapeFor(name, Unreserved, true) + '=' + EscapeFor(value, Unreserved, true);
    }
    return out;
}

HttpFields Http::DecodeForm(std::string_view text) {
    HttpFields fields;
    while (!text.empty()) {
        std::string_view field = text.substr(0, text.find('&'));
        // This must come before the `continue` below, or an empty field would loop forever.
        // "a=1&&b" gives a with "1" and b with an empty value. The last field has no "&" behind
        // it, hence the `min`.
        text.remove_prefix(std::min(text.size(), field.size() + 1));
        std::size_t equals = field.find('=');
        if (field.empty()) continue;
        fields.emplace_back(Unescape(field.substr(0, equals), true),
                            equals == field.npos ? "" : Unescape(field.substr(equals + 1), true));
    }
    return fields;
}

HttpRequest HttpRequest::PostForm(std::string url, const HttpFields& fields) {
    return {Method::Post,
            std::move(url),
            {{"Content-Type", "application/x-www-form-urlencoded"}},
            Http::EncodeForm(fields)};
}
HttpRequest HttpRequest::PostJson(std::string url, std::string json, double deadline) {
    return {Method::Post, std::move(url), {{"Content-Type", "application/json"}}, std::move(json), deadline};
}

// Returns the first match if a name occurs several times. The view points into `headers`, so it
// must not outlive the reply.
std::string_view HttpReply::Header(std::string_view name) const {
    for (auto& [key, value] : headers)
        if (EqualsIgnoreCase(key, name)) return value;
    return {};
}

}  // namespace engine

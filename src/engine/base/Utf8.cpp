#include "engine/base/Text.h"

namespace engine::Utf8 {
namespace {

constexpr char32_t broken = 0xFFFD;

// Removes one character from the start of the text and returns it, or U+FFFD for a broken byte.
char32_t Next(std::string_view& text) {
    auto byte = [&](std::size_t i) { return i < text.size() ? unsigned(static_cast<unsigned char>(text[i])) : 0u; };
    unsigned first = byte(0);
    std::size_t size = first < 0x80 ? 1 : first >= 0xF0 && first < 0xF5 ? 4 : first >= 0xE0 && first < 0xF0 ? 3 : 2;
    char32_t value = size == 1 ? first : first & (0x7Fu >> size);
    bool good = first < 0x80 || (first >= 0xC2 && first < 0xF5);
    for (std::size_t i = 1; good && i < size; ++i) {
        good = (byte(i) & 0xC0) == 0x80;
        value = value << 6 | (byte(i) & 0x3F);
    }
    constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
    good = good && value >= least[size] && value <= 0x10FFFF && !(value >= 0xD800 && value < 0xE000);
    text.remove_prefix(good ? size : 1);
    return good ? value : broken;
}

std::size_t OffsetOf(std::string_view text, std::size_t character) {
    for (std::size_t i = 0; i < text.size(); ++i)
        if ((text[i] & 0xC0) != 0x80 && character-- == 0) return i;
    return text.size();
}

}  // namespace

std::u32string Decode(std::string_view text) {
    std::u32string characters;
    characters.reserve(text.size());
    while (!text.empty()) characters += Next(text);
    return characters;
}

std::string Encode(char32_t c) {
    auto tail = [&](int shift) { return char(0x80 | (c >> shift & 0x3F)); };
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = broken;
    if (c < 0x80) return {char(c)};
    if (c < 0x800) return {char(0xC0 | c >> 6), tail(0)};
    if (c < 0x10000) return {char(0xE0 | c >> 12), tail(6), tail(0)};
    return {char(0xF0 | c >> 18), tail(12), tail(6), tail(0)};
}

std::string Encode(std::u32string_view text) {
    std::string bytes;
    for (char32_t c : text) bytes += Encode(c);
    return bytes;
}

std::size_t Length(std::string_view text) {
    std::size_t count = 0;
    for (char c : text) count += (c & 0xC0) != 0x80;
    return count;
}

std::string Cut(std::string_view text, std::size_t start, std::size_t count) {
    text.remove_prefix(OffsetOf(text, start));
    return std::string(text.substr(0, OffsetOf(text, count)));
}

std::string_view WithoutMark(std::string_view text) { return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text; }

bool IsValid(std::string_view text) {
    while (!text.empty()) {
        std::size_t before = text.size();
        if (Next(text) == broken && before - text.size() == 1) return false;
    }
    return true;
}

}  // namespace engine::Utf8

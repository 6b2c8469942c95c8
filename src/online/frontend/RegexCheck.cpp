#include "online/frontend/RegexCheck.h"

#include <hb.h>

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/resources/Resources.h"

namespace {

using Type = RegexPatternType;

bool IsLetterOrDigit(char32_t sign) {
    if (sign > 0xffff) return false;
    hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), sign);
    return kind == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER ||
           (kind >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER &&
            kind <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER);
}
bool IsPlain(char32_t sign) {
    return (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z') || (sign >= '0' && sign <= '9');
}
bool OneOf(char32_t sign, std::string_view signs) { return sign < 128 && signs.find(char(sign)) != signs.npos; }

bool IsOfMost(char32_t sign) {
    bool isBlank = sign == 0x85 || sign == 0xa0 || sign == 0x1680;
    return sign >= '0' && sign <= 0x1f6f && !isBlank && !OneOf(sign, "=|?/\\");
}

bool Keeps(Type type, char32_t sign) {
    constexpr std::string_view chat = " !_@*.,()%#$&'+-?:";
    switch (type) {
        case Type::None:
            return true;
        case Type::pattern_alphabet_numbers:
            return IsPlain(sign);
        case Type::patter_numbers:
            return sign >= '0' && sign <= '9';
        case Type::pattern_alphabet_numbers_spaces_somespecials:
            return IsPlain(sign) || OneOf(sign, " !_@*$");
        case Type::pattern_allow_most:
            return IsOfMost(sign);
        case Type::pattern_multi_language:
            return IsLetterOrDigit(sign) || sign == '_';
        case Type::pattern_multi_language_and_spaces:
            return IsLetterOrDigit(sign) || OneOf(sign, "_| ()");
        case Type::pattern_multi_language_and_spaces_no_underscores:
            return IsLetterOrDigit(sign) || OneOf(sign, "| ()");
        case Type::pattern_multi_language_no_underscores:
            return IsLetterOrDigit(sign) || OneOf(sign, "|()");
        case Type::pattern_alphabet_numbers_some_specials_only_for_chat:
            return IsPlain(sign) || OneOf(sign, chat);
        case Type::pattern_multi_language_numbers_some_specials_only_for_chat:
            return IsLetterOrDigit(sign) || OneOf(sign, chat);
        case Type::pattern_alphabet_numbers_spaces:
            return IsPlain(sign) || OneOf(sign, " !");
        default:
            return IsPlain(sign) || sign == '_';
    }
}

}  // namespace

std::string RegexCheck::ValidateInput(std::string_view input, RegexPatternType type) {
    if (type == Type::None) return std::string(input);
    std::u32string kept;
    for (char32_t sign : Utf8::Decode(input))
        if (Keeps(type, sign)) kept += sign;
    return Utf8::Encode(kept);
}
bool RegexCheck::IsInputValidForPattern(std::string_view input, RegexPatternType type) {
    return !input.empty() && ValidateInput(input, type == Type::None ? Type::pattern_multi_language : type) == input;
}
int RegexCheck::Length(std::string_view text) {
    int length = 0;
    for (char32_t sign : Utf8::Decode(text)) length += sign > 0xffff ? 2 : 1;
    return length;
}
bool RegexCheck::IsUserNameInValid(std::string_view name, int minimum, int maximum) {
    return name.empty() || Length(name) < minimum || Length(name) > maximum;
}

static const std::vector<std::string>& BadWords() {
    static const std::vector<std::string> words =
        engine::SplitAny(Resources::Text("03_UI_Assets/Configs/BadWords"), "\r\n");
    return words;
}

// Finds web addresses such as "www.example.com/gold". In the word list, their endings begin with ".".
static bool IsAddress(const std::string& word) {
    auto isPart = [&](std::size_t at) { return at < word.size() && IsPlain(char32_t(word[at])); };
    return std::ranges::any_of(BadWords(), [&](const std::string& ending) {
        if (!ending.starts_with('.')) return false;
        std::size_t at = word.find(ending);
        while (at != word.npos && (at == 0 || !isPart(at - 1) || isPart(at + ending.size())))
            at = word.find(ending, at + 1);
        return at != word.npos;
    });
}
static void HideAddresses(std::string& text) {
    for (std::size_t from = 0, to = 0; from < text.size(); from = to + 1) {
        to = std::min(text.find(' ', from), text.size());
        if (IsAddress(ToLower(text.substr(from, to - from)))) text.replace(from, to - from, to - from, '*');
    }
}

// A bad word that ends with "*" in the list is also found inside longer words. Others must stand alone.
std::string RegexCheck::HideBadWords(std::string_view text) {
    constexpr std::string_view Signs = "013457$@!", Letters = "oieastsai";
    // The text between two blanks; signs such as "3" and "$" become the letters that they look like.
    std::string plain = " ";
    for (char sign : ToLower(text)) {
        std::size_t at = Signs.find(sign);
        if (at != Signs.npos) sign = Letters[at];
        plain += (sign >= 'a' && sign <= 'z') || (sign & 0x80) ? sign : ' ';
    }
    plain += ' ';
    std::string hidden(text);
    HideAddresses(hidden);
    for (const std::string& word : BadWords()) {
        if (word.empty()) continue;
        bool isAnywhere = word.back() == '*';
        std::string wanted = isAnywhere ? word.substr(0, word.size() - 1) : " " + word + " ";
        std::size_t first = isAnywhere ? 1 : 0, length = wanted.size() - (isAnywhere ? 0 : 2);
        for (std::size_t at = plain.find(wanted); at != plain.npos; at = plain.find(wanted, at + 1))
            hidden.replace(at - first, length, length, '*');
    }
    return hidden;
}
bool RegexCheck::HasBadWord(std::string_view text) { return HideBadWords(text) != text; }
bool RegexCheck::IsBotUserName(std::string_view name) { return ToLower(name.substr(0, 4)) == "bot_"; }

#pragma once
#include <string>
#include <string_view>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

// Which characters an input field accepts.
ENUM(RegexPatternType, None, pattern_alphabet_numbers, patter_numbers, pattern_alphabet_numbers_some_specials,
     pattern_alphabet_numbers_spaces_somespecials, pattern_alphabet_numbers_Few_specials_only, pattern_allow_most,
     pattern_multi_language, pattern_multi_language_and_spaces, pattern_multi_language_and_spaces_no_underscores,
     pattern_multi_language_no_underscores, pattern_alphabet_numbers_some_specials_only_for_chat,
     pattern_multi_language_numbers_some_specials_only_for_chat, pattern_alphabet_numbers_spaces)

// Checks texts for the service and for other players. In lengths, characters above U+FFFF, such as an emoji, count
// twice.
struct RegexCheck {
    static std::string ValidateInput(std::string_view input, RegexPatternType type);
    static bool IsInputValidForPattern(std::string_view input, RegexPatternType type);  // false for an empty text
    static bool IsUserNameInValid(std::string_view name, int minimum, int maximum);
    static bool IsBotUserName(std::string_view name);  // "Bot_...", in upper or lower case
    static bool HasBadWord(std::string_view text);     // a word from the list of bad words, or a web address
    static std::string HideBadWords(std::string_view text);
    static int Length(std::string_view text);
};

struct AsyncSetting {
    int minimumCharacters = 0, maximumCharacters = 0;
    RegexPatternType patternType = RegexPatternType::None;
    FIELDS(minimumCharacters, maximumCharacters, patternType)

    std::string PatternValidate(std::string_view input) const { return RegexCheck::ValidateInput(input, patternType); }
    bool IsExceededMaxChar(std::string_view input) const { return RegexCheck::Length(input) > maximumCharacters; }
    bool IsLessthanMinChar(std::string_view input) const { return RegexCheck::Length(input) < minimumCharacters; }
    bool IsInCharacterLimit(std::string_view input) const {
        return !IsExceededMaxChar(input) && !IsLessthanMinChar(input);
    }
};

struct AsyncLoginSettings {
    AsyncSetting loginsetting{3, 20, RegexPatternType::pattern_alphabet_numbers_some_specials};
    // A social account that is linked to another profile makes the game offer that profile.
    bool IsSyncSocialProfile = true;

    bool IsValidUserName(std::string_view name) const {
        // The chat uses this mark to tell a player's devices apart.
        bool looksLikeAnother = name.find("_alias_") != name.npos;
        return loginsetting.IsInCharacterLimit(name) && !RegexCheck::IsBotUserName(name) && !looksLikeAnother;
    }
};

struct AsyncClanCreatsettings {
    AsyncSetting clanName{3, 20, RegexPatternType::pattern_multi_language_and_spaces};
    AsyncSetting clanTag{2, 5, RegexPatternType::pattern_alphabet_numbers};
    AsyncSetting clanDescription{0, 100, RegexPatternType::pattern_multi_language_numbers_some_specials_only_for_chat};
};

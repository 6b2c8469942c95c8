#pragma once
#include <string>
#include <string_view>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

// Which signs a field keeps of what a player types; all others are taken out.
ENUM(RegexPatternType, None, pattern_alphabet_numbers, patter_numbers, pattern_alphabet_numbers_some_specials,
     pattern_alphabet_numbers_spaces_somespecials, pattern_alphabet_numbers_Few_specials_only, pattern_allow_most,
     pattern_multi_language, pattern_multi_language_and_spaces, pattern_multi_language_and_spaces_no_underscores,
     pattern_multi_language_no_underscores, pattern_alphabet_numbers_some_specials_only_for_chat,
     pattern_multi_language_numbers_some_specials_only_for_chat, pattern_alphabet_numbers_spaces)

// Texts that go to the service and to other players. Lengths count as the service does: a sign beyond the basic ones,
// such as an emoji, counts twice.
struct RegexCheck {
    static std::string ValidateInput(std::string_view input, RegexPatternType type);
    static bool IsInputValidForPattern(std::string_view input, RegexPatternType type);  // false for an empty one
    static bool IsUserNameInValid(std::string_view name, int minimum, int maximum);
    static bool IsBotUserName(std::string_view name);        // "Bot_...", in any case of letters
    static bool HasBadWord(std::string_view text);           // of the content's list, or a web address
    static std::string HideBadWords(std::string_view text);  // stars in their place
    static int Length(std::string_view text);
};

// The rule of one input field.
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
    bool IsSyncSocialProfile = true;  // offers the other profile that a social account belongs to

    bool IsValidUserName(std::string_view name) const {
        bool looksLikeAnother = name.find("_alias_") != name.npos;  // the chat tells a player's devices apart by that
        return loginsetting.IsInCharacterLimit(name) && !RegexCheck::IsBotUserName(name) && !looksLikeAnother;
    }
};

// What an alliance's founder may type.
struct AsyncClanCreatsettings {
    AsyncSetting clanName{3, 20, RegexPatternType::pattern_multi_language_and_spaces};
    AsyncSetting clanTag{2, 5, RegexPatternType::pattern_alphabet_numbers};
    AsyncSetting clanDescription{0, 100, RegexPatternType::pattern_multi_language_numbers_some_specials_only_for_chat};
};

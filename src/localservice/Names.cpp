#include "localservice/Names.h"

#include <hb.h>

#include <algorithm>

#include "engine/base/Text.h"
#include "localservice/ServiceRoutes.h"
#include "online/frontend/RegexCheck.h"

namespace localservice {

std::string NewName(Random& chance) {
    static const Json plans = OwnContent("alliances");
    const Json &first = plans["first"], &nick = plans["nick"];
    std::string given = first[std::size_t(chance.Range(0, int(first.Size())))].Text();
    std::string called = nick[std::size_t(chance.Range(0, int(nick.Size())))].Text();
    switch (chance.Range(0, 4)) {
        case 0:
            return given + fmt::format(" {:02}", chance.Range(1, 100));
        case 1:
            return called;
        case 2:
            return called + fmt::format(" {}", chance.Range(2, 10));
        default:
            return given + " " + called.substr(0, 1) + ".";
    }
}

std::string CoreOf(std::string name) {
    auto isSuffix = [](char last) { return last == '.' || (last >= '0' && last <= '9'); };
    for (std::size_t end; !name.empty() && isSuffix(name.back()) && (end = name.rfind(' ')) != name.npos;)
        name.resize(end);
    return ToLower(name);
}

bool CanBeUserName(std::string_view name) {
    constexpr std::size_t GuestsLength = 36;
    auto isGuests = [](char c) {
        return std::string_view("0123456789abcdef_+:<>.(){}[]").find(c) != std::string_view::npos;
    };
    if (name.size() == GuestsLength && std::ranges::all_of(name, isGuests)) return true;
    const AsyncLoginSettings rule;
    return rule.IsValidUserName(name) && rule.loginsetting.PatternValidate(name) == name;
}

// Replaces every kind of blank by one normal blank, and removes invisible characters.
std::string AsSeen(std::string_view name) {
    constexpr std::u32string_view Empty = U"\u034f\u115f\u1160\u2800\u3164\uffa0";  // characters without a picture
    std::u32string seen;
    for (char32_t sign : Utf8::Decode(name)) {
        const auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), sign);
        const bool isBlank = kind == HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR,
                   isHidden = kind == HB_UNICODE_GENERAL_CATEGORY_CONTROL ||
                              kind == HB_UNICODE_GENERAL_CATEGORY_FORMAT ||
                              kind == HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR ||
                              kind == HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR ||
                              (sign >= 0xfe00 && sign <= 0xfe0f) || Empty.find(sign) != Empty.npos;
        if (isHidden || (isBlank && (seen.empty() || seen.back() == U' '))) continue;
        seen += isBlank ? U' ' : sign;
    }
    return ToLower(Trim(Utf8::Encode(seen)));
}

}  // namespace localservice

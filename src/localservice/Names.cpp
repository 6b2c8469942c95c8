#include "localservice/Names.h"

#include <hb.h>

#include <algorithm>
#include <set>

#include "engine/base/Text.h"
#include "localservice/ServiceRoutes.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/ProfileText.h"

namespace localservice {

static std::string AnyName(Random& chance) {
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

std::string NewName(Random& chance, const std::function<bool(const std::string&)>& isTaken) {
    constexpr int WithoutNumber = 100, Most = 120;  // tries
    for (int tries = 1;; ++tries) {
        std::string name = AnyName(chance);
        if (tries > WithoutNumber) name += fmt::format(" {}", chance.Range(100, 1'000'000));
        if (tries == Most || !isTaken(name)) return name;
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

namespace {

// Each sign looks like the one at the same place in `Latin`. The last rows are Lisu, Armenian, quotes and hyphens.
constexpr std::u32string_view Twins =
    U"АВЕЅІЈКМНОРСТУХҮӀЬаԁеһіјӏорԛѕԝхсуүѵΑΒΕΖΗΙΚΜΝΟΡΤΥΧαγικνορυχωłøđħıŁØĐ"
    U"ꓐꓑꓓꓔꓖꓗꓙꓚꓜꓝꓟꓠꓡꓢꓣꓦꓧꓪꓫꓬꓮꓰꓲꓳꓴ"
    U"օոսհցյզՏՕՍԼ’‘ʼ′‐‑–−";
constexpr std::u32string_view Latin =
    U"ABESIJKMHOPCTYXYlbadehijlopqswxcyyvABEZHIKMNOPTYXayikvopuxwlodhiLOD"
    U"BPDTGKJCZFMNLSRVHWXYAEIOU"
    U"onuhgjqSOUL''''----";
static_assert(Twins.size() == Latin.size());

char32_t AsLatin(char32_t letter) {
    const std::size_t place = Twins.find(letter);
    return place == Twins.npos ? letter : Latin[place];
}

// Removes accents, which are easily overlooked.
char32_t BareLetter(char32_t sign) {
    hb_codepoint_t letter = sign, base, mark;
    while (hb_unicode_decompose(hb_unicode_funcs_get_default(), letter, &base, &mark)) letter = base;
    return letter;
}

// True for wide, bold, phonetic and other forms of Latin letters, and for Roman numerals.
bool IsOddForm(char32_t sign, hb_script_t alphabet, bool isLetter) {
    return alphabet == HB_SCRIPT_LATIN ? sign > 0x17f : isLetter && alphabet == HB_SCRIPT_COMMON && sign > 0xff;
}

// True for digits, signs and East Asian scripts, which may stand beside Latin letters in a name.
bool MixesWithLatin(hb_script_t alphabet) {
    constexpr hb_script_t all[] = {HB_SCRIPT_COMMON,   HB_SCRIPT_INHERITED, HB_SCRIPT_HAN,     HB_SCRIPT_HIRAGANA,
                                   HB_SCRIPT_KATAKANA, HB_SCRIPT_HANGUL,    HB_SCRIPT_BOPOMOFO};
    return std::ranges::count(all, alphabet) > 0;
}

std::u32string ReadableLetters(std::string_view name) {
    constexpr std::u32string_view Empty = U"\u115f\u1160\u2800\u3164\uffa0";  // invisible characters
    hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
    std::u32string seen;
    std::set<hb_script_t> alphabets;
    for (char32_t sign : Utf8::Decode(name)) {
        const auto kind = hb_unicode_general_category(unicode, sign);
        const bool isBlank = kind == HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR,
                   // Accents and signs that only change how others are drawn are easily overlooked, or invisible.
            isMark = kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
                     kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK,
                   breaksLine = kind == HB_UNICODE_GENERAL_CATEGORY_CONTROL ||
                                kind == HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR ||
                                kind == HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR,
                   isHidden = kind == HB_UNICODE_GENERAL_CATEGORY_FORMAT ||
                              kind == HB_UNICODE_GENERAL_CATEGORY_UNASSIGNED || Empty.find(sign) != Empty.npos;
        if (breaksLine) return {};
        if (isHidden || isMark || (isBlank && (seen.empty() || seen.back() == U' '))) continue;
        seen += isBlank ? U' ' : BareLetter(sign);
        const hb_script_t alphabet = hb_unicode_script(unicode, seen.back());
        const bool isLetter = kind == HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER ||
                              kind == HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER;
        if (IsOddForm(seen.back(), alphabet, isLetter)) return {};
        if (!MixesWithLatin(alphabet)) alphabets.insert(alphabet);
    }
    return alphabets.size() > 1 ? std::u32string() : seen;
}

}  // namespace

std::string ShownName(const Json& attribs, bool isBot) {
    if (isBot) return attribs["first_name"].Text();
    return profile::ShownName([&](std::string_view name) { return attribs[name].Text(); });
}

SeenName::SeenName(std::string_view name) {
    std::u32string seen = ReadableLetters(name);
    std::ranges::transform(seen, seen.begin(), AsLatin);
    letters_ = drawn_ = Trim(Utf8::Encode(seen));
    letters_ = ToLower(letters_);
    // The game shows many names in capitals. There, more letters look like Latin ones, and a zero looks like an O.
    std::u32string capitals = Utf8::Decode(ToUpper(Utf8::Encode(ReadableLetters(name))));
    std::ranges::transform(capitals, capitals.begin(), AsLatin);
    capitals_ = ToUpper(Trim(Utf8::Encode(capitals)));
    for (char& letter : capitals_) letter = letter == '0' ? 'O' : letter == '|' ? 'I' : letter;
    // In the game's fonts, a large i and a | look like a small L, and a zero looks like a large O.
    for (char& letter : drawn_) letter = letter == 'I' || letter == '|' ? 'l' : letter == '0' ? 'O' : letter;
}
bool SeenName::LooksLike(const SeenName& other) const {
    return IsReadable() && (letters_ == other.letters_ || drawn_ == other.drawn_ || capitals_ == other.capitals_);
}

}  // namespace localservice

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "engine/base/Text.h"

namespace engine {
namespace {

std::string Padded(const std::string& digits, int least) {
    return std::string(std::size_t(std::max(least - int(digits.size()), 0)), '0') + digits;
}

// A decimal number as its digits: 0.d1d2d3... times 10 to the power of `point`.
struct Digits {
    bool negative = false;
    std::string digits;  // without zeros at either end
    int point = 0;

    Digits(double value, int precision) : negative(std::signbit(value)) {
        char text[64] = {};
        auto end =
            std::to_chars(text, text + sizeof text - 1, std::abs(value), std::chars_format::scientific, precision - 1);
        std::string_view whole(text, std::size_t(end.ptr - text));
        std::size_t e = whole.find('e');
        for (char c : whole.substr(0, e))
            if (c != '.') digits += c;
        point = std::atoi(text + e + 1) + 1;
        Shorten();
    }
    explicit Digits(std::int64_t value) : negative(value < 0) {
        digits = std::to_string(value);
        if (negative) digits.erase(0, 1);
        point = int(digits.size());
        Shorten();
    }

    // Halves are rounded away from zero, as people do.
    void Round(int decimals) {
        int keep = point + decimals;
        if (keep >= int(digits.size())) return;
        bool up = keep >= 0 && digits[std::size_t(keep)] >= '5';
        digits.resize(std::size_t(std::max(keep, 0)));
        if (up) {
            int at = keep - 1;
            while (at >= 0 && digits[std::size_t(at)] == '9') digits[std::size_t(at--)] = '0';
            if (at >= 0) ++digits[std::size_t(at)];
            else digits.insert(0, "1"), ++point;
        }
        Shorten();
    }

    // The digits left of the point, at least `least`, and those right of it, from `least` to `most`.
    std::string Whole(int least) const {
        std::string text;
        for (int i = 0; i < point; ++i) text += i < int(digits.size()) ? digits[std::size_t(i)] : '0';
        return Padded(text, least);
    }
    std::string Fraction(int least) const {
        std::string text(std::size_t(std::max(-point, 0)), '0');
        if (digits.empty()) text.clear();
        for (int i = std::max(point, 0); i < int(digits.size()); ++i) text += digits[std::size_t(i)];
        while (int(text.size()) < least) text += '0';
        return text;
    }

private:
    void Shorten() {
        while (!digits.empty() && digits.back() == '0') digits.pop_back();
        std::size_t zeros = std::min(digits.find_first_not_of('0'), digits.size());
        digits.erase(0, zeros);
        point = digits.empty() ? 0 : point - int(zeros);
        if (digits.empty()) negative = false;
    }
};

std::string Grouped(const std::string& whole) {
    std::string text;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        if (i > 0 && (whole.size() - i) % 3 == 0) text += ',';
        text += whole[i];
    }
    return text;
}

std::string General(double value, int precision) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    Digits d(value, precision);
    std::string text = d.negative ? "-" : "";
    if (d.digits.empty()) return "0";
    if (d.point > precision || d.point < -3) {
        int power = d.point - 1;
        text += d.digits[0];
        if (d.digits.size() > 1) text += "." + d.digits.substr(1);
        return text + (power < 0 ? "E-" : "E+") + (std::abs(power) < 10 ? "0" : "") + std::to_string(std::abs(power));
    }
    std::string fraction = d.Fraction(0);
    return text + d.Whole(1) + (fraction.empty() ? "" : "." + fraction);
}

std::string Fixed(Digits d, int decimals, bool grouped) {
    d.Round(decimals);
    std::string whole = d.Whole(1), fraction = d.Fraction(decimals);
    return (d.negative ? "-" : "") + (grouped ? Grouped(whole) : whole) + (decimals > 0 ? "." + fraction : "");
}

// "0" is a digit that always stands, "#" one that stands where there is one; "," groups, "%" shows hundredths.
std::string Pattern(Digits d, std::string_view pattern) {
    std::size_t first = pattern.find_first_of("0#."), last = pattern.find_last_of("0#.");
    if (first == pattern.npos) return std::string(pattern);
    std::string_view digits = pattern.substr(first, last - first + 1);
    if (pattern.find('%') != pattern.npos) d.point += d.digits.empty() ? 0 : 2;
    std::size_t point = std::min(digits.find('.'), digits.size());
    int wholeLeast = 0, fractionLeast = 0, fractionMost = 0;
    for (std::size_t i = 0, seen = 0; i < digits.size(); ++i) {
        if (i < point) wholeLeast += digits[i] == '0' || (digits[i] == '#' && wholeLeast > 0);
        else if (digits[i] != '.') ++seen, ++fractionMost, fractionLeast = digits[i] == '0' ? int(seen) : fractionLeast;
    }
    d.Round(fractionMost);
    std::string whole = d.Whole(wholeLeast), fraction = d.Fraction(fractionLeast);
    if (digits.find(',') < point) whole = Grouped(whole);
    return (d.negative ? "-" : "") + std::string(pattern.substr(0, first)) + whole +
           (fraction.empty() ? "" : "." + fraction) + std::string(pattern.substr(last + 1));
}

std::string Hexadecimal(std::int64_t value, int least, bool upper) {
    std::string text =
        fmt::format("{:x}", value < 0 && value >= INT32_MIN ? std::uint32_t(value) : std::uint64_t(value));
    text = Padded(text, least);
    return upper ? ToUpper(text) : text;
}

}  // namespace

std::string NumberText(float value) { return General(value, 7); }
std::string NumberText(double value) { return General(value, 15); }

std::string TextArgument::Show(std::string_view format) const {
    if (kind_ == Kind::Text) return std::string(text_);
    bool whole = kind_ == Kind::Whole;
    int precision = kind_ == Kind::Float ? 7 : 15;
    if (format.empty() || (!whole && !std::isfinite(decimal_)))
        return whole ? std::to_string(whole_) : General(decimal_, precision);
    Digits digits = whole ? Digits(whole_) : Digits(decimal_, precision);
    int count = format.size() > 1 ? ParseInt(format.substr(1), -1) : -1;
    if (format.size() == 1 || (count >= 0 && count < 100)) switch (format[0]) {
            case 'n':
            case 'N':
                return Fixed(digits, count < 0 ? 2 : count, true);
            case 'f':
            case 'F':
                return Fixed(digits, count < 0 ? 2 : count, false);
            case 'd':
            case 'D':
                return (digits.negative ? "-" : "") + (digits.Round(0), digits.Whole(std::max(count, 1)));
            case 'p':
            case 'P':
                digits.point += digits.digits.empty() ? 0 : 2;
                return Fixed(digits, count < 0 ? 2 : count, true) + " %";
            case 'x':
            case 'X':
                return Hexadecimal(whole ? whole_ : std::int64_t(decimal_), count, format[0] == 'X');
            case 'g':
            case 'G':
            case 'r':
            case 'R':
                return whole ? std::to_string(whole_) : General(decimal_, count > 0 ? count : precision);
            default:
                break;
        }
    return Pattern(digits, format);
}

namespace {
// What stands between the braces: "0", "0,8", "0:n0".
std::optional<std::string> ShowPlaceholder(const std::string& inside, const std::vector<TextArgument>& values) {
    std::string place = inside.substr(0, inside.find(':'));
    std::size_t comma = place.find(',');
    int index = ParseInt(place.substr(0, comma), -1);
    if (index < 0 || index >= int(values.size())) return {};
    std::string shown = values[std::size_t(index)].Show(
        place.size() < inside.size() ? std::string_view(inside).substr(place.size() + 1) : std::string_view());
    int width = comma == place.npos ? 0 : ParseInt(place.substr(comma + 1));
    int missing = std::min(std::abs(width), 1000) - int(Utf8::Length(shown));
    std::string blanks(std::size_t(std::max(missing, 0)), ' ');
    return width > 0 ? blanks + shown : shown + blanks;
}
}  // namespace

std::string FormatList(std::string_view pattern, const std::vector<TextArgument>& values) {
    std::string text;
    for (std::size_t at = 0; at < pattern.size();) {
        char c = pattern[at];
        bool twice = at + 1 < pattern.size() && pattern[at + 1] == c;
        std::size_t end = c == '{' && !twice ? pattern.find('}', at) : pattern.npos;
        if (end == pattern.npos) {
            text += c;
            at += twice && (c == '{' || c == '}') ? 2 : 1;
            continue;
        }
        auto shown = ShowPlaceholder(std::string(pattern.substr(at + 1, end - at - 1)), values);
        text += shown ? std::string_view(*shown) : pattern.substr(at, end + 1 - at);
        at = end + 1;
    }
    return text;
}

}  // namespace engine

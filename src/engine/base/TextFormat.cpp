#include <fmt/args.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"

namespace engine {
namespace {

std::string General(double value, int precision) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    return value == 0 ? "0" : fmt::format("{:.{}G}", value, precision);
}

// "n0" separates thousands, "f0" doesn't. "00" and "D2" show at least two digits, "0.#" at most one after the point,
// and "0.0" exactly one. A whole number without a form is printed as "n0".
struct NumberForm {
    int whole = 1, least = 0, most = 0;  // digits before the point, then the fewest and the most after it
    bool parted = false;

    explicit NumberForm(std::string_view text) {
        char kind = ToLower(text.substr(0, 1))[0];
        int count = std::clamp(ParseInt(text.substr(1), kind == 'd' ? 1 : 2), 0, 30);
        if (kind == 'd') whole = count;
        else if (kind == 'n' || kind == 'f') parted = kind == 'n', least = most = count;
        else {
            std::size_t point = std::min(text.find('.'), text.size());
            whole = int(std::ranges::count(text.substr(0, point), '0'));
            std::string_view behind = text.substr(std::min(point + 1, text.size()));
            least = int(std::ranges::count(behind, '0')), most = int(behind.size());
        }
    }

    // Rounds halves away from zero. A tiny addition catches halves that the multiplication made slightly too small.
    std::string Print(double value) const {
        double scale = std::pow(10, most), shifted = std::abs(value) * scale;
        double rounded = std::floor(shifted + 0.5 + std::min(shifted * 2.3e-16, 1e-3)) / scale;
        std::string text = fmt::format("{:0{}.{}f}", rounded, whole + (most > 0 ? most + 1 : 0), most);
        for (int extra = most - least; extra > 0 && text.back() == '0'; --extra) text.pop_back();
        if (text.back() == '.') text.pop_back();
        std::size_t end = std::min(text.find('.'), text.size());
        for (std::size_t at = end; parted && at > 3;) text.insert(at -= 3, 1, ',');
        return value < 0 && rounded > 0 ? "-" + text : text;
    }
};

}  // namespace

std::string NumberText(float value) { return General(value, 7); }
std::string NumberText(double value) { return General(value, 15); }

std::string TextArgument::Show(std::string_view form) const {
    if (kind_ == Kind::Text) return std::string(text_);
    std::string plain =
        kind_ == Kind::Whole ? std::to_string(whole_) : General(decimal_, kind_ == Kind::Float ? 7 : 15);
    if (kind_ == Kind::Whole && form.empty()) form = "n0";
    bool isPlain = form.empty() || (kind_ != Kind::Whole && !std::isfinite(decimal_));
    return isPlain ? plain : NumberForm(form).Print(ParseDouble(plain));
}

}  // namespace engine

template <>
struct fmt::formatter<engine::TextArgument> {
    std::string_view form;
    constexpr auto parse(format_parse_context& context) {
        auto end = std::find(context.begin(), context.end(), '}');
        form = {context.begin(), std::size_t(end - context.begin())};
        return end;
    }
    auto format(const engine::TextArgument& value, format_context& context) const {
        return fmt::format_to(context.out(), "{}", value.Show(form));
    }
};

namespace engine {

std::string FormatList(std::string_view pattern, const std::vector<TextArgument>& values) {
    fmt::dynamic_format_arg_store<fmt::format_context> arguments;
    for (const TextArgument& value : values) arguments.push_back(std::cref(value));
    try {
        return fmt::vformat(pattern, arguments);
    } catch (const fmt::format_error&) {
        return std::string(pattern);
    }
}

}  // namespace engine

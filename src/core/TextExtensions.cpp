/*
 * Converts between text and values through the engine's parsers and formatters, adding the
 * fallback where a colour or a moment can't be read; no function keeps state.
 */
#include "core/TextExtensions.h"

#include <cmath>

#include "engine/base/Dates.h"
#include "engine/base/Text.h"

bool ToBool(std::string_view text) { return engine::EqualsIgnoreCase(Trim(text), "true"); }
int ToInt(std::string_view text) { return ParseInt(text); }
std::int64_t ToInt64(std::string_view text) { return ParseLong(text); }
float ToFloat(std::string_view text) { return ParseFloat(text); }

Color ToColor(std::string_view text) {
    Color color;
    return Color::Parse(Trim(text), color) ? color : Color::White;
}
std::string ToHex(const Color& color) {
    // Rounds first and clamps after, so a part outside 0 to 1 still fits two digits: 1.2 gives
    // 306, then 255, written as FF.
    auto byte = [](float part) { return int(std::clamp(std::nearbyint(part * 255), 0.0f, 255.0f)); };
    return FormatText("#{0:X2}{1:X2}{2:X2}{3:X2}", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
}

glm::vec3 ToVector(std::string_view text) {
    glm::vec3 v(0);
    std::vector<std::string> parts = Split(text, ' ');
    // Parts that are missing stay 0 and those after the third are ignored, so "1 2.5" gives (1,
    // 2.5, 0).
    for (std::size_t i = 0; i < 3 && i < parts.size(); ++i) v[glm::length_t(i)] = ToFloat(parts[i]);
    return v;
}
std::string GetString(const glm::vec3& v) { return NumberText(v.x) + " " + NumberText(v.y) + " " + NumberText(v.z); }

std::vector<std::string> GetComponents(std::string_view text, char splitBy) {
    return text.empty() ? std::vector<std::string>() : Split(text, splitBy);
}

std::string ToTime(double seconds) {
    TimeSpan time = TimeSpan::FromSeconds(seconds);
    // The hours are those within the day, so 90061 seconds give "01:01:01" here and "01:01:01:01"
    // with the day.
    std::string text = FormatText("{0:D2}:{1:D2}:{2:D2}", time.Hours(), time.Minutes(), time.Seconds());
    return time.Days() >= 1 ? FormatText("{0:D2}:", time.Days()) + text : text;
}

int SecondsPased(std::string_view time) {
    auto then = DateTime::Parse(time);
    // A moment in the future gives a negative number.
    return then ? int((DateTime::Now() - *then).TotalSeconds()) : 0;
}

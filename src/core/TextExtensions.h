#pragma once
#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"

// Texts as values, the way that tables and screens write them. What can't be read is 0, false or white.
bool ToBool(std::string_view text);
int ToInt(std::string_view text);
std::int64_t ToInt64(std::string_view text);
float ToFloat(std::string_view text);
Color ToColor(std::string_view text);       // "#FF0000" or "#FF0000FF"
std::string ToHex(const Color& color);      // "#FF0000FF"
glm::vec3 ToVector(std::string_view text);  // "1 2.5 0"
std::string GetString(const glm::vec3& v);
std::vector<std::string> GetComponents(std::string_view text, char splitBy);  // empty ones too; none for an empty text

std::string ToTime(double seconds);       // "01:02:03", with days before it when there are any
int SecondsPased(std::string_view time);  // from that moment until now, cut to whole seconds

// Drops what a list holds beyond that length.
template <class T>
void Trim(std::vector<T>& list, std::size_t length) {
    if (list.size() > length) list.erase(list.begin() + std::ptrdiff_t(length), list.end());
}

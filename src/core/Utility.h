#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "engine/base/Text.h"

// Small helpers that every part of the game calls.
class Utility {
public:
    // --- reading texts: the default for anything that is no such value
    static int ParseStrToInt(std::string_view value, int fallback) { return ParseInt(value, fallback); }
    static std::int64_t ParseStrToInt64(std::string_view value, std::int64_t fallback) {
        return ParseLong(value, fallback);
    }
    static float ParseStrToFloat(std::string_view value, float fallback) { return ParseFloat(value, fallback); }
    static double ParseStrToDouble(std::string_view value, double fallback) { return ParseDouble(value, fallback); }
    static bool ParseStrToBool(std::string_view value, bool fallback) { return ParseBool(value, fallback); }

    // A name, any number, or several of them between commas, which are combined.
    template <NamedEnum E>
    static E ParseEnum(E fallback, std::string_view value) {
        int number = 0;
        return ReadEnum(EnumTableOf(fallback), value, number) ? E(number) : fallback;
    }
    // A name in any case of letters.
    template <NamedEnum E>
    static E EnumValue(E fallback, std::string_view value) {
        int number = 0;
        return FindEnum(EnumTableOf(fallback), value, number) ? E(number) : fallback;
    }
    template <class E>
    static E ToEnum(int number) {
        return E(number);
    }

    // --- comparing
    static bool Equals(std::string_view a, std::string_view b);          // without case and white space around
    static bool Contains(std::string_view text, std::string_view part);  // likewise
    template <class T>
    static bool ValueIsInBetween(T value, T min, T max) {
        return min < value && value < max;
    }
    template <class T>
    static bool ValueIsInBetweenInclusive(T value, T min, T max) {
        return min <= value && value <= max;
    }
    static bool isDigits(std::string_view text);
    static bool isImageUploadedOnServer(std::string_view imageSource) {
        return imageSource.find("http") != imageSource.npos;
    }
    // -1, 0 or 1 for versions such as "1.20.3". What is no version counts as lower.
    static int CompareVersions(std::string_view a, std::string_view b);

    // --- time: "05:09"; whole hours are dropped
    static std::string getTimeMinAndSec(float seconds);
    static std::string getTimeMin(float seconds);
    static std::string getTimeSec(float seconds);

    // --- chance
    template <class T>
    static void ShuffleList(std::vector<T>& list) {  // each with any: the order that seeded runs rely on
        int count = int(list.size());
        for (int i = 0; i < count; ++i)
            std::swap(list[std::size_t(i)], list[std::size_t(Random::Game.Range(0, count))]);
    }
    template <class Range>
    static float ChooseRandomValBetwRange(const Range& range) {
        return range.x + (range.y - range.x) * Random::Game.Value();
    }

    // Between two places on the earth: in kilometres for 'K', nautical miles for 'N', else in miles.
    static double DistanceTo(double latitude1, double longitude1, double latitude2, double longitude2, char unit);

    // A shipped content file as it is, never the service's copy. Throws when it is missing.
    static std::string GetFileData(const std::string& path);

private:
    static bool ReadEnum(const engine::EnumTable& table, std::string_view text, int& number);
    static bool FindEnum(const engine::EnumTable& table, std::string_view text, int& number);
};

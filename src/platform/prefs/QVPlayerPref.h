#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/util/ObjectStream.h"

// Small values that belong to the game's services, in a file whose format is fixed.
class QVPlayerPref {
public:
    static constexpr const char* PREF_FILE_NAME = "QVPlayerPref.bin";

    static void CreateInstance();
    static void Reload();

    static void SetString(const std::string& key, const std::string& value) { PutValue(key, value); }
    static void SetInt(const std::string& key, int value) { PutValue(key, std::int32_t(value)); }
    static void SetBool(const std::string& key, bool value) { PutValue(key, value); }
    static void SetFloat(const std::string& key, float value) { PutValue(key, value); }
    static void SetLong(const std::string& key, std::int64_t value) { PutValue(key, value); }
    static void PutValue(const std::string& key, ObjectStream::Value value);  // ignores an empty key

    static bool HasKey(std::string_view key);
    static ObjectStream::Value GetValue(std::string_view key);
    // Also returns numbers as text.
    static std::string GetString(std::string_view key, const std::string& fallback = {});
    static int GetInt(std::string_view key, int fallback = 0);  // rounds decimals, halves to the even number
    static bool GetBool(std::string_view key, bool fallback = false);
    static float GetFloat(std::string_view key, float fallback = 0);  // only for values that were set as a float
    // Only for values that were set as a long.
    static std::int64_t GetLong(std::string_view key, std::int64_t fallback = 0);

    static void DeleteKey(std::string_view key);

private:
    static void Save();
};

#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/util/ObjectStream.h"

// What the game keeps of its services: which gifts were taken, which version of a file is here. They stand apart from
// the settings, in a file of a given format, in which a value keeps the type that it was set with; the getters convert
// as far as each says. Every change is written, on another thread and whole.
class QVPlayerPref {
public:
    static constexpr const char* PREF_FILE_NAME = "QVPlayerPref.bin";

    static void CreateInstance();  // reads the file; the first use does it too
    static void Reload();          // forgets what is in memory and reads again

    static void SetString(const std::string& key, const std::string& value) { PutValue(key, value); }
    static void SetInt(const std::string& key, int value) { PutValue(key, std::int32_t(value)); }
    static void SetBool(const std::string& key, bool value) { PutValue(key, value); }
    static void SetFloat(const std::string& key, float value) { PutValue(key, value); }
    static void SetLong(const std::string& key, std::int64_t value) { PutValue(key, value); }
    static void PutValue(const std::string& key, ObjectStream::Value value);  // an empty key is refused

    static bool HasKey(std::string_view key);
    static ObjectStream::Value GetValue(std::string_view key);
    static std::string GetString(std::string_view key, const std::string& fallback = {});  // numbers as their text
    static int GetInt(std::string_view key, int fallback = 0);                             // rounded, halves to even
    static bool GetBool(std::string_view key, bool fallback = false);
    static float GetFloat(std::string_view key, float fallback = 0);               // only what was set as a float
    static std::int64_t GetLong(std::string_view key, std::int64_t fallback = 0);  // only what was set as a long

    static void DeleteKey(std::string_view key);

private:
    static void Save();
};

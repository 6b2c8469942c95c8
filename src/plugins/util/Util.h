#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Dates.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {
class Json;
}

// The framework's toolbox: files, packing, digests, conversions, time. Nothing here throws: a failure is logged and
// gives an empty text, false or the fallback. An empty file counts as missing.
class Util {
public:
    // --- files
    static bool WriteFile(const std::string& path, std::string_view content, bool append = false);
    static std::string ReadFile(const std::string& path);
    static std::vector<std::string> ReadLines(const std::string& path);
    static void ReadFile_Asynchronous(const std::string& path, engine::Callback<const std::string&> callback);
    static std::string ReadFileFromResourceFolder(const std::string& resourcePath);  // without white space around
    static bool IsFileExist(const std::string& path);
    static bool IsDirectoryExist(const std::string& folder);
    static void CreateDirectory(const std::string& filePath);  // the folder that the file lies in
    static bool DeleteFile(const std::string& path);
    static bool DeleteFileRegex(const std::string& pathPrefix);  // every file whose path begins so
    static bool DeleteDirectory(const std::string& folder);      // all that it holds; the folder stays
    static bool CopyDirectory(const std::string& from, const std::string& to);
    static std::vector<std::string> SearchFileAtPath(const std::string& folder, std::string_view ending);
    static std::string CombinePersistancePath(const std::string& fileName);
    static std::string GetExternalStoragePath();
    static std::string WriteFileInExternal_Android(const std::string& fileName, const std::string& text);

    // --- packing and digests
    static std::string CompressToBytes(std::string_view text);
    static std::string CompressToString(std::string_view text);  // as Base64
    static std::string DecompressBytes(std::string_view bytes);
    static std::string DecompressToString(std::string_view base64);
    static std::string GenerateMD5FromString(std::string_view text);
    static std::string GenerateMD5(const std::string& path);

    // --- conversions
    static int ConvertStringToInt(std::string_view text, int fallback);
    static std::int64_t ConvertStringToLong(std::string_view text, std::int64_t fallback);
    static double ConvertStringToDouble(std::string_view text, double fallback);
    static bool IsNullOrEmpty(std::string_view text) { return text.empty(); }
    static bool IsNotNullOrEmpty(std::string_view text) { return !text.empty(); }
    template <engine::NamedEnum E>
    static E ParseEnum(std::string_view name) {
        const engine::EnumTable::Member* member = EnumTableOf(E{}).Find(name);
        return member ? E(member->value) : E{};
    }
    static std::string GetStringFromJson(const engine::Json& json, std::string_view key,
                                         const std::string& fallback = {});
    static int GetIntFromJson(const engine::Json& json, std::string_view key, int fallback = 0);
    static float GetFloatFromJson(const engine::Json& json, std::string_view key, float fallback = 0);
    static std::int64_t GetLongFromJson(const engine::Json& json, std::string_view key, std::int64_t fallback = 0);
    static bool GetBoolFromJson(const engine::Json& json, std::string_view key, bool fallback = false);

    // --- the machine
    static bool IsNetworkAvailable();                                // asks the system only; no request is sent
    static void SetNetworkAvailable(std::optional<bool> available);  // for tests; none: ask the system
    static bool isDeviceUnsupported() { return false; }
    static bool isLowEndDevice() { return false; }
    static std::string SetPlatform();  // the operating system's name

    // --- time, in milliseconds since 1970
    static std::int64_t GetMilliSeconds(const DateTime& date) { return date.UnixMilliseconds(); }
    static DateTime GetDateFromMillis(double milliseconds);
    static DateTime GetDateFromMillis(std::string_view milliseconds);
    static std::int64_t GetMillisFromServerTime(std::string_view dateHeader);  // 0 for no such date
    static std::string GetTimestamp();                                         // 18 digits of the local time
    static std::string GetTimeStampWithDate();
    static void StartProcessWatchTimer();
    static void StopProcessWatchTimer(std::string_view message);  // logs how long it took

    // --- short ways to the preferences
    static void putFloatInPref(const std::string& key, float value);
    static void putIntInPref(const std::string& key, int value);
    static void putStringInPref(const std::string& key, const std::string& value);
    static void DeleteAllPrefebData();
};

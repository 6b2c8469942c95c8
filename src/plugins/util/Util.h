#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {
class Json;
}

// The framework's toolbox: files, packing, digests. Nothing here throws: a failure is logged and
// gives an empty text, false or the fallback. An empty file counts as missing.
class Util {
public:
    // --- files
    static bool WriteFile(const std::string& path, std::string_view content, bool append = false);
    static std::string ReadFile(const std::string& path);
    static void ReadFile_Asynchronous(const std::string& path, engine::Callback<const std::string&> callback);
    static std::string ReadFileFromResourceFolder(const std::string& resourcePath);  // without white space around
    static bool IsFileExist(const std::string& path);
    static bool DeleteFile(const std::string& path);
    static std::string CombinePersistancePath(const std::string& fileName);

    // --- packing and digests
    static std::string CompressToBytes(std::string_view text);
    static std::string CompressToString(std::string_view text);  // as Base64
    static std::string DecompressBytes(std::string_view bytes);
    static std::string DecompressToString(std::string_view base64);
    static std::string GenerateMD5FromString(std::string_view text);

    // --- conversions
    template <engine::NamedEnum E>
    static E ParseEnum(std::string_view name) {
        const engine::EnumTable::Member* member = EnumTableOf(E{}).Find(name);
        return member ? E(member->value) : E{};
    }
    static bool GetBoolFromJson(const engine::Json& json, std::string_view key, bool fallback = false);

    // --- the machine
    static bool IsNetworkAvailable();                                // asks the system only; no request is sent
    static void SetNetworkAvailable(std::optional<bool> available);  // for tests; none: ask the system
};

#pragma once
#include "engine/base/Json.h"
#include "engine/base/Log.h"

// Reads a record from a content file: the service's newest copy, or the shipped one if that copy is damaged. A copy
// without any value counts as damaged if the shipped one has some, unless the record declares `MayBeEmpty`. A record
// can also check itself with `IsUsable()`.
class iCDNZuvioJSON {
public:
    // Returns null if the file is missing or broken.
    template <class T>
    static Ptr<T> GetObject(const std::string& path, const std::string& asset = "") {
        Ptr<T> record;
        auto read = [&](const std::string& text) {
            record = Make<T>();
            return ReadWhole(text, *record);
        };
        return ReadFirst<T>(path, asset, read) ? record : nullptr;
    }

    // Overwrites the fields that occur in the file. If it is missing or broken, changes nothing and returns false.
    template <class T>
    static bool ReadInto(const std::string& path, T& record, const std::string& asset = "") {
        return ReadFirst<T>(path, asset, [&](const std::string& text) {
            T read = record;
            Result<void> result = ReadWhole(text, read);
            if (result) record = std::move(read);
            return result;
        });
    }

private:
    static std::vector<std::string> Copies(const std::string& path, const std::string& asset, bool mayBeEmpty);
    static void DropBroken(const std::string& path, const std::string& why);

    template <class T>
    static Result<void> ReadWhole(const std::string& text, T& record) {
        Result<void> read = ReadJson(text, record);
        if constexpr (requires { record.IsUsable(); })
            if (read && !record.IsUsable()) return engine::Fail("it lacks what the game needs");
        return read;
    }

    template <class T, class Read>
    static bool ReadFirst(const std::string& path, const std::string& asset, Read read) {
        const std::vector<std::string> copies = Copies(
            path, asset, requires { T::MayBeEmpty; });
        for (const std::string& text : copies) {
            Result<void> result = read(text);
            if (result) return true;
            if (&text == &copies.back()) Log::Error("Content", "{}: {}", path, result.Error());
            else DropBroken(path, result.Error());
        }
        return false;
    }
};

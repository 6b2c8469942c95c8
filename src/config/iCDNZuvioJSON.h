#pragma once
#include "engine/base/Json.h"
#include "engine/base/Log.h"

// Reads a record from a content file: the newest copy from the service, else the shipped one, which also stands in for
// a copy that was cut or that lacks what the game needs: one without a single value, unless the record `MayBeEmpty`, or
// that the record itself finds not `IsUsable()`. Every catalogue comes through here. `asset` names the shipped one
// where it does not stand among the service's files. Include this in sources only.
class iCDNZuvioJSON {
public:
    // None when the file is missing or broken; the log says why.
    template <class T>
    static Ptr<T> GetObject(const std::string& path, const std::string& asset = "") {
        Ptr<T> record;
        auto read = [&](const std::string& text) {
            record = Make<T>();
            return ReadWhole(text, *record);
        };
        return ReadFirst<T>(path, asset, read) ? record : nullptr;
    }

    // Overwrites the fields that the file holds. False, and nothing changed, when it is missing or broken.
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
    // The newest first.
    static std::vector<std::string> Copies(const std::string& path, const std::string& asset, bool mayBeEmpty);
    static void DropBroken(const std::string& path, const std::string& why);  // the service's: it is asked for again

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

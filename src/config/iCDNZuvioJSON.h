#pragma once
#include "engine/base/Json.h"
#include "engine/base/Log.h"

// Reads a record from a content file: the newest copy from the service, else the shipped one, which also stands in for
// a copy that was cut. Every catalogue comes through here. `asset` names the shipped one where it does not stand among
// the service's files. Include this in sources only.
class iCDNZuvioJSON {
public:
    // None when the file is missing or broken; the log says why.
    template <class T>
    static Ptr<T> GetObject(const std::string& path, const std::string& asset = "") {
        Ptr<T> record;
        auto read = [&](const std::string& text) {
            record = Make<T>();
            return ReadJson(text, *record);
        };
        return ReadFirst(path, asset, read) ? record : nullptr;
    }

    // Overwrites the fields that the file holds. False, and nothing changed, when it is missing or broken.
    template <class T>
    static bool ReadInto(const std::string& path, T& record, const std::string& asset = "") {
        return ReadFirst(path, asset, [&](const std::string& text) {
            T read = record;
            Result<void> result = ReadJson(text, read);
            if (result) record = std::move(read);
            return result;
        });
    }

private:
    static std::vector<std::string> Copies(const std::string& path, const std::string& asset);  // the newest first

    template <class Read>
    static bool ReadFirst(const std::string& path, const std::string& asset, Read read) {
        for (const std::string& text : Copies(path, asset)) {
            Result<void> result = read(text);
            if (result) return true;
            Log::Error("Content", "{}: {}", path, result.Error());
        }
        return false;
    }
};

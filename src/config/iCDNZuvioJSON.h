#pragma once
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "plugins/manager/PluginsManager.h"

// Reads a record from a content file: the newest copy from the service, else the shipped one. Every catalogue comes
// through here. Include it in sources only.
class iCDNZuvioJSON {
public:
    // None when there is no such file or it can't be read; the log says why.
    template <class T>
    static Ptr<T> GetObject(const std::string& path) {
        auto record = Make<T>();
        return ReadInto(path, *record) ? record : nullptr;
    }

    // Overwrites the fields that the file holds. False, and nothing changed, when there is no good file.
    template <class T>
    static bool ReadInto(const std::string& path, T& record) {
        std::string text = PluginsManager::GetFileData(path);
        if (text.empty()) return false;
        T read = record;
        Result<void> result = ReadJson(text, read);
        if (result) record = std::move(read);
        else Log::Error("Content", "{}: {}", path, result.Error());
        return bool(result);
    }
};

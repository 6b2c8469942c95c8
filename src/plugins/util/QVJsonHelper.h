#pragma once
#include <optional>

#include "engine/base/Json.h"
#include "plugins/manager/QVPluginsLogs.h"
#include "plugins/util/Util.h"

// Records as JSON for the services: what can't be read is nothing, and the log says why. Include it in sources only.
struct QVJsonHelper {
    template <class T>
    static std::string Serialize(const T& record) {
        return PrintJson(record);
    }
    template <class T>
    static std::optional<T> Deserialize(std::string_view json, const char* label = "Deserialize") {
        if (json.empty()) return {};
        Result<T> record = FromJson<T>(json);
        if (record) return std::move(*record);
        QVPluginsLogs::Log("QVJsonHelper->{0}->>InnerException: {1}", label, record.Error());
        return {};
    }
    template <class T>
    static bool SerializeToFile(const T& record, const std::string& path) {
        return Util::WriteFile(path, PrintJson(record));
    }
    template <class T>
    static std::optional<T> DeserializeFromFile(const std::string& path) {
        return Deserialize<T>(Util::ReadFile(path), "DeserializeFromFile");
    }
    // A list of an enumeration's members, without what is none.
    template <NamedEnum E>
    static std::vector<E> DeserializeEnum(std::string_view json, bool isDulicateAllowed = true) {
        std::vector<E> members;
        for (E member : Deserialize<std::vector<E>>(json).value_or(std::vector<E>()))
            if (IsDefined(member) &&
                (isDulicateAllowed || std::find(members.begin(), members.end(), member) == members.end()))
                members.push_back(member);
        return members;
    }
};

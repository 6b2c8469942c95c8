#pragma once
#include <string>

#include "engine/base/Fields.h"
#include "online/records/QV_Types.h"

// What the game stores in a user's public profile, as texts by name.
struct QV_GameData {
    std::string type = "QV_Async.QV_GameData";
    std::string userName;
    TextMap attribs;
    FIELDS(type, userName, attribs)

    void SetAttribute(const std::string& key, const std::string& value);  // an empty value removes the attribute
    std::string ToJson() const;
    static Ptr<QV_GameData> Create(const std::string& json);  // null if the text is no such record
};

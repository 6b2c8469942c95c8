/*
 * Changes the game's stored attributes and converts the record to and from JSON.
 */
#include "online/records/QV_GameData.h"

#include "engine/base/Json.h"

void QV_GameData::SetAttribute(const std::string& key, const std::string& value) {
    if (key.empty()) return;
    if (value.empty()) attribs.erase(key);
    else attribs[key] = value;
}
std::string QV_GameData::ToJson() const { return PrintJson(*this); }
Ptr<QV_GameData> QV_GameData::Create(const std::string& json) {
    auto record = Make<QV_GameData>();
    // The default type is cleared first, so a text without a type, such as "{}", isn't accepted
    // and gives null.
    record->type.clear();
    bool read = bool(ReadJson(json, *record));
    return read && record->type == QV_GameData().type ? record : nullptr;
}

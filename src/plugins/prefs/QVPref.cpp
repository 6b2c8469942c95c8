/*
 * Keeps named values in memory and mirrors them to one JSON file. The constructor loads the file,
 * and PutValue changes one entry and hands the whole set to the file writer again.
 */
#include "plugins/prefs/QVPref.h"

#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "plugins/prefs/QVPlayerPref.h"

namespace {

ObjectStream::Value FromMember(const Json& json) {
    switch (json.Type()) {
        case Json::Kind::Bool:
            return json.Bool();
        case Json::Kind::Whole:
            return json.Long();
        case Json::Kind::Decimal:
            return json.Double();
        case Json::Kind::Text:
            return json.Text();
        default:
            // Null, lists and nested objects become an entry without a value.
            return {};
    }
}
Json ToMember(const ObjectStream::Value& value) {
    return std::visit(
        []<class T>(const T& v) -> Json {
            if constexpr (std::is_same_v<T, std::monostate>) return {};
            else return v;
        },
        value);
}

}  // namespace

QVPref::QVPref(std::string path) : path_(std::move(path)) {
    // Writes still waiting are finished first; otherwise a file just saved could be read in its
    // old state.
    engine::FileWriter::Flush();
    // A missing or unreadable file gives no entries instead of an error.
    std::string text = Files::Read(path_).Or({});
    const Json json = Json::Parse(text).Or({});
    for (const auto& [key, value] : json.Members()) values_[key] = FromMember(value);
}

void QVPref::PutValue(const std::string& key, ObjectStream::Value value) {
    // An empty key is ignored, and nothing is saved.
    if (key.empty()) return;
    values_[key] = std::move(value);
    Save();
}

void QVPref::Save() const {
    // The function owns a copy of the values, so it can run later without being touched by further
    // changes or by the end of this object.
    engine::FileWriter::Write(path_, [values = values_] {
        std::vector<Json::Member> members;
        for (const auto& [key, value] : values) members.emplace_back(key, ToMember(value));
        return Json::Object(std::move(members)).Print();
    });
}

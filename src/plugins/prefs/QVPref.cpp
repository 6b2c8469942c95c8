#include "plugins/prefs/QVPref.h"

#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "plugins/manager/QVPluginsLogs.h"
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
    engine::FileWriter::Flush();
    std::string text = Files::Read(path_).Or({});
    const Json json = Json::Parse(text).Or({});
    if (!json) QVPluginsLogs::Log("No Data found for Pref Path: {0}", path_);
    for (const auto& [key, value] : json.Members()) values_[key] = FromMember(value);
}

void QVPref::PutValue(const std::string& key, ObjectStream::Value value) {
    if (key.empty()) return;
    values_[key] = std::move(value);
    Save();
}

ObjectStream::Value QVPref::GetValue(std::string_view key) const {
    const ObjectStream::Value* value = values_.Find(key);
    return value ? *value : ObjectStream::Value();
}
std::string QVPref::GetString(std::string_view key, const std::string& fallback) const {
    return QVPlayerPref::TextOf(GetValue(key), fallback);
}
int QVPref::GetInt(std::string_view key, int fallback) const { return QVPlayerPref::IntOf(GetValue(key), fallback); }
bool QVPref::GetBool(std::string_view key, bool fallback) const {
    return QVPlayerPref::BoolOf(GetValue(key), fallback);
}
float QVPref::GetFloat(std::string_view key, float fallback) const {
    return float(QVPlayerPref::DoubleOf(GetValue(key), fallback));
}
std::int64_t QVPref::GetLong(std::string_view key, std::int64_t fallback) const {
    ObjectStream::Value value = GetValue(key);
    if (auto* number = std::get_if<std::int64_t>(&value)) return *number;
    return QVPlayerPref::IntOf(value, 0) == QVPlayerPref::IntOf(value, 1) ? QVPlayerPref::IntOf(value, 0) : fallback;
}

void QVPref::DeleteKey(std::string_view key) {
    DeleteKeyWithoutSave(key);
    Save();
}
void QVPref::DeleteAll() {
    values_.clear();
    Save();
}
void QVPref::DeleteAllKeyIfContains(std::string_view part) {
    for (auto at = values_.begin(); at != values_.end();)
        at = at->first.find(part) != std::string::npos ? values_.erase(at) : std::next(at);
    Save();
}

void QVPref::Save() const {
    engine::FileWriter::Write(path_, [values = values_] {
        std::vector<Json::Member> members;
        for (const auto& [key, value] : values) members.emplace_back(key, ToMember(value));
        return Json::Object(std::move(members)).Print();
    });
}

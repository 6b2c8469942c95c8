#include "engine/resources/Settings.h"

#include <optional>

#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/resources/Seats.h"
#include "engine/scene/Loop.h"

namespace engine::Settings {
namespace {

struct StoredSettings {
    std::string path = Seats::Folder() + "/settings.json";
    OrderedMap<std::string, Json> values;
    bool changed = false;
};
std::optional<StoredSettings> store;

StoredSettings& TheSettings() {
    if (store) return *store;
    store.emplace();
    static const bool resets = (OnReset([] { Save(), store.reset(); }), true);
    (void)resets;
    Result<std::string> text = FileWriter::Read(store->path);
    if (!Files::Exists(store->path)) return *store;
    Result<void> read = text ? ReadJson(*text, store->values) : Result<void>(Failure{text.Error()});
    if (read) return *store;
    Result<std::string> place = FileWriter::SetAside(store->path);
    Log::Error("Settings", "{}: {}; {}", store->path, read.Error(), place ? "kept as " + *place : place.Error());
    return *store;
}

void Set(std::string_view key, Json value) {
    Json& stored = TheSettings().values[std::string(key)];
    if (stored == value) return;
    stored = std::move(value);
    if (!std::exchange(TheSettings().changed, true)) Loop::AfterFrame(Save);
}
const Json& Get(std::string_view key) {
    static const Json none;
    const Json* value = TheSettings().values.Find(key);
    return value ? *value : none;
}

}  // namespace

int GetInt(std::string_view key, int fallback) { return Get(key).Int(fallback); }
float GetFloat(std::string_view key, float fallback) { return Get(key).Float(fallback); }
std::string GetText(std::string_view key, std::string_view fallback) { return Get(key).Text(fallback); }
bool GetBool(std::string_view key, bool fallback) { return Get(key).Bool(fallback); }
void SetInt(std::string_view key, int value) { Set(key, value); }
void SetFloat(std::string_view key, float value) { Set(key, value); }
void SetText(std::string_view key, std::string_view value) { Set(key, value); }
void SetBool(std::string_view key, bool value) { Set(key, value); }

bool Has(std::string_view key) { return TheSettings().values.contains(key); }
void Delete(std::string_view key) {
    if (TheSettings().values.erase(key) && !std::exchange(store->changed, true)) Loop::AfterFrame(Save);
}
void DeleteAll() {
    TheSettings().values.clear();
    if (!std::exchange(store->changed, true)) Loop::AfterFrame(Save);
}

void Save() {
    if (!store || !std::exchange(store->changed, false)) return;
    FileWriter::Write(store->path, [values = store->values] { return PrintJson(values, JsonForm::Readable); });
}
Json Of(const std::string& folder) {
    return Json::Parse(Files::Read(folder + "/settings.json").Or({})).Or(Json::Object());
}
Result<void> LayFor(const std::string& folder, const Json& own) {
    const std::string path = folder + "/settings.json";
    OrderedMap<std::string, Json> values;
    if (!ReadJson(Files::Read(path).Or({}), values)) values = TheSettings().values;
    for (auto& [key, value] : own.Members()) values[key] = value;
    return Files::WriteWhole(path, PrintJson(values, JsonForm::Readable));
}
void Reload() { store.reset(); }

}  // namespace engine::Settings

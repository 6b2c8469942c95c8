#include "platform/prefs/QVPlayerPref.h"

#include <cmath>
#include <optional>

#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "platform/manager/QVZuvioManager.h"

namespace {

std::optional<ObjectStream::Dictionary> store;

std::string PrefPath() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/" + QVPlayerPref::PREF_FILE_NAME; }

ObjectStream::Dictionary LoadSavedPrefData() {
    Result<std::string> bytes = FileWriter::Read(PrefPath());
    if (!Files::Exists(PrefPath())) return {};
    Result<ObjectStream::Dictionary> read = bytes ? ObjectStream::Read(*bytes) : Failure{bytes.Error()};
    if (read) return *std::move(read);
    Log::Warn("QVPlayerPref", "{}: {}", PrefPath(), read.Error());
    if (!bytes || !bytes->empty()) (void)FileWriter::SetAside(PrefPath());
    return {};
}

template <class T>
T Exactly(const ObjectStream::Value& value, T fallback) {
    auto* found = std::get_if<T>(&value);
    return found ? *found : fallback;
}

std::string TextOf(const ObjectStream::Value& value, const std::string& fallback) {
    return std::visit(
        [&]<class T>(const T& v) -> std::string {
            if constexpr (std::is_same_v<T, std::monostate>) return fallback;
            else if constexpr (std::is_same_v<T, bool>) return v ? "True" : "False";
            else if constexpr (std::is_same_v<T, std::string>) return v;
            else return NumberText(v);
        },
        value);
}

double DoubleOf(const ObjectStream::Value& value, double fallback) {
    return std::visit(
        [&]<class T>(const T& v) -> double {
            if constexpr (std::is_same_v<T, std::monostate>) return fallback;
            else if constexpr (std::is_same_v<T, std::string>) return ParseDouble(v, fallback);
            else return double(v);
        },
        value);
}

int IntOf(const ObjectStream::Value& value, int fallback) {
    if (auto* text = std::get_if<std::string>(&value)) return ParseInt(*text, fallback);
    double number = std::nearbyint(DoubleOf(value, fallback));
    return number >= INT32_MIN && number <= INT32_MAX ? int(number) : fallback;
}

bool BoolOf(const ObjectStream::Value& value, bool fallback) {
    if (auto* text = std::get_if<std::string>(&value)) return ParseBool(*text, fallback);
    return DoubleOf(value, fallback) != 0;
}

}  // namespace

void QVPlayerPref::CreateInstance() {
    // After a `Reset`, another player may use the game, whose values are in another file.
    static const bool resets = (engine::OnReset([] { store.reset(); }), true);
    (void)resets;
    if (store) return;
    store = LoadSavedPrefData();
    Save();
}
void QVPlayerPref::Reload() {
    store.reset();
    CreateInstance();
}

void QVPlayerPref::Save() {
    if (store) FileWriter::Write(PrefPath(), [values = *store] { return ObjectStream::Write(values); });
}

void QVPlayerPref::PutValue(const std::string& key, ObjectStream::Value value) {
    if (key.empty()) return Log::Debug("Pref", "a value without a key");
    CreateInstance();
    ObjectStream::Value* old = store->Find(key);
    if (old && *old == value) return;
    (*store)[key] = std::move(value);
    Save();
}

bool QVPlayerPref::HasKey(std::string_view key) {
    CreateInstance();
    return store->contains(key);
}

ObjectStream::Value QVPlayerPref::GetValue(std::string_view key) {
    CreateInstance();
    const ObjectStream::Value* value = store->Find(key);
    return value ? *value : ObjectStream::Value();
}

std::string QVPlayerPref::GetString(std::string_view key, const std::string& fallback) {
    return TextOf(GetValue(key), fallback);
}
int QVPlayerPref::GetInt(std::string_view key, int fallback) { return IntOf(GetValue(key), fallback); }
bool QVPlayerPref::GetBool(std::string_view key, bool fallback) { return BoolOf(GetValue(key), fallback); }
float QVPlayerPref::GetFloat(std::string_view key, float fallback) { return Exactly(GetValue(key), fallback); }
std::int64_t QVPlayerPref::GetLong(std::string_view key, std::int64_t fallback) {
    return Exactly(GetValue(key), fallback);
}

void QVPlayerPref::DeleteKey(std::string_view key) {
    CreateInstance();
    if (store->erase(key)) Save();
}

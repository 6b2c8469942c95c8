#include "platform/manager/PlayerKey.h"

#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

static std::string other;

namespace {

struct OwnKey {
    std::string text, file;
    bool isStored = true;
};

OwnKey ReadOrMake() {
    std::string file = Files::DataFolder() + "/player.key";
    Result<std::string> kept = Files::Read(file);
    if (kept && !Trim(*kept).empty()) return {Trim(*kept), file};
    std::string key = Crypto::Hex(Crypto::RandomBytes(16));
    if (kept || !Files::Exists(file)) return {key, file, Files::Keep(file, key)};
    Log::Error("Online", "{}: another key serves for this run", kept.Error());
    return {key, file};
}

}  // namespace

std::string PlayerKey::Get() {
    // Kept in memory until the program ends, even if the file is deleted.
    static OwnKey own = ReadOrMake();
    // Tries again to store the key, for example after the disk was full.
    if (!own.isStored) own.isStored = bool(Files::WriteWhole(own.file, own.text));
    return other.empty() ? own.text : other;
}
void PlayerKey::AddTo(HttpRequest& request, std::initializer_list<std::string> services) {
    auto isThere = [&](const std::string& service) {
        return !service.empty() && request.url.starts_with(service + "/");
    };
    if (std::ranges::none_of(services, isThere)) return;
    request.headers.emplace_back("X-Player-Key", Get());
    request.followsRedirects = false;
}
void PlayerKey::SetForTests(const std::string& key) { other = key; }

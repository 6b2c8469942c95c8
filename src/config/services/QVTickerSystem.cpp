#include "config/services/QVTickerSystem.h"

#include <algorithm>
#include <set>

#include "config/GameSwitches.h"
#include "core/GameClock.h"
#include "core/PerRun.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "platform/internet/AskWebService.h"
#include "platform/internet/Online.h"
#include "platform/manager/PlayerKey.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/CryptoUtil.h"

namespace {

constexpr std::int64_t NewsAge = 60'000;  // milliseconds; older messages aren't shown

struct TickerData {
    std::string md5, data, timestamp;  // `timestamp`: seconds since 1970
    FIELDS(md5, data, timestamp)
    std::int64_t TimeStamp() const { return GameClock::Limit(ParseLong(timestamp)) * 1000; }
};
struct TickerUserData {
    std::string timeStamp, data;  // `timeStamp`: milliseconds since 1970
    FIELDS(timeStamp, data)
};

struct Store {
    OrderedMap<std::string, TickerData> messages;
    OrderedMap<std::string, TickerUserData> notSent;  // by the hash of the message
    std::set<std::string> shown;
    FIELDS(messages, notSent, shown)

    static std::string Path() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/TickerSystem/ticker.json"; }
    static Store Read() {
        std::string text = Files::Read(Path()).Or({});
        Store store = text.empty() ? Store() : FromJson<Store>(text).Or({});
        store.DropOld();
        return store;
    }
    void Save() const { Files::Keep(Path(), PrintJson(*this)); }
    void DropOld() {
        int hours = GameSwitches::Now().m_TickerMessageHours;
        const std::int64_t now = GameClock::Seconds() * 1000, oldest = now - hours * 3600000ll;
        for (auto at = messages.begin(); at != messages.end();)
            at = at->second.TimeStamp() < std::max(oldest, now - NewsAge) || shown.contains(at->first)
                     ? messages.erase(at)
                     : std::next(at);
        for (auto at = notSent.begin(); at != notSent.end();)
            at = ParseLong(at->second.timeStamp) < oldest ? notSent.erase(at) : std::next(at);
    }
};

PerRun<int> failedAttempts;

void Merge(const std::string& told) {
    auto fetched = FromJson<std::vector<TickerData>>(told);
    if (!fetched) return void(++failedAttempts);
    failedAttempts = 0;
    Store store = Store::Read();
    for (TickerData& message : *fetched)
        if (!message.data.empty() && !message.md5.empty()) store.messages[message.md5] = message;
    store.DropOld();
    store.Save();
}

}  // namespace

int QVTickerSystem::SavedMessageCount() { return int(Store::Read().messages.size()); }

void QVTickerSystem::GetTickerMessage(engine::Callback<const std::string&> callback) {
    Store store = Store::Read();
    std::string text;
    auto oldest = std::min_element(store.messages.begin(), store.messages.end(),
                                   [](auto& a, auto& b) { return a.second.TimeStamp() < b.second.TimeStamp(); });
    if (oldest != store.messages.end()) {
        text = FromJson<TickerUserData>(oldest->second.data).Or({}).data;
        store.shown.insert(oldest->first);
        store.DropOld();
        store.Save();
    }
    if (callback) callback(text);
    RefreshTickerMessagesFromServer();
}

void QVTickerSystem::RefreshTickerMessagesFromServer() {
    if (!Online() || SavedMessageCount() > 2) return;
    if (failedAttempts >= GameSwitches::Now().m_TickerFailures) return void(failedAttempts = 0);  // skips one request
    const ProjectManager& project = ProjectManager::GetInstance();
    AskWebService(HttpRequest::Get(fmt::format("{}getMsg?gameId={}&deviceId={}&latest={}", project.tickerSystemUrl,
                                               project.GameId(), DeviceInfoManager::GetDeviceUniqueIdentifier(),
                                               GameSwitches::Now().m_TickerMessagesAskedFor)),
                  &Merge);
}

void QVTickerSystem::PostUserDataToServer(const std::string& userData) {
    Store store = Store::Read();
    TickerUserData message{std::to_string(GameClock::Seconds() * 1000), userData};
    store.notSent[CryptoUtil::GenerateMD5FromString(PrintJson(message))] = message;
    store.DropOld();
    store.Save();
    Json data = Json::List();
    std::vector<std::string> sent;
    for (auto& [key, pending] : store.notSent) data.Add(PrintJson(pending)), sent.push_back(key);
    Json body = Json::Object({{"gameId", ProjectManager::GetInstance().GameId()},
                              {"deviceId", DeviceInfoManager::GetDeviceUniqueIdentifier()},
                              {"data", data}});
    HttpRequest request = HttpRequest::PostJson(ProjectManager::GetInstance().tickerSystemUrl + "sendMsg",
                                                CryptoUtil::CompressToString(body.Print()));
    request.headers = {{"Content-Type", "text/plain"}};
    PlayerKey::AddTo(request, {ProjectManager::ServiceAddress()});
    AskWebService(std::move(request), [sent](const std::string& told) {
        if (ToLower(Json::Parse(told).Or({})["status"].Text()) != "ok") return;
        Store now = Store::Read();
        for (const std::string& key : sent) now.notSent.erase(key);
        now.Save();
    });
}

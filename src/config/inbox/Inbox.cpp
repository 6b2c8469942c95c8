#include "config/inbox/Inbox.h"

#include <algorithm>
#include <stdexcept>

#include "config/inbox/PluginsCloudPref.h"
#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/CryptoUtil.h"
#include "platform/util/QVImageUtil.h"

using InboxSystem::Reward;

namespace {

std::string FilePath(const char* name) { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/InboxSystem/" + name; }
std::string ServerFile() { return FilePath("ServerInboxResponse.qv"); }
std::string LocalFile() { return FilePath("LocalDeveloperRelatedData.qv"); }

Json ReadEncrypted(const std::string& path) {
    engine::FileWriter::Flush();
    return Json::Parse(CryptoUtil::PlainFile(path)).Or({});
}
void WriteEncrypted(const std::string& path, const Json& json) {
    engine::FileWriter::Write(path, CryptoUtil::EncryptData(json.Print()));
}

Json ToList(const Inbox::Rewards& rewards) {
    Json list = Json::List();
    for (auto& reward : rewards) list.Add(reward->ToJson());
    return list;
}
Inbox::Rewards FromList(const Json& list) {
    Inbox::Rewards rewards;
    for (const Json& item : list.Items()) rewards.push_back(Make<Reward>(Reward::FromJson(item)));
    return rewards;
}

}  // namespace

engine::Event<> Inbox::OnArrived;

struct Inbox::Reply {
    Json json;

    bool IsSuccess() const { return ToLower(json["status"].Text()) == "ok"; }
    std::string Version() const { return json["rewardVersion"].Text(); }

    Rewards GetServerRewards() const {
        Rewards kept;
        for (auto& reward : FromList(json["rewardResponseList"])) {
            if (!reward->IsExpired() && !reward->IsDeleted()) {
                kept.push_back(reward);
                continue;
            }
            if (reward->IsExpired()) reward->RemoveRewardDataFromServerPref();
            reward->RemoveTextureFromLocalStorage();
        }
        std::string by = ToLower(json["sortBy"].Text());
        auto key = [&by](const Ptr<Reward>& reward) {
            return by == "create_ts"   ? reward->createdTimeStamp
                   : by == "expire_ts" ? reward->expiredTimeStamp
                   : by == "priority"  ? reward->priority
                                       : 0;
        };
        StableSort(kept, [&](auto& a, auto& b) { return key(a) < key(b); });
        return kept;
    }
};

namespace {
std::optional<Inbox> instance;
[[maybe_unused]] const bool inboxResets = (engine::OnReset(&Inbox::Reset), true);
}  // namespace
Inbox& Inbox::Instance() {
    if (!instance) instance.emplace();
    return *instance;
}
void Inbox::Reset() { instance.reset(); }

void Inbox::RefreshServerInboxData(OnRewards callback, const std::string& language) {
    DeviceInfoManager::language = language;
    Reply saved{ReadEncrypted(ServerFile())};
    Json request = Json::Object({{"unique_id", DeviceInfoManager::GetDeviceUniqueIdentifier()},
                                 {"game_id", ProjectManager::GetInstance().GameId()},
                                 {"version", DeviceInfoManager::GetBuildVersion()},
                                 {"lan", language},
                                 {"rewardVersion", saved.Version().empty() ? "0.0" : saved.Version()}});
    Instance().serverRewardsList_ = saved.GetServerRewards();  // shown even if the service doesn't answer
    const std::string& address = ProjectManager::GetInstance().inboxSystemUrl;
    AskWebService(HttpRequest::PostJson(address, request.Print()), [=](const std::string& told) {
        Inbox& inbox = Instance();
        inbox.Hear(told, saved);
        RefreshLocalInboxData();
        callback(GetAllRewardList(), true);
    });
}

// Takes the service's answer. An empty one changes nothing. After an answer with an error or without rewards, the last
// good one stays valid.
void Inbox::Hear(const std::string& told, const Reply& saved) {
    if (told.empty()) return;
    Result<Json> json = Json::Parse(told);
    if (!json || !json->IsObject()) return Log::Debug("Inbox", "the reply can't be read");
    Reply reply{*std::move(json)};
    GameClock::Suggest(reply.json["serverTime"].Long() / 1000);
    if (reply.IsSuccess()) {
        serverRewardsList_ = reply.GetServerRewards();
        if (reply.Version() != saved.Version() || !serverRewardsList_->empty()) {
            reply.json.Set("rewardResponseList", ToList(*serverRewardsList_));
            WriteEncrypted(ServerFile(), reply.json);
        }
    }
    if (serverRewardsList_->empty()) serverRewardsList_ = saved.GetServerRewards();
    std::vector<std::string> pictures;
    for (auto& reward : *serverRewardsList_) pictures.insert(pictures.end(), {reward->rwdUrl, reward->npc_icon_url});
    QVImageUtil::FetchAhead(std::move(pictures));
}

void Inbox::ReadLocal() {
    if (!localRewardList_) localRewardList_ = FromList(ReadEncrypted(LocalFile()));
}
void Inbox::SaveLocal() const { WriteEncrypted(LocalFile(), ToList(*localRewardList_)); }

// Messages from before the player had an account now belong to that account.
void Inbox::SetOwner(const std::string& playerId) {
    Inbox& inbox = Instance();
    Reward::Reader = playerId;
    if (std::exchange(inbox.owner_, playerId) == playerId || playerId.empty()) return;
    inbox.ReadLocal();
    bool isNew = false;
    for (auto& reward : *inbox.localRewardList_)
        if (reward->owner.empty()) reward->owner = playerId, isNew = true;
    if (isNew) inbox.SaveLocal();
}

Json Inbox::Pack() {
    Inbox& inbox = Instance();
    inbox.ReadLocal();
    Json messages = Json::List();
    std::int64_t newest = inbox.savedUpTo_.value_or(0);
    for (auto& reward : *inbox.localRewardList_) {
        newest = std::max(newest, reward->rewardId);
        if (reward->owner != inbox.owner_ || reward->IsDeleted()) continue;
        Json message = reward->ToJson();
        message.Set("isVisited", reward->IsRewardVisited());
        messages.Add(std::move(message));
    }
    inbox.savedUpTo_ = newest;
    return Json::Object({{"upTo", newest}, {"messages", messages}});
}

void Inbox::Load(const Json& saved) {
    if (!saved["messages"].IsList()) throw std::runtime_error("it has no messages");
    Inbox& inbox = Instance();
    inbox.ReadLocal();
    Rewards& rewards = *inbox.localRewardList_;
    if (!inbox.savedUpTo_) inbox.savedUpTo_ = saved["upTo"].Long();
    auto removeOwn = [&](auto isReplaced) {
        std::erase_if(rewards, [&](auto& own) { return own->owner == inbox.owner_ && isReplaced(own->rewardId); });
    };
    removeOwn([&](std::int64_t id) { return id <= *inbox.savedUpTo_; });
    for (const Json& message : saved["messages"].Items()) {
        auto reward = Make<Reward>(Reward::FromJson(message));
        removeOwn([&](std::int64_t id) { return id == reward->rewardId; });  // the save may have a newer copy
        reward->owner = inbox.owner_;
        reward->Restore(message["isVisited"].Bool());
        rewards.push_back(std::move(reward));
    }
    StableSort(rewards, {}, [](auto& reward) { return reward->rewardId; });
    inbox.SaveLocal();
}

// Keeps the latest expired messages. If the clock was wrong, they return when it is corrected.
Inbox::Rewards Inbox::RefreshLocalInboxData() {
    constexpr std::ptrdiff_t Kept = 30;
    Inbox& inbox = Instance();
    inbox.ReadLocal();
    Rewards& rewards = *inbox.localRewardList_;
    std::ptrdiff_t ended = std::ranges::count_if(rewards, [](auto& reward) { return reward->IsExpired(); });
    std::size_t removed = std::erase_if(rewards, [&](auto& reward) {
        bool isTooOld = reward->IsExpired() && ended-- > Kept, isOver = isTooOld || reward->IsDeleted();
        if (isOver) reward->RemoveTextureFromLocalStorage();
        return isOver;
    });
    if (removed > 0) inbox.SaveLocal();
    return GetAllRewardList();
}

bool Inbox::PushLocalRewardToInbox(Ptr<Reward> reward) {
    Inbox& inbox = Instance();
    if (!reward) return false;
    inbox.ReadLocal();
    for (auto& other : *inbox.localRewardList_)
        if (other == reward || (reward->rewardId != 0 && other->rewardId == reward->rewardId)) return false;
    reward->isLocal = true;
    reward->owner = inbox.owner_;
    reward->GenerateRewardId();
    if (reward->IsExpired()) return false;
    inbox.localRewardList_->push_back(std::move(reward));
    inbox.SaveLocal();
    SaveChanges::Changed(SaveChanges::MY_PLAYER);
    OnArrived();
    return true;
}

Inbox::Rewards Inbox::GetAllRewardList() {
    Inbox& inbox = Instance();
    Rewards active;
    for (auto* list : {&inbox.serverRewardsList_, &inbox.localRewardList_})
        for (auto& reward : list->value_or(Rewards()))
            if ((!reward->isLocal || reward->owner == inbox.owner_) && reward->IsActive()) active.push_back(reward);
    PluginsCloudPref::DeleteExpiredInboxData();
    return active;
}

Ptr<Reward> Inbox::GetReward(std::int64_t rewardId) {
    for (auto* list : {&Instance().serverRewardsList_, &Instance().localRewardList_})
        for (auto& reward : list->value_or(Rewards()))
            if (reward->rewardId == rewardId) return reward;
    return {};
}

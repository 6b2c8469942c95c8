#include "config/inbox/Reward.h"

#include <algorithm>

#include "config/inbox/PluginsCloudPref.h"
#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/QVImageUtil.h"

namespace InboxSystem {

Reward Reward::FromJson(const Json& json) {
    Reward reward;
    reward.rewardId = json["rwd_id"].Long();
    reward.rewardName = json["rwd_name"].Text();
    reward.rewardData = json["rwd_data"].Text();
    reward.description = json["description"].Text();
    reward.rwdUrl = json["rwd_img_url"].Text();
    reward.rwdImgName = json["rwd_img"].Text();
    reward.npc_name = json["npc"].Text();
    reward.npc_icon_url = json["npc_icon_url"].Text();
    reward.npc_icon = json["rwd_icon"].Text();
    reward.createdTimeStamp = json["create_ts"].Long(-1);
    reward.expiredTimeStamp = json["expire_ts"].Long(-1);
    reward.priority = json["priority"].Int();
    reward.isLocal = json["isLocal"].Bool();
    reward.uniqueIdForDev = json["uniqueIdForDev"].Text();
    reward.owner = json["owner"].Text();
    return reward;
}

Json Reward::ToJson() const {
    Json json = Json::Object({{"rwd_id", rewardId}});
    auto text = [&json](const char* key, const std::string& value) {
        if (!value.empty()) json.Set(key, value);
    };
    text("rwd_name", rewardName);
    text("rwd_data", rewardData);
    text("description", description);
    text("rwd_img_url", rwdUrl);
    text("rwd_img", rwdImgName);
    text("npc", npc_name);
    text("npc_icon_url", npc_icon_url);
    text("rwd_icon", npc_icon);
    json.Set("create_ts", createdTimeStamp);
    json.Set("expire_ts", expiredTimeStamp);
    json.Set("priority", priority);
    json.Set("isLocal", isLocal);
    text("uniqueIdForDev", uniqueIdForDev);
    text("owner", owner);
    return json;
}

std::string Reward::RewardName() const { return engine::Replace(rewardName, "[br]", "\n"); }
std::string Reward::Description() const { return engine::Replace(description, "[br]", "\n"); }

std::int64_t Reward::RemainingTime() const { return expiredTimeStamp - GameClock::Seconds() * 1000; }

bool Reward::IsExpired() {
    const bool isOver = (!isLocal || expiredTimeStamp >= 0) && RemainingTime() < 0;
    if (QVPlayerPref::GetBool(Key("_isExpired")) == isOver) return isOver;
    QVPlayerPref::SetBool(Key("_isExpired"), isOver);
    if (isOver) RemoveTextureFromLocalStorage();
    return isOver;
}

bool Reward::IsActive() {
    return !IsExpired() && !IsRewardCollected() && (isLocal || createdTimeStamp < GameClock::Seconds() * 1000);
}

static std::string YesOf(const std::string& reader) { return reader.empty() ? "yes" : "yes " + reader; }

// Whether this message has the mark, for example that it was read. A "yes" without a player's id counts for every
// player on this machine.
bool Reward::HasMark(const char* suffix) const {
    const std::string here = QVPlayerPref::GetString(Key(suffix));
    return here == "yes" ||
           (!isLocal && (here == YesOf(Reader) || PluginsCloudPref::GetStringFromCloud(Key(suffix)) == "yes"));
}
void Reward::SetMark(const char* suffix, bool value) {
    QVPlayerPref::SetString(Key(suffix), value ? YesOf(isLocal ? "" : Reader) : "no");
    if (isLocal) SaveChanges::Changed(SaveChanges::MY_PLAYER);  // the marks of the game's own messages are in the save
    else PluginsCloudPref::SetStringInCloud(Key(suffix), value ? "yes" : "no");
}

void Reward::SetIsRewardCollected(bool value) {
    SetIsRewardVisited(value);
    SetMark("_isCollected", value);
    DeleteReward();
    RemoveTextureFromLocalStorage();
}
// Messages without this mark count as new.
void Reward::SetIsRewardVisited(bool value) { SetMark("_isVisited", value); }
void Reward::Restore(bool isVisited) {
    for (auto [suffix, value] : {std::pair("_isVisited", isVisited), {"_isCollected", false}, {"_isDeleted", false}})
        if (HasMark(suffix) != value) SetMark(suffix, value);
}
void Reward::RemoveRewardDataFromServerPref() const { PluginsCloudPref::DeleteKeysThatBegin(Key("_")); }

void Reward::GenerateRewardId() {
    constexpr const char* lastKey = "qv_inbox_last_reward_id";
    rewardId = std::max(GameClock::Seconds() * 1000, QVPlayerPref::GetLong(lastKey) + 1);
    QVPlayerPref::SetLong(lastKey, rewardId);
}

void Reward::RemoveTextureFromLocalStorage() const {
    QVImageUtil::DeleteImage(rwdUrl);
    QVImageUtil::DeleteImage(npc_icon_url);
}

}  // namespace InboxSystem

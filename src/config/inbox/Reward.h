#pragma once
#include <cstdint>
#include <string>

#include "engine/base/JsonForward.h"
#include "engine/base/Ptr.h"

namespace InboxSystem {

class Reward {
public:
    std::int64_t rewardId = 0;
    std::string rewardName, rewardData, description;  // `InboxMessage` reads the fields in `rewardData`
    std::string rwdUrl, rwdImgName, npc_name, npc_icon_url, npc_icon;
    std::int64_t createdTimeStamp = -1, expiredTimeStamp = -1;  // milliseconds since 1970
    int priority = 0;
    bool isLocal = false;
    std::string uniqueIdForDev;
    // For a message of the game: the id of the player it is for. Empty if it was created before the player had an
    // account.
    std::string owner;

    static Reward FromJson(const engine::Json& json);
    engine::Json ToJson() const;

    std::string RewardName() const;  // "[br]" in the text becomes a line break
    std::string Description() const;

    // Without an expiry time, messages of the game don't expire, and those of the service count as expired.
    bool IsExpired();
    std::int64_t RemainingTime() const;
    bool IsActive();
    bool IsRewardCollected() const { return HasMark("_isCollected"); }
    bool IsRewardVisited() const { return HasMark("_isVisited"); }
    bool IsDeleted() const { return HasMark("_isDeleted"); }
    void SetIsRewardCollected(bool value);  // also deletes the message, and marks it as read if `value` is true
    void SetIsRewardVisited(bool value);
    void Restore(bool isVisited);
    void DeleteReward() { SetMark("_isDeleted", true); }
    // The current player's id.
    static inline std::string Reader;
    void RemoveRewardDataFromServerPref() const;
    void GenerateRewardId();  // based on the current time, and always higher than before

    void RemoveTextureFromLocalStorage() const;

private:
    bool HasMark(const char* suffix) const;
    void SetMark(const char* suffix, bool value);
    std::string Key(const char* suffix) const { return std::to_string(rewardId) + suffix; }
};

}  // namespace InboxSystem

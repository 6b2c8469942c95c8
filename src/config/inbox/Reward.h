#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class Json;
}  // namespace engine

namespace InboxSystem {

// One entry of the inbox: a reward or a message, from the service or made by the game. Whether the player has seen,
// taken or deleted it is kept apart from it, and for the service's rewards also with the player's data.
class Reward {
public:
    std::int64_t rewardId = 0;
    std::string rewardName, rewardData, description;  // `rewardData` is for the one who made it
    std::string rwdUrl, rwdImgName, npc_name, npc_icon_url, npc_icon;
    std::int64_t createdTimeStamp = -1, expiredTimeStamp = -1;  // milliseconds since 1970
    int priority = 0;
    bool isLocal = false;
    std::string uniqueIdForDev;
    std::string owner;  // the id of the player whom one of the game is for; empty before he has an account

    static Reward FromJson(const engine::Json& json);
    engine::Json ToJson() const;

    std::string RewardName() const;  // "[br]" in them is a line's end
    std::string Description() const;

    bool IsExpired();  // a reward of the game without a time never is, one of the service without a time always
    std::int64_t RemainingTime() const;
    bool IsActive();
    bool IsRewardCollected() const { return HasMark("_isCollected"); }
    bool IsRewardVisited() const { return HasMark("_isVisited"); }
    bool IsDeleted() const { return HasMark("_isDeleted"); }
    void SetIsRewardCollected(bool value);  // it is seen and deleted by that too
    void SetIsRewardVisited(bool value);
    void Restore(bool isVisited);  // as the player's save says
    void DeleteReward() { SetMark("_isDeleted", true); }
    static bool IsRewardExpired(const std::string& rewardId);
    static inline std::string Reader;  // who plays on this machine: his marks of the service's messages are his alone
    void RemoveRewardDataFromServerPref() const;
    void GenerateRewardId();  // the time, later than any that was given before

    void RemoveTextureFromLocalStorage() const;

private:
    bool HasMark(const char* suffix) const;
    void SetMark(const char* suffix, bool value);
    std::string Key(const char* suffix) const { return std::to_string(rewardId) + suffix; }
};

}  // namespace InboxSystem

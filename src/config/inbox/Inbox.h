#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/inbox/Reward.h"
#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"

// Messages from the service and messages that the game itself has created. Both are saved.
class Inbox {
public:
    using Rewards = std::vector<Ptr<InboxSystem::Reward>>;
    using OnRewards = engine::Callback<const Rewards&, bool>;

    static engine::Event<> OnArrived;

    static Inbox& Instance();

    // Calls `callback` with all current rewards, even if the service doesn't answer.
    static void RefreshServerInboxData(OnRewards callback, const std::string& language);
    static Rewards RefreshLocalInboxData();
    static Rewards GetAllRewardList();  // the messages that are valid now, those from the service first
    static Ptr<InboxSystem::Reward> GetReward(std::int64_t rewardId);
    // Adds a message of the game. Returns false if it has expired or was added before.
    static bool PushLocalRewardToInbox(Ptr<InboxSystem::Reward> reward);
    // Sets the player to whom the inbox belongs. The game's messages for other players on this machine are kept, but
    // not shown.
    static void SetOwner(const std::string& playerId);
    // The player's messages that the game has created. `Load` replaces the messages on this machine by those of the
    // save, but keeps messages that have arrived since that save.
    static engine::Json Pack();
    static void Load(const engine::Json& saved);
    static void Reset();

    bool isAsked = false;

private:
    struct Reply;
    void Hear(const std::string& body, const Reply& saved);
    void ReadLocal();
    void SaveLocal() const;

    std::optional<Rewards> serverRewardsList_, localRewardList_;
    std::string owner_;
    std::optional<std::int64_t> savedUpTo_;  // id of the newest message at the time of the last save
};

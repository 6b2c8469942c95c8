#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/inbox/Reward.h"
#include "engine/base/Event.h"

namespace engine {
class Json;
}

// The player's inbox: what the service sent, and what the game itself put there. Both outlive the program.
class Inbox {
public:
    using Rewards = std::vector<Ptr<InboxSystem::Reward>>;
    using OnRewards = engine::Callback<const Rewards&, bool>;

    static engine::Event<> OnArrived;  // a message of the game's own

    static Inbox& Instance();

    // Asks the service, then answers with all active rewards, whatever the outcome.
    static void RefreshServerInboxData(OnRewards callback, const std::string& language);
    static Rewards RefreshLocalInboxData();
    static Rewards GetAllRewardList();  // the active ones, the service's first
    static Ptr<InboxSystem::Reward> GetReward(std::int64_t rewardId);
    // False for one that has expired. The reward gets its id by this.
    static bool PushLocalRewardToInbox(Ptr<InboxSystem::Reward> reward);
    // Whose save is played. The game's own messages to others on this machine wait until theirs is.
    static void SetOwner(const std::string& playerId);
    // The owner's own messages, as his save carries them from machine to machine. They come and go with what he has
    // got out of them: those of another save take the place of all that lie here, but for those that have come since
    // the last save: whoever sent them has forgotten them by now.
    static engine::Json Pack();
    static void Load(const engine::Json& saved);
    static void Reset();

    bool isAsked = false;  // the service, for the first time

private:
    struct Reply;
    void Hear(const std::string& body, const Reply& saved);
    void ReadLocal();
    void SaveLocal() const;

    std::optional<Rewards> serverRewardsList_, localRewardList_;
    std::string owner_;
    std::optional<std::int64_t> savedUpTo_;  // the newest message that a save of this machine has seen
};

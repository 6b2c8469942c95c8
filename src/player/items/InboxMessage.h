#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "config/news/UIFeedNavigation.h"
#include "engine/base/Ptr.h"
#include "player/items/RewardItem.h"

namespace InboxSystem {
class Reward;
enum class eItemCategory : int;
}  // namespace InboxSystem

// A message in the inbox. Its data names the rewards, for example "CURRENCY;Cash;;500~CHARACTERS;Hopsy;STAR_2;1".
class InboxMessage {
public:
    explicit InboxMessage(engine::Ptr<InboxSystem::Reward> reward);
    engine::Ptr<InboxSystem::Reward> m_RefRewardMsg;
    bool m_bIsTimerActive = true;
    std::string m_URL, m_URLText;
    std::vector<RewardItem> m_RewardItem;
    UIFeedNavigation navigate = UIFeedNavigation::NONE;
    std::string m_buttonName, m_productId;
    bool m_showPopup = false;  // opens the popup that explains the product
    bool m_isInvite = false;
    std::string version;  // day of the saved progress that the message restores, from "INBOX_PROGRESSION;2026-12-24"

    // A newer version of the game must open the gift, because this one doesn't know all its items.
    bool m_isForNewerGame = false;

    bool RewardValid() const { return !m_RewardItem.empty() || m_isForNewerGame; }
    bool IsClaimed() const;
    bool CanClaim() const;
    bool CanClaimAt(std::int64_t seconds) const;
    bool IsProgressionReward() const { return !version.empty(); }
    static void ForgetClaimed();
    // The game's own messages, then those of the service. The newest come first in both groups.
    static std::vector<InboxMessage> All();
    static int CountUnread();
    static int CountGifts();

    // Adds a message. Without an end (milliseconds since 1970) it stays until the player deletes it. A message isn't
    // added while the inbox has one with the same id.
    static void Push(const std::string& title, const std::string& text, const std::vector<RewardItem>& rewards = {},
                     std::int64_t endTimeStamp = 0, const std::string& uniqueID = {});
    static std::int64_t EndOfNews();
    static bool TakesInvites();
    // `inviteId` becomes m_productId. Returns false if the inbox already has this invitation.
    static bool PushInvite(const std::string& title, const std::string& text, std::int64_t endTimeStamp,
                           const std::string& inviteId);
    static void HaveRead(const std::string& uniqueID);
    // The name of an item's number, as messages write it. The number itself if it has no name; empty for categories
    // without names.
    static std::string GetType1(eItemCategory category, int type1);
    static std::string GetType2(eItemCategory category, int type2);
    // Unknown names give -1, or 0 in a few categories.
    static int ReadType1(eItemCategory category, const std::string& name);
    static int ReadType2(eItemCategory category, const std::string& name);
    // Reads the rewards from a message's data, such as "YES,,,,CURRENCY;Cash;;500".
    static std::vector<RewardItem> ReadRewards(const std::string& rewardData);
    static bool HasUnknownRewards(const std::string& rewardData);
    static std::string PackRewards(const std::vector<RewardItem>& rewards);
};

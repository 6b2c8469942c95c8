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

// A message of the inbox, read from its data. It says what it gives as "CURRENCY;Cash;;500~CHARACTERS;Hopsy;STAR_2;1":
// things go by their names, for messages outlive versions of the game.
class InboxMessage {
public:
    explicit InboxMessage(engine::Ptr<InboxSystem::Reward> reward);
    engine::Ptr<InboxSystem::Reward> m_RefRewardMsg;
    bool m_bIsTimerActive = true;
    std::string m_URL, m_URLText;
    std::vector<RewardItem> m_RewardItem;
    UIFeedNavigation navigate = UIFeedNavigation::NONE;
    std::string m_buttonName, m_productId;
    bool m_showPopup = false;  // the product is explained at once
    bool m_isInvite = false;   // into an alliance
    std::string version;       // the day whose progress it gives back, sent as "INBOX_PROGRESSION;2026-12-24"

    bool RewardValid() const { return !m_RewardItem.empty(); }
    bool CanClaim() const;  // a gift that the player hasn't taken yet; then it stays to be read until the next start
    bool CanClaimAt(std::int64_t seconds) const;  // if he leaves it until then
    bool IsProgressionReward() const { return !version.empty(); }
    static void ForgetClaimed();
    static std::vector<InboxMessage> All();  // the last first, be it the newest or the weightiest: the game's own
    static int CountUnread();
    static int CountGifts();  // that can be taken

    // Without an end (milliseconds since 1970) it stays until he deletes it; with an id it comes once.
    static void Push(const std::string& title, const std::string& text, const std::vector<RewardItem>& rewards = {},
                     std::int64_t endTimeStamp = 0, const std::string& uniqueID = {});
    static std::int64_t EndOfNews();  // of words that he has read elsewhere already
    static bool TakesInvites();       // into alliances: they are sent, received and shown
    // An alliance asks the player to come; m_productId is the invitation's id. False when it is there already.
    static bool PushInvite(const std::string& title, const std::string& text, std::int64_t endTimeStamp,
                           const std::string& inviteId);
    static void HaveRead(const std::string& uniqueID);               // the player sees elsewhere what it says
    static std::string GetType1(eItemCategory category, int type1);  // empty where the category has no such name
    static std::string GetType2(eItemCategory category, int type2);
    static int ReadType1(eItemCategory category, const std::string& name);  // -1: no such name
    static int ReadType2(eItemCategory category, const std::string& name);
    // Of a message's data: "YES,,,,CURRENCY;Cash;;500". What can't be read is left out.
    static std::vector<RewardItem> ReadRewards(const std::string& rewardData);
    static std::string PackRewards(const std::vector<RewardItem>& rewards);
};

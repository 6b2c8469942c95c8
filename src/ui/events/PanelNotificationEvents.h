#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/CharacterTypes.h"
#include "engine/base/Color.h"

class RewardItem;

ENUM(eNotificationType, DEFAULT, ACHIEVEMENT, QUEST, ANNOUNCEMENT)

struct NotificationMessage {
    eNotificationType Type = eNotificationType::DEFAULT;
    std::string Tag, Title, Message;
    float Duration = 1;
    int Extra = 0, Priority = 0;
    eRarity rarity = eRarity::NONE;
    std::string picture;              // portrait of a robot
    std::string writer, writersName;  // for a chat message: the player who wrote it
    std::int64_t since = 0;           // when it was queued, by `GameClock`
    // How many achievements or goals this message reports; 0 if it only reports progress. Other messages don't use this
    // number.
    int deeds = 1;
    bool wasCutOff = false;  // has been on the screen, but not for its whole time
    // Returns false when the message is out of date.
    std::function<bool()> isNews;
    // If set, the message doesn't expire with time. Called after the message was shown.
    std::function<void()> whenRead;

    // Messages with a higher priority come first, then those with a lower `Extra`.
    bool IsBefore(const NotificationMessage& other) const;
};

class BannerHost {
public:
    virtual ~BannerHost() = default;
    virtual bool MayTell(const NotificationMessage& message) const = 0;  // the player has time for this message now
    // The message is out of date, or the player knows it.
    virtual bool IsOver(const NotificationMessage& message) const = 0;
    virtual int RewardsOfGoals() const = 0;  // how many rewards of goals the player can collect
    virtual std::string NameOf(const std::string& writer, const std::string& writersName) const = 0;
    virtual std::string TitleOf(const RewardItem& gift) const = 0;  // with the quantity
    virtual const NotificationMessage* Told() const = 0;
    virtual void ShowNext() = 0;
    virtual void CutShort(const std::string& tag) = 0;
};

// Messages for the banner that slides in when the player has time for it.
struct PanelNotificationEvents {
    static inline BannerHost* Host = nullptr;

    static void AddMessage(const std::string& tag, const std::string& msg, float duration, int priority,
                           std::function<bool()> isNews = {});
    // Reports something that happened without the player's doing, such as a refund.
    static void AddReport(
        const std::string& msg, std::function<void()> whenRead = [] {});
    // Reports what became of a fight that was broken off or no longer counts.
    static void AddFightReport(const std::string& msg, std::function<void()> whenRead);
    // Reports that the rewards of a war or an alliance's event are in the inbox.
    static void AddSettled(const std::string& msg);
    static void AddPrivateChat(const std::string& writer, const std::string& writersName, const std::string& text);
    static void AddAllianceChat(const std::string& writer, const std::string& writersName, const std::string& text);
    // Shows a chat message from a player who is fighting in the same set of an alliance event.
    static void AddEventChat(const std::string& writer, const std::string& writersName, const std::string& text);
    // Reports an achievement, unless a report with this `id` is still waiting.
    static void AddAchievement(const std::string& id, const std::string& heading, const std::string& text);
    // Reports a completed task of a quest, unless a waiting message has the same description. A waiting message with
    // the same `tag` is updated.
    static void AddQuestTask(const std::string& tag, const std::string& description, const std::string& progress,
                             int taskIndex);
    static void AddQuestProgress(const std::string& description, const std::string& progress, int percentLeft);
    // A gift has arrived in the inbox. If `giver` is set, the message says who sent it, otherwise it shows the title.
    static void AddGift(const std::string& title, const std::string& giver, const RewardItem& gift);
    static void ForgetGifts();  // drops messages about gifts that the player already knows of
    // Another player found this robot in a loot case. `lootCase` is the end of the case's k_LOOT_ key.
    static void AddAnnouncement(const std::string& player, const std::string& lootCase, const std::string& robot,
                                eRarity rarity, const std::string& picture);
    static void ShowPendingNotifications();
    static constexpr int AboutPlayer = 10;  // priority of messages about the player
    // True while a message about the player is visible or waiting. Reports of achievements and goals don't count.
    static bool TellsAboutPlayer();
    static std::vector<NotificationMessage> GetNotificationsWithTag(const std::string& tag);
    static void Forget(const std::string& tag);
    static void ForgetAll();

protected:
    static void Forget(eNotificationType type);
    static void Queue(NotificationMessage message);
    static void QueueAgain(const NotificationMessage& message);
    static void ForgetOld();
    static void ForgetCutOff();
    static bool HasNext();
    static NotificationMessage TakeNext();
    static std::vector<NotificationMessage> queuedMessages;
};

// Banners wait as long as an object of this type exists.
struct NotificationPause {
    NotificationPause() { ++Count; }
    ~NotificationPause() { --Count; }
    NotificationPause(const NotificationPause&) = delete;
    NotificationPause& operator=(const NotificationPause&) = delete;
    static inline int Count = 0;
};

// Short texts in the middle of the screen. A text disappears when `isTrue` returns false.
struct PanelNotificationTextEvents {
    static void AttemptShowText(const std::string& text, const Color& color, float duration,
                                std::function<bool()> isTrue = {});
    static void AttemptShowText(const std::string& text, float duration, std::function<bool()> isTrue = {}) {
        AttemptShowText(text, Color::White, duration, std::move(isTrue));
    }
    static void FlushPendingNotifications();
};

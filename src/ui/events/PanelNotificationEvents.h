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
    std::string picture;              // the robot's portrait
    std::string writer, writersName;  // the player who has written it to him
    std::int64_t since = 0;           // when it was queued, by the game's clock
    int deeds = 1;                    // that are told together; 0: it is only on the way
    bool wasCutOff = false;           // before it was read: then it comes once more
    std::function<bool()> isNews;     // not any more once it is false; none: for some minutes
    std::function<void()> whenRead;   // it waits for that, however long it takes

    // Higher priority first, then lower Extra.
    bool IsBefore(const NotificationMessage& other) const;
};

// The banner at the top of the screen, without its widgets: whoever has something to tell queues it here, whether the
// banner exists or not. It is shown when the player can look, unless it is no news any more by then; what he has
// reached meanwhile is told together. A press on it leads to what it speaks of, by its tag.
struct PanelNotificationEvents {
    static void AddMessage(const std::string& tag, const std::string& msg, float duration, int priority,
                           std::function<bool()> isNews = {});
    // What has happened to him while he couldn't look. It stays until he has read it whole.
    static void AddReport(
        const std::string& msg, std::function<void()> whenRead = [] {});
    // What an earlier fight has cost him. Who has seen it and fights on isn't told again.
    static void AddFightReport(const std::string& msg, std::function<void()> whenRead);
    static void AddSettled(const std::string& msg);  // and has paid him: until he looks into the inbox
    static void AddPrivateChat(const std::string& writer, const std::string& writersName, const std::string& text);
    static void AddAllianceChat(const std::string& writer, const std::string& writersName, const std::string& text);
    // For those who fight in the set of an alliance's event.
    static void AddEventChat(const std::string& writer, const std::string& writersName, const std::string& text);
    static void AddAchievement(const std::string& id, const std::string& heading, const std::string& text);  // once
    // Of a quest's task. One that still waits takes the new progress.
    static void AddQuestTask(const std::string& tag, const std::string& description, const std::string& progress,
                             int taskIndex);
    static void AddQuestProgress(const std::string& description, const std::string& progress, int percentLeft);
    // That lies in the inbox now; with one giver he is told who sent what, else the title.
    static void AddGift(const std::string& title, const std::string& giver, const RewardItem& gift);
    static void ForgetGifts();  // he is told otherwise that some lie there
    // That a player found this robot in a case of that kind (the end of its k_LOOT_ key).
    static void AddAnnouncement(const std::string& player, const std::string& lootCase, const std::string& robot,
                                eRarity rarity, const std::string& picture);
    static void ShowPendingNotifications();
    static constexpr int OfHim = 10;  // the priority of what has happened to the player
    static bool TellsOfHim();         // soon, or at this moment: what is on offer waits for it
    static std::vector<NotificationMessage> GetNotificationsWithTag(const std::string& tag);
    static void Forget(const std::string& tag);  // it is no longer true
    static void ForgetAll();

protected:
    static void Forget(eNotificationType type);
    static void Queue(NotificationMessage message);
    static void ForgetOld();
    static void ForgetCutOff();
    static bool HasNext();  // that may be told now
    static NotificationMessage TakeNext();
    static std::vector<NotificationMessage> queuedMessages;
};

// As long as there is one, banners and hints wait: no surprise is told before its time.
struct NotificationPause {
    NotificationPause() { ++Count; }
    ~NotificationPause() { --Count; }
    NotificationPause(const NotificationPause&) = delete;
    NotificationPause& operator=(const NotificationPause&) = delete;
    static inline int Count = 0;
};

// Short coloured lines that rise and fade in the middle of the screen: errors, the lost network. One that speaks of
// what the player may change meanwhile goes as soon as it is no longer true.
struct PanelNotificationTextEvents {
    static void AttemptShowText(const std::string& text, const Color& color, float duration,
                                std::function<bool()> isTrue = {});
    static void AttemptShowText(const std::string& text, float duration, std::function<bool()> isTrue = {}) {
        AttemptShowText(text, Color::White, duration, std::move(isTrue));
    }
    static void FlushPendingNotifications();
};

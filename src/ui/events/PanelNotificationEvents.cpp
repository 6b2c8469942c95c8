#include "ui/events/PanelNotificationEvents.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Sort.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Widgets.h"
#include "ui/events/ScreenOrder.h"

static bool IsDeed(const NotificationMessage& message) {
    return message.Type == eNotificationType::ACHIEVEMENT || message.Type == eNotificationType::QUEST;
}

std::vector<NotificationMessage> PanelNotificationEvents::queuedMessages;

void PanelNotificationEvents::Forget(const std::string& tag) {
    std::erase_if(queuedMessages, [&](auto& message) { return message.Tag == tag; });
    if (Host) Host->CutShort(tag);
}
void PanelNotificationEvents::Queue(NotificationMessage message) {
    message.since = GameClock::Seconds();
    message.Duration = std::max(message.Duration, SecondsToRead(message.Title + message.Message));
    queuedMessages.push_back(std::move(message));
}
void PanelNotificationEvents::Forget(eNotificationType type) {
    std::erase_if(queuedMessages, [=](auto& message) { return message.Type == type; });
}
void PanelNotificationEvents::ForgetOld() {
    constexpr std::int64_t LongestAge = 300;  // seconds
    std::erase_if(queuedMessages, [now = GameClock::Seconds()](auto& message) {
        return (Host && Host->IsOver(message)) || (!message.whenRead && message.since < now - LongestAge);
    });
}
static constexpr const char* OfFight = "FightReport";
// Drops reports of fights, goals and achievements that were on the screen, but not long enough. After the next fight
// they would look like its results.
void PanelNotificationEvents::ForgetCutOff() {
    std::erase_if(queuedMessages, [](auto& message) {
        const bool isOfFight = message.Tag == OfFight;
        if (!message.wasCutOff || !(isOfFight || IsDeed(message))) return false;
        if (isOfFight) message.whenRead();
        return true;
    });
}
static int toldRewards = 0;         // how many unclaimed rewards of goals the player has been told about
static std::int64_t toldOfWay = 0;  // when the player was last told of progress towards a goal
static constexpr const char* OnTheWay = "OnTheWay";
static NotificationMessage TellGoals(NotificationMessage goals) {
    const int waiting = PanelNotificationEvents::Host ? PanelNotificationEvents::Host->RewardsOfGoals() : 0;
    goals.Title = Localize(waiting > std::exchange(toldRewards, waiting) ? "k_GOALS_REWARDS" : "k_GOALS_REACHED");
    goals.Message.clear();
    return goals;
}
bool PanelNotificationEvents::HasNext() {
    ForgetOld();
    return Host && std::ranges::any_of(queuedMessages, [](auto& message) { return Host->MayTell(message); });
}
// Takes the next message out of the queue. If it is about a goal or an achievement, it stands for all others of its
// kind.
NotificationMessage PanelNotificationEvents::TakeNext() {
    StableSort(queuedMessages, [](auto& a, auto& b) { return a.IsBefore(b); });
    const auto first = std::ranges::find_if(queuedMessages, [](auto& message) { return Host->MayTell(message); });
    NotificationMessage next = *first;
    queuedMessages.erase(first);
    if (next.Tag == OnTheWay) toldOfWay = GameClock::Seconds();
    if (!IsDeed(next)) return next;
    for (const NotificationMessage& other : queuedMessages)
        if (other.Type == next.Type) next.deeds += other.deeds;
    Forget(next.Type);
    if (next.deeds <= 1) return next;
    if (next.Type == eNotificationType::QUEST) return TellGoals(std::move(next));
    next.Title = Localize("k_ACHIEVEMENTS_REACHED", next.deeds);
    next.Message = Localize("k_ACHIEVEMENTS_REWARD");
    return next;
}
void PanelNotificationEvents::QueueAgain(const NotificationMessage& message) {
    queuedMessages.push_back(message);
    toldRewards = 0;
}
void PanelNotificationEvents::ForgetAll() { queuedMessages.clear(), toldRewards = 0, toldOfWay = 0; }
namespace {
[[maybe_unused]] const bool forgetsBanners = (engine::OnReset(&PanelNotificationEvents::ForgetAll), true);
}

bool NotificationMessage::IsBefore(const NotificationMessage& other) const {
    return Priority != other.Priority ? Priority > other.Priority : Extra < other.Extra;
}

void PanelNotificationEvents::AddMessage(const std::string& tag, const std::string& msg, float duration, int priority,
                                         std::function<bool()> isNews) {
    Queue({.Tag = tag, .Message = msg, .Duration = duration, .Priority = priority, .isNews = std::move(isNews)});
}

void PanelNotificationEvents::AddReport(const std::string& msg, std::function<void()> whenRead) {
    Queue({.Tag = "Report", .Message = msg, .Duration = 5, .Priority = AboutPlayer, .whenRead = std::move(whenRead)});
}
void PanelNotificationEvents::AddFightReport(const std::string& msg, std::function<void()> whenRead) {
    Queue({.Tag = OfFight, .Message = msg, .Duration = 5, .Priority = AboutPlayer, .whenRead = std::move(whenRead)});
}
void PanelNotificationEvents::AddSettled(const std::string& msg) {
    Queue({.Tag = "Settled", .Message = msg, .Duration = 5, .Priority = AboutPlayer, .whenRead = [] {}});
}

static std::string Said(const std::string& writer, const std::string& writersName, const std::string& text) {
    auto* host = PanelNotificationEvents::Host;
    return (host ? host->NameOf(writer, writersName) : writersName) + ": " + UILabel::Plain(text);
}
void PanelNotificationEvents::AddPrivateChat(const std::string& writer, const std::string& writersName,
                                             const std::string& text) {
    Queue({.Tag = "UnReadUserChatMsg",
           .Message = Said(writer, writersName, text),
           .Duration = 3,
           .writer = writer,
           .writersName = writersName});
}
void PanelNotificationEvents::AddAllianceChat(const std::string& writer, const std::string& writersName,
                                              const std::string& text) {
    AddMessage("AllianceChat", Said(writer, writersName, text), 2.75f, 0);
}
void PanelNotificationEvents::AddEventChat(const std::string& writer, const std::string& writersName,
                                           const std::string& text) {
    AddMessage("EventChat", Said(writer, writersName, text), 2.75f, 0);
}

void PanelNotificationEvents::AddAchievement(const std::string& id, const std::string& heading,
                                             const std::string& text) {
    if (GetNotificationsWithTag(id).empty()) Queue({eNotificationType::ACHIEVEMENT, id, heading, text, 2.25f, 0, 10});
}

void PanelNotificationEvents::AddQuestTask(const std::string& tag, const std::string& description,
                                           const std::string& progress, int taskIndex) {
    Forget(OnTheWay);
    for (NotificationMessage& message : queuedMessages) {
        if (message.Tag == tag) message.Message = progress;
        if (message.Tag == tag || (message.Type == eNotificationType::QUEST && message.Title == description))
            return void(message.wasCutOff = false);
    }
    Queue({eNotificationType::QUEST, tag, description, progress, 1.75f, taskIndex, 5});
}

// Reports progress every ten minutes at most, because nearly every fight advances some goal.
void PanelNotificationEvents::AddQuestProgress(const std::string& description, const std::string& progress,
                                               int percentLeft) {
    constexpr std::int64_t SecondsBetweenReports = 600;
    if (GameClock::Seconds() - GameClock::Past(toldOfWay) < SecondsBetweenReports) return;
    for (const NotificationMessage& message : queuedMessages) {
        if (message.Type != eNotificationType::QUEST) continue;
        if (message.Tag != OnTheWay || (message.Title != description && message.Extra < percentLeft)) return;
    }
    Forget(OnTheWay);
    Queue({.Type = eNotificationType::QUEST,
           .Tag = OnTheWay,
           .Title = description,
           .Message = progress,
           .Duration = 1.75f,
           .Extra = percentLeft,
           .deeds = 0});
}

// Names the gift, since the player may have asked for several. Without a giver, shows only `title`.
void PanelNotificationEvents::AddGift(const std::string& title, const std::string& giver, const RewardItem& gift) {
    // If there are several gifts, the player finds the others in the inbox.
    if (!GetNotificationsWithTag("Gift").empty()) return;
    std::string what = Host ? Host->TitleOf(gift) : "";
    AddMessage("Gift", UILabel::Plain(giver.empty() ? title : Localize("k_DD_DONATED", giver, what)), 1.75f, 0);
}

void PanelNotificationEvents::ForgetGifts() { Forget("Gift"), Forget("InboxReward"); }

void PanelNotificationEvents::AddAnnouncement(const std::string& player, const std::string& lootCase,
                                              const std::string& robot, eRarity rarity, const std::string& picture) {
    std::string text = Localize("k_LOOTCASE_ANNOUNCEMENT", player, Localize("k_RARITY_" + std::string(NameOf(rarity))),
                                ToUpper(robot), Localize("k_LOOT_" + lootCase));
    Forget(eNotificationType::ANNOUNCEMENT);
    Queue({eNotificationType::ANNOUNCEMENT, "", "", text, 4, 0, 0, rarity, picture});
}

void PanelNotificationEvents::ShowPendingNotifications() {
    if (HasNext()) Host->ShowNext();
}

bool PanelNotificationEvents::TellsAboutPlayer() {
    auto isAboutPlayer = [](const NotificationMessage& message) {
        return !IsDeed(message) && message.Priority >= AboutPlayer;
    };
    const auto* told = Host ? Host->Told() : nullptr;
    ForgetOld();
    return (told && isAboutPlayer(*told)) || std::ranges::any_of(queuedMessages, isAboutPlayer);
}

std::vector<NotificationMessage> PanelNotificationEvents::GetNotificationsWithTag(const std::string& tag) {
    std::vector<NotificationMessage> found;
    for (const NotificationMessage& message : queuedMessages)
        if (message.Tag == tag) found.push_back(message);
    return found;
}

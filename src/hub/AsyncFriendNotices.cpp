#include "hub/AsyncFriendNotices.h"

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "engine/base/Json.h"
#include "online/backend/Ask.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ActivityCalls.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/GoalCalls.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "player/items/EconomyEvents.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/GoalEvents.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/quests/AchivementBase.h"
#include "progression/quests/AchivementManager.h"
#include "progression/quests/Quest.h"
#include "robots/CharacterDetails.h"
#include "ui/events/PanelNotificationEvents.h"

AsyncFriendNotices::AsyncFriendNotices() {
    QV_AsyncNotices::OnNoticeEvent.Add(this, &AsyncFriendNotices::OnNotice);
    QV_AsyncMultiplayer::OnUpdateUserNameSuccessEvent.Add(this, [](auto&&...) {
        for (auto& each : QV_Friends::Own().friendList)
            if (each->user) QV_AsyncChat::Ring(each->user->userName);
    });
}

void AsyncFriendNotices::AskForAll() {
    GetFriendList::RefreshAll(), GetPendingGiftRequests::RefreshAll(), GetChallenges::Refresh();
}

void AsyncFriendNotices::OnLoggedIn() {
    AskForAll();
    if (!std::exchange(isListening_, true)) ListenToDeeds();
    tasksTold_.clear();
    ReportAchievements reached{QV_SignedIn::Me(), {}};
    for (const AchivementBase& each : AchivementManager::Instance->m_achListWithProgress)
        if (each.IsComplete) reached.goal.emplace_back(NameOf(each.AchivementType));
    if (!reached.goal.empty()) AskService(reached);
}

// Changes the friend's name in the lists at once, because fetching them again takes a moment.
static void FollowNewName(const std::string& before, const std::string& now) {
    QV_Friends& own = QV_Friends::Own();
    if (Ptr<QV_Friend> known = own.Find(before); known && known->user) known->userName = known->user->userName = now;
    for (auto& open : own.challenges)
        if (QV_SignedIn::IsMatched(open->userName, before)) open->userName = open->user->userName = now;
    GetChallenges::Refresh();
    QV_AsyncChat::Instance->FollowNewName(before, now);
}

// Most notices only say that something is new. The data itself is then fetched from the service.
void AsyncFriendNotices::OnNotice(const OBNotificationMessage& notice) {
    const Json& details = notice.details();
    auto from = engine::FromJson<Ptr<QV_User>>(notice.from()).Or(nullptr);
    if (!from || from->IsMatched(QV_SignedIn::userName)) return;
    auto tell = [from](const std::string& text, std::function<bool()> isNews = {}) {
        PanelNotificationEvents::AddMessage("Friend", Localize(text, MachineSign::Name(*from)), 3, 0, isNews);
    };
    // Shows a notice about the challenge, unless the challenge has changed meanwhile.
    auto tellOfChallenge = [&](const char* key, bool isDecided) {
        auto find = [id = details["sessid"].Text(), isDecided] {
            Ptr<QV_Challenge> now = QV_SignedIn::IsInitialized() ? QV_Friends::Own().FindChallenge(id) : nullptr;
            return now && now->result.empty() != isDecided ? now : nullptr;
        };
        auto told = [find, key, name = MachineSign::Name(*from)](auto&) {
            Ptr<QV_Challenge> now = find();
            if (!now) return;
            const std::string text = Localize(key + ToUpper(now->result), name, now->own, now->theirs);
            PanelNotificationEvents::AddMessage("Challenge", text, 3, 0, [find] { return bool(find()); });
        };
        AskService(GetChallenges{QV_SignedIn::Me()}, {this, told});
    };
    if (notice.type == OBMsgType::MSG_TYPE_FRIEND_REQUEST) {
        auto waits = [user = from->userName] {  // false once the friend request is no longer open
            return QV_SignedIn::IsInitialized() && QV_FriendRequests::Own().Find(user);
        };
        AskService(GetPendingFriendRequests{QV_SignedIn::Me()}, {this, [=](auto&) { tell("k_FRIENDS_WANTS", waits); }});
    }
    if (notice.type == OBMsgType::MSG_TYPE_USER_ACTION) {
        GetFriendList::RefreshAll();
        if (details["action"].Text() == "renamed") FollowNewName(details["before"].Text(), from->userName);
        if (details["action"].Text() == "friend_accepted") tell("k_FRIENDS_NOW");
    }
    if (notice.type == OBMsgType::MSG_TYPE_GIFT_REQUEST_RECEIVED && QV_ServerLayer::IsGiftingEnabled) {
        auto wishes = [user = from->userName] {
            return QV_SignedIn::IsInitialized() && QV_GiftRequests::Own().GetGiftRequest(user);
        };
        AskService(GetPendingGiftRequests{QV_SignedIn::Me()}, {this, [=](auto&) { tell("k_FRIENDS_WISH", wishes); }});
    }
    if (notice.type == OBMsgType::MSG_TYPE_NEW_CHALLENGE) {
        tellOfChallenge("k_CHALLENGE_FROM", false);
    }
    if (notice.type == OBMsgType::MSG_TYPE_CHALLENGE_REPLY) {
        tellOfChallenge("k_CHALLENGE_END_", true);
    }
    if (notice.type == OBMsgType::MSG_TYPE_SESSION_CLOSED) {
        tellOfChallenge("k_CHALLENGE_", true);
    }
    if (notice.type == OBMsgType::MSG_TYPE_GIFT_RECEIVED) QV_AsyncInventory::Instance->LoadUserInventory();
}

static void Tell(const char* type, const TextMap& data) {
    if (QV_SignedIn::IsInitialized()) AskService(PostActivity::Own(type, data));
}

void AsyncFriendNotices::TellOfQuest(const Quest& quest) {
    const std::string& id = quest.Event().LeagueID();
    int done = 0;
    for (const TaskBase& task : quest.m_QuestTasks) done += task.Completions();
    if (!QV_SignedIn::IsInitialized() || done <= tasksTold_[id]) return;
    AskService(ReportQuestProgress{id, QV_SignedIn::Me(), double(done)}, {this, [this, id, done](auto& now) {
                                                                              if (!now.IsLost()) tasksTold_[id] = done;
                                                                          }});
    if (quest.IsDone()) AskService(UpdateQuestStatus{id, QV_SignedIn::Me(), "complete"});
}
// Reports the progress of all quests. The service may have missed some, without a connection or because the program has
// ended.
void AsyncFriendNotices::TellOfQuests() {
    if (!EventManager::Instance) return;
    for (auto& event : EventManager::Instance->GetEvents(eGameMode::QUEST, QV_LeagueStatus::None))
        if (event->m_ThisEventQuest) TellOfQuest(*event->m_ThisEventQuest);
}

void AsyncFriendNotices::ListenToDeeds() {
    GoalEvents::OnAchieved.Add(this, [](const AchivementBase& reached) {
        if (QV_SignedIn::IsInitialized())
            AskService(ReportAchievements{QV_SignedIn::Me(), {std::string(NameOf(reached.AchivementType))}});
    });
    GoalEvents::OnTaskProgress.Add(this, [this](const Quest& quest, auto&, int completions) {
        if (completions > 0) TellOfQuest(quest);
    });
    QV_AsyncLeagues::OnRefreshedEvent.Add(this, &AsyncFriendNotices::TellOfQuests);
    auto robot = [](eCharacterNames name, eRarity rarity) {
        return TextMap{{"robot", std::string(engine::NameOf(name))}, {"rarity", std::string(engine::NameOf(rarity))}};
    };
    EconomyEvents::OnRobotGiven.Add(this, [robot](const CharacterDetails& won, bool hadOne) {
        if (!hadOne) Tell("ROBOT_WON", robot(won.m_eNames, won.m_characterRarity));
    });
    QuestCallbackManager::Instance().m_OnRankUp.Add(
        this, [robot](eCharacterNames name, eRarity rarity, auto, auto, int rank) {
            TextMap data = robot(name, rarity);
            data["rank"] = std::to_string(rank + 1);
            if (rank > 1) Tell("ROBOT_RANK", data);
        });
    QuestCallbackManager::Instance().m_StoryEpisodeCompleted.Add(this, [](int story, int season, int episode) {
        auto map = StoryModeManager::Instance().GetStory(story)->GetSeason(season)->GetEpisode(episode);
        Tell("STORY_ENDED",
             {{"episode", fmt::format("{},{},{}", story, season, episode)}, {"map", map ? map->m_episodeName : ""}});
    });
    EconomyEvents::OnLevelReached.Add(this, [](auto&) {
        Tell("LEVEL_REACHED", {{"level", std::to_string(PlayerData::Instance->m_XpLevels->m_CurrentXpLevel)}});
    });
}

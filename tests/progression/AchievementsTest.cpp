#include <algorithm>

#include "Test.h"
#include "config/inbox/Inbox.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "engine/base/Json.h"
#include "player/AchievementEvents.h"
#include "player/QuestCallbackManager.h"
#include "player/items/InboxMessage.h"
#include "progression/quests/AchivementBase.h"
#include "progression/quests/AchivementManager.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

class Achievements : public testing::Test {
protected:
    Achievements() { Begin(); }
    ~Achievements() override { engine::Reset(); }

    void Begin() {
        manager = std::make_unique<AchivementManager>();
        manager->Initialize();
        manager->InitializeAchievementsHandlers();
    }
    AchivementBase& Of(eAchivementType type) {
        return *std::ranges::find(manager->m_achListWithProgress, type, &AchivementBase::AchivementType);
    }
    static int GoldInInbox() {
        int gold = 0;
        for (auto& message : Inbox::GetAllRewardList())
            for (const RewardItem& item : InboxMessage::ReadRewards(message->rewardData)) gold += item.m_quantity;
        return gold;
    }
    static std::size_t Banners(const AchivementBase& of) {
        return PanelNotificationEvents::GetNotificationsWithTag("Ach_" + std::to_string(of.AchivementID)).size();
    }

    std::unique_ptr<AchivementManager> manager;
};

}  // namespace

TEST_F(Achievements, EachIsRewardedOnceWhenItIsReached) {
    AchivementBase& specials = Of(eAchivementType::SomethingSpecial1);
    for (int i = 0; i < specials.Threshold; ++i)
        QuestCallbackManager::Instance().m_OnSpecialDone({}, false, {}, {}, {});
    EXPECT_FALSE(specials.IsComplete) << "the fight is not over";
    manager->ReportProgressAtGameEnd();
    EXPECT_TRUE(specials.IsComplete);
    EXPECT_EQ(Banners(specials), 1u);
    EXPECT_EQ(GoldInInbox(), specials.goldRwd);

    // Two levels of an achievement are reached at once. Other rarities and other modes don't count.
    AchievementEvents::m_OnCharOwnedForRarity(eRarity::STAR_2, 8);
    EXPECT_TRUE(Of(eAchivementType::TwoCool1).IsComplete && Of(eAchivementType::TwoCool2).IsComplete);
    EXPECT_EQ(Of(eAchivementType::TwoCool3).Count, 8);
    EXPECT_EQ(Of(eAchivementType::Starman1).Count, 0);
    AchievementEvents::m_onEpisodeComplete(eGameMode::PVE_EVENT);
    AchievementEvents::m_onEpisodeComplete(eGameMode::STORY_MODE);
    EXPECT_EQ(Of(eAchivementType::StoryAccomplish1).Count, 1);

    int gold = GoldInInbox();
    AchievementEvents::m_OnCharOwnedForRarity(eRarity::STAR_2, 9);
    manager->CheckForAchievementUnlockAtGameLaunch();
    EXPECT_EQ(GoldInInbox(), gold);
}

TEST_F(Achievements, ProgressSurvivesRestartsAndUpdates) {
    int place = Of(eAchivementType::SomethingSpecial2).AchivementID;
    AchivementBase& other = Of(eAchivementType::SomethingSpecial2);
    int configured = other.Threshold;
    struct {
        std::string record;
        int threshold, count;
        bool complete;
    } cases[] = {{"$$;15$$;15$$;1$$;1$$;", 15, 15, true},             // reached before this version made it harder
                 {"$$;5000$$;40$$;0$$;0$$;", configured, 40, false},  // not reached; this version has made it easier
                 {"$$;x$$;40$$;0$$;0$$;", configured, 40, false}};
    for (auto& c : cases) {
        Json saved = Json::Object();
        saved.Set("Ach_" + std::to_string(place), std::to_string(place) + c.record);
        saved.Set("Ach_5000", "5000$$;1$$;1$$;1$$;0$$;");
        manager->LoadData(saved);
        const AchivementBase& read = manager->m_achListWithProgress[std::size_t(place)];
        EXPECT_EQ(std::tuple(read.Threshold, read.Count, read.IsComplete), std::tuple(c.threshold, c.count, c.complete))
            << c.record;
    }
    manager->LoadData(Json(""));  // a save without achievements
    AchievementEvents::m_OnCharOwnedForRarity(eRarity::STAR_3, 1);
    Json saved = manager->Pack();

    // The game was closed before the save noted that the gold was sent. It is sent only once all the same.
    int gold = GoldInInbox();
    AchivementBase& robot = Of(eAchivementType::ThreesACrowd1);
    robot.IsRewarded = false;
    saved.Set("Ach_" + std::to_string(robot.AchivementID), robot.Pack());
    Begin();
    manager->LoadData(saved);
    EXPECT_TRUE(Of(eAchivementType::ThreesACrowd1).IsComplete);
    manager->CheckForAchievementUnlockAtGameLaunch();
    EXPECT_EQ(GoldInInbox(), gold);
    EXPECT_TRUE(Of(eAchivementType::ThreesACrowd1).IsRewarded);
}

#include "OnService.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "core/ShowTypes.h"
#include "engine/base/Json.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/Widgets.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncLeagues.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/QuestCallbackManager.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ModeData.h"
#include "progression/quests/AchivementManager.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "screens/frame/UIManager.h"
#include "screens/home/SessionStart.h"
#include "tester/Walkthrough.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

class Objectives : public InMenu {};
class SeasonGoals : public OnService {
protected:
    static std::int64_t Gold() { return PlayerData::Instance->m_wallet->Gold(); }
    bool ShowSeason() {
        bool isOpen = Press("PanelMenuPlayer", "OnButton_Objectives") && ShownWithin("PanelMenuObjectives", 5);
        engine::RunFrames(60);  // until the page has slid in
        isOpen = isOpen && (ui.Find("PanelMenuObjectivesSeason") || Press("PanelMenuSubNavigation", "Tab_0"));
        engine::RunFrames(60);
        return isOpen;
    }
};

}  // namespace

TEST_F(Objectives, AnAchievementIsAnnouncedRewardedAndListed) {
    ASSERT_TRUE(Start());
    engine::RunFrames(60);  // until the home page has seen that the inbox is empty
    // The player performs special moves in a fight.
    for (int i = 0; i < 25; ++i) QuestCallbackManager::Instance().m_OnSpecialDone({}, false, {}, {}, {});
    AchivementManager::Instance->ReportProgressAtGameEnd();
    ASSERT_TRUE(RunUntil(
        [&] {
            return ui.Find("PanelNotification") &&
                   ui.Text("PanelNotification", "labelTitleAchievement") == "Something Special I";
        },
        15));

    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Collect"));
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 5);
    ASSERT_TRUE(TakeRewards());

    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    ASSERT_TRUE(ShownWithin("PanelMenuObjectivesSeason", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_2"));
    ASSERT_TRUE(ShownWithin("PanelMenuObjectivesAchievements", 5));
    EXPECT_EQ(ui.Text("PanelMenuObjectivesAchievementsObject", "labelProgress"), "2/3");
    engine::RunFrames(30);
    auto* scroll = ui.Find("PanelMenuObjectivesAchievements")
                       ->Object()
                       .FindChild("scrollAchievements")
                       ->Get<engine::UIScrollView>();
    for (int i = 0; i < 4; ++i) scroll->SetDragAmount(0, 1);
    const float read = scroll->Panel().Place().y;
    RewardAnalyser::ProcessRewardList({{eItemCategory::GACHA, int(GachaType::PREMIUM), -1, 1}});
    engine::RunFrames(30);
    EXPECT_NEAR(scroll->Panel().Place().y, read, 1) << "a prize has arrived while the player reads the list";
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 5));
}

TEST_F(SeasonGoals, GiveOneRewardAndASecondOneWithThePass) {
    ASSERT_TRUE(OpenEvents());
    QuestSystemManager& quests = *QuestSystemManager::Instance;
    ASSERT_TRUE(RunUntil([&] { return quests.GetValidSeasonQuest(); }, 10));
    Quest& goals = *quests.GetValidSeasonQuest();
    for (int i = goals.m_QuestTasks[0].TaskMax(); i > 0; --i) goals.OnEvent({eQuestTaskTypes::FIGHT_WIN_FIGHT_TYPE});
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Gold, 300);
    engine::RunFrames(60);
    ASSERT_TRUE(ShowSeason());
    const Quest& season = *quests.GetValidSeasonQuest();
    EXPECT_EQ((season.SecondsLeft() - season.m_QuestTasks.back().TimeToUnlock()) % 86400, 0)
        << "both countdowns end together";
    EXPECT_TRUE(ui.Text("PanelMenuObjectivesSeason", "labelTimer")
                    .ends_with(QVAsyncTimer::FormattedTime(season.SecondsLeft())));
    EXPECT_EQ(ui.Badge("PanelMenuPlayer", "badgeObjectives"), 1) << "the reward hasn't been collected";
    std::int64_t before = Gold();
    auto isOnClaim = [] {
        return std::ranges::any_of(engine::FindAll<engine::UICollider>(), [](auto* touch) {
            return touch->handler == "OnButton_Claim" && touch->Object().FindChild("_chosen");
        });
    };
    for (int left = 60; left-- && !isOnClaim();) Walkthrough::Hold(engine::Key::Tab);
    ASSERT_TRUE(isOnClaim());
    for (int press = 0; press < 6; ++press, engine::RunFrames(60)) Walkthrough::Hold(engine::Key::Return);
    EXPECT_EQ(Gold(), before + 5) << "the keys haven't bought the pass";
    EXPECT_FALSE(ui.Find("PanelPopupStoreItemInfo"));
    EXPECT_FALSE(ui.CanPress("PanelMenuObjectivesSeasonObject", "OnButton_Claim"));

    ASSERT_TRUE(Press("PanelMenuObjectivesSeasonObject", "OnButton_GetPass"));
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Close"));
    engine::RunFrames(60);
    ASSERT_TRUE(ShownWithin("PanelMenuObjectivesSeason", 5)) << "the page from which the player came";
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuObjectivesSeasonObject", "OnButton_GetPass"));
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    ASSERT_TRUE(TakeRewards());
    ASSERT_TRUE(ShowSeason());
    before = Gold();
    ASSERT_TRUE(Press("PanelMenuObjectivesSeasonObject", "OnButton_ClaimSeason"));
    ASSERT_TRUE(TakeRewards());
    EXPECT_EQ(Gold(), before + 10);
}

TEST_F(SeasonGoals, AreCollectedTogetherUnlessTheWalletIsFull) {
    ASSERT_TRUE(OpenEvents());
    QuestSystemManager& quests = *QuestSystemManager::Instance;
    ASSERT_TRUE(RunUntil([&] { return quests.GetValidSeasonQuest(); }, 10));
    Quest& season = *quests.GetValidSeasonQuest();
    int gold = 0;
    for (TaskBase& task : season.m_QuestTasks) {
        season.OnEvent({task.m_TaskDefn.m_eTaskType, task.m_TaskDefn.m_EnumParam, task.m_TaskDefn.Target()});
        if (!task.IsTaskCompleted()) continue;
        for (const RewardItem& item : task.m_TaskDefn.m_BasicRwds.m_ItemList)
            gold += item.IsMoney(eCurrency::Gold) ? item.m_quantity : 0;
    }
    const int reached = season.GetClaimCount(false);
    ASSERT_GT(reached, 1);
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    const std::int64_t limit = wallet.GetCurrencyLimit(eCurrency::Gold);
    wallet.AttemptCredit(eCurrency::Gold, int(limit - Gold()));
    ASSERT_TRUE(ShowSeason());
    ASSERT_TRUE(Press("PanelMenuObjectivesSeason", "OnButton_ClaimAll"));
    ASSERT_TRUE(ComesIn("PanelPopupYesNo") && Press("PanelPopupYesNo", "OnButton_Left"));
    engine::RunFrames(60);
    EXPECT_EQ(season.GetClaimCount(false), reached) << "gold would be lost";

    wallet.AttemptDebit(eCurrency::Gold, 1000, "test", {});
    ASSERT_TRUE(Press("PanelMenuObjectivesSeason", "OnButton_ClaimAll"));
    ASSERT_TRUE(TakeRewards());
    EXPECT_EQ(season.GetClaimCount(false), 0);
    EXPECT_EQ(Gold(), limit - 1000 + gold);
    EXPECT_FALSE(ui.CanPress("PanelMenuObjectivesSeason", "OnButton_ClaimAll"));
}

TEST_F(SeasonGoals, TheirListStaysScrolledWhenAnEventBegins) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(RunUntil([&] { return QuestSystemManager::Instance->GetValidSeasonQuest(); }, 10));
    ASSERT_TRUE(ShowSeason());
    auto* scroll = ui.Find("PanelMenuObjectivesSeason")->Object().FindChild("scrollDays")->Get<engine::UIScrollView>();
    const float top = scroll->Panel().Place().y;
    for (int i = 0; i < 4; ++i) scroll->SetDragAmount(0, 1);  // scrolls to the end, where the next days then appear
    const float read = scroll->Panel().Place().y;
    ASSERT_GT(read, top + 600);
    QV_AsyncLeagues::OnLeagueStatusChangedEvent(EventManager::Instance->GetEvents(eGameMode::QUEST, {})[0]->league);
    engine::RunFrames(120);
    EXPECT_NEAR(scroll->Panel().Place().y, read, 1);
}

TEST_F(SeasonGoals, TheDailyQuestAnnouncesItsRewardInTheMenu) {
    ASSERT_TRUE(OpenEvents());
    engine::RunFrames(120);
    Quest* ofTheDay = nullptr;
    for (auto& event : QuestSystemManager::Instance->GetAllValidQuests())
        if (event->m_ThisEventQuest->IsSingleTask()) ofTheDay = event->m_ThisEventQuest.Get();
    ASSERT_TRUE(ofTheDay);
    const TaskBase& task = ofTheDay->m_QuestTasks[0];
    EXPECT_FALSE(ui.Find("PanelPopupItemReward"));
    ofTheDay->OnEvent({task.m_TaskDefn.m_eTaskType, task.m_TaskDefn.m_EnumParam, task.m_TaskDefn.Target()});
    ASSERT_TRUE(task.IsTaskCompleted());
    EXPECT_TRUE(ShownWithin("PanelPopupItemReward", 3));
}

TEST_F(SeasonGoals, CountWhatWasDoneBeforeThePlayerHadAName) {
    ASSERT_TRUE(Start());
    QuestCallbackManager::Instance().m_OnGachaOpen({GachaType::PREMIUM, GachaType::PREMIUM});
    engine::RunFrames(2);
    engine::Reset();
    ASSERT_TRUE(OpenEvents());
    auto count = [] {
        const Quest* season = QuestSystemManager::Instance->GetValidSeasonQuest();
        return season ? season->m_QuestTasks[1].TaskCount() : 0;
    };
    EXPECT_TRUE(RunUntil([&] { return count() == 2; }, 10)) << count() << " of its three loot cases";
}

TEST_F(SeasonGoals, TheShowThatThePlayerChoosesHoldsForLaterEvents) {
    ASSERT_TRUE(Files::WriteWhole(offered + "/PlayerTeamSystem/PlayerTeamConfig.txt",
                                  R"({"m_teamConfigs": [{"m_id": "spring", "m_endTime": 4000000000,
                                                         "m_showTypeList": ["DUVIZIRUD", "VEDEZADUZ"]}]})"));
    ASSERT_TRUE(Start());  // closes all popups, also the question which show the player supports
    const PlayerTeamSystem& shows = *PlayerData::Instance->m_PlayerTeamSystem;
    EXPECT_TRUE(shows.MustChoose());
    SessionStart::Begin();
    ASSERT_TRUE(SessionStart::ShowNext());
    for (int page = 0; page < 5; ++page) ASSERT_TRUE(Press("PanelPopupBrandEvent", "OnButton_Next"));
    ASSERT_TRUE(Press("PanelPopupBrandEventObject", "OnButton_Select"));
    EXPECT_EQ(shows.GetMySelectedShowType(), eShowType::DUVIZIRUD);
    EXPECT_FALSE(shows.MustChoose());

    auto league = Make<QV_League>();  // an event in which the shows compete; the game reads its plan again and again
    league->customConfigs.emplace_back(*Json::Parse(R"({"mode": "PVE_EVENT", "teamSelect": "true",
                         "modeData": {"eligibility": {"showType": ["VEDEZADUZ"]}}})"));
    EventData event(league);
    for (int read = 0; read < 2; ++read, event.CopyFrom(league))
        EXPECT_EQ(event.modeData->showTypeList, std::vector{eShowType::DUVIZIRUD});
}

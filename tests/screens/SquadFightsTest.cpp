#include "InMenu.h"
#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/widgets/Widgets.h"
#include "fight/audio/AudioManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "hub/ShortcutManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardItem.h"
#include "player/items/Thing.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeNode.h"
#include "progression/NodeFight.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/MapFight.h"
#include "screens/story/NextStoryFight.h"
#include "tester/Walkthrough.h"

class NewModes : public InMenu {};
class HostsTalk : public InMenu {};
class AutoFights : public InMenu {
protected:
    bool ReadsResult() {  // skips the dialogue before the fight, if there is one, and waits for the result
        engine::RunFrames(30);
        for (int i = 0; i < 60 && ui.Find("PanelMenuNarration"); ++i) Walkthrough::Hold(engine::Key::Return);
        return ShownWithin("PanelGameResults", 2);
    }
    void Lose() {
        PlayerData& player = *PlayerData::Instance;
        player.m_XpLevels->m_CurrentXpLevel = 6;
        player.m_XpLevels->CacheXpLevelUp();
        player.UnlockAutoFight();
        for (auto& robot : player.GetTopCharacters(9)) robot->m_Damage = 1;
        ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
        ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_AutoFight"));
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"))
            << "the game asks, because the robots would probably lose";
        ASSERT_TRUE(ReadsResult());
        engine::RunFrames(120);
    }
};

TEST_F(NewModes, AreAnnouncedOnce) {
    ASSERT_TRUE(Start());
    PlayerData::Instance->m_XpLevels->levelUpModes = {eGameMode::PVE_EVENT, eGameMode::PVP_EVENT};
    RewardAnalyser::CacheRewards(eGameMode::MAX, "A prize", "", {{eCurrency::Gold, 5}});
    UIManager::Instance->GetMenuTutorialActive();
    EXPECT_TRUE(TakeRewards()) << "the rewards come first";
    for (int mode = 0; mode < 2; ++mode) {
        ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelPopupModeUnlocked", "OnButton_Close"); }, 10));
        mode ? UIManager::Instance->OnInput_Back() : void(ui.Press("PanelPopupModeUnlocked", "OnButton_Close"));
        engine::RunFrames(60);
    }
    EXPECT_EQ(ui.Find("PanelPopupModeUnlocked"), nullptr);
    EXPECT_TRUE(PlayerData::Instance->m_XpLevels->levelUpModes.empty());

    PlayerData::Instance->m_XpLevels->levelUpModes = {eGameMode::PVE_EVENT};
    UIManager::Instance->GetMenuTutorialActive();
    ASSERT_TRUE(Press("PanelPopupModeUnlocked", "OnButton_Go"));
    EXPECT_TRUE(ComesIn("PanelMenuEvents"));
}

TEST_F(AutoFights, UnlockAtALevelAndWinTheNode) {
    ASSERT_TRUE(Start());
    StoryModeProgressionData& story = *StoryModeProgressionData::Current();
    auto place = [&] { return std::pair(story.m_currentEpisodeIndex, story.m_currentNodeIndex); };
    auto before = place();
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_AutoFight"));
    EXPECT_EQ(place(), before) << "the button only says at which level it opens";
    // Makes the player's robots so strong that they win the automatic fight.
    for (auto& robot : PlayerData::Instance->GetTopCharacters(9)) robot->m_Damage *= 4;
    PlayerData::Instance->m_XpLevels->m_CurrentXpLevel = 6;
    PlayerData::Instance->m_XpLevels->CacheXpLevelUp();  // otherwise the popup about the new level would open here
    for (bool isFirst : {true, false}) {
        UIManager::Instance->OnInput_Back();
        ASSERT_TRUE(ComesIn("PanelMenuHome"));
        ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
        EXPECT_EQ(ui.CanPress("PanelPopupEpisodeUnlocked", "OnButton_Close"), isFirst) << "the announcement comes once";
        if (isFirst) ui.Press("PanelPopupEpisodeUnlocked", "OnButton_Close");
        engine::RunFrames(60);
    }
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_AutoFight"));
    EXPECT_TRUE(ShownWithin("PanelMenuNarration", 2)) << "the dialogue comes before an automatic fight, too";
    ASSERT_TRUE(ReadsResult());
    EXPECT_NE(place(), before);
    EXPECT_EQ(story.m_currentWinStreak, 1);
    EXPECT_EQ(ui.Text("PanelGameResults", "labelRobotNamePlayer"), ui.Text("PanelMenuPlayer", "labelPlayer"));
    for (const char* page : {"what it has cost", "what it gave"}) {
        engine::RunFrames(120);
        EXPECT_EQ(ui.Find("PanelMenuNavigation"), nullptr) << "tabs cover " << page;
        ASSERT_TRUE(ui.CanPress("PanelGameResults", "OnButton_Continue")) << page;
        Walkthrough::Hold(engine::Key::Escape);  // on these pages, the back key continues as the button does
    }
    EXPECT_TRUE(ShownWithin("PanelMenuStory", 5));
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 5));
}

TEST_F(AutoFights, TheResultOfADefeatIsShownBeforeAnOffer) {
    ASSERT_TRUE(Start());
    ASSERT_NO_FATAL_FAILURE(Lose());
    EXPECT_NE(ui.Text("PanelGameResults", "labelDefeatStats"), "");
    EXPECT_FALSE(ui.Find("PanelPopupUpgradeOffer")) << "the player reads the result first";
    ASSERT_TRUE(Press("PanelGameResults", "OnButton_Continue"));
    ASSERT_TRUE(RunUntil([&] { return ui.Find("PanelPopupUpgradeOffer"); }, 10));
    engine::RunFrames(10);
    EXPECT_FALSE(ui.CanPress("PanelPopupUpgradeOffer", "OnButton_Close"));
    Walkthrough::Hold(engine::Key::Escape);
    engine::RunFrames(10);
    EXPECT_TRUE(ui.CanPress("PanelPopupUpgradeOffer", "OnButton_Close")) << "the back key ends the animation";
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    std::int64_t gold = wallet.Gold();
    for (int i = 0; i < 10 && ui.Find("PanelPopupUpgradeOffer"); ++i)
        Walkthrough::Hold(engine::Key::Return), engine::RunFrames(30);
    ASSERT_FALSE(ui.Find("PanelPopupUpgradeOffer")) << "the player continues with the keys";
    EXPECT_EQ(wallet.Gold(), gold);
    EXPECT_TRUE(ShownWithin("PanelMenuStory", 5));
}

TEST_F(AutoFights, ADefeatLeadsToAnUpgrade) {
    ASSERT_TRUE(Start());
    PlayerData::Instance->m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1});
    ASSERT_NO_FATAL_FAILURE(Lose());
    ASSERT_TRUE(Press("PanelGameResults", "OnButton_Upgrade"));
    EXPECT_TRUE(ShownWithin("PanelMenuSquadInfoDetails", 5));
    auto isBack = [&] { return Walkthrough::Hold(engine::Key::Escape), ui.Find("PanelMenuStory"); };
    EXPECT_TRUE(RunUntil(isBack, 10)) << "the page from which the player came";
}

// Even the weakest robots win with a ticket.
TEST_F(AutoFights, ATicketWinsTheFightForSure) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    player.m_XpLevels->m_CurrentXpLevel = 6;
    player.m_XpLevels->CacheXpLevelUp();
    player.UnlockAutoFight();
    Thing ticket(eItemCategory::AUTO_WIN_TICKET, eDifficulty::EASY);
    player.m_PlayerInventory->Add(ticket);
    for (auto& robot : player.GetTopCharacters(9)) robot->m_Damage = 1;
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    ASSERT_TRUE(Press("PanelMenuSquadSelect", "OnButton_AutoFight"));
    int before = StoryModeProgressionData::Current()->m_currentWinStreak;
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(ReadsResult());
    EXPECT_EQ(StoryModeProgressionData::Current()->m_currentWinStreak, before + 1);
    EXPECT_EQ(player.m_PlayerInventory->Count(ticket), 0);
}

// Such a request comes when the game is started a second time with the name of a page, or when the player clicks a
// notification on the desktop.
TEST_F(AutoFights, ARequestForAnotherPageWaitsUntilTheResultWasRead) {
    ASSERT_TRUE(Start());
    Lose();
    ShortcutManager::SetLaunchScreen("LOOT_CASES");
    engine::RunFrames(120);
    ASSERT_TRUE(Press("PanelGameResults", "OnButton_Continue"));
    EXPECT_TRUE(ComesIn("PanelMenuLoot"));
}

TEST_F(AutoFights, EachBeltThatIsWonFillsTheScreen) {
    ASSERT_TRUE(Start());
    auto& story = *StoryModeProgressionData::Current();
    auto isForBelt = [](const EpisodeNode& node) {
        return node.HasFight() && FightForm::GetFightTitle(node.m_nodeFightList[0]->m_fightType);
    };
    for (int belt = 0; belt < 2; ++belt) {
        while (!isForBelt(*story.GetCurrentNode())) story.HandleStoryModeProgression();
        ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
        MapFight::FightByItself(Fight::Current().teams.PlayerTagTeam()->PlayerDetails(), true);
        UIManager::OnMenuUITransitionEvent(UIManager::MenuState::RESULTS);
        ASSERT_TRUE(ComesIn("PanelGameResults"));
        TakeRewards();  // rewards from the nodes that were skipped on the way to this fight
        ASSERT_TRUE(Press("PanelGameResults", "OnButton_Continue"));
        SceneObject& page = ui.Find("PanelGameResults")->Object();
        ASSERT_TRUE(RunUntil([&] { return page.FindChild("objBeltProgress")->IsActive(); }, 2));
        engine::RunFrames(45);
        SceneObject& picture = *page.FindChild("spriteBeltProgress");
        EXPECT_EQ(picture.transform.LocalScale().x, 1) << belt;
        EXPECT_EQ(picture.transform.LocalPosition(), glm::vec3(0)) << belt;
        EXPECT_EQ(page.FindChild("spriteBeltProgressBkg")->Get<engine::UIWidget>()->Alpha(), 1) << belt;
        ASSERT_TRUE(Press("PanelGameResults", "OnButton_Continue"));
        ASSERT_TRUE(ComesIn("PanelMenuStory"));
    }
}

TEST_F(HostsTalk, ARequestForAnotherPageDoesNotInterruptIt) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(PressFight());
    EXPECT_TRUE(AudioManager::Instance()->musicSources[int(eMusicLayers::MenuTransition)]->IsPlaying())
        << "the menu's music has an end of its own";
    ASSERT_TRUE(ShownWithin("PanelMenuNarration", 5));
    ShortcutManager::SetLaunchScreen("LOOT_CASES");
    engine::RunFrames(60);
    EXPECT_TRUE(ui.Find("PanelMenuNarration"));
    EXPECT_FALSE(ui.Find("PanelMenuLoot"));
}

#include <fmt/format.h>

#include "OnService.h"
#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "engine/scene/Loop.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "hub/GameManager.h"
#include "online/Asked.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/SavedDataCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncSavedData.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/HealReviveKits.h"
#include "player/items/PlayerWallet.h"
#include "player/items/SpecialCurrencyManager.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/events/EventData.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "save/SaveFile.h"
#include "save/SyncInfo.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/story/NextStoryFight.h"
#include "ui/PopUpBase.h"
#include "ui/widgets/NewsBadge.h"

// The player also uses another machine, and the service has its save, mostly with more progress than the one on this
// machine. The service can report that save at any moment.
class AnotherSave : public OnService {
protected:
    static std::int64_t Cash() { return PlayerData::Instance->m_wallet->Balance(eCurrency::Cash); }
    static TextMap AtTheService() { return Asked(GetSavedData{QV_SignedIn::Me()})->Texts(); }

    static Json Saved() {
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        PlayerSaveData::Flush();
        return Json::Parse(SaveFile(Files::DataFolder() + "/player.save").Read().Or({})).Or({});
    }
    static void Hear(Json save) {  // tells the game that another machine has gone on from this save
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        SyncInfo info = *PlayerSaveData::Instance->GetLocalSyncInfo();
        info.device = "the other", info.progression += 1, info.Play();
        save.Set("syncInfo", info.Pack());
        QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent(
            {{"gameData", Crypto::Base64(save.Print())}, {"JsonSave", "1"}});
    }

    // A second machine, which goes on from the save that the service has.
    class OtherComputer {
    public:
        OtherComputer() { info.device = "the other"; }
        bool Save(double progress) {
            info.progression += progress, info.device = "the other";
            if (progress > 0) info.Play();
            save_.Set("syncInfo", info.Pack());
            texts_["gameData"] = Crypto::Base64(save_.Print()), texts_["compressed"] = "0";
            auto saved = Asked(UpdateSavedData{QV_SignedIn::Me(), texts_, revision_});
            if (saved) revision_ = *saved->revision;
            return bool(saved);
        }

    private:
        TextMap texts_ = AtTheService();
        Json save_ = *PlayerSaveData::GetDictionary(texts_["gameData"], true, true);
        std::int64_t revision_ = QV_AsyncSavedData::Instance->SavedRevision();

    public:
        SyncInfo info{save_["syncInfo"].Text()};
    };
};

TEST_F(AnotherSave, ReplacesTheDataOnEveryScreen) {
    ASSERT_TRUE(OpenEvents());
    double before = PlayerSaveData::Instance->GetLocalSyncInfo()->progression;
    for (auto screen : {"SQUAD", "STORY", "VERSUS", "EVENTS", "LOOT", "STORE", "SETTINGS", "OBJECTIVES", "HOME"}) {
        UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screen));
        engine::RunFrames(120);
        HearOfAnotherSave();
        engine::RunFrames(120);
        for (int page = 0; page < 8; ++page) {
            std::string tab = "Tab_" + std::to_string(page);
            if (!ui.CanPress("PanelMenuSubNavigation", tab)) continue;
            ui.Press("PanelMenuSubNavigation", tab);
            engine::RunFrames(60);
            HearOfAnotherSave();
            engine::RunFrames(60);
        }
    }
    EXPECT_GT(PlayerSaveData::Instance->GetLocalSyncInfo()->progression, before);
}

TEST_F(AnotherSave, UpdatesTheBadgesOfTheOpenScreen) {
    ASSERT_TRUE(OpenEvents());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    engine::RunFrames(60);
    auto badge = [this] { return ui.Badge("PanelMenuHomeObjectives"); };
    ASSERT_EQ(badge(), NewsBadge::Dot) << "the season is new";
    // As if the player had looked at the season's goals on the other machine.
    QuestSystemManager::Instance->GetValidSeasonQuest()->MarkVisited();
    HearOfAnotherSave();
    engine::RunFrames(60);
    EXPECT_EQ(badge(), 0);
}

TEST_F(AnotherSave, KeepsSpecialMoneyVisible) {
    ASSERT_TRUE(OpenEvents());
    const_cast<GameVariables&>(GameVariables::Instance()).m_SpecialCurrency.endTime = GameClock::Seconds() + 3600;
    const SpecialCurrencyManager& special = *PlayerData::Instance->m_SpecialCurrencyMgr;
    PlayerData::Instance->m_SpecialCurrencyMgr->CheckAndUpdateCurrency();
    ASSERT_TRUE(special.IsActive());
    HearOfAnotherSave();
    EXPECT_TRUE(special.IsActive());
}

// A save arrives from another machine while a robot's page is open. What the player then buys there must be for the
// robot in that save.
TEST_F(AnotherSave, KeepsThePagesOfRobotsUsable) {
    ASSERT_TRUE(OpenEvents());
    auto best = [] { return PlayerData::Instance->GetTopCharacters(1).at(0); };
    const Thing chip(eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1, best()->m_characterColors);
    const Thing kit(eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT);
    for (int i = 0; i < 2; ++i) PlayerData::Instance->m_PlayerInventory->Add(chip);
    PlayerData::Instance->m_PlayerInventory->Add(kit);
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 5000);

    PanelMenuSquadInfo::ShowSquad(best());
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfoDetails"));
    HearOfAnotherSave();
    engine::RunFrames(60);
    const int level = best()->m_currentLevel;
    ASSERT_TRUE(Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    EXPECT_TRUE(RunUntil([&] { return best()->m_currentLevel > level; }, 5));

    best()->SetCurrentHealth(1);
    UIManager::Instance->ShowItems(best(), eItemsState::HEAL_REVIVE);
    ASSERT_TRUE(ComesIn("PanelPopupRepair"));
    HearOfAnotherSave();
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelPopupRepair")) << "the robot is gone, so a repair kit would do nothing";
}

TEST_F(AnotherSave, ClosesTheChoiceOfRobotsThatThePlayerNoLongerHas) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Send());
    OtherComputer other;
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    player.GetOwnedCharacter(eCharacterNames::Tavro, eRarity::STAR_4)->StartPVPCoolDown();
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::VERSUS);
    ASSERT_TRUE(Press("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelMenuSquadSelectListObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelPopupCooldown"));
    ASSERT_TRUE(other.Save(9));
    QV_AsyncSavedData::Instance->GetUserSavedData();
    ASSERT_TRUE(RunUntil([&] { return !player.IsCharacterOwned(eCharacterNames::Tavro, eRarity::STAR_4); }, 20));
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelPopupCooldown")) << "the robot is gone, so the player would pay for nothing";
    EXPECT_FALSE(ui.Find("PanelMenuSquadSelectTeam"));
    EXPECT_TRUE(ui.CanPress("PanelMenuVersusModeObject", "OnButton_Select"));
}

// Progress made on one machine is there on the next, even if the player changes machines at once.
TEST_F(AnotherSave, GoesOnWithTheProgressOfTheOtherMachine) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Send());
    std::int64_t before = Cash();
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Cash, 500);
    QV_AsyncChat::OnChatMultipleConnectionFound();
    ASSERT_TRUE(IsSent());
    TextMap there = AtTheService();
    Json save = *PlayerSaveData::GetDictionary(there["gameData"], true, true);
    EXPECT_EQ(save["syncInfo"].Text(), PlayerSaveData::Instance->GetLocalSyncInfo()->Pack());

    ASSERT_TRUE(ComesIn("PanelPopupOk") && Press("PanelPopupOk", "OnButton_Center"));
    PlayerWallet wallet;  // the wallet on the other machine, where the player earns 500 cash more
    wallet.LoadData(save["Wallet"].Text());
    wallet.m_Currencies[eCurrency::Cash] += 500;
    save.Set("Wallet", wallet.Pack());
    SyncInfo info(save["syncInfo"].Text());
    info.device = "the other", info.Play();
    save.Set("syncInfo", info.Pack());
    there["gameData"] = Crypto::Base64(save.Print()), there["compressed"] = "0";
    ASSERT_TRUE(Asked(UpdateSavedData{QV_SignedIn::Me(), there, QV_AsyncSavedData::Instance->SavedRevision()}));
    EXPECT_TRUE(RunUntil([&] { return Cash() == before + 1000; }, 20));
}

// The other machine was slow or asleep: its last save reaches the service only after the player has gone on playing on
// this machine.
TEST_F(AnotherSave, IsTakenOverEvenIfItArrivesLate) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Send());
    QV_AsyncChat::OnChatMultipleConnectionFound();
    ASSERT_TRUE(IsSent());
    OtherComputer other;
    auto isHere = [&] {
        return PlayerSaveData::Instance->GetLocalSyncInfo()->progression > other.info.progression - 0.5;
    };
    ASSERT_TRUE(other.Save(1));
    now += 60;
    ASSERT_TRUE(ComesIn("PanelPopupOk") && Press("PanelPopupOk", "OnButton_Center"));
    ASSERT_TRUE(RunUntil(isHere, 20));
    engine::RunFrames(120);
    ASSERT_TRUE(IsSent());
    ASSERT_TRUE(other.Save(1)) << "no save from this machine has replaced it";
    QV_AsyncChat::OnChatOtherDeviceSaved();
    EXPECT_TRUE(RunUntil(isHere, 5));
}

// The other machine's save, which lacks this machine's latest progress, has reached the service first.
TEST_F(AnotherSave, IsReplacedByProgressThatThisMachineMadeBeforeItStopped) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Send());
    OtherComputer other;
    ASSERT_TRUE(other.Save(0));

    PlayerSaveData::Instance->m_fOverAllGameProgressionCount += 1;
    QV_AsyncChat::OnChatMultipleConnectionFound();
    ASSERT_TRUE(IsSent()) << "the service refuses this save";
    engine::RunFrames(60);
    ASSERT_TRUE(IsSent());
    Json save = PlayerSaveData::GetDictionary(AtTheService()["gameData"], true, true).value_or(Json());
    EXPECT_GT(SyncInfo(save["syncInfo"].Text()).progression, other.info.progression + 0.5);
}

// A purchase for gold is sent at once. So another machine knows it right after that, even if this one is asleep by
// then.
TEST_F(AnotherSave, ContainsAGoldPurchaseAtOnce) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Send());
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    ASSERT_TRUE(wallet.AttemptDebit(eCurrency::Gold, 5, "test"));
    engine::RunFrames(300);
    ASSERT_TRUE(IsSent());
    Json save = *PlayerSaveData::GetDictionary(AtTheService()["gameData"], true, true);
    EXPECT_EQ(save["Wallet"].Text(), wallet.Pack());
}

TEST_F(AnotherSave, IsTakenOverFromTheMachineThatThePlayerHasJustLeft) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Send());
    OtherComputer other;
    QV_AsyncChat::OnChatOtherDeviceAsked();
    ASSERT_TRUE(Send()) << "waits for the other machine's save";
    ASSERT_TRUE(other.Save(1));
    auto progress = [] { return PlayerSaveData::Instance->GetLocalSyncInfo()->progression; };
    EXPECT_TRUE(RunUntil([&] { return progress() > other.info.progression - 0.5; }, 10));
}

// A save arrives from another machine while the popup shows the calendars of daily rewards. The player may press a
// button there before the popup has noticed that.
TEST_F(AnotherSave, ReplacesTheCalendarsInAnOpenPopup) {
    ASSERT_TRUE(OpenEvents());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_DailyRewards"));
    ASSERT_TRUE(ComesIn("PanelPopupDailyRewards"));
    QV_DailyReward::Instance().ClaimRewards();
    HearOfAnotherSave();
    if (ui.CanPress("PanelDailyRewardGrid", "OnButton_Next")) ui.Press("PanelDailyRewardGrid", "OnButton_Next");
    engine::RunFrames(120);
    EXPECT_TRUE(ui.Find("PanelDailyRewardGrid"));
}

// The other machine's save contains neither the event nor the season's goal that the player has reached here. So both
// begin anew.
TEST_F(AnotherSave, ResetsEventsAndGoalsThatWereOnlyPlayedHere) {
    ASSERT_TRUE(OpenEvents());
    Json there = Saved();
    there.Set("existingEventsData", Json::Object());
    auto goal = []() -> TaskBase& { return QuestSystemManager::Instance->GetValidSeasonQuest()->m_QuestTasks.at(0); };
    goal().LoadData("0,1");  // marks the goal as reached
    ASSERT_TRUE(QuestSystemManager::Instance->GetValidSeasonQuest()->AttemptClaimReward(0, false));
    ASSERT_TRUE(OpenMap(true));
    auto map = MapPosition::Current().m_PvEEvent->m_PvEMode;
    ASSERT_TRUE(map->HandlePvEModeProgression());
    ASSERT_EQ(map->m_currentNodeIndex, 1);

    Hear(there);
    EXPECT_FALSE(goal().IsClaimed(false));
    EXPECT_FALSE(goal().IsTaskCompleted());
    EXPECT_FALSE(map->IsUnderWay());
    EXPECT_EQ(map->m_currentNodeIndex, 0);
    engine::RunFrames(120);
    ASSERT_TRUE(ComesIn("PanelMenuEventsObject")) << "the list of events";
    auto& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::PVE_EVENT);
    const int before = energy.EnergyLevel();
    ASSERT_TRUE(OpenMap(true));
    EXPECT_LT(energy.EnergyLevel(), before) << "the entry was paid in the old save only";
}

// The player has left this machine in the middle of a fight, and has advanced further in the story on another one.
TEST_F(AnotherSave, IsNotChangedByAFightThatBeganBeforeItArrived) {
    ASSERT_TRUE(OpenEvents());
    auto& story = *StoryModeProgressionData::Current();
    auto here = [] {
        const auto& now = *StoryModeProgressionData::Current();
        return std::pair(now.m_currentEpisodeIndex, now.m_currentNodeIndex);
    };
    const auto before = here();
    const Json then = Saved();
    while (here() == before || !story.GetCurrentNode()->HasFight()) story.HandleStoryModeProgression();
    const auto there = here();
    const Json later = Saved();
    Hear(then);
    ASSERT_EQ(here(), before);
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    Hear(later);
    ASSERT_EQ(here(), there);
    const std::int64_t cash = Cash();
    Fight::Current().End(true);
    EXPECT_TRUE(RunUntil([] { return GameManager::State() == eGameState::MENU; }, 5));
    engine::RunFrames(120);
    EXPECT_EQ(here(), there);
    EXPECT_EQ(Cash(), cash);

    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    while (ComesIn("PanelPopupItemReward")) PopupManager::Instance->AttemptClosePopup();
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"));
    Hear(then);
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelMenuSquadSelect")) << "these robots have no opponent any more";
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    Hear(later);
    // Starts the fight, as the game does after the hosts' dialogue.
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
    EXPECT_TRUE(RunUntil([] { return GameManager::State() == eGameState::MENU; }, 20));
    EXPECT_EQ(here(), there);
}

// When the other machine's save arrives, the player is just choosing the difficulty of an earlier episode on this
// machine.
TEST_F(AnotherSave, KeepsTheEpisodeThatWasReachedOnTheOtherMachine) {
    ASSERT_TRUE(OpenEvents(40));
    auto here = [] {
        const auto& now = *StoryModeProgressionData::Current();
        return std::tuple(now.m_currentSeasonIndex, now.m_currentEpisodeIndex, now.m_currentNodeIndex);
    };
    auto finishEpisode = [] {
        while (StoryModeProgressionData::Current()->HandleStoryModeProgression()) {
        }
    };
    finishEpisode();
    const auto before = here();
    const Json then = Saved();
    finishEpisode();
    const auto there = here();
    const Json later = Saved();
    Hear(then);
    ASSERT_EQ(here(), before);

    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY);
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    engine::RunFrames(60);
    const std::string card = fmt::format("{:02}_Episode", std::get<1>(before));
    ASSERT_TRUE(Press(card, "OnButton_Select") && ComesIn("PanelMenuDifficultyObject"));
    Hear(later);
    engine::RunFrames(60);
    EXPECT_EQ(here(), there);
}

TEST_F(AnotherSave, ResetsATourThatIsLockedOnTheOtherMachine) {
    ASSERT_TRUE(OpenEvents());
    const Json there = Saved();
    StoryModeProgressionData& tour = *StoryModeProgressionData::Of(1);
    ASSERT_EQ(tour.m_status, eStatus::LOCKED);
    tour.SetStatus(eStatus::UNLOCKED);
    tour.m_currentEpisodeIndex = 1, tour.m_CompletionRwdGiven = true;
    StoryModeManager::Instance().m_isTourOver = true;  // the game was about to lead the player back to the main story
    Hear(there);
    EXPECT_FALSE(StoryModeManager::Instance().m_isTourOver);
    const StoryModeProgressionData& heard = *StoryModeProgressionData::Of(1);
    EXPECT_EQ(heard.m_status, eStatus::LOCKED);
    EXPECT_EQ(heard.m_currentEpisodeIndex, 0);
    EXPECT_FALSE(heard.m_CompletionRwdGiven) << "otherwise the player would never get this prize";
}

TEST_F(AnotherSave, ResetsAnEventThatWasOnlyPlayedHere) {
    ASSERT_TRUE(OpenEvents());
    const Json before = Saved();
    ASSERT_TRUE(OpenMap(true));
    const EventData& event = *MapPosition::Current().m_PvEEvent;
    ASSERT_TRUE(event.m_PvEMode->IsUnderWay());
    Hear(before);
    EXPECT_FALSE(event.m_PvEMode->IsUnderWay());
    engine::RunFrames(120);
}

TEST_F(AnotherSave, ReplacesAnOpenMapAndAFightThatIsAboutToBegin) {
    ASSERT_TRUE(OpenEvents() && OpenMap(true));
    for (int frames : {0, 1, 20, 60, 200}) {
        if (ui.CanPress("00_Node", "OnButton_Select")) ui.Press("00_Node", "OnButton_Select");
        engine::RunFrames(frames);
        HearOfAnotherSave();
        engine::RunFrames(60);
        if (ui.Find("PanelMenuSquadSelect")) UIManager::Instance->OnInput_Back(), engine::RunFrames(90);
    }
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    engine::RunFrames(120);
    for (bool isThere : {false, true}) {
        ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"));
        if (!isThere) HearOfAnotherSave();
    }
    ASSERT_TRUE(EnterFight());
    HearOfAnotherSave();
    engine::RunFrames(300);
}

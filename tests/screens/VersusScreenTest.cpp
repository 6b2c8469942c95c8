#include <algorithm>
#include <atomic>
#include <cctype>
#include <numeric>
#include <set>

#include "InMenu.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "config/services/LeaderboardManager.h"
#include "core/Arenas.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/ShowTypes.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/resources/Resources.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UIScrollView.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "hub/ShortcutManager.h"
#include "localservice/LocalService.h"
#include "online/Asked.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/AsyncMatchMaking.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_Types.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "player/AccountLevel.h"
#include "player/AsyncProfileScores.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/OpponentData.h"
#include "progression/PlayedFight.h"
#include "progression/PlayerProfileData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/UnFinishedFightData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/events/ModeData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusResult.h"
#include "progression/versus/VersusSearch.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/Outfits.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/menu/PanelMenuNavigation.h"
#include "screens/menu/PanelMenuPlayer.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"
#include "screens/social/FriendCard.h"
#include "screens/social/PanelPopupChallenge.h"
#include "screens/squad/SquadLook.h"
#include "screens/squadselect/PanelMenuSquadSelectObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamEvents.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"
#include "screens/squadselect/TeamRequest.h"
#include "screens/versus/PanelMenuVersusModeObject.h"
#include "screens/versus/PanelMenuVersusRivals.h"
#include "screens/versus/PanelPopupFame.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"

namespace {

class VersusScreen : public InMenu {
protected:
    explicit VersusScreen(LocalService::Options options = {}) : service(OnClock(std::move(options))) {
        setenv("GAME_SERVICE", service.Address().c_str(), 1);
        engine::FileWriter::Flush();
        for (const std::string& file : Files::List(Files::DataFolder()))
            Files::Remove(Files::DataFolder() + "/" + file);
        Settings::Reload();
    }
    ~VersusScreen() override {
        engine::Reset();
        unsetenv("GAME_SERVICE");
    }
    // Closes popups about new levels and modes until the button can be pressed.
    bool PressBehindPopups(std::string_view panel, std::string_view button) {
        auto isFree = [&] {
            PopupManager::Instance->AttemptClosePopup();
            return ui.CanPress(panel, button);
        };
        return RunUntil(isFree, 20) && ui.Press(panel, button);
    }
    bool Open(const std::string& name) {
        if (!Start()) return false;
        Reach(8);
        if (!PressBehindPopups("PanelMenuNavigation", "Nav_3")) return false;
        if (!ShownWithin("PanelPopupLogin", 5)) return false;
        engine::RunFrames(30);
        UIInput::Selected()->Type(name);
        return Press("PanelPopupLogin", "OnButton_Create") && ShownWithin("PanelMenuVersusModeObject", 30);
    }
    // Presses a button that leads to a search, confirms the team, and waits for the opponent.
    bool FindOpponent(std::string_view panel, std::string_view button) {
        engine::RunFrames(60);
        if (!PressBehindPopups(panel, button) || !ShownWithin("PanelMenuSquadSelectTeam", 10)) return false;
        engine::RunFrames(60);
        return Press("PanelMenuSquadSelectTeam", "OnButton_SelectList") && ShownWithin("PanelMenuVersusMatch", 30);
    }
    bool EnterRing() {
        auto isThere = [] { return UIManager::State() == UIManager::UIState::GAME && InitBaseGame::Instance(); };
        return PressFight() && RunUntil(isThere, 60);
    }
    bool EnterDuelWith(const std::string& userName) {
        PanelPopupChallenge::Open(FriendCard::Of(*Asked(GetProfile::Of(userName))));
        if (!ComesIn("PanelPopupChallenge") || !Press("PanelPopupChallenge", "OnButton_Go") ||
            !ComesIn("PanelMenuSquadSelectTeam") ||
            !PressBehindPopups("PanelMenuSquadSelectTeam", "OnButton_SelectList") ||
            !ShownWithin("PanelMenuVersusMatch", 30))
            return false;
        engine::RunFrames(60);
        return Press("PanelMenuVersusMatch", "OnButton_Accept") && EnterRing();
    }
    bool Fight(bool win) {
        engine::RunFrames(60);
        return Press("PanelMenuVersusMatch", "OnButton_Accept") && EnterRing() && EndFight(win);
    }
    bool EndFight(bool win) {
        engine::RunFrames(60);
        Fight::Current().End(win);
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        const VersusBout& bout = VersusBout::Current();
        if (!bout.isChallenge) return ShownWithin("PanelMenuVersusProgress", 30);
        if (bout.PointsOfOther()) return ShownWithin("PanelPopupChallenge", 30);
        return RunUntil([&] { return !bout.metAt && UIManager::State() == UIManager::UIState::MENU; }, 30);
    }
    static Ptr<EventData> FirstEvent() {
        auto events = [] { return EventManager::Instance->GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started); };
        return RunUntil([&] { return !events().empty(); }, 20) ? events().front() : nullptr;
    }
    void Later(std::int64_t seconds) {
        now += seconds;
        QV_AsyncMultiplayer::Instance->GetCurrentTime();
        engine::RunFrames(120);
    }
    // Opens another player's profile, and goes from there to the choice of a team for a challenge.
    bool Challenge(const std::string& userName) {
        PanelPopupPlayerProfile::Open(userName);
        if (!ShownWithin("PanelPopupPlayerProfile", 10)) return false;
        engine::RunFrames(60);
        if (!Press("PanelPopupPlayerProfile", "OnButton_Challenge") || !ShownWithin("PanelPopupChallenge", 10))
            return false;
        engine::RunFrames(60);
        return Press("PanelPopupChallenge", "OnButton_Go");
    }
    bool OpenRivals() {
        engine::RunFrames(60);
        PanelMenuVersusEvents::OnVersusRivalsSelectEvent();
        return ShownWithin("PanelMenuVersusRivals", 5);
    }
    // Puts the first robot of the list into the defence team.
    bool SetGuard() {
        if (!Press("PanelMenuVersusDefenseObject", "OnButton_Select")) return false;
        engine::RunFrames(60);
        return Press("PanelMenuSquadSelectListObject", "OnButton_Select") &&
               Press("PanelMenuSquadSelectTeam", "OnButton_SelectList") && ShownWithin("PanelMenuVersusRivals", 5);
    }
    bool MeetRival() {  // confirms the team and the rival, and waits for the map
        if (!ShownWithin("PanelMenuSquadSelectTeam", 10)) return false;
        engine::RunFrames(60);
        if (!Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam") || !ShownWithin("PanelMenuVersusMatch", 30))
            return false;
        engine::RunFrames(60);
        EXPECT_EQ(ui.Text("PanelMenuVersusSide", "labelWinStreakBest"),
                  FormatText("{0}", VersusProgressDisplay::Now(eVersusMode::RIVALS, nullptr).record.best))
            << "points of players that the game plays are only on the season's leaderboard";
        return Press("PanelMenuVersusMatch", "OnButton_Accept") && ShownWithin("PanelMenuNodeSelect", 10);
    }
    static PvPRivalProgressionData& Run() { return PvPRivalProgressionData::Current(); }
    static PvPStatsData& Stats() { return PlayerProgressionData::Instance->m_PvPProgressionData->m_PvPStatsData; }

    LocalService::Options OnClock(LocalService::Options options) {
        options.clock = [this] { return now.load(); };
        return options;
    }

    std::atomic<std::int64_t> now = 1'800'000'000;
    LocalService service;
};

TEST_F(VersusScreen, AChallengeIsFoughtAndAnswered) {
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
    // In this season of the story, a robot's gender matters. In a challenge it must not.
    StoryModeProgressionData::Of(-1)->m_currentSeasonIndex = 1;
    ASSERT_TRUE(Challenge("Bot_03"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    PanelMenuSquadSelectTeamEvents::OnListSelectEvent(1);
    player.GetOwnedCharacter(eCharacterNames::Tavro, eRarity::STAR_4)->StartPVPCoolDown();
    auto told = [&] { return ui.Text("PanelMenuSquadSelectTeam", "labelChoose"); };
    EXPECT_TRUE(RunUntil([&] { return told() == Localize("k_CHALLENGE_BEST_RESTS"); }, 2)) << told();
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(VersusBout::Current().Squad().at(0)->m_eNames, eCharacterNames::Zada);
    EXPECT_EQ(VersusBout::Current().opponent->m_username, "Bot_03");
    EXPECT_EQ(VersusBout::Current().opponent->GetTeamDetails()[0]->Info(), VersusBout::Current().seen)
        << "the robot on the poster, also against another opponent";
    EXPECT_EQ(ui.Text("PanelMenuVersusMatch", "labelPoints"), Localize("k_CHALLENGE_SET_ANY"));
    int promised = VersusResult::PointsOfWin(VersusBout::Current());
    ASSERT_TRUE(Fight(true));
    EXPECT_EQ(promised, VersusBout::Current().points);
    EXPECT_TRUE(VersusBout::Current().HasPrize());
    auto& challenges = QV_Friends::Own().challenges;
    ASSERT_TRUE(RunUntil([&] { return !challenges.empty(); }, 10));
    EXPECT_GE(challenges[0]->own, 1000) << "for a win";
    auto zada = player.GetOwnedCharacter(eCharacterNames::Zada, eRarity::STAR_2);
    ASSERT_TRUE(zada->OnCoolDown());
    VersusBout again;
    again.Challenge(*challenges[0]->user, "Bot_03");
    EXPECT_EQ(std::ranges::count(again.Free(), zada->m_character), 1) << "friends may fight again without a rest";
    again.mode = eVersusMode::SINGLE, again.isChallenge = false;
    EXPECT_EQ(std::ranges::count(again.Free(), zada->m_character), 0);
    Later(5 * 3600);
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(RunUntil([&] { return !challenges[0]->result.empty(); }, 10)) << "the friend has answered";
    std::pair fought(VersusBout::Current().fighters[0], VersusBout::Current().seen);
    VersusBout::Current() = {};
    EXPECT_EQ(VersusBout::Challengers(*challenges[0]->user, challenges[0].Get()), fought)
        << "the poster also shows them after a restart";
}

// Two duels were decided on another device, and the player hasn't seen the results yet.
TEST_F(VersusScreen, AFightCountsForTheOpenChallengeAndThePageBeforeItShowsThePointsToBeat) {
    ASSERT_TRUE(Open("Rusty"));
    for (auto robot : {eCharacterNames::Tavro, eCharacterNames::Krillo, eCharacterNames::Hopsy})
        PlayerData::Instance->AddedCharactersToOwnedList(robot, eRarity::STAR_4, 1);
    ASSERT_TRUE(Asked(CreateProfile{{"username", "Zoe"}, {}}));
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    auto& challenges = QV_Friends::Own().challenges;
    const SquadInfo zada(eCharacterNames::Zada, eRarity::STAR_3), tavro(eCharacterNames::Tavro, eRarity::STAR_4),
        metByZoe(eCharacterNames::Hopsy, eRarity::STAR_4), metByPlayer(eCharacterNames::Krillo, eRarity::STAR_2);
    auto zoeSets = [&](int points) {
        Elsewhere<SendChallenge> call;
        call.user = zoe, call.other = {own}, call.score = points;
        call.robots = engine::ToJson(std::vector{zada, metByZoe}).Print();
        return Asked(call) && Asked(GetChallenges{own});
    };
    for (int points : {1621, 1622}) {
        ASSERT_TRUE(zoeSets(points));
        Elsewhere<ReplyChallenge> answer;
        answer.user = own, answer.other = {zoe}, answer.score = 1333;
        answer.robots = engine::ToJson(std::vector{tavro, metByPlayer}).Print();
        answer.sess_id = QV_Friends::Own().OpenWith("Zoe")->id;
        ASSERT_TRUE(Asked(answer));
        Later(60);
    }
    ASSERT_TRUE(Asked(GetChallenges{own}));
    ASSERT_EQ(challenges.size(), 2u);
    EXPECT_EQ(VersusBout::Challengers(*challenges[0]->user, challenges[0].Get()), std::pair(tavro, zada))
        << "the robots that have set the points, not those that they met";
    QV_Challenge twins = *challenges[0];
    twins.robots = twins.theirRobots = engine::ToJson(std::vector{tavro, tavro}).Print();
    auto [his, hers] = VersusBout::Challengers(*challenges[0]->user, &twins);
    EXPECT_NE(his.Outfit, hers.Outfit) << "painted differently, as in the ring";
    PanelPopupChallenge::Open(FriendCard::Of(challenges[0]->user));
    ASSERT_TRUE(ShownWithin("PanelPopupChallenge", 10));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelOtherScore"), "1,622") << "the latest result comes first";
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelInfo"), Localize("k_CHALLENGE_MAKERS")) << "this was another robot";

    auto goOn = [&] {
        engine::RunFrames(60);
        if (!Press("PanelPopupChallenge", "OnButton_Go") || !ComesIn("PanelMenuSquadSelectTeam")) return false;
        return PressBehindPopups("PanelMenuSquadSelectTeam", "OnButton_SelectList") &&
               ShownWithin("PanelMenuVersusMatch", 30);
    };
    ASSERT_TRUE(goOn());
    EXPECT_EQ(ui.Text("PanelMenuVersusMatch", "labelPoints"), Localize("k_CHALLENGE_SET_ANY"));
    EXPECT_TRUE(
        RunUntil([&] { return ui.Text("PanelMenuVersusSide", "labelWinRate") == "[00FF00]0[-] - [FF0000]2"; }, 10))
        << "duels against players who aren't friends count as well";
    engine::RunFrames(60);
    ASSERT_TRUE(zoeSets(69));
    ASSERT_TRUE(Press("PanelMenuVersusMatch", "OnButton_Accept"));
    EXPECT_EQ(ui.Text("PanelMenuVersusMatch", "labelPoints"), Localize("k_CHALLENGE_TO_BEAT", 69))
        << "the player reads the points first";
    ASSERT_TRUE(Fight(true));
    EXPECT_EQ(VersusBout::Current().Outcome(), Localize("k_CHALLENGE_BEATEN", "Zoe", 69));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelOtherScore"), "69");

    ASSERT_TRUE(zoeSets(70)) << "while the player looks at that";
    Ptr<QV_Challenge> open = QV_Friends::Own().OpenWith("Zoe");
    EXPECT_EQ(VersusBout::Challengers(*open->user, open.Get()).second, zada)
        << "the opponent is the robot that has set the points";
    ASSERT_TRUE(goOn());
    EXPECT_EQ(ui.Text("PanelMenuVersusMatch", "labelPoints"), Localize("k_CHALLENGE_TO_BEAT", 70));
    ASSERT_EQ(challenges.size(), 2u) << "the player hasn't seen the first result yet";
    EXPECT_EQ(FriendCard::Of(challenges[0]->user).challenge->theirs, 70);
}

// The friend also has a robot whose strength is nearer to that of the player's robot.
TEST_F(VersusScreen, TheOpponentInADuelIsTheRobotOnTheFriendsPageOrTheOneThatSetThePoints) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
    const UserId zoe{"username", "Zoe"};
    const SquadInfo zada(eCharacterNames::Zada, eRarity::STAR_4), hopsy(eCharacterNames::Hopsy, eRarity::STAR_1);
    auto favours = [&](const SquadInfo& robot) {
        std::string page = "1`12`2`900`0`0`0`0`Zada|STAR_4|800|3|5|0;Hopsy|STAR_1|60|0|1|0````0``0`0`0`0`0`0`0``";
        page += fmt::format("{}`{}`", NameOf(robot.ID), NameOf(robot.Rarity));
        return Asked(UpdateProfile{zoe, {{"extras", page}}});
    };
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    ASSERT_TRUE(favours(hopsy));
    PanelPopupChallenge::Open(FriendCard::Of(*Asked(GetProfile::Of("Zoe"))));
    ASSERT_TRUE(ComesIn("PanelPopupChallenge"));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelOtherRating"), "60");
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelStronger"), "");
    ASSERT_TRUE(Press("PanelPopupChallenge", "OnButton_Close"));
    ASSERT_TRUE(favours(zada));
    Ptr<QV_User> page = *Asked(GetProfile::Of("Zoe"));
    EXPECT_EQ(FriendCard::Of(page).robot, zada);
    EXPECT_EQ(VersusBout::Challengers(*page, nullptr).second, zada);
    PanelPopupChallenge::Open(FriendCard::Of(page));
    ASSERT_TRUE(ComesIn("PanelPopupChallenge"));
    const std::string warning = Localize("k_CHALLENGE_STRONGER", VersusBout::Awaited(*page, nullptr)->GetNameDisplay());
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelOtherRating"), "800");
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelStronger"), warning);
    ASSERT_TRUE(Press("PanelPopupChallenge", "OnButton_Go") && ComesIn("PanelMenuSquadSelectTeam"));
    EXPECT_EQ(ui.Text("PanelMenuSquadSelectTeam", "labelStronger"), warning)
        << "the warning is also shown where the player chooses a robot";
    auto card = ui.Find("PanelMenuSquadSelectTeam")->Object().FindChild("cardOpponent");
    EXPECT_EQ(card->FindChild("labelRating")->Get<UILabel>()->Text(), "800") << "the same rating beside it";
    ASSERT_TRUE(favours(hopsy)) << "meanwhile";
    ASSERT_TRUE(PressBehindPopups("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    auto comes = [] { return VersusBout::Current().opponent->GetTeamDetails().at(0)->Info(); };
    EXPECT_EQ(comes(), hopsy);
    EXPECT_NEAR(VersusBout::Current().opponent->GetTeamDetails().at(0)->m_CharRating, 60, 0.01)
        << "as strong as the page says";

    Elsewhere<SendChallenge> call;
    call.user = zoe, call.other = {QV_SignedIn::Me()}, call.score = 1545;
    call.robots = engine::ToJson(std::vector{zada, hopsy}).Print();
    ASSERT_TRUE(Asked(call) && Asked(GetChallenges{QV_SignedIn::Me()}));
    auto says = [&](const std::string& text) { return ui.Text("PanelMenuVersusMatch", "labelPoints") == text; };
    EXPECT_TRUE(RunUntil([&] { return says(Localize("k_CHALLENGE_TO_BEAT", 1545)); }, 5))
        << "while the player reads the page";
    EXPECT_EQ(comes(), zada);
    engine::RunFrames(90);  // until the page accepts presses again, which it doesn't right after a change
    ASSERT_TRUE(Press("PanelMenuVersusMatch", "OnButton_Accept") && ComesIn("PanelMenuSquadSelect"));
    Later(86400);
    ASSERT_TRUE(Asked(GetChallenges{QV_SignedIn::Me()}));
    auto isLate = [] { return !VersusBout::Current().metAt; };
    EXPECT_TRUE(RunUntil(isLate, 10)) << "the player is told before the fight";
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight"));
}

TEST_F(VersusScreen, ALateAnswerToAChallengeIsRefusedWithAMessage) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    Elsewhere<SendChallenge> call;
    call.user = zoe, call.other = {own}, call.score = 69;
    auto set = Asked(call);
    ASSERT_TRUE(set && Asked(GetChallenges{own}));
    ASSERT_TRUE(EnterDuelWith("Zoe"));
    const std::string tip = ui.Text("PanelLoading", "labelTip");
    EXPECT_TRUE(tip == Localize("k_TIP_DUEL_1") || tip == Localize("k_TIP_DUEL_2")) << tip;
    ASSERT_TRUE(Asked(Elsewhere<CloseSession>{{set->sess_id, own}})) << "on another device";
    EndFight(true);
    SceneObject* banner = PanelNotification::Instance->Object().FindChild("labelMessageDefault");
    auto isTold = [=] {
        PopupManager::Instance->AttemptClosePopup();
        return banner->Get<engine::UILabel>()->Text() == Localize("k_CHALLENGE_LATE", "Zoe");
    };
    EXPECT_TRUE(RunUntil(isTold, 30));
}

TEST_F(VersusScreen, ADuelThatBeganBeforeTheEndOfItsChallengeCounts) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    Elsewhere<SendChallenge> call;
    call.user = zoe, call.other = {own}, call.score = 99999;
    ASSERT_TRUE(Asked(call) && Asked(GetChallenges{own}));
    Later(86400 - 60);
    ASSERT_TRUE(EnterDuelWith("Zoe"));
    Later(120);
    auto resultFor = [](const UserId& who) {
        const auto all = Asked(GetChallenges{who})->sessions;
        return all.size() == 1 ? all[0]->result : "none, or another one too";
    };
    for (const UserId& one : {zoe, own}) EXPECT_EQ(resultFor(one), "") << "the duel is still open for both";
    ASSERT_TRUE(EndFight(true));
    EXPECT_EQ(VersusBout::Current().Outcome(), Localize("k_CHALLENGE_MISSED", "Zoe", 99999));
    ASSERT_TRUE(ShownWithin("PanelPopupChallenge", 10));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelVersus"), Localize("k_RESULT_DEFEAT"));
    EXPECT_EQ(resultFor(zoe), "win");
}

TEST_F(VersusScreen, APlayerWhoseTimeForAChallengeRunsOutIsToldOnEachPage) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    auto isTold = [this] {
        return ui.Find("PanelNotificationTextObject") &&
               ui.Text("PanelNotificationTextObject", "labelText") == Localize("k_CHALLENGE_LATE", "Zoe");
    };
    struct Case {
        std::string_view page;
        bool goesOn;  // the player goes on before the game knows the time, as after the machine was asleep
    };
    for (auto [page, goesOn] : {Case{"PanelMenuSquadSelectTeam", false},
                                {"PanelMenuSquadSelectTeam", true},
                                {"PanelMenuVersusMatch", false},
                                {"PanelMenuSquadSelect", false},
                                {"PanelMenuSquadSelect", true}}) {
        SCOPED_TRACE(fmt::format("{} {}", page, goesOn));
        ASSERT_TRUE(RunUntil([&] { return !isTold(); }, 10));
        Elsewhere<SendChallenge> call;
        call.user = zoe, call.other = {own}, call.score = 69;
        ASSERT_TRUE(Asked(call) && Asked(GetChallenges{own}));
        UIManager::Instance->ShowSocial(eSocialState::FRIENDS);
        ASSERT_TRUE(ComesIn("PanelMenuSocialFriends"));
        PanelPopupChallenge::Open(FriendCard::Of(QV_Friends::Own().OpenWith("Zoe")));
        ASSERT_TRUE(ComesIn("PanelPopupChallenge") && Press("PanelPopupChallenge", "OnButton_Go"));
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
        if (page != "PanelMenuSquadSelectTeam") {
            ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList") && ComesIn("PanelMenuVersusMatch"));
            engine::RunFrames(60);
        }
        ASSERT_TRUE(page != "PanelMenuSquadSelect" || Press("PanelMenuVersusMatch", "OnButton_Accept"));
        ASSERT_TRUE(ComesIn(page));
        now += 86400 + 60;
        // Here the game asks for the time at once, which it would do later by itself.
        if (!goesOn) QV_AsyncMultiplayer::Instance->GetCurrentTime();
        else ASSERT_TRUE(Press(page, page == "PanelMenuSquadSelect" ? "OnButton_Fight" : "OnButton_SelectList"));
        auto isToldThen = [&] {
            PopupManager::Instance->AttemptClosePopup();  // popups of the new day come first
            return isTold();
        };
        EXPECT_TRUE(RunUntil(isToldThen, 10));
        EXPECT_TRUE(ComesIn("PanelMenuSocialFriends")) << "the page on which the challenge was accepted";
        now += 600;
    }
}

TEST_F(VersusScreen, AChallengeStaysOpenWhenTheFriendChangesTheName) {
    ASSERT_TRUE(Open("Rusty"));
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{zoe, {own}}}) && Asked(SendFriendRequests::To("Zoe")));
    Elsewhere<SendChallenge> call;
    call.user = zoe, call.other = {own}, call.score = 69;
    ASSERT_TRUE(Asked(call) && Asked(GetChallenges{own}));
    PanelPopupChallenge::Open(FriendCard::Of(*Asked(GetProfile::Of("Zoe"))));
    ASSERT_TRUE(ComesIn("PanelPopupChallenge") && Press("PanelPopupChallenge", "OnButton_Go"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(PressBehindPopups("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    engine::RunFrames(60);
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{zoe, {{"username", "Zora"}}}}));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    ASSERT_TRUE(RunUntil([] { return QV_Friends::Own().IsFriend("Zora"); }, 10));
    engine::RunFrames(180);
    ASSERT_TRUE(ui.Find("PanelMenuVersusMatch")) << "the challenge is still open";
    EXPECT_EQ(VersusBout::Current().opponent->ShownName(), "Zora");
    ASSERT_TRUE(Fight(true));
    auto& challenges = QV_Friends::Own().challenges;
    EXPECT_TRUE(RunUntil([&] { return !challenges.empty() && !challenges[0]->result.empty(); }, 10));
}

// Two friends challenge each other within the same minutes.
TEST_F(VersusScreen, AFightCountsForTheChallengeThatWasShownBeforeIt) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    auto zoeSets = [&](int points) {
        Elsewhere<SendChallenge> call;
        call.user = zoe, call.other = {QV_SignedIn::Me()}, call.score = points;
        return Asked(call) && Asked(GetChallenges{QV_SignedIn::Me()});
    };
    auto title = [&] { return ui.Text("PanelPopupChallenge", "labelTitle"); };
    auto look = [&] {
        PanelPopupChallenge::Open(FriendCard::Of(*Asked(GetProfile::Of("Zoe"))));
        return ShownWithin("PanelPopupChallenge", 10) && title() == Localize("k_CHALLENGE_TO", "Zoe");
    };
    ASSERT_TRUE(look());
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupChallenge", "OnButton_Go") && ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(PressBehindPopups("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuVersusMatch", "OnButton_Accept") && EnterRing());
    ASSERT_TRUE(zoeSets(69)) << "during the player's fight";
    ASSERT_TRUE(EndFight(true));
    int reached = VersusBout::Current().reached;
    EXPECT_EQ(VersusBout::Current().Outcome(), Localize("k_CHALLENGE_STANDS", reached, "Zoe"));
    ASSERT_EQ(QV_Friends::Own().challenges.size(), 2u);
    EXPECT_EQ(FriendCard::Of(*Asked(GetProfile::Of("Zoe"))).challenge->theirs, 69)
        << "the player can answer the friend's challenge now";
    EXPECT_FALSE(ui.Find("PanelPopupChallenge")) << "the result of the fight has said that the points were sent";

    Later(90000);
    auto unfought = Asked(GetChallenges{QV_SignedIn::Me()});
    ASSERT_TRUE(unfought && unfought->sessions.size() == 2) << "neither player has answered";
    for (auto& one : unfought->sessions) ASSERT_TRUE(Asked(CloseSession{one->id, QV_SignedIn::Me()}));
    ASSERT_TRUE(RunUntil([] { return QV_Friends::Own().challenges.empty(); }, 10));
    ASSERT_TRUE(look());
    ASSERT_TRUE(zoeSets(70)) << "while the player looks at that";
    EXPECT_EQ(title(), Localize("k_CHALLENGE_TO_BEAT", 70));
    auto saysNow = [&] {
        std::string state = FriendCard::Of(QV_Friends::Own().OpenWith("Zoe")).State();
        return ui.Text("PanelPopupChallenge", "labelInfo").ends_with(state);
    };
    Later(3600);
    EXPECT_TRUE(saysNow()) << "the time left for an answer";
    Later(86400);
    EXPECT_TRUE(RunUntil([&] { return title() == Localize("k_CHALLENGE_LATE", "Zoe"); }, 10)) << title();
}

// Two friends challenge each other. One of them declines, and the other answers.
TEST_F(VersusScreen, TheResultsOfTwoChallengesAreSeenOneByOne) {
    ASSERT_TRUE(Open("Rusty"));
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    auto& challenges = QV_Friends::Own().challenges;
    auto challenge = [](const UserId& from, const UserId& to, int points) {
        Elsewhere<SendChallenge> call;
        call.user = from, call.other = {to}, call.score = points;
        auto told = Asked(call);
        return told ? told->sess_id : "";
    };
    auto close = [&](const UserId& who, const std::string& id) {
        Elsewhere<CloseSession> call;
        call.user = who, call.sess_id = id;
        return Asked(call) && Asked(GetChallenges{own});
    };
    std::string his, hers;
    auto isDeclined = [&] {
        his = challenge(own, zoe, 1370), hers = challenge(zoe, own, 1604);
        return close(zoe, his) && FriendCard::Waiting() == 2 &&
               FriendCard::Of(*Asked(GetProfile::Of("Zoe"))).Task() == Localize("k_CHALLENGE_DECLINED", "Zoe");
    };
    auto answer = [&](const UserId& who, const UserId& other, const std::string& id) {
        Elsewhere<ReplyChallenge> call;
        call.user = who, call.other = {other}, call.score = 1333, call.sess_id = id;
        return bool(Asked(call));
    };
    for (bool readsItFirst : {false, true}) {
        ASSERT_TRUE(isDeclined());
        ASSERT_TRUE(answer(own, zoe, hers) && close(own, readsItFirst ? his : hers));
        ASSERT_EQ(challenges.size(), 1u) << readsItFirst;
        EXPECT_EQ(challenges[0]->id, readsItFirst ? hers : his);
        ASSERT_TRUE(close(own, challenges[0]->id) && challenges.empty());
    }
    his = challenge(own, zoe, 1370), hers = challenge(zoe, own, 1604);
    ASSERT_TRUE(answer(zoe, own, his) && answer(own, zoe, hers) && close(own, hers));
    ASSERT_EQ(challenges.size(), 1u) << "both have answered, and the player has seen one result";
    ASSERT_TRUE(close(own, his) && challenges.empty());
    ASSERT_TRUE(isDeclined());
    PanelPopupChallenge::Open(FriendCard::Of(*Asked(GetProfile::Of("Zoe"))));
    ASSERT_TRUE(ShownWithin("PanelPopupChallenge", 10));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelTitle"), Localize("k_CHALLENGE_DECLINED", "Zoe"));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelInfo"),
              Localize("k_CHALLENGE_NEXT", QV_Friends::Own().OpenWith("Zoe")->theirs))
        << "continues with the friend's new challenge";
    EXPECT_TRUE(RunUntil([&] { return challenges.size() == 1; }, 10)) << "the result was seen";
}

TEST_F(VersusScreen, TheWinnerIsShownIfTheFriendAnswersWhileTheResultsAreOpen) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "12"}}}));
    ASSERT_TRUE(EnterDuelWith("Zoe"));
    engine::RunFrames(60);
    Fight::Current().End(true);
    UIManager::OnGameUITransitionEvent(UIManager::GameState::RESULTS);
    ASSERT_TRUE(ShownWithin("PanelGameResults", 10));
    const VersusBout& bout = VersusBout::Current();
    ASSERT_TRUE(RunUntil([&] { return !bout.session.empty(); }, 10));
    auto told = [this] { return ui.Text("PanelGameResults", "labelRewards"); };
    EXPECT_EQ(told(), Localize("k_CHALLENGE_STANDS", bout.reached, "Zoe"));
    Elsewhere<ReplyChallenge> answer;
    answer.user = zoe, answer.other = {QV_SignedIn::Me()}, answer.score = 99999, answer.sess_id = bout.session;
    ASSERT_TRUE(Asked(answer) && Asked(GetChallenges{QV_SignedIn::Me()}));
    EXPECT_EQ(told(), Localize("k_CHALLENGE_MISSED", "Zoe", 99999));
}

TEST_F(VersusScreen, AfterADuelTheBackButtonWorksAsBefore) {
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    ASSERT_TRUE(PressBehindPopups("PanelMenuNavigation", "Nav_2") && ComesIn("PanelMenuNodeSelect"));
    UIManager::Instance->ShowSocial(eSocialState::FRIENDS);
    ASSERT_TRUE(ComesIn("PanelMenuSocialFriends") && Challenge("Bot_03") && ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList") && ShownWithin("PanelMenuVersusMatch", 30));
    ASSERT_TRUE(Fight(true));
    ASSERT_TRUE(ComesIn("PanelMenuSocialFriends") && PressBehindPopups("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(ComesIn("PanelMenuNodeSelect"));
}

TEST_F(VersusScreen, AChallengeReplacesTheFightThatWasBeingPrepared) {
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(Challenge("Bot_03"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(VersusBout::Current().opponent->m_username, "Bot_03");
}

TEST_F(VersusScreen, ThePageForChoosingATeamShowsTheCashAndOffersRepairs) {
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    for (auto& robot : PlayerData::Instance->AllCharacters()) robot->SetCurrentHealth(0);
    auto purse = [this] { return ui.Text("PanelMenuPlayer", "labelCurrencySoft"); };
    std::string cash = purse();
    PlayerData::Instance->m_wallet->AttemptCredit(eCurrency::Respect, 7);
    engine::RunFrames(90);
    EXPECT_NE(purse(), cash);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    EXPECT_EQ(purse(), cash);
    EXPECT_FALSE(RunUntil([&] { return purse() != cash; }, 9));
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    EXPECT_TRUE(ShownWithin("PanelPopupRepair", 5));
}

TEST_F(VersusScreen, AfterALookAtTheMessagesThePlayerCanGoOnChoosingTheTeam) {
    using State = UIManager::MenuState;
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    UIManager::OnMenuUITransitionEvent(State::SOCIAL);
    ASSERT_TRUE(ComesIn("PanelMenuSocial"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    UIManager::OnMenuUITransitionEvent(State::SOCIAL);
    ASSERT_TRUE(ComesIn("PanelMenuSocial"));
    for (int frames : {60, 5, 0}) {  // frames until the back key is pressed, also while the page still slides in
        ASSERT_TRUE(Challenge("Bot_03")) << "a challenge from there replaces the search";
        ASSERT_TRUE(ShownWithin("PanelMenuSquadSelectTeam", 10));
        engine::RunFrames(frames);
        UIManager::Instance->OnInput_Back();
        ASSERT_TRUE(ComesIn("PanelMenuSocialFriends")) << "back on the page of the friends after " << frames;
        EXPECT_FALSE(PopupManager::Instance->PopupActive()) << frames;
    }
    ASSERT_TRUE(Challenge("Bot_03") && ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(VersusBout::Current().opponent->m_username, "Bot_03");
    ASSERT_TRUE(Fight(true));
    EXPECT_TRUE(ComesIn("PanelMenuSocialFriends")) << "also after the fight";
}

using VersusTeam = VersusScreen;

// With a service whose first versus event has a sponsor.
class SponsoredVersus : public VersusScreen {
protected:
    SponsoredVersus() : VersusScreen({.file = TestFolder() + "/service.jsonl", .offered = OfferedPlans()}) {}
    static std::string OfferedPlans() {
        std::string folder = TestFolder() + "/offered", plans(Resources::Text("localservice/events"));
        plans.insert(plans.find("\"mode\": \"PVP_EVENT\""), "\"isSponsored\": true, ");
        EXPECT_TRUE(Files::WriteWhole(folder + "/events.json", plans));
        return folder;
    }
    std::string Kept() { return Files::Read(TestFolder() + "/service.jsonl").Or({}); }
    bool Type(std::string_view input, std::string_view text) {
        if (!Press("PanelPopupSponsorDetails", input)) return false;
        UIInput::Selected()->Type(text);
        return true;
    }
};

}  // namespace

TEST_F(VersusScreen, ThePlayerWithTheMostWinsLeadsTheDailyBoard) {
    ASSERT_TRUE(Open("Winner"));
    engine::RunFrames(60);
    Stats().WinCount_1v1 += 60, Stats().WinCount_Tag += 40;
    auto open = [&] { return Press("PanelMenuVersusModeObject", "OnButton_Leaderboard"); };
    auto isFirst = [&] {
        return ui.Find("PanelPopupLeaderboardObject") &&
               ui.Text("PanelPopupLeaderboardObject", "labelName") == "Winner" &&
               ui.Text("PanelPopupLeaderboardObject", "labelScore") == "100";
    };
    ASSERT_TRUE(open());
    EXPECT_TRUE(RunUntil(isFirst, 10));
    auto& list = *ui.Find("PanelPopupFame")->Object().GetInChildren<UIScrollView>();
    EXPECT_LT(std::abs(list.Bounds().top - list.Panel().ClipRect().top), 20) << "the list begins at the top";
    for (int won : {0, 200}) LeaderboardManager::PostScore({"other", "Other", "", won}, {}), engine::RunFrames(60);
    EXPECT_TRUE(RunUntil([&] { return !isFirst(); }, 10)) << "while the leaderboard is open";
    ASSERT_TRUE(Press("PanelPopupFame", "OnButton_Close"));
    Later(86400);
    ASSERT_TRUE(open());
    EXPECT_TRUE(RunUntil([&] { return ui.Find("PanelPopupLeaderboardObject") && !isFirst(); }, 10)) << "a new day";
}

TEST_F(VersusScreen, AWinnerWithANewNameIsListedOnce) {
    ASSERT_TRUE(Open("Winner"));
    engine::RunFrames(60);
    Stats().WinCount_1v1 += 1000;
    PanelPopupFame::TellScore();
    engine::RunFrames(60);
    ASSERT_TRUE(Asked(UpdateUserName("Champion")));
    Stats().WinCount_1v1 += 1;
    PanelPopupFame::Open();
    engine::RunFrames(120);
    for (LeaderBoardType span : {LeaderBoardType::DAILY, LeaderBoardType::LIFETIME}) {
        std::optional<std::string> told;
        auto read = [&](const LeaderboardManager::Boards& boards) {
            told = "";
            for (auto& row : boards.at(span))
                if (row.score > 900) *told += fmt::format("{} {} ", row.name, row.score);
        };
        LeaderboardManager::GetLeaderboardFromServer({"Champion", "", ""}, LeaderBoardCategory::GLOBAL,
                                                     engine::Callback<const LeaderboardManager::Boards&>(read));
        ASSERT_TRUE(RunUntil([&] { return told.has_value(); }, 10));
        EXPECT_EQ(*told, "Champion 1001 ");
    }
}

TEST_F(VersusScreen, TheLeaderboardsOfWinsListFriendsAndNobodyWithoutAWin) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(Asked(SendFriendRequests::To("Bot_03")));
    Later(86400 - now % 86400);  // until midnight, when the day's leaderboard begins anew
    GetFriendList::RefreshAll();
    ASSERT_TRUE(RunUntil([] { return bool(QV_Friends::Own().Find("Bot_03")); }, 10));
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Leaderboard"));
    EXPECT_TRUE(RunUntil([&] { return ui.Text("PanelPopupFame", "objEmpty") == Localize("k_FAME_EMPTY"); }, 10));
    EXPECT_FALSE(ui.Find("PanelPopupLeaderboardObject"));
    auto choose = [&](const char* name, int option) {
        SceneObject* row = ui.Find("PanelPopupFame")->Object().FindChild(name);
        row->Get<PanelMenuSettingMultipleToggleObject>()->OnSelect(option);
    };
    choose("toggleCategory", Number(LeaderBoardCategory::FRIENDS));
    choose("toggleType", Number(LeaderBoardType::LIFETIME));
    ASSERT_TRUE(ShownWithin("PanelPopupLeaderboardObject", 10));
    EXPECT_TRUE(
        ui.Text("PanelPopupLeaderboardObject", "labelName").starts_with(QV_Friends::Own().Find("Bot_03")->user->name));
    ASSERT_TRUE(Press("PanelPopupLeaderboardObject", "OnButton_Profile") && ShownWithin("PanelPopupPlayerProfile", 5));
    EXPECT_TRUE(RunUntil([&] { return !ui.Text("PanelPopupPlayerProfile", "labelPlayerLevel").empty(); }, 5));
}

TEST_F(VersusScreen, TheTotalOfWinsOnlyGrowsAndIsTheSameOnTheProfile) {
    ASSERT_TRUE(Open("Winner"));
    std::int64_t before = 0;
    for (int day = 0; day < 9; ++day) {
        std::int64_t won = 0;
        std::vector<LeaderboardPlayerDetail> rows;
        auto add = [&](const LeaderboardManager::Boards& boards) {
            rows = boards.at(LeaderBoardType::LIFETIME);
            for (auto& row : rows) won += row.score;
        };
        LeaderboardManager::GetLeaderboardFromServer({"winner", "Winner", ""}, LeaderBoardCategory::GLOBAL,
                                                     engine::Callback<const LeaderboardManager::Boards&>(add));
        ASSERT_TRUE(RunUntil([&] { return won > 0; }, 10));
        EXPECT_GE(won, before) << day;
        before = won;
        PlayerProfileData page;
        page.Load((*Asked(GetProfile::Of(rows[0].id)))->extras);
        EXPECT_EQ(page.totalVersusFightsWon, rows[0].score) << rows[0].name;
        now += 86400;
    }
}

// A leaderboard always contains the player for whom it is requested, however low his rank. Here each bot is that
// player.
TEST_F(VersusScreen, ABotHasTheSameNumberOfWinsEverywhere) {
    ASSERT_TRUE(Open("Rusty"));
    int won = 0;
    for (const char* name : {"Bot_01", "Bot_A000", "Bot_A001", "Bot_A002", "Bot_A003", "Bot_A004"}) {
        const Ptr<QV_User> user = *Asked(GetProfile::Of(name));
        VersusBout bout;
        bout.mode = eVersusMode::SINGLE;
        bout.FillTeam();
        bout.Meet(*user, "");
        std::int64_t onBoard = -1;
        auto read = [&](const LeaderboardManager::Boards& boards) {
            for (auto& row : boards.at(LeaderBoardType::LIFETIME))
                if (row.id == name) onBoard = row.score;
        };
        LeaderboardManager::GetLeaderboardFromServer({name, "", ""}, LeaderBoardCategory::GLOBAL,
                                                     engine::Callback<const LeaderboardManager::Boards&>(read));
        ASSERT_TRUE(RunUntil([&] { return onBoard >= 0; }, 10));
        EXPECT_EQ(onBoard, PlayerProfileData::Of(*user).totalVersusFightsWon) << name;
        EXPECT_EQ(onBoard, bout.opponent->record.won) << name;
        won += onBoard > 0;
    }
    EXPECT_GT(won, 3);
}

TEST_F(VersusScreen, TheLeaderboardOfANewEventOpens) {
    ASSERT_TRUE(Open("Rusty"));
    auto events = [] { return EventManager::Instance->GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started); };
    ASSERT_TRUE(RunUntil([&] { return !events().empty(); }, 10));
    engine::RunFrames(60);
    PanelMenuVersusEvents::OnVersusEventLeaderboardEvent(events()[0]);
    EXPECT_TRUE(ShownWithin("PanelPopupLeaderboard", 2));
}

TEST_F(VersusScreen, TheOpenLeaderboardAndPrizesOfASeasonAreUpdated) {
    ASSERT_TRUE(Open("Rusty"));
    auto seasons = [] { return EventManager::Instance->GetEvents(eGameMode::PVP_SEASONS, QV_LeagueStatus::Started); };
    ASSERT_TRUE(RunUntil([&] { return !seasons().empty(); }, 10));
    engine::RunFrames(60);
    Ptr<EventData> season = seasons()[0];
    PanelMenuVersusEvents::OnVersusEventLeaderboardEvent(season);
    ASSERT_TRUE(ShownWithin("PanelPopupLeaderboardObject", 10));
    auto isFirst = [&] { return ui.Text("PanelPopupLeaderboardObject", "labelName").ends_with("Rusty"); };
    EXPECT_FALSE(isFirst());
    auto board = season->GetLeaderboard(season->Role(EventBoard::Ranked).lb_id);
    PostBoardScore(season->league, *board, 100000, [](bool) {});
    EXPECT_TRUE(RunUntil(isFirst, 10));

    PutAway();
    PanelPopupEventRewards::Open(season);
    ASSERT_TRUE(ShownWithin("PanelPopupEventRewards", 5));
    auto points = [&] { return ui.Text("PanelPopupEventRewards", "labelPoints"); };
    EXPECT_TRUE(points().starts_with("100,000")) << points();
    auto place = [&] { return ui.Find("PanelPopupEventRewardsObject")->transform().Position(); };
    glm::vec3 before = place();
    PostBoardScore(season->league, *board, 250000, [](bool) {});
    EXPECT_TRUE(RunUntil([&] { return !points().starts_with("100,000"); }, 12)) << points();
    EXPECT_EQ(place(), before) << "the scroll position is kept";
    Later(std::int64_t(season->league->timeRemaining) + 60);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupEventRewards"); }, 20)) << "another season has begun";
}

TEST_F(VersusScreen, AListOfManyMilestonesScrollsToTheNextOne) {
    ASSERT_TRUE(Open("Rusty"));
    auto seasons = [] { return EventManager::Instance->GetEvents(eGameMode::PVP_SEASONS, QV_LeagueStatus::Started); };
    ASSERT_TRUE(RunUntil([&] { return !seasons().empty(); }, 10));
    constexpr std::size_t Rows = 9;
    for (std::size_t next = 0; next < Rows; ++next) {
        EventPrizes prizes(Rows);
        prizes[next].isNext = true;
        PanelPopupEventRewards::Open(seasons()[0], [&](auto&) {
            // Four pages, as for an alliance's event.
            return std::vector<PanelPopupEventRewards::Page>(4, {"", "", prizes, ""});
        });
        engine::RunFrames(60);
        ASSERT_TRUE(Press("PanelPopupEventRewards", "OnButton_Page3"));
        auto* scroll = ui.Find("PanelPopupEventRewards")->Object().GetInChildren<engine::UIScrollView>();
        engine::SceneObject* row = scroll->Object().FindChild("gridRewards")->Child(next);
        engine::UIRect window = scroll->Panel().ClipRect(), own = engine::UIWidget::BoundsOf(*row, scroll->Object());
        EXPECT_TRUE(own.bottom > window.bottom - 5 && own.top < window.top + 5) << next;
        PopupManager::Instance->AttemptClosePopup();
        engine::RunFrames(60);
    }
}

// After the machine was asleep, the game learns the time from the first answer, which often arrives on the next screen.
// Only then does it notice that the event has ended.
TEST_F(VersusScreen, AnEventThatEndsLaterRemovesNoTabsFromTheNextScreen) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    for (int i = 0; i < 60; ++i, engine::RunFrames(1)) PanelMenuVersusEvents::OnVersusEventRefreshEvent(false);
    EXPECT_TRUE(Press("PanelMenuSubNavigation", "Tab_2"));
}

TEST_F(VersusScreen, ABadlyDamagedRobotIsLeftOutUntilItIsRepaired) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    VersusBout& bout = VersusBout::Current();
    bout.Choose(eVersusMode::SINGLE, {});
    bout.FillTeam();
    auto best = bout.Squad().at(0);
    for (float left : {0.0f, 0.25f}) {
        best->SetCurrentHealth(best->m_Health * left);
        bout.FillTeam();
        EXPECT_NE(bout.Squad().at(0), best) << left;
        EXPECT_EQ(bout.WhoIsMissing(), best) << left;
    }
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    EXPECT_TRUE(PanelTooltipEvents::IsActive()) << "a hint says why";
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_Heal"));
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 5));
    EXPECT_EQ(ui.Text("PanelPopupRepair", "labelRating"), std::to_string(SquadLook::GetRating(best->m_CharRating)))
        << "the same rating as in the list";
    for (int i = 0; i < 5; ++i)
        player.m_PlayerInventory->m_ItemsInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_3XL});
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
    ASSERT_TRUE(RunUntil([&] { return !best->IsHurt(); }, 10));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
    engine::RunFrames(60);
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadSelectTeam", "OnButton_Heal"));
    EXPECT_EQ(bout.Squad().at(0), best) << "now it can fight";
    // The player hesitates between two robots.
    for (int other : {1, 0, 1}) PanelMenuSquadSelectTeamEvents::OnListSelectEvent(other);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_NE(bout.Squad().at(0), best);
}

TEST_F(VersusScreen, TheWaitingOverlayForALeaderboardClosesWhenThePlayerLeavesThePage) {
    ASSERT_TRUE(Open("Rusty"));
    for (auto tab : {"Nav_1", "Nav_3"})
        ASSERT_TRUE(PressBehindPopups("PanelMenuNavigation", tab)), engine::RunFrames(90);
    ASSERT_TRUE(ComesIn("PanelMenuVersusSeasonObject"));
    PanelMenuVersusEvents::OnVersusEventLeaderboardEvent(PvPSeasons::Active());
    ASSERT_TRUE(PanelConnectingEvents::isActive);
    // As when the player clicks a notification on the desktop.
    ShortcutManager::OnNavigate(UIFeedNavigation::HEADLINERS);
    EXPECT_TRUE(ComesIn("PanelMenuSquadInfo"));
    EXPECT_FALSE(PanelConnectingEvents::isActive);
}

TEST_F(VersusScreen, RepairsAreOfferedForTheTeamAndForTheRobotLeftOut) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData& player = *PlayerData::Instance;
    for (auto rarity : {eRarity::STAR_2, eRarity::STAR_3, eRarity::STAR_4})
        for (auto name : {eCharacterNames::Tavro, eCharacterNames::Zada})
            player.AddedCharactersToOwnedList(name, rarity, 1);
    VersusBout& bout = VersusBout::Current();
    bout.Choose(eVersusMode::RIVALS, {});
    auto best = player.GetTopCharacters(1).at(0);
    best->SetCurrentHealth(best->m_Health / 10);
    bout.FillTeam();
    ASSERT_EQ(bout.WhoIsMissing(), best);
    auto scratched = bout.Squad().at(1);
    scratched->SetCurrentHealth(scratched->m_Health * 0.7f);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::PVP_RIVAL, .places = bout.Places()});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_Heal"));
    ASSERT_TRUE(ComesIn("PanelPopupRepair"));
    std::vector<std::string> offered;
    for (auto* robot : ui.Find("PanelPopupRepair")->Object().FindChild("gridRobots")->Children())
        if (robot->IsActive()) offered.push_back(robot->FindChild("labelName")->Get<engine::UILabel>()->Text());
    EXPECT_EQ(offered,
              (std::vector{engine::ToUpper(best->GetNameDisplay()), engine::ToUpper(scratched->GetNameDisplay())}));
}

TEST_F(VersusScreen, RepairsAreStillOfferedAfterTheListOfRobotsWasClosed) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::Tavro, eCharacterNames::Cudgel, eCharacterNames::Bulwark})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_3, 1);
    VersusBout& bout = VersusBout::Current();
    bout.Choose(eVersusMode::RIVALS, {});
    bout.FillTeam();
    auto scratched = bout.Squad().at(1);
    scratched->SetCurrentHealth(scratched->m_Health * 0.7f);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::PVP_RIVAL, .places = bout.Places()});
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    ASSERT_TRUE(ui.CanPress("PanelMenuSquadSelectTeam", "OnButton_Heal"));
    PanelMenuSquadSelectTeamEvents::OnTeamSelectEvent(0);
    ASSERT_TRUE(Press("PanelPopupTeamInfo", "OnButton_Left"));
    engine::RunFrames(30);
    PanelMenuSquadSelectTeamEvents::OnListSelectEvent(0);
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(30);
    EXPECT_TRUE(ui.CanPress("PanelMenuSquadSelectTeam", "OnButton_Heal"));
}

TEST_F(VersusScreen, RepairsAreOfferedIfAllRobotsAreBroken) {
    ASSERT_TRUE(Open("Rusty"));
    auto robots = PlayerData::Instance->GetOwnedCharacters();
    for (auto& robot : robots) robot->m_character->SetCurrentHealth(0);
    // The bar shows respect points, as after a fight that has earned some.
    PanelMenuPlayerEvents::OnCurrencyToggleEvent(eCurrency::Respect, 0);
    engine::RunFrames(60);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    auto& bar = dynamic_cast<PanelMenuPlayer&>(*ui.Find("PanelMenuPlayer"));
    for (int i = 0; i < 10; ++i, engine::RunFrames(60))
        EXPECT_EQ(bar.InSlot(), eCurrency::Cash) << "the price is in cash";
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 5));
    auto broken = VersusBout::Current().Squad().at(0);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
    // As if it had been repaired elsewhere, for example on the page of the robots.
    broken->SetCurrentHealth(broken->m_Health);
    VersusBout::Current().FillTeam();
    EXPECT_FALSE(VersusBout::Current().Squad().at(0)->IsHurt());
}

TEST_F(VersusScreen, AllRobotsThatMayFightAreRepairedTogether) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData& player = *PlayerData::Instance;
    for (auto rarity : {eRarity::STAR_2, eRarity::STAR_3, eRarity::STAR_4})
        for (auto name : {eCharacterNames::Tavro, eCharacterNames::Zada})
            player.AddedCharactersToOwnedList(name, rarity, 1);
    auto robots = player.AllCharacters();
    for (auto& robot : robots) robot->SetCurrentHealth(robot->m_Health * 0.3f);
    player.m_teamSystem->m_storyModeTeam.SetCharactersForSlots(eGameMode::STORY_MODE, {robots[0]->Info()}, "");
    // Enough for kits of several kinds, because the store sells only a few of each.
    player.m_wallet->AttemptCredit(eCurrency::Cash, 5000);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    PanelMenuSquadSelectTeamEvents::OnListSelectEvent(1);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_Heal"));
    ASSERT_TRUE(ComesIn("PanelPopupRepair"));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
    engine::RunFrames(30);
    for (auto& robot : robots) EXPECT_FALSE(robot->IsHurt()) << robot->GetNameDisplay();
}

TEST_F(VersusTeam, ForAnEventHasRobotsOfOneGender) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    for (auto name : {eCharacterNames::Zada, eCharacterNames::Ruzude, eCharacterNames::Tavro})
        player.AddedCharactersToOwnedList(name, eRarity::STAR_3, 1);
    auto event = Make<EventData>();
    event->m_TagPlayerCount = 2;
    VersusBout& bout = VersusBout::Current();
    bout.Choose(eVersusMode::TAG, event);
    Team& team = *player.m_teamSystem->GetTeam(eVersusMode::TAG);
    for (auto first : {eCharacterNames::Tavro, eCharacterNames::Zada}) {
        team.Reset();
        team.SetCharacterForSlot(player.GetOwnedCharacterDetails(first, eRarity::STAR_3), 0);
        bout.FillTeam();
        auto squad = bout.Squad();
        ASSERT_EQ(squad.size(), 2u);
        EXPECT_EQ(squad[0]->m_IsMale, squad[1]->m_IsMale);
    }
    bool male = bout.Squad()[0]->m_IsMale;
    for (auto& robot : bout.Squad()) robot->SetCurrentHealth(0);
    bout.FillTeam();
    EXPECT_NE(bout.Squad()[0]->m_IsMale, male) << "the robots of the other gender can fight";
}

TEST_F(VersusScreen, ARobotThatCannotJoinTheTeamSaysWhy) {
    ASSERT_TRUE(Open("Rusty"));
    for (auto name : {eCharacterNames::Tavro, eCharacterNames::Krillo, eCharacterNames::Zada, eCharacterNames::Ruzude})
        PlayerData::Instance->AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
    Ptr<EventData> event = FirstEvent();
    ASSERT_TRUE(event);
    engine::RunFrames(60);
    PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    const auto squad = VersusBout::Current().Squad();
    ASSERT_EQ(squad.size(), 2u);
    PanelMenuSquadSelectTeamEvents::OnTeamSelectEvent(0);
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupTeamInfo", "OnButton_Left"));
    engine::RunFrames(60);
    const int count = int(PlayerData::Instance->GetOwnedCharacters().size());
    auto isSaid = [&](const char* text) {  // whether the page says this about a robot of the list
        for (int i = 0; i < count; ++i) {
            PanelMenuSquadSelectTeamEvents::OnListSelectEvent(i);
            engine::RunFrames(30);
            if (ui.Text("PanelNotificationTextObject", "labelText") == Localize(text)) return true;
        }
        return false;
    };
    EXPECT_TRUE(isSaid("k_VS_OTHER_GENDER"));
}

TEST_F(VersusTeam, GetsABonusIfAllItsRobotsAreFromOneShow) {
    ASSERT_TRUE(Start());
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    PlayerData::Instance->m_XpLevels->m_CurrentXpLevel = 44;
    auto robot = [](eCharacterNames name) {
        return CharMasterCollection::Instance().GetCharacter(name, eRarity::STAR_3, true);
    };
    VersusOpponents::Robots team = {robot(eCharacterNames::Tavro), robot(eCharacterNames::Zada)};
    auto wins = [&](eShowType first, eShowType second) {
        team[0]->m_ShowType = first, team[1]->m_ShowType = second;
        ::Fight::Prepare({}, team, {robot(eCharacterNames::Hopsy), robot(eCharacterNames::Krillo)});
        std::int64_t cash = wallet.Cash();
        ::Fight::Current().End(true);
        return wallet.Cash() - cash;
    };
    auto& prize = Warehouse::Instance().MyOverDriveRwdData->m_TeamSystemRwds[std::size_t(eShowType::LEGENDS)];
    prize.AddRewardToList({eItemCategory::CURRENCY, int(eCurrency::Cash), -1, 500,
                           0.5f});  // a prize that depends on chance isn't part of this bonus
    std::int64_t mixed = wins(eShowType::DUVIZIRUD, eShowType::LEGENDS);
    EXPECT_EQ(wins(eShowType::LEGENDS, eShowType::LEGENDS), mixed + 768) << "the bonus grows with the player's level";
    auto told = [] { return PlayedFight::ShowTeamText(::Fight::Current()); };
    EXPECT_NE(told().find(": +768 cash"), std::string::npos) << told();
    prize.m_ItemList.pop_back();
    wins(eShowType::DUVIZIRUD, eShowType::LEGENDS);
    EXPECT_EQ(told(), "") << "the next fight had no bonus";
}

TEST_F(VersusScreen, TheButtonForAnotherOpponentShowsAPriceOnlyIfThereIsOne) {
    ASSERT_TRUE(Open("Rusty"));
    int& price = const_cast<GameVariables&>(GameVariables::Instance()).m_PvP_1v1_Config.ReMatchCostAmount;
    const int usual = std::exchange(price, 0);
    EXPECT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    price = usual;
    auto isPriced = [this] { return ui.Find("PanelMenuVersusMatch")->Object().FindChild("objFindCost")->IsActive(); };
    ASSERT_TRUE(ui.Find("PanelMenuVersusMatch"));
    EXPECT_FALSE(isPriced());
    engine::RunFrames(60);
    ui.Press("PanelMenuVersusMatch", "OnButton_FindNew");
    EXPECT_TRUE(RunUntil(isPriced, 20));
}

TEST_F(VersusScreen, ADoubleClickPaysForOneOpponentOnly) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    engine::RunFrames(60);
    const PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    const std::int64_t gold = wallet.Gold(), price = std::int64_t(VersusBout::Current().SearchCost(true).Amount);
    ASSERT_GT(price, 0);
    for (int click = 0; click < 2; ++click, engine::RunFrames(15)) ui.Press("PanelMenuVersusMatch", "OnButton_FindNew");
    engine::RunFrames(60);
    EXPECT_EQ(wallet.Gold(), gold - price);
    ui.Press("PanelMenuVersusMatch", "OnButton_FindNew");
    EXPECT_TRUE(RunUntil([&] { return wallet.Gold() == gold - 2 * price; }, 5));
}

TEST_F(VersusScreen, ARefusedOpponentComesBackIfThePlayerCannotPayForAnother) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    engine::RunFrames(60);
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    ASSERT_TRUE(wallet.AttemptDebit(eCurrency::Gold, int(wallet.Gold()), "test", {}));
    auto isSeen = [this] { return ui.Find("PanelMenuVersusMatch")->Object().FindChild("objOpponent")->IsActive(); };
    EXPECT_TRUE(isSeen());
    AsyncMatchMaking::Instance->ClearOpponentUserList();
    ASSERT_TRUE(ui.Press("PanelMenuVersusMatch", "OnButton_FindNew"));
    EXPECT_FALSE(isSeen());
    ASSERT_TRUE(RunUntil([] { return PopupManager::Instance->PopupActive(); }, 20))
        << "the player lacks the gold for it";
    engine::RunFrames(60);
    PopupManager::Instance->AttemptClosePopup();
    EXPECT_TRUE(RunUntil(isSeen, 5));
}

TEST_F(VersusScreen, WithoutAConnectionThePlayerStaysWhereTheTeamIsChosen) {
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    SetOnlineForTests(false);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    engine::RunFrames(60);
    SetOnlineForTests({});
    ASSERT_TRUE(PressBehindPopups("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    EXPECT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
}

TEST_F(VersusScreen, AModeThatThePlayerHasOpenedIsRememberedAsUnlocked) {
    ASSERT_TRUE(Open("Rusty"));
    using State = UIManager::MenuState;
    AccountLevel::Instance->ModesUnlocked.clear();
    for (State screen : {State::EVENTS, State::VERSUS})
        UIManager::OnMenuUITransitionEvent(screen), engine::RunFrames(90);
    for (eGameMode mode : {eGameMode::PVE_EVENT, eGameMode::PVP_EVENT})
        EXPECT_TRUE(AccountLevel::HasOpened(mode)) << NameOf(mode);
}

TEST_F(VersusScreen, AFightCountsForTheStreakAndTheSeasonAndItsRobotsMustRest) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    std::int64_t cash = wallet.Cash();
    struct : engine::Tracked {
        int count = 0;
    } visits;
    PanelMenuVersusEvents::OnVersusEntered.Add(&visits, [&](auto&) { ++visits.count; });
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    EXPECT_EQ(wallet.Cash(), cash - 10) << "the search is paid when an opponent was found";
    auto first = VersusBout::Current().Squad().at(0)->Info();
    const VersusRecord opponents = VersusBout::Current().opponent->record;
    PlayerProfileData profile;
    profile.Load((*Asked(GetProfile::Of(VersusBout::Current().opponent->m_username)))->extras);
    EXPECT_EQ(opponents.best, profile.highestVersusWinStreak) << "the opponent's profile shows the same";
    EXPECT_GE(opponents.won, opponents.best);
    ASSERT_TRUE(Fight(true));
    auto isTold = [&] {
        profile.Load((*Asked(GetProfile::Own()))->extras);
        return profile.totalVersusFightsWon == 1;
    };
    EXPECT_TRUE(RunUntil(isTold, 5)) << "other players see the new record at once";
    VersusBout again;
    again.mode = eVersusMode::SINGLE;
    again.FillTeam();
    again.Meet(**Asked(GetProfile::Of(VersusBout::Current().opponent->m_username)), "");
    EXPECT_EQ(again.opponent->record.won, opponents.won);
    EXPECT_EQ(again.opponent->record.lost, opponents.lost + 1);
    EXPECT_EQ(again.opponent->record.streak, 0);
    int points = VersusBout::Current().points;
    EXPECT_GE(points, 50);
    EXPECT_EQ(Stats().Winstreak_1v1, 1);
    EXPECT_EQ(Stats().RespectPoints_1v1, points);
    EXPECT_GT(wallet.Cash(), cash);
    EXPECT_TRUE(PlayerData::Instance->GetOwnedCharacter(first.ID, first.Rarity)->OnCoolDown());
    ASSERT_TRUE(PvPSeasons::Active());
    EXPECT_EQ(PvPSeasons::Active()->Score(), points);

    ASSERT_TRUE(FindOpponent("PanelMenuVersusProgress", "OnButton_Next"));
    EXPECT_FALSE(VersusBout::Current().Squad().at(0)->Info() == first) << "a resting robot isn't chosen";
    EXPECT_EQ(visits.count, 1) << "the next fight belongs to the same visit";
    const VersusRecord winners = VersusBout::Current().opponent->record;
    ASSERT_TRUE(Fight(false));
    again.Meet(**Asked(GetProfile::Of(VersusBout::Current().opponent->m_username)), "");
    EXPECT_EQ(again.opponent->record.won, winners.won + 1);
    EXPECT_EQ(again.opponent->record.streak, winners.streak + 1);
    EXPECT_EQ(Stats().Winstreak_1v1, 0);
    EXPECT_EQ(Stats().HighestWinstreak_1v1, 1);
    EXPECT_EQ(Stats().LoseCount_1v1, 1);
    EXPECT_EQ(PvPSeasons::Active()->Score(), points);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusProgress", "OnButton_Versus"));
    EXPECT_TRUE(ShownWithin("PanelMenuVersusModeObject", 5));
}

TEST_F(VersusScreen, AfterAFightTheSeasonsCardSaysThatTheSeasonHasEnded) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(Fight(true));
    auto clock = [&] { return ui.Text("PanelMenuVersusSeasonObject", "labelTimer"); };
    EXPECT_NE(clock(), Localize("k_EVENT_ENDED"));
    now += std::int64_t(PvPSeasons::Active()->league->timeRemaining) + 60;
    QV_AsyncMultiplayer::Instance->GetCurrentTime();
    EXPECT_TRUE(RunUntil([&] { return clock() == Localize("k_EVENT_ENDED"); }, 5)) << "until the next season begins";
}

TEST_F(VersusScreen, ADefeatOffersRevenge) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(Fight(false));
    const std::string winner = VersusBout::Current().opponent->m_username;
    const Ptr<CharacterDetails> robot = VersusBout::Current().opponent->GetTeamDetails().at(0);
    auto isOnHisPage = [&] {
        auto user = Asked(GetProfile::Of(winner));
        PlayerProfileData page;
        if (user) page.Load((*user)->extras);
        return std::ranges::any_of(page.GetTopCharacters(100), [&](auto& one) {
            return one && one->m_character->Info() == robot->Info() &&
                   SquadLook::GetRating(one->CharacterRating()) >= SquadLook::GetRating(robot->m_CharRating);
        });
    };
    EXPECT_TRUE(RunUntil(isOnHisPage, 10)) << "the profile shows which robots the winner uses";
    engine::RunFrames(60);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusProgress", "OnButton_Revenge"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelectTeam", 10));
    ASSERT_TRUE(PressBehindPopups("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(VersusBout::Current().mode, eVersusMode::RIVALS);
    EXPECT_EQ(VersusBout::Current().opponent->m_username, winner);
    const auto line = VersusBout::Current().opponent->GetTeamDetails();
    auto guard = std::ranges::find(line, robot->m_eNames, &CharacterDetails::m_eNames);
    const std::string absent = ui.Text("PanelMenuVersusMatch", "labelAbsent");
    const std::string known =
        fmt::format("{} ({})", robot->GetNameDisplay(), SquadLook::GetRating(robot->m_CharRating));
    EXPECT_EQ(absent, guard == line.end() ? Localize("k_VS_NOT_ON_GUARD", known) : "");
    if (guard != line.end()) {
        EXPECT_GE(SquadLook::GetRating((*guard)->m_CharRating), SquadLook::GetRating(robot->m_CharRating));
    }
}

TEST_F(VersusScreen, IfNoRobotCanFightThePageSaysWhy) {
    ASSERT_TRUE(Open("Rusty"));
    auto robots = PlayerData::Instance->GetOwnedCharacters();
    for (auto& robot : robots) robot->StartPVPCoolDown();
    engine::RunFrames(60);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    auto hint = [this] { return ui.Text("PanelMenuSquadSelectTeam", "labelChoose"); };
    EXPECT_TRUE(hint().starts_with("Nobody is free. The first is ready in ")) << hint();
    robots[0]->ResetPVPCoolDownTimer();
    engine::RunFrames(60);
    EXPECT_EQ(hint(), Localize("k_UI_CHOOSE_ROBOT")) << "one robot is free for that";
    std::vector<SquadInfo> guards;
    for (auto& robot : robots) guards.push_back(robot->m_character->Info());
    PlayerData::Instance->m_teamSystem->m_pvpRivalDefenseTeam.SetCharactersForSlots(eGameMode::PVP_DEFENSE, guards, "");
    engine::RunFrames(60);
    EXPECT_EQ(hint(), Localize("k_VS_ALL_BUSY"));
    for (auto& robot : robots) robot->ResetPVPCoolDownTimer();
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(60);
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::PVP_RIVAL});
    ASSERT_TRUE(ShownWithin("PanelTooltip", 5)) << "before the player presses anything";
    EXPECT_EQ(ui.Text("PanelTooltip", "labelTooltip"), Localize("k_VS_ALL_BUSY"));
}

TEST_F(VersusScreen, ARobotIsProposedWhenItsRestEnds) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    player.GetOwnedCharacter(eCharacterNames::Tavro, eRarity::STAR_4)->StartPVPCoolDown();
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    SceneObject* plate = ui.Find("PanelMenuSquadSelectTeam")->Object().FindChild("plate");
    auto named = [=] { return plate->FindChild("labelName")->Get<engine::UILabel>()->Text(); };
    EXPECT_NE(named(), "TAVRO");
    Later(12 * 3600);
    EXPECT_EQ(VersusBout::Current().Squad().at(0)->Info().ID, eCharacterNames::Tavro);
    EXPECT_EQ(named(), "TAVRO");
}

TEST_F(VersusScreen, ThePlayerIsToldOnEachPageWhenTheEventEnds) {
    for (std::string_view page : {"PanelMenuSquadSelectTeam", "PanelMenuVersusMatch", "PanelMenuSquadSelect"}) {
        SCOPED_TRACE(page);
        const bool isFirst = page == "PanelMenuSquadSelectTeam";
        ASSERT_TRUE(!isFirst || Open("Rusty"));
        Ptr<EventData> event = FirstEvent();
        ASSERT_TRUE(event);
        engine::RunFrames(60);
        PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
        ASSERT_TRUE(isFirst ||
                    (Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam") && ComesIn("PanelMenuVersusMatch")));
        ASSERT_TRUE(page != "PanelMenuSquadSelect" || Press("PanelMenuVersusMatch", "OnButton_Accept"));
        ASSERT_TRUE(ComesIn(page));
        Later(7 * 86400);  // until the event has ended; a new round of it runs by then
        ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
        EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), Localize("k_EVENT_ENDED"));
        EXPECT_TRUE(ui.Find("PanelMenuVersusModeObject"));
        PopupManager::Instance->CloseSeen();
    }
}

// The player lacks cash. The question whether to exchange gold for it stays open until the event is over.
TEST_F(VersusScreen, NobodyPaysForAnOpponentAfterTheEndOfTheEvent) {
    ASSERT_TRUE(Open("Rusty"));
    Ptr<EventData> event = FirstEvent();
    ASSERT_TRUE(event);
    engine::RunFrames(60);
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    ASSERT_TRUE(wallet.AttemptDebit(eCurrency::Cash, int(wallet.Cash()), "test", {}));
    PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    const std::int64_t price = std::int64_t(VersusBout::Current().SearchCost(false).Amount);
    ASSERT_GT(price, 0);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam") && ComesIn("PanelPopupYesNo"));
    Later(7 * 86400);
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), Localize("k_EVENT_ENDED"));
    EXPECT_EQ(wallet.Cash(), price) << "the exchanged cash stays with the player";
}

TEST_F(VersusScreen, AfterAFightThePageSaysWhetherOtherRobotsCanFight) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    ASSERT_TRUE(Fight(true));
    auto rest = [this] { return ui.Text("PanelMenuVersusProgress", "labelRest"); };
    EXPECT_TRUE(rest().ends_with("Send another!")) << rest();
    VersusBout& bout = VersusBout::Current();
    const std::vector<SquadInfo> fighters = std::exchange(bout.fighters, {});
    for (auto& robot : PlayerData::Instance->AllCharacters()) bout.fighters.push_back(robot->Info());
    bout.mode = eVersusMode::RIVALS;
    engine::RunFrames(60);
    EXPECT_TRUE(rest().ends_with("Send others!")) << rest() << ": a single robot may attack a rival";
    bout.mode = eVersusMode::SINGLE, bout.fighters = fighters;
    std::vector<SquadInfo> guards;
    for (auto& robot : PlayerData::Instance->AllCharacters())
        if (robot->Info() != fighters.at(0)) guards.push_back(robot->Info());
    PlayerData::Instance->m_teamSystem->m_pvpRivalDefenseTeam.SetCharactersForSlots(eGameMode::PVP_DEFENSE, guards, "");
    engine::RunFrames(60);
    EXPECT_TRUE(rest().starts_with("Nobody is free. The first is ready in ")) << rest() << ": the others defend";
    EXPECT_LT(ui.Find("PanelMenuVersusProgress")->Object().FindChild("buttonNext")->Get<UIWidget>()->Alpha(), 1);
}

TEST_F(VersusScreen, LeavingADuelKeepsTheStreakOfWins) {
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    Stats().Winstreak_1v1 = 3;
    ASSERT_TRUE(EnterDuelWith("Bot_03"));
    ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ComesIn("PanelGamePauseNew"));
    EXPECT_EQ(ui.Text("PanelGamePauseNew", "labelPrice"), Localize("k_PAUSE_CLOSED_DUEL", 10))
        << "the price of closing the game";
    ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu"));
    ASSERT_TRUE(ComesIn("PanelPopupYesNo"));
    EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelInfo"), Localize("k_POP_QUIT_GAME_INFO_DUEL"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    ASSERT_TRUE(RunUntil([] { return UIManager::State() == UIManager::UIState::MENU; }, 60));
    EXPECT_EQ(Stats().Winstreak_1v1, 3);
}

TEST_F(VersusScreen, ATeamFightCountsForItsEvent) {
    ASSERT_TRUE(Open("Rusty"));
    Ptr<EventData> event = FirstEvent();
    ASSERT_TRUE(event);
    engine::RunFrames(60);
    if (!event->modeData) event->modeData = Make<ModeData>();
    event->modeData->season_pass = true;
    PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left")) << "the event needs a season pass";
    event->modeData->season_pass = false;
    engine::RunFrames(60);
    PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    event->modeData->season_pass = true;
    PlayerInventory::OnSeasonPassChangedEvent(false, false);
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadSelectTeam", "OnButton_SelectTeam")) << "the pass has just expired";
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SeasonPass"));
    ASSERT_TRUE(ShownWithin("PanelPopupStoreItemInfo", 5)) << "the next pass can be bought here";
    event->modeData->season_pass = false;
    PlayerInventory::OnSeasonPassChangedEvent(true, true);
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(60);
    EXPECT_EQ(ui.Text("PanelMenuSquadSelectTeam", "labelWorth"), "50");
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(VersusBout::Current().opponent->m_OpponentTeam.size(), 2u);
    auto& records = PlayerProgressionData::Instance->m_PvPProgressionData->m_EventSpecificDataHandler;
    records.Of(*event).m_Winsteak = 3;
    ASSERT_TRUE(Fight(true));
    int points = VersusBout::Current().points;
    EXPECT_EQ(points, 57) << "50 for a team of beginners, and 15 % more for the three wins before";
    EXPECT_EQ(records.Of(*event).m_Winsteak, 4);
    PlayerProfileData::Mine->UpdateMyProfileData();
    EXPECT_EQ(PlayerProfileData::Mine->totalVersusFightsWon, 1) << "the profile includes it";
    EXPECT_EQ(event->Score(), points);
    for (auto& robot : PlayerData::Instance->GetOwnedCharacters()) robot->StartPVPCoolDown();
    PlayerData::Instance->GetOwnedCharacters().front()->ResetPVPCoolDownTimer();
    auto rests = [&] {
        return ui.Text("PanelMenuVersusProgress", "labelRest").starts_with("Your next team is ready in ");
    };
    EXPECT_TRUE(RunUntil(rests, 5)) << "a single robot can't fight here";
    const std::string& board = event->Role(EventBoard::Ranked).lb_id;
    EXPECT_TRUE(RunUntil([&] { return event->cachedScores->GetScore(board).score == points; }, 20));
    EXPECT_GE(event->cachedScores->GetScore(board).rank, 1) << "the player is on the leaderboard";
    EXPECT_EQ(PvPSeasons::Active()->Score(), points);

    event->Role(EventBoard::Progress).rewards.clear();
    event->score = -1, event->minScoreForLB = 1000;
    VersusBout::Current().isFought = false;
    VersusResult::Apply(true, 0);
    EXPECT_EQ(records.Of(*event).m_locScore, points + VersusBout::Current().points)
        << "points below the minimum add up, even without milestones";
    const double all = records.Of(*event).m_locScore;
    EXPECT_EQ(VersusProgressDisplay::Now(eVersusMode::TAG, event.Get()).eventScore, all) << "and are shown";
}

TEST_F(VersusScreen, PointsWonWithoutAConnectionAreSentWhenItIsBack) {
    ASSERT_TRUE(Open("Rusty"));
    Ptr<EventData> event = FirstEvent();
    ASSERT_TRUE(event);
    engine::RunFrames(60);
    PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam") && Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuVersusMatch", "OnButton_Accept") && EnterRing());
    SetOnlineForTests(false);
    ASSERT_TRUE(EndFight(true));
    SetOnlineForTests({});
    const int points = VersusBout::Current().points;
    ASSERT_GT(points, 0);
    EXPECT_TRUE(RunUntil([&] { return event->Score() == points; }, 90)) << event->Score() << " of " << points;
}

TEST_F(VersusScreen, TheCardOfAnEventShowsEachRule) {
    ASSERT_TRUE(Open("Rusty"));
    Ptr<EventData> event = FirstEvent();
    ASSERT_TRUE(event);
    event->modeData = Make<ModeData>();
    event->modeData->rarityList = {eRarity::STAR_1, eRarity::STAR_2};
    event->modeData->moveGender = {eMoveGender::FEMALE_ONLY};
    event->modeData->bgName = "PveBannerCommonBg";
    PanelMenuVersusEvents::OnVersusEventRefreshEvent(false);
    engine::RunFrames(60);
    auto signs = [](PanelMenuVersusModeObject* card) {
        engine::SceneObject& grid = *card->Object().FindChild("gridRequirement");
        int count = 0;
        for (std::size_t i = 0; i < grid.ChildCount(); ++i) count += grid.Child(i)->IsActiveInScene();
        return count;
    };
    auto cards = FindAll<PanelMenuVersusModeObject>();
    EXPECT_EQ(std::ranges::count(cards, 3, signs), 1) << "two rarities, and female robots only";
    auto hasOwnPicture = [](PanelMenuVersusModeObject* card) {
        return card->Object()
            .FindChild("textureBackground")
            ->Get<UITexture>()
            ->Picture()
            .ends_with("PveBannerCommonBg");
    };
    EXPECT_EQ(std::ranges::count_if(cards, hasOwnPicture), 1);
    ASSERT_TRUE(Press("PanelMenuVersusModeObject", "OnButton_Requirement"));
    EXPECT_TRUE(ui.Text("PanelTooltip", "labelTooltip").ends_with(Localize("k_NODE_REQ_FEMALE")))
        << ui.Text("PanelTooltip", "labelTooltip");
}

TEST_F(VersusScreen, FightsInAnEventThatKeepsNoListOfThemBringNothing) {
    ASSERT_TRUE(Open("Rusty"));
    Ptr<EventData> event = FirstEvent();
    ASSERT_TRUE(event);
    engine::RunFrames(60);
    event->league->bIsSessionBased = false;
    PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam") && Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(ui.Text("PanelMenuVersusMatch", "labelPoints").find(Localize("k_VS_WIN_POINTS", 0)), 0u);
    ASSERT_TRUE(Fight(true));
    EXPECT_TRUE(VersusBout::Current().isWon);
    EXPECT_TRUE(VersusBout::Current().ring->GetNode(0, 0)->m_nodeFightList[0]->m_reward.m_ItemList.empty());
    EXPECT_EQ(Stats().WinCount_Tag, 0);
    EXPECT_LE(PvPSeasons::Active()->Score(), 0);
}

TEST_F(VersusScreen, TheCardOfACompletedEventShowsThePrizeOfThePlayersRank) {
    ASSERT_TRUE(Open("Rusty"));
    EventManager& manager = *EventManager::Instance;
    auto running = [&] { return manager.GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started); };
    ASSERT_TRUE(RunUntil([&] { return !running().empty(); }, 10));
    Ptr<EventData> event = running().front();
    ASSERT_TRUE(manager.SelectEvent(event));
    manager.SubmitPoints(event, 20);
    ASSERT_TRUE(RunUntil([&] { return event->Score() == 20; }, 20));
    Later(event->league->endTimeStamp - now + 60);
    for (int look = 0; look < 10 && !event->Rewarded; ++look) Later(15);
    ASSERT_TRUE(event->Rewarded);
    auto letters = InboxMessage::All();
    auto letter = std::ranges::find_if(
        letters, [&](auto& one) { return one.m_RefRewardMsg->RewardName() == event->league->name; });
    ASSERT_TRUE(letter != letters.end());
    ASSERT_TRUE(PressBehindPopups("PanelMenuSubNavigation", "Tab_1"));
    EXPECT_EQ(ui.Text("PanelMenuVersusModeObject", "labelInfo"),
              FormatText("{0:n0}", letter->m_RewardItem.front().m_quantity));
    const std::string& board = event->Role(EventBoard::Ranked).lb_id;
    event->GetLeaderboard(board)->you = nullptr;  // the game has forgotten the player's rank, as after a restart
    PanelPopupEventRewards::Open(event);
    dynamic_cast<PanelPopupEventRewards*>(ui.Find("PanelPopupEventRewards"))->OnButton_Page1();
    const std::string place = Localize("k_UI_EVENT_RANK", event->cachedScores->GetScore(board).rank);
    EXPECT_TRUE(ui.Text("PanelPopupEventRewards", "labelPoints").ends_with(place))
        << ui.Text("PanelPopupEventRewards", "labelPoints") << ", before the leaderboard has arrived";
}

TEST_F(SponsoredVersus, SigningUpOpensTheEventAndTheSponsorGetsReports) {
    ASSERT_TRUE(Open("Rusty"));
    Ptr<EventData> event;
    auto isThere = [&] {
        for (auto& each : EventManager::Instance->GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started))
            if (each->IsSponsored()) event = each;
        return bool(event);
    };
    ASSERT_TRUE(RunUntil(isThere, 10));
    engine::RunFrames(60);
    auto choose = [&] {
        PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
        bool isShown = ShownWithin("PanelPopupSponsorDetails", 5);
        engine::RunFrames(30);
        return isShown;
    };
    ASSERT_TRUE(choose());
    ASSERT_TRUE(Type("inputName", "Rosalinde Quast") && Type("inputEmail", "rosa@example.org"));
    ASSERT_TRUE(Press("PanelPopupSponsorDetails", "OnButton_Register") && ShownWithin("PanelPopupOk", 5));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), "Your phone number?");
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(RunUntil([] { return !PopupManager::Instance->PopupActive(); }, 5))
        << "the form closes with the message";
    EXPECT_FALSE(event->bIsSelected);

    ASSERT_TRUE(choose());
    ASSERT_TRUE(Type("inputPhone", "555 0100")) << "the other fields are still filled";
    const std::string address = QV_ServerLayer::LeagueBaseUrl;
    QV_ServerLayer::LeagueBaseUrl = service.Address() + "/nowhere/";
    ASSERT_TRUE(Press("PanelPopupSponsorDetails", "OnButton_Register"));
    EXPECT_TRUE(RunUntil([] { return !PopupManager::Instance->PopupActive(); }, 5));
    EXPECT_FALSE(event->bIsSelected) << "the service hasn't accepted the player yet";

    QV_ServerLayer::LeagueBaseUrl = address;
    ASSERT_TRUE(choose() && Press("PanelPopupSponsorDetails", "OnButton_Register"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelectTeam", 10));
    EXPECT_TRUE(event->bIsSelected);
    EXPECT_NE(Kept().find("sponsored/" + event->LeagueID()), std::string::npos);

    engine::RunFrames(60);
    for (auto* robot : FindAll<PanelMenuSquadSelectTeamObject>())
        EXPECT_FALSE(robot->Object().FindChild("objSynergy")->IsActive()) << "synergies don't count in this event";
    const Ptr<CharacterDetails> guard = VersusBout::Current().Squad().at(0);
    PlayerData::Instance->RivalDefenseTeam().SetCharacterForSlot(guard, 0);
    EXPECT_EQ(std::ranges::count(VersusBout::Current().Free(), guard), 1) << "defenders may take part, too";
    int& streak = PvPProgressionData::Own().m_EventSpecificDataHandler.Of(*event).m_Winsteak;
    streak = 20;
    EXPECT_TRUE(VersusBout::Current().Weight().IsTooLight()) << "a team of beginners can't win there for ever";
    streak = 0;
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeamObject", "OnButton_Select") && ShownWithin("PanelPopupTeamInfo", 5));
    ASSERT_TRUE(Press("PanelPopupTeamInfo", "OnButton_Left") && ShownWithin("PanelMenuSquadSelectListObject", 5));
    engine::RunFrames(30);
    for (auto* cell : FindAll<PanelMenuSquadSelectListObject>())
        for (const char* sign : {"widgetDefense", "widgetCooldown"})
            EXPECT_FALSE(cell->Info().Valid() && cell->Object().FindChild(sign)->IsActive() &&
                         cell->Object().FindChild(sign)->Get<engine::UIWidget>()->Alpha() > 0);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam") && ShownWithin("PanelMenuVersusMatch", 30));
    auto strength = [](const VersusOpponents::Robots& team) {
        return std::accumulate(team.begin(), team.end(), 0.0f,
                               [](float sum, auto& robot) { return sum + robot->m_CharRating; });
    };
    EXPECT_NEAR(strength(VersusBout::Current().opponent->GetTeamDetails()),
                strength(VersusBout::Current().Squad()) * 1.05f, 2)
        << "a similar team, a little stronger";
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuVersusMatch", "OnButton_Accept") && EnterRing());
    const UnFinishedFightData& cutOff = *PlayerProgressionData::Instance->m_unFinishedFightData;
    ASSERT_TRUE(RunUntil([&] { return !cutOff.m_squad.empty(); }, 30));
    EXPECT_EQ(cutOff.m_restsSince, 0) << "robots need no rest after such a fight, whether it ends or not";
    ASSERT_TRUE(EndFight(true));
    Fight::Current().m_fightTime = 83.456f;
    EXPECT_TRUE(RunUntil([&] { return Kept().find(R"("totalFightTime":"83.46")") != std::string::npos; }, 30));
    EXPECT_NE(Kept().find(R"("fightWinCount":"1")"), std::string::npos);
    for (const char* secret : {"Rosalinde Quast", "example.org", "555 0100"})
        EXPECT_EQ(Kept().find(secret), std::string::npos);
}

TEST_F(VersusScreen, AFightOfThreeAgainstThreeCanBeLost) {
    ASSERT_TRUE(Open("Rusty"));
    // The rule "at least two stars" admits heroes, who have an emblem instead of stars.
    const SquadInfo three[] = {{eCharacterNames::Bulwark, eRarity::STAR_4},
                               {eCharacterNames::Krillo, eRarity::STAR_4},
                               {eCharacterNames::UNIT_K7R, eRarity::HERO}};
    for (const SquadInfo& robot : three)
        RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::CHARACTERS, Number(robot.ID), Number(robot.Rarity)), 1);
    Ptr<EventData> trio;
    auto isThere = [&] {
        for (auto& event : EventManager::Instance->GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started))
            if (event->m_TagPlayerCount == 3) trio = event;
        return bool(trio);
    };
    ASSERT_TRUE(RunUntil(isThere, 10));
    ASSERT_TRUE(trio);
    engine::RunFrames(60);
    auto& records = PlayerProgressionData::Instance->m_PvPProgressionData->m_EventSpecificDataHandler;
    records.Of(*trio).m_IsDeathSquad = 1;  // as if the player's last team had been too weak
    PanelMenuVersusEvents::OnVersusEventSelectEvent(trio);
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    EXPECT_EQ(records.Of(*trio).m_IsDeathSquad, 0) << "the points for a win follow the new team";
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(VersusBout::Current().opponent->m_OpponentTeam.size(), 3u);
    records.Of(*trio).m_Winsteak = 3;
    ASSERT_TRUE(Fight(false));
    EXPECT_EQ(records.Of(*trio).m_Winsteak, 0);
    EXPECT_EQ(records.Of(*trio).m_LoseCount, 1);
    EXPECT_EQ(Stats().LoseCount_Tag, 1);
    EXPECT_LE(trio->Score(), 0);
    for (const SquadInfo& robot : VersusBout::Current().fighters)
        EXPECT_TRUE(PlayerData::Instance->GetOwnedCharacter(robot.ID, robot.Rarity)->OnCoolDown());
    EXPECT_EQ(VersusBout::Current().fighters.size(), 3u);
}

TEST_F(VersusScreen, ARivalIsBeatenRobotByRobotAndASuccessfulAttackerMeetsRevenge) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(OpenRivals());
    ASSERT_TRUE(SetGuard());
    Team& guards = PlayerData::Instance->RivalDefenseTeam();
    ASSERT_EQ(guards.GetNonEmptySlotCount(), 1);
    SquadInfo guard = guards.m_characterSlots[0].Key();
    EXPECT_EQ(Run().Income.State(), eCoinGenerationStates::Active);

    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuVersusRivals", "OnButton_AttemptFindMatch"));
    ASSERT_TRUE(MeetRival());
    EXPECT_FALSE(PlayerData::Instance->m_teamSystem->m_pvpRivalTeam.Holds(guard)) << "the defender doesn't attack";
    PvPRivalProgressionData afterANewStart;
    afterANewStart.Load(Run().Pack());
    EXPECT_EQ(afterANewStart.Title(), Run().Title());
    EXPECT_NE(Run().Title().find(MachineSign::Letter()), std::string::npos)
        << "a sign tells the game's players apart from people";
    EXPECT_GT(Run().m_opponentData->record.won, 0);
    EXPECT_EQ(PrintJson(afterANewStart.m_opponentData->record), PrintJson(Run().m_opponentData->record));
    std::size_t line = Run().GetCurrentEpisode()->GetDifficulty(0).Nodes.size();
    const int promised = VersusResult::PointsOfWin(VersusBout::Current());
    auto strengthen = [squad = VersusBout::Current().Squad()](float by) {
        for (auto& robot : squad) robot->m_CharRating += by;
    };
    strengthen(2000);  // upgrades after the attack has begun don't change the promised points
    for (std::size_t i = 0; i < line; ++i) {
        engine::RunFrames(120);
        ASSERT_TRUE(Press(fmt::format("{:02}_Node", i), "OnButton_Select"));
        ASSERT_TRUE(EnterRing());
        EXPECT_EQ(EndFight(true), i + 1 == line) << "the result is shown at the end";
    }
    EXPECT_FALSE(Run().m_bPvpRivalSessionOn);
    EXPECT_EQ(Stats().WinCount_Rivals, 1);
    int points = VersusBout::Current().points;
    EXPECT_GE(points, 200);
    EXPECT_EQ(points, promised);
    strengthen(-2000);
    EXPECT_EQ(PvPSeasons::Active()->Score(), points);

    Later(20 * 3600);
    EXPECT_EQ(PanelMenuNavigation::CountNews(PanelMenuNavigation::NavigationState::VERSUS), 1);
    EXPECT_GT(Run().ClaimIncome(), 0);
    EXPECT_EQ(Run().ClaimIncome(), 0) << "only once";
    EXPECT_LE(PanelMenuNavigation::CountNews(PanelMenuNavigation::NavigationState::VERSUS), 0) << "nothing to collect";
    auto isBeaten = [&] {
        if (PvPRivalProgressionData::Revenges().empty()) {
            Later(10 * 3600);
            QV_AsyncNotices::Instance->PollNotificationsOnce();
        }
        return !PvPRivalProgressionData::Revenges().empty();
    };
    ASSERT_TRUE(RunUntil(isBeaten, 120)) << "somebody attacks in the end";
    auto isTold = [&] {  // whether the player is told about the attack, now or once no popup is open
        auto waiting = PanelNotificationEvents::GetNotificationsWithTag("Raid");
        const std::string told = !waiting.empty()               ? waiting[0].Message
                                 : ui.Find("PanelNotification") ? ui.Text("PanelNotification", "labelMessageDefault")
                                                                : "";
        return told.ends_with("Take revenge!");
    };
    EXPECT_TRUE(RunUntil(isTold, 20));
    std::string lost = PvPRivalProgressionData::Revenges().front()->id;
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusProgress", "OnButton_Versus"));
    ASSERT_TRUE(OpenRivals());
    engine::RunFrames(60);
    PanelMenuVersusEvents::OnRivalsRevengeSelectEvent(lost);
    EXPECT_NE(VersusBout::Current().wantedName.find(MachineSign::Letter()), std::string::npos)
        << "a sign tells the game's players apart from people";
    ASSERT_TRUE(MeetRival());
    auto& rivals = VersusBout::Current().opponent->m_OpponentTeam;
    eCharacterNames face = VersusBout::Current().seen.ID;
    EXPECT_EQ(std::ranges::count(rivals, face, &OpponentData::m_eName), 1)
        << "the robot whose portrait was in the list";
    VersusBout again = VersusBout::Current();
    QV_User user;
    user.userName = again.wanted, user.bIsBot = true;
    again.Meet(user, "");
    auto strength = [](const VersusBout& bout) {
        return std::pair(
            CharacterDetails::GetTeamRating(bout.opponent->GetTeamDetails(), bout.Mates(false), bout.GameMode()),
            bout.opponent->respect);
    };
    EXPECT_EQ(strength(again), strength(VersusBout::Current())) << "the same strength at a second look";
    user.extras = "1`20`1`0`0`0`0`0`Tavro|STAR_1|0|0|0|0`";
    again.Meet(user, "");
    ASSERT_EQ(again.opponent->m_OpponentTeam.size(), 1u) << "a player with few robots has few defenders";
    EXPECT_EQ(again.opponent->m_OpponentTeam[0]->m_eName, eCharacterNames::Tavro);
    while (Run().m_bPvpRivalSessionOn) {
        MapEvents::OnFightEnds();
        Run().FinishNode();
        MapEvents::OnFightSettled({.won = true});
    }
    const std::string told = Files::Read(Files::DataFolder() + "/analytics.txt").Or({});
    for (const char* event : {"\tRival_Fight_Begin\t", "\tRival_Fight_End\t"}) {
        const std::string last = told.substr(told.rfind(event));
        EXPECT_LT(last.find(";Revenge"), last.find('\n')) << "the statistics say what it was: " << last;
    }
    auto isSettled = [&] {
        return std::ranges::none_of(PvPRivalProgressionData::Revenges(),
                                    [&](auto& fight) { return fight->id == lost; });
    };
    EXPECT_TRUE(RunUntil(isSettled, 20));
}

TEST_F(VersusScreen, AttacksAreNotAnnouncedWhileTheirListIsOpen) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(OpenRivals());
    PanelNotificationEvents::ForgetAll();
    for (bool isInList : {false, true}) {
        ASSERT_TRUE(OpenTab(Localize(isInList ? "k_OPPONENT" : "k_DEFENSE")));
        Later(60);
        auto raid = Make<QV_Session>();
        raid->id = isInList ? "b" : "a";
        raid->gameType = NameOf(eVersusMode::RIVALS);
        raid->userName = raid->to.userName = QV_SignedIn::userName;
        raid->from.userName = "Bot_02", raid->from.name = "Bert";
        raid->to.state = QV_Session_State::CanTakeRevenge;
        raid->updatedOn = now;
        QV_SignedIn::Player()->sessions->AddSession(raid, true);
        QV_Sessions::OnChangedEvent();
        auto isTold = [] {
            PopupManager::Instance->AttemptClosePopup();
            return PanelNotification::Instance->Active();
        };
        EXPECT_EQ(RunUntil(isTold, 5), !isInList);
        EXPECT_EQ(ShownWithin("PanelMenuVersusRevengeObject", 1), isInList);
    }
    ASSERT_TRUE(Press("PanelMenuVersusRevengeObject", "OnButton_Profile"));
    EXPECT_TRUE(ShownWithin("PanelPopupPlayerProfile", 5)) << "the attacker's profile";
}

TEST_F(VersusScreen, AttacksAreAnnouncedOnceWithTheirResults) {
    ASSERT_TRUE(Open("Rusty"));
    auto attacks = [](const char* name, bool wins) {
        const UserId raider{"username", name};
        Elsewhere<SendSession> fight;
        fight.user = raider, fight.oppn = {QV_SignedIn::Me()}, fight.result = wins ? "win" : "loss";
        fight.custom = {{{"gameType", "RIVALS"}, {"to_state", wins ? "CanTakeRevenge" : "CannotTakeRevenge"}}};
        return Asked(CreateProfile{raider, {}}) && Asked(fight);
    };
    auto told = [] {
        std::vector<std::string> texts;
        for (const char* tag : {"Raid", "HeldRaid"})
            for (auto& news : PanelNotificationEvents::GetNotificationsWithTag(tag)) texts.push_back(news.Message);
        return texts;
    };
    PopupManager::Tell("News", "He reads them first");
    ASSERT_TRUE(attacks("Ann", true));
    now += 60;
    ASSERT_TRUE(attacks("Zoe", false));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(RunUntil([&] { return told().size() == 2; }, 10));
    QV_Sessions::OnChangedEvent();
    EXPECT_EQ(told(), (std::vector{Localize("k_VS_RAID_LOST", "Ann"), Localize("k_VS_RAID_HELD", "Zoe")}));
    PanelNotificationEvents::ForgetAll();
    now += 60;
    for (const char* name : {"Bob", "Cem", "Dan"}) ASSERT_TRUE(attacks(name, *name == 'C'));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(RunUntil([&] { return !told().empty(); }, 10));
    EXPECT_EQ(told(), std::vector{Localize("k_VS_RAIDS_LOST", 3, 1)}) << "many attacks share one notification";
    PopupManager::Instance->AttemptClosePopup();
    ASSERT_TRUE(OpenRivals() && OpenTab(Localize("k_OPPONENT")));
    std::string shown;
    for (auto* raid : engine::FindAll<PanelMenuVersusRevengeObject>()) {
        if (!raid->Object().IsActiveInScene()) continue;
        const bool isHeld = raid->Object().FindChild("labelHeld")->IsActive();
        EXPECT_NE(raid->Object().FindChild("buttonRevenge")->IsActive(), isHeld);
        shown += raid->Object().FindChild("labelName")->Get<UILabel>()->Text() + (isHeld ? " was held. " : " won. ");
    }
    for (const char* raid : {"Ann won", "Cem won", "Zoe was held", "Bob was held", "Dan was held"})
        EXPECT_NE(shown.find(raid), shown.npos) << raid << ", but the list says: " << shown;
}

TEST_F(VersusScreen, OtherPlayersSeeTheSameRatingOfTheDefenceTeam) {
    ASSERT_TRUE(Open("Rusty"));
    std::vector<SquadInfo> mates;
    for (auto name : {eCharacterNames::Hopsy, eCharacterNames::Bulwark}) {
        PlayerData::Instance->AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
        mates.push_back({name, eRarity::STAR_4});
    }
    Team& guards = PlayerData::Instance->RivalDefenseTeam();
    guards.SetCharactersForSlots(eGameMode::PVP_DEFENSE, mates, "");
    ASSERT_TRUE(OpenRivals());
    const int strength = guards.StrengthInDefense();
    EXPECT_GT(float(strength), guards.GetTotalRating(true) + 2) << "the defenders help each other";
    EXPECT_EQ(ui.Text("PanelMenuVersusRivals", "labelDefense"), FormatText("{0}", strength));
    int cards = 0;
    for (auto* place : engine::FindAll<PanelMenuVersusDefenseObject>())
        if (auto* rating = place->Object().FindChild("labelRating"); rating && rating->IsActiveInScene())
            cards += ParseInt(rating->Get<UILabel>()->Text(), 0);
    EXPECT_EQ(cards, strength) << "the ratings on the cards add up";
    AsyncGameManager::Instance->ProfileScores().SendSquad();
    auto told = [&] { return (*Asked(GetProfile::Own()))->profileScores->x7 == strength; };
    EXPECT_TRUE(RunUntil(told, 5));
}

TEST_F(VersusScreen, AMilestoneReachedByTheDefenceTeamIsAnnouncedAtOnce) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(OpenRivals());
    ASSERT_TRUE(SetGuard());
    PvPSeasons::Add(1);
    Ptr<EventData> season = PvPSeasons::Active();
    ASSERT_TRUE(season);
    PvPSeasons::Add(int(season->CurrentProgressScoreMax()) - 2);
    Later(20 * 3600);
    ASSERT_FALSE(RewardAnalyser::IsCached(eGameMode::MAX));
    ASSERT_TRUE(Press("PanelMenuVersusRivals", "OnButton_ClaimIncome"));
    EXPECT_TRUE(ShownWithin("PanelPopupItemReward", 2));
}

TEST_F(VersusScreen, StrongerDefendersEarnMoreFromThenOn) {
    ASSERT_TRUE(Open("Rusty"));
    ASSERT_TRUE(OpenRivals());
    ASSERT_TRUE(SetGuard());
    const double before = Run().GetSquadCoins();
    PlayerData::Instance->RivalDefenseTeam().GetCharacterListForTeam().at(0)->m_CharRating += 500;
    ASSERT_GT(Run().GetSquadCoins(), before);
    engine::RunFrames(60);
    Later(20 * 3600);
    const VERSUS_SQUAD& rules = GameVariables::Instance().VersusSquad;
    const double periods = double(rules.ClaimCoinsTimeSec / rules.CoinGenerationRateSec);
    EXPECT_EQ(Run().Income.TotalIncome(), std::int64_t(Run().GetSquadCoins() * periods));
}

TEST_F(VersusScreen, ARivalIsFoundByTheDisplayedName) {
    ASSERT_TRUE(Open("Rusty"));
    QV_ServerLayer::QV_GameName = LocalService::Options().gameName;
    VersusBout bout;
    VersusSearch search;
    auto find = [&](const char* name) {
        bout.Choose(eVersusMode::RIVALS, {});
        bout.wanted = name;
        search.Begin(bout, false);
        return RunUntil([&] { return search.Now() != VersusSearch::State::Running; }, 20);
    };
    ASSERT_TRUE(find("Dae"));
    ASSERT_EQ(search.Now(), VersusSearch::State::Found);
    EXPECT_EQ(search.User()->firstName, "Dae");
    const UserId ben{"username", "ben"};
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{ben, {{"username", "Benno"}}}}));
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{{"username", "Benno"}, {{"username", "Kurt"}}}}));
    ASSERT_TRUE(find("ben"));
    ASSERT_EQ(search.Now(), VersusSearch::State::Found) << "an earlier name also works";
    EXPECT_EQ(search.User()->userName, "Kurt");
    for (const char* name : {"Nobody Ever", "Rusty"}) {
        ASSERT_TRUE(find(name));
        EXPECT_EQ(search.Now(), VersusSearch::State::Failed);
        EXPECT_TRUE(search.IsUnknown()) << name;
    }
}

TEST_F(VersusScreen, ATooWeakTeamFindsAnOpponentEvenIfBotsAreSwitchedOff) {
    ASSERT_TRUE(Open("Rusty"));
    const_cast<GameSwitches&>(GameSwitches::Now()).m_LocalDummyBotsInVS = 0;
    VersusBout bout;
    bout.Choose(eVersusMode::TAG, FirstEvent());
    VersusSearch search;
    search.Begin(bout, true);
    ASSERT_TRUE(RunUntil([&] { return search.Now() != VersusSearch::State::Running; }, 20));
    EXPECT_EQ(search.Now(), VersusSearch::State::Found);
}

TEST_F(VersusScreen, AChallengeEndedByClosingTheProgramCountsOnlyAfterItsFirstSeconds) {
    ASSERT_TRUE(Open("Rusty"));
    engine::RunFrames(60);
    for (bool isUnderWay : {false, true}) {
        ASSERT_TRUE(Challenge("Bot_03") && ShownWithin("PanelMenuSquadSelectTeam", 10));
        engine::RunFrames(60);
        ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectList") &&
                    ShownWithin("PanelMenuVersusMatch", 30));
        engine::RunFrames(60);
        ASSERT_TRUE(Press("PanelMenuVersusMatch", "OnButton_Accept") && ShownWithin("PanelMenuSquadSelect", 10));
        EXPECT_TRUE(ui.Find("PanelMenuSquadSelect")->Object().FindChild("labelPrizes")->IsActive())
            << "for a knockout only";
        const SquadInfo fighter = VersusBout::Current().Squad().at(0)->Info();
        ASSERT_TRUE(EnterRing());
        ASSERT_TRUE(RunUntil([] { return GameStateMachine::State == ZELTGameState::Fight_With_AI; }, 60));
        Fight::Current().m_playerGod = true;  // the player must not lose before the program is closed
        const double till = Time::Now() + (isUnderWay ? 11 : 1);
        ASSERT_TRUE(RunUntil([=] { return Time::Now() > till; }, 60));
        PanelGamePlayerEvents::OnHealthDamageEvent(false, 1, 0.9f, 100);
        ASSERT_TRUE(StartAgain());
        EXPECT_EQ(Stats().LoseCount_1v1, 0);
        EXPECT_EQ(PlayerData::Instance->GetOwnedCharacter(fighter.ID, fighter.Rarity)->OnCoolDown(), isUnderWay);
        EXPECT_TRUE(RunUntil([] { return KeptCalls::Own().Waiting<SendChallenge>().empty(); }, 10));
        auto told = Asked(GetChallenges{QV_SignedIn::Me()});
        ASSERT_EQ(told && !told->sessions.empty(), isUnderWay);
        EXPECT_TRUE(!isUnderWay || told->sessions[0]->own == 0);
    }
}

TEST_F(VersusScreen, AnAttackAndALostFightSurviveARestart) {
    ASSERT_TRUE(Open("Rusty"));
    Stats().Winstreak_1v1 = 3;
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    engine::RunFrames(60);
    SquadInfo fighter = VersusBout::Current().Squad().at(0)->Info();
    std::set<eArenaType> arenas;
    for (int looks = 0; looks < 12; ++looks) {
        VersusBout::Current().EnterRing();
        arenas.insert(MapPosition::Current().m_currentEpisode->m_arenaType);
    }
    EXPECT_EQ(arenas.size(), 1u) << "the arena stays the same, however often the player looks at it";
    ASSERT_TRUE(Press("PanelMenuVersusMatch", "OnButton_Accept") && EnterRing());
    engine::RunFrames(120);
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Stats().Winstreak_1v1, 0) << "closing the program doesn't save the streak";
    EXPECT_EQ(Stats().LoseCount_1v1, 1);
    auto rests = [=] { return PlayerData::Instance->GetOwnedCharacter(fighter.ID, fighter.Rarity)->OnCoolDown(); };
    EXPECT_TRUE(rests());
    for (auto [since, isTired] : {std::pair(now.load(), true), {now - 86400, false}, {0, false}}) {
        PlayerData::Instance->GetOwnedCharacter(fighter.ID, fighter.Rarity)->ResetPVPCoolDownTimer();
        UnFinishedFightData& fight = *PlayerProgressionData::Instance->m_unFinishedFightData;
        fight.AddSquad(fighter, eGameMode::PVP_EVENT);
        fight.m_restsSince = since;
        PlayerSaveData::Instance->Save(SaveTo::Disk);
        ASSERT_TRUE(StartAgain());
        EXPECT_EQ(rests(), isTired) << "since " << since << ": the robots also rest while the game is closed";
    }

    auto rival = Make<PvPOpponentUserData>();
    rival->m_username = "Bot_01", rival->m_oppDisplayName = "Ann;a";
    auto robots = PlayerData::Instance->GetTopCharacters(2);
    rival->m_OpponentTeam = VersusOpponents(5).Make(robots, {});
    MapPosition::Current().m_gameMode = eGameMode::PVP_RIVAL;
    Run().Begin(rival, "77", 5);
    const VersusOpponents::Robots line = rival->GetTeamDetails();
    line[1]->m_eAppliedOutFit = Outfits::Of(line[1]->m_prefabName).at(1);
    ASSERT_TRUE(Run().FinishNode());
    Run().GetOpponentHealth(1, 0, 0);
    Run().SetOpponentHealthAfterFight(0, 1, 0, 0, 123);
    PvPRivalProgressionData again;
    again.Load(Run().Pack());
    ASSERT_TRUE(again.m_bPvpRivalSessionOn);
    EXPECT_EQ(again.Title(), "Ann;a");
    EXPECT_EQ(again.m_currentNodeIndex, 1);
    EXPECT_EQ(again.GetOpponentHealth(1, 0, 0), 123);
    EXPECT_EQ(again.GetDifficultyData()->GetNode(0)->m_status, eStatus::COMPLETED);
    const VersusOpponents::Robots lineAgain = again.m_opponentData->GetTeamDetails();
    EXPECT_TRUE(std::ranges::equal(lineAgain, line, {}, &CharacterDetails::Look, &CharacterDetails::Look));
    EXPECT_EQ(again.m_activeSessionId, "77");
}

#include <atomic>

#include "InMenu.h"
#include "app/GameManager.h"
#include "characters/COwnedCharacter.h"
#include "economy/PlayerWallet.h"
#include "economy/XpLevels.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UIInput.h"
#include "fight/match/InitBaseGame.h"
#include "localservice/LocalService.h"
#include "online/records/QV_Types.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"
#include "screens/events/PanelMenuVersusEvents.h"
#include "ui/PopupManager.h"
#include "ui/UIManager.h"

namespace {

class VersusScreen : public InMenu {
protected:
    VersusScreen() {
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
    bool PressBehindPopups(std::string_view panel, std::string_view button) {  // of new levels and modes
        auto isFree = [&] {
            PopupManager::Instance->AttemptClosePopup();
            return ui.CanPress(panel, button);
        };
        return RunUntil(isFree, 20) && ui.Press(panel, button);
    }
    bool Open(const std::string& name) {
        if (!Start()) return false;
        XpLevels& levels = *PlayerData::Instance->m_XpLevels;
        levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, 8)));
        if (!PressBehindPopups("PanelMenuNavigation", "Nav_3")) return false;
        if (!ShownWithin("PanelPopupLogin", 5)) return false;
        engine::RunFrames(30);
        UIInput::Selected()->Type(name);
        return Press("PanelPopupLogin", "OnButton_Create") && ShownWithin("PanelMenuVersusModeObject", 30);
    }
    // From whatever offers a fight to the opponent.
    bool FindOpponent(std::string_view panel, std::string_view button) {
        engine::RunFrames(60);
        if (!PressBehindPopups(panel, button) || !ShownWithin("PanelMenuSquadSelectTeam", 10)) return false;
        engine::RunFrames(60);
        return Press("PanelMenuSquadSelectTeam", "OnButton_SelectList") && ShownWithin("PanelMenuVersusMatch", 30);
    }
    bool Fight(bool win) {
        engine::RunFrames(60);
        auto isThere = [] { return UIManager::State() == UIManager::UIState::GAME && InitBaseGame::Instance(); };
        if (!Press("PanelMenuVersusMatch", "OnButton_Accept") || !PressFight() || !RunUntil(isThere, 60)) return false;
        engine::RunFrames(60);
        InitBaseGame& fight = *InitBaseGame::Instance();
        auto &mine = fight.m_acPlayer, &theirs = fight.m_acOpponent;
        InitBaseGame::OnGameEnds(win ? mine.Get() : theirs.Get(), win ? theirs.Get() : mine.Get(), true);
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        return ShownWithin("PanelMenuVersusProgress", 30);
    }
    static PvPStatsData& Stats() { return PlayerProgressionData::Instance->m_PvPProgressionData->m_PvPStatsData; }

    std::atomic<std::int64_t> now = 1'800'000'000;
    LocalService service{{.clock = [this] { return now.load(); }}};
};

}  // namespace

TEST_F(VersusScreen, AFightCountsForTheStreakTheSeasonAndTheRestOfTheRobots) {
    ASSERT_TRUE(Open("Rusty"));
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    std::int64_t cash = wallet.Cash();
    ASSERT_TRUE(FindOpponent("PanelMenuVersusModeObject", "OnButton_Select"));
    EXPECT_EQ(wallet.Cash(), cash - 10) << "the search is paid once somebody is there";
    auto first = VersusBout::Current().Squad().at(0)->Info();
    ASSERT_TRUE(Fight(true));
    int points = VersusBout::Current().points;
    EXPECT_GE(points, 50);
    EXPECT_EQ(Stats().Winstreak_1v1, 1);
    EXPECT_EQ(Stats().RespectPoints_1v1, points);
    EXPECT_GT(wallet.Cash(), cash);
    EXPECT_TRUE(PlayerData::Instance->GetOwnedCharacter(first.ID, first.Rarity)->OnCoolDown());
    ASSERT_TRUE(PvPSeasons::Active());
    EXPECT_EQ(PvPSeasons::Active()->Score(), points);

    ASSERT_TRUE(FindOpponent("PanelMenuVersusProgress", "OnButton_Next"));
    EXPECT_FALSE(VersusBout::Current().Squad().at(0)->Info() == first) << "who rests stays at home";
    ASSERT_TRUE(Fight(false));
    EXPECT_EQ(Stats().Winstreak_1v1, 0);
    EXPECT_EQ(Stats().HighestWinstreak_1v1, 1);
    EXPECT_EQ(Stats().LoseCount_1v1, 1);
    EXPECT_EQ(PvPSeasons::Active()->Score(), points);
    ASSERT_TRUE(PressBehindPopups("PanelMenuVersusProgress", "OnButton_Versus"));
    EXPECT_TRUE(ShownWithin("PanelMenuVersusModeObject", 5));
}

TEST_F(VersusScreen, ATeamFightCountsForItsEvent) {
    ASSERT_TRUE(Open("Rusty"));
    List<EventData> events;
    auto areThere = [&] {
        events = GameManager::Instance->EventManager().GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::Started);
        return !events.empty();
    };
    ASSERT_TRUE(RunUntil(areThere, 10));
    Ptr<EventData> event = events.front();
    engine::RunFrames(60);
    PanelMenuVersusEvents::OnVersusEventSelectEvent(event);
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelectTeam", 10));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeam", "OnButton_SelectTeam"));
    ASSERT_TRUE(ShownWithin("PanelMenuVersusMatch", 30));
    EXPECT_EQ(VersusBout::Current().opponent->m_OpponentTeam.size(), 2u);
    auto& records = PlayerProgressionData::Instance->m_PvPProgressionData->m_EventSpecificDataHandler;
    records.Of(*event).m_Winsteak = 3;
    ASSERT_TRUE(Fight(true));
    int points = VersusBout::Current().points;
    EXPECT_EQ(points, 57) << "50 for a squad of beginners, and 15 % more for the three wins before";
    EXPECT_EQ(records.Of(*event).m_Winsteak, 4);
    EXPECT_EQ(event->Score(), points);
    const std::string& board = event->Role(EventBoard::Ranked).lb_id;
    EXPECT_TRUE(RunUntil([&] { return event->cachedScores->GetScore(board).score == points; }, 20));
    EXPECT_GE(event->cachedScores->GetScore(board).rank, 1) << "he stands on it";
    EXPECT_EQ(PvPSeasons::Active()->Score(), points);
}

#include <algorithm>
#include <atomic>

#include "InMenu.h"
#include "app/GameManager.h"
#include "characters/GameParts.h"
#include "economy/XpLevels.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UIInput.h"
#include "localservice/LocalService.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "save/PlayerData.h"
#include "screens/events/PanelMenuEventsEvents.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/UIManager.h"

namespace {

class EventsScreen : public InMenu {
protected:
    EventsScreen() {
        setenv("GAME_SERVICE", service.Address().c_str(), 1);
        engine::FileWriter::Flush();
        for (const std::string& file : Files::List(Files::DataFolder()))
            Files::Remove(Files::DataFolder() + "/" + file);
        Settings::Reload();
    }
    ~EventsScreen() override {
        engine::Reset();
        unsetenv("GAME_SERVICE");
    }
    // A player of some experience, who gives himself a name on the way.
    bool Open() {
        if (!Start()) return false;
        XpLevels& levels = *GameParts::Player()->m_XpLevels;
        levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, 8)));
        if (!PressTab()) return false;
        if (ShownWithin("PanelPopupLogin", 3)) {
            engine::RunFrames(30);
            UIInput::Selected()->Type("Rusty");
            if (!Press("PanelPopupLogin", "OnButton_Create")) return false;
        }
        return ShownWithin("PanelMenuEventsObject", 30);
    }
    bool PressTab() {
        return RunUntil(
                   [&] {
                       PopupManager::Instance->AttemptClosePopup();  // of the levels
                       return ui.CanPress("PanelMenuNavigation", "Nav_4");
                   },
                   20) &&
               ui.Press("PanelMenuNavigation", "Nav_4");
    }
    bool OpenMap(bool isLong) {
        engine::RunFrames(60);
        auto events = GameManager::Instance->EventManager().GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
        auto ofSome = [](auto& event) {
            return event->m_episodeData && event->m_episodeData->GetDifficulty(0).Nodes.size() > 2;
        };
        auto found = std::ranges::find_if(events, ofSome);
        if (isLong && found == events.end()) return false;
        if (isLong) PanelMenuEventsEvents::OnSelectEventEvent(*found);
        else if (!Press("PanelMenuEventsObject", "OnButton_Select")) return false;
        engine::RunFrames(60);
        if (ui.Find("PanelMenuDifficultyObject")) Press("PanelMenuDifficultyObject", "OnButton_Select");
        return ShownWithin("PanelMenuNodeSelect", 10);
    }
    bool EnterFight(std::string_view node) {
        auto isThere = [&] {
            if (ui.CanPress("PanelMenuNarration", "OnButton_Skip")) ui.Press("PanelMenuNarration", "OnButton_Skip");
            return UIManager::State() == UIManager::UIState::GAME;
        };
        return Press(node, "OnButton_Select") && PressFight() && RunUntil(isThere, 60);
    }
    std::atomic<std::int64_t> now = 1'800'000'000;
    LocalService service{{.clock = [this] { return now.load(); }}};
    static EventData& Played() { return *GameManager::Instance->m_PvEEvent; }
    static eStatus Shown(int node) {
        auto* map = PanelMenuNodeSelect::Instance();
        auto* tile = map ? map->GetNodeObject(node, false) : nullptr;
        return tile ? tile->Status() : eStatus::INVALID;
    }
};

}  // namespace

TEST_F(EventsScreen, LeadsFromACardThroughTheMapToAFightAndBack) {
    ASSERT_TRUE(Open());
    ASSERT_TRUE(OpenMap(true));
    EXPECT_TRUE(RunUntil([] { return Shown(1) == eStatus::LOCKED; }, 5));
    engine::RunFrames(60);
    ASSERT_TRUE(EnterFight("00_Node"));
    EXPECT_EQ(GameManager::Instance->m_gameMode, eGameMode::PVE_EVENT);
    Played().m_PvEMode->FinishNode(true);
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 30));
    EXPECT_EQ(UIManager::StateMenu(), UIManager::MenuState::EVENTS);
    EXPECT_TRUE(RunUntil([] { return Shown(0) == eStatus::COMPLETED && Shown(1) == eStatus::UNLOCKED; }, 10));
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 10)) << "the player can go on";
}

TEST_F(EventsScreen, AnEventThatEndsUnderThePlayerSaysSoOnce) {
    ASSERT_TRUE(Open());
    ASSERT_TRUE(OpenMap(false));
    engine::RunFrames(60);
    now += 30 * 86400;
    QV_AsyncMultiplayer::Instance->GetCurrentTime("sync");
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 10));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_FALSE(ShownWithin("PanelPopupOk", 3));
    EXPECT_TRUE(ShownWithin("PanelMenuEvents", 1));
    EXPECT_FALSE(ui.Find("PanelMenuNodeSelect"));
    EXPECT_FALSE(GameManager::Instance->m_PvEEvent);
}

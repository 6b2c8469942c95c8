#include "Test.h"
#include "GameScenes.h"
#include "Ui.h"
#include "core/Arenas.h"
#include "engine/scene/Scenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "screens/developers/Menu.h"

// The developers' menu for a test fight: each touch shows the next robot or arena, and the fight uses what is shown.
TEST(TestFight, ShowsTheNextRobotAndUsesTheArenaThatIsShown) {
    GameScenes::Register();
    ASSERT_TRUE(Scenes::Load("TestFight"));
    engine::RunFrames(5);
    Ui ui;
    std::string first = ui.Text("Menu", "_PlayerRobotList");
    ui.Press("Menu", "OnButton_Player"), ui.Press("Menu", "OnButton_Arena");
    EXPECT_NE(ui.Text("Menu", "_PlayerRobotList"), first);
    EXPECT_EQ(ui.Text("Menu", "_arenaList"), "CityStreet");
    ui.Press("Menu", "OnButton_Fight");
    EXPECT_EQ(Fight::Current().setup.arena, eArenaType::CITY_STREET);
    engine::Reset();
}

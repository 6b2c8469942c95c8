#include "InMenu.h"
#include "app/GameManager.h"
#include "app/Walkthrough.h"
#include "characters/PlayerInventory.h"
#include "economy/ItemInventory.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"

namespace {

class Lessons : public InMenu {
protected:
    TutorialProgressionData& Steps() { return *GameManager::Instance->ProgressionData().m_tutorial; }
    std::size_t Robots() { return GameManager::Instance->MyPlayerData().m_ownedCharacters.size(); }
    // By the main button alone.
    template <class Test>
    bool GoOnUntil(Test test) {
        for (int left = 120; left-- && !test(); engine::RunFrames(45)) Walkthrough::Hold(engine::Key::Return);
        return test();
    }
};

}  // namespace

TEST_F(Lessons, TheFirstCasesGoOnWhereTheyWereLeft) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1}));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::LOOT_1);
    EXPECT_FALSE(ui.CanPress("PanelMenuHome", "OnButton_Fight")) << "there is nobody yet who could fight";
    ASSERT_TRUE(GoOnUntil([&] { return Robots() == 1; }));
    GameManager::Instance->MySaveData().Save(true, false, true);

    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Robots(), 1u);
    ASSERT_TRUE(GoOnUntil([&] { return Steps().GetTutorialComplete(eTutorial::LOOT_1); }));
    EXPECT_EQ(Robots(), 2u);
    auto& items = *GameManager::Instance->MyPlayerData().m_PlayerInventory->m_ItemsInventory;
    EXPECT_FALSE(items.GetGacha(GachaType::FTUE1) || items.GetGacha(GachaType::FTUE2));
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 5));
}

#include "InMenu.h"
#include "app/Walkthrough.h"
#include "characters/PlayerInventory.h"
#include "economy/EnergyRefills.h"
#include "economy/RewardAnalyser.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Widgets.h"
#include "save/PlayerData.h"
#include "save/PlayerModeEnergy.h"
#include "ui/UIManager.h"

class Keys : public InMenu {
protected:
    static const SceneObject* Frame() {
        for (auto* sprite : FindAll<UISprite>())
            if (sprite->Object().name == "_chosen") return &sprite->Object();
        return nullptr;
    }
};

TEST_F(Keys, NeverSpendAnythingInAPopupByThemselves) {
    ASSERT_TRUE(Start());
    PlayerInventory& things = *PlayerData::Instance->m_PlayerInventory;
    auto count = [&] {
        return things.GetEnergyRefillsCount(eEnergyRefillsTypes::ENERGY_REFILLS_MAX, eEnergyMode::DEFAULT);
    };
    RewardAnalyser::ProcessGenericItem(
        ItemInfo(eItemCategory::ENERGY_REFILLS, int(eEnergyRefillsTypes::ENERGY_REFILLS_MAX), 0), 1, "test");
    PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT)->AttemptConsumeEnergy(5);
    int held = count();
    ASSERT_GT(held, 0);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Energy"));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("maxObj", "OnButton_Select"); }, 3));
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupEnergyInfo"); }, 2)) << "it closes instead";
    EXPECT_EQ(count(), held);
}

// A frame shows what would be pressed, on every screen that the tabs lead to, and on the way back to the first.
TEST_F(Keys, AlwaysShowWhatTheyWouldPress) {
    ASSERT_TRUE(Start());
    Walkthrough::Hold(engine::Key::Down);
    for (auto screen : {"SQUAD", "STORY", "EVENTS", "LOOT", "SETTINGS", "HOME"}) {
        UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screen));
        engine::RunFrames(120);
        ASSERT_TRUE(RunUntil([] { return Frame() != nullptr; }, 2)) << screen;
        for (auto key : {engine::Key::Up, engine::Key::Left, engine::Key::Down, engine::Key::Right}) {
            Walkthrough::Hold(key);
            EXPECT_TRUE(RunUntil([] { return Frame() != nullptr; }, 1)) << screen;
        }
    }
}

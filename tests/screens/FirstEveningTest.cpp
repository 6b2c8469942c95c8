// A new player's first evening, played by fighting and pressing the main button only, while the program ends again and
// again.
#include <fmt/format.h>

#include <map>
#include <set>

#include "GameScenes.h"
#include "InMenu.h"
#include "engine/net/Http.h"
#include "engine/scene/Scenes.h"
#include "fight/match/Fight.h"
#include "hub/GameManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TutorialProgressionData.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "progression/PlayerProgressionData.h"
#include "screens/frame/UIManager.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"

namespace {

struct FirstEvening : InMenu {
    using Belongings = std::map<std::string, std::int64_t>;
    static Belongings Owned() {
        Belongings all;
        PlayerData& player = *PlayerData::Instance;
        for (eCurrency currency : Currencies::All)
            all.emplace(NameOf(currency), player.m_wallet->m_Currencies[currency]);
        for (auto& [name, robot] : player.m_ownedCharacters) all.emplace(name, robot->Quantity());
        for (auto& [type, held] : player.m_PlayerInventory->m_ItemsInventory->m_OwnedGachaInventory)
            all.emplace(NameOf(type), held->Quantity());
        return all;
    }
    // Where the player is, as text: the tutorial with the fight's page, or with the open popup and the tutorial's
    // words.
    std::string Step() {
        std::string step(NameOf(TutorialEvents::Tutorial()));
        if (GameManager::State() == eGameState::GAME) return fmt::format("{} {}", step, int(UIManager::StateGame()));
        const PopUpBase* popup = PopupManager::Instance ? PopupManager::Instance->ActivePopup() : nullptr;
        if (popup) step += " " + popup->Object().name;
        if (ui.Find("PanelTutorial")) step += " " + ui.Text("PanelTutorial", "labelTutorial");
        return step;
    }
    static void GoOn() {
        bool isFighting = GameManager::State() == eGameState::GAME && Fight::Current().stage == Fight::Stage::On;
        if (isFighting) Walkthrough::Fight(1);
        else Walkthrough::Hold(engine::Key::Return), engine::RunFrames(30);
    }
    static bool BeginProgram() {
        Scenes::Load("_Intro");
        return RunUntil([] { return UIManager::InitializationComplete && GameManager::Instance; }, 30);
    }
};

}  // namespace

TEST_F(FirstEvening, GoesOnWhereverTheProgramEnds) {
    engine::Http::SetFrameWait(5);
    GameScenes::Register();
    Scenes::Load("_Intro");
    ASSERT_TRUE(ShownWithin("PanelMenuEula", 20) && Press("PanelMenuEula", "OnButton_Accept"));
    auto hasLearnt = [] {
        return TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1) && !TutorialEvents::Active();
    };
    std::set<std::string> ended;
    for (int left = 3000; left && !hasLearnt(); --left) {
        GoOn();
        std::string step = Step();
        if (!UIManager::IntroComplete || !ended.insert(step).second) continue;
        SCOPED_TRACE(step);
        const Belongings before = Owned();
        engine::Reset();
        ASSERT_TRUE(BeginProgram());
        EXPECT_EQ(Owned(), before);
    }
    EXPECT_TRUE(hasLearnt()) << "stuck at " << Step();
    EXPECT_GT(ended.size(), 20u);
    const auto& robots = PlayerData::Instance->m_ownedCharacters;
    EXPECT_EQ(robots.size(), 2u);
    for (auto& [name, robot] : robots) EXPECT_EQ(robot->Quantity(), 1) << name;
    engine::RunFrames(120);
    EXPECT_TRUE(PlayerProgressionData::Instance->m_tutorial->HasLeft(eTutorial::STORY_3))
        << "the player has a loot case, so no lesson leads him to one";
}

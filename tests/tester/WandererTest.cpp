// The wanderer is a simulated player who presses random buttons. The program tools/wander runs many of them, and also
// lets them judge texts and layouts.
#include "tester/Wanderer.h"

#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Widgets.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/TimedGachaManager.h"
#include "screens/OnService.h"
#include "tester/Witness.h"
#include "ui/PopupManager.h"

class Wandering : public OnService {};

TEST_F(Wandering, RandomPressesFindNoDeadEnd) {
    ASSERT_TRUE(OpenEvents());
    const unsigned last = std::getenv("TEST_LONG") ? 20 : 1;
    for (unsigned seed = 1; seed <= last; ++seed) {
        Wanderer wanderer(seed);
        wanderer.isCritical = false;
        wanderer.onSleep = [this](int hours) { now += hours * 3600, engine::RunFrames(60); };
        wanderer.onFault = [&](const Wanderer::Fault& fault) {
            std::string way;
            for (const std::string& word : fault.way) way += word + " ";
            ADD_FAILURE() << fault.text << "\non " << fault.place << "\nseed " << seed << ": " << way;
        };
        wanderer.Wander(200);
    }
}

// Checks that the simulated player notices faults. For that, these tests put a fault into the home page in each frame.
class CriticalEye : public OnService {
protected:
    void TearDown() override { engine::Reset(); }
    UILabel& Label(std::string_view panel, std::string_view name) {
        return *ui.Find(panel)->Object().FindChild(name)->Get<UILabel>();
    }
    std::string Found(std::function<void()> fault) {
        spoil_ = std::move(fault), visits = 0;
        std::string found;
        Wanderer wanderer(1);
        wanderer.onSleep = [](int) {};
        wanderer.onStep = [this](const std::string& word) { visits += word.ends_with("Nav_0"); };
        wanderer.onFault = [&](const Wanderer::Fault& fault) { found += fault.text + "\n"; };
        wanderer.Sleep(1), wanderer.LookAround();
        return found;
    }
    bool ComeHome() {
        if (!OpenEvents() || !Press("PanelMenuNavigation", "Nav_0")) return false;
        engine::RunFrames(120);
        while (PopupManager::Instance->PopupActive()) PopupManager::Instance->DeactivatePopup(), engine::RunFrames(60);
        Loop::AddLast([this] {
            if (ui.Find("PanelMenuHome")) spoil_();
        });
        return true;
    }
    int visits = 0;

private:
    std::function<void()> spoil_ = [] {};
};

TEST_F(CriticalEye, TheSimulatedPlayerReportsOutdatedTextsAndWrongCountdowns) {
    ASSERT_TRUE(ComeHome());
    for (auto& [type, entry] : PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_TimedGachaInventory)
        entry->SetQuantity(0), entry->StartClock();
    engine::RunFrames(90);
    EXPECT_EQ(Found([] {}), "");
    auto grows = [this] { Label("PanelMenuHome", "labelFight").SetText(fmt::format("FIGHT! {}", 1 + visits)); };
    EXPECT_NE(Found(grows).find("HOME was out of date: \"buttonFight with FIGHT! 1"), std::string::npos);
    auto rises = [this, frames = 0]() mutable {
        Label("PanelMenuHomeTimedGacha", "labelTimer").SetText(fmt::format("{}m 10s", 10 + ++frames / 60));
    };
    EXPECT_NE(Found(rises).find("A countdown goes up"), std::string::npos);
    auto stays = [this] { Label("PanelMenuHomeTimedGacha", "labelTimer").SetText("00:00:00"); };
    EXPECT_NE(Found(stays).find("A countdown has ended, and stays"), std::string::npos);
    auto stands = [this] { Label("PanelMenuHomeObjectives", "labelTimer").SetText("03:20:10"); };
    EXPECT_NE(Found(stands).find("A countdown stands still"), std::string::npos);
}

TEST_F(CriticalEye, TheSimulatedPlayerReportsTextsThatAreHardToRead) {
    ASSERT_TRUE(ComeHome());
    if (!engine::Window::Open({.offscreen = true})) GTEST_SKIP() << "no OpenGL here";
    EXPECT_EQ(Found([] {}), "");
    auto fades = [this] { Label("PanelMenuHomeObjectives", "labelTimer").SetColor({0.05f, 0.06f, 0.1f}); };
    EXPECT_NE(Found(fades).find("labelTimer is hard to read"), std::string::npos);
    engine::Window::Close();
}

TEST_F(CriticalEye, ChangesOfMoneyThatNoScreenExplainsAreReported) {
    ASSERT_TRUE(ComeHome());
    Witness witness;
    PlayerWallet& purse = *PlayerData::Instance->m_wallet;
    auto change = [&](int amount, const char* told) {
        Label("PanelMenuHome", "labelFight").SetText(told), witness.Watch();
        if (amount > 0) purse.AttemptCredit(eCurrency::Gold, amount);
        else purse.AttemptDebit(eCurrency::Gold, -amount, "test");
        std::vector<std::string> doubts = witness.Doubts(true);
        return doubts.empty() ? "" : doubts[0];
    };
    EXPECT_EQ(change(71'123, "You get 71,123"), "");
    EXPECT_EQ(change(-1'917, "FIGHT! 1,917"), "");
    EXPECT_EQ(change(-1'918, "FIGHT! 1"), "Gold goes, and nothing said so: 1918");
    EXPECT_EQ(change(1'919, "FIGHT!"), "Gold comes, and nothing told of it: 1919");
}

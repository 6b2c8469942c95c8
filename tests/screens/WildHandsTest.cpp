// These tests press random things without waiting: several touches and keys in one frame, and pages that are left while
// they open. Meanwhile the network, the clock and the save change at random, or the program pauses.
#include <random>

#include "OnService.h"
#include "core/ItemCategory.h"
#include "engine/input/Input.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/UITouch.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "player/items/RewardAnalyser.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"

namespace {

class WildHands : public OnService {
protected:
    ~WildHands() override { SetOnlineForTests({}); }
    int Chance(int count) { return int(chance() % std::uint32_t(count)); }

    void Touch() {
        std::vector<engine::UICollider*> all = engine::FindAll<engine::UICollider>();
        if (all.empty()) return;
        for (int tries = 20; tries > 0; --tries) {
            engine::UICollider& touch = *all[std::size_t(Chance(int(all.size())))];
            if (!touch.CanTouch()) continue;
            glm::vec2 place = touch.Center();
            Input::FeedFinger(0, FingerPhase::Began, place);
            if (!Chance(10)) Input::FeedFinger(0, FingerPhase::Moved, place + glm::vec2(Chance(600) - 300, Chance(90)));
            if (Chance(30)) Input::FeedFinger(0, FingerPhase::Ended, place);
            return;
        }
    }
    void Key() {
        using enum engine::Key;
        static constexpr engine::Key keys[] = {Return, Return, Space, Escape, Escape, Tab, Left,
                                               Right,  Up,     Down,  Num1,   J,      K,   L};
        engine::Key key = keys[Chance(int(std::size(keys)))];
        Input::FeedKey(key, true), Input::FeedKey(key, false);
    }
    void Give() {
        RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::GACHA, 1 + Chance(30), 0), 1 + Chance(3));
        RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::CURRENCY, 1 + Chance(3), 0), 100);
    }
    void Lead() {
        static constexpr const char* screens[] = {"HOME", "SQUAD", "STORY", "VERSUS",    "EVENTS",
                                                  "LOOT", "LOOT",  "STORE", "OBJECTIVES"};
        UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screens[Chance(int(std::size(screens)))]));
    }
    void Change() {
        switch (Chance(8)) {
            case 0:
                return SetOnlineForTests(false);
            case 1:
            case 2:
                return SetOnlineForTests({});
            case 3:
                return HearOfAnotherSave();
            case 4:
                now += 3600 * Chance(30);
                return QV_AsyncMultiplayer::Instance->GetCurrentTime();
            case 5:
                return engine::Loop::Pause(true), engine::RunFrames(2), engine::Loop::Pause(false);
            default:
                return Give();
        }
    }

    std::mt19937 chance{1};
};

TEST_F(WildHands, RandomTouchesAndKeysBreakNothing) {
    AllowErrors("");
    const char *first = std::getenv("WILD_SEED"), *longer = std::getenv("TEST_LONG");
    ASSERT_TRUE(OpenEvents());
    std::uint32_t seed = first ? std::uint32_t(std::atoi(first)) : 1;
    for (const std::uint32_t end = seed + (longer ? 100 : 2); seed < end; ++seed) {
        SCOPED_TRACE(seed);
        chance.seed(seed);
        SetOnlineForTests({});
        engine::Reset();
        Scenes::Load("_Intro");
        EXPECT_TRUE(RunUntil([] { return UIManager::InitializationComplete; }, 60));
        for (int left = 800; left > 0; --left) {
            for (int touches = Chance(8) - 4; touches > 0; --touches) Touch();
            for (int keys = Chance(8) - 4; keys > 0; --keys) Key();
            if (!Chance(60) && UIManager::State() == UIManager::UIState::MENU) Lead();
            if (!Chance(60)) Change();
            engine::RunFrames(Chance(3) ? 1 : Chance(40));
        }
    }
}

}  // namespace

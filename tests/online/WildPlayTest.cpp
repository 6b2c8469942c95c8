// Random play: the player touches random places, while about one in eight answers of the service is changed at random.
#include <algorithm>
#include <random>

#include "GameScenes.h"
#include "Line.h"
#include "Test.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/input/Input.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/UIRoot.h"
#include "hub/GameManager.h"
#include "localservice/LocalService.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/PlayerWallet.h"
#include "progression/PlayerProgressionData.h"
#include "screens/frame/UIManager.h"

namespace {

using Chance = std::mt19937;

enum class Madness { Numbers, Kinds, Names, Texts, Lists, Half, Status, Others };

// `room`: how many entries may still be added to all lists.
void Spoil(Json& value, Madness how, Chance& chance, int& room) {
    static const Json numbers[] = {-1000, 0, 9e18, 1e308, INT64_MAX, INT64_MIN, "NaN"},
                      texts[] = {"", std::string(100000, 'x'), "\x01\x1b[31m", "\u202e\u0301", "[ff0000]a\n'\";--"};
    auto any = [&](auto& list) { return list[chance() % std::size(list)]; };
    bool isHit = chance() % 4 == 0;
    if (value.IsList())
        for (Json& item : value.ChangeItems()) Spoil(item, how, chance, room);
    if (value.IsObject())
        for (auto& [name, member] : value.ChangeMembers()) {
            Spoil(member, how, chance, room);
            if (how == Madness::Names && chance() % 10 == 0) name += "?";
        }
    if (!isHit) return;
    if (how == Madness::Kinds) value = any(numbers);
    if (how == Madness::Numbers && value.IsNumber()) value = any(numbers);
    if (how == Madness::Texts && value.IsText()) value = any(texts);
    if (how == Madness::Lists && value.IsList() && value.Size())
        for (std::size_t more = chance() % 2 ? value.Size() : 3000; more > 0 && room > 0; --more, --room)
            value.Add(Json(value[0]));
}

struct WildPlay : testing::Test {
    void SetUp() override {
        Http::SetFrameWait(5);
        GameScenes::Register();
        Settings::SetInt("EulaAccepted", 1);
        QV_AsyncMultiplayer::SaveLogin("Bot_07", "", QV_Login_Type::UserName);
        setenv("GAME_SERVICE", line.Address().c_str(), 1);
    }
    void TearDown() override {
        engine::Reset();
        unsetenv("GAME_SERVICE");
    }
    void Change(httplib::Response& reply) {
        Chance chance(seed * 10000 + ++answers);
        std::string before = reply.body;
        if (!isMad || chance() % 8) return earlier = before, void();
        ++changed;
        auto how = Madness(chance() % 8);
        if (how == Madness::Status) reply.status = 500;
        if (how == Madness::Half) reply.body.resize(reply.body.size() / 2);
        if (how == Madness::Others) reply.body = earlier;
        if (auto json = Json::Parse(reply.body); json && how < Madness::Half) {
            int room = 3000;
            Spoil(*json, how, chance, room);
            reply.body = json->Print();
        }
    }
    static bool Starts() {
        Scenes::Load("_Intro");
        return RunUntil([] { return UIManager::InitializationComplete && GameManager::Instance; }, 30);
    }
    void Touch(int count) {
        Chance chance(seed);
        for (glm::vec2 screen = UIRoot::Screen(); count > 0; --count) {
            glm::vec2 place(float(chance() % 1000) / 1000 * screen.x, float(chance() % 1000) / 1000 * screen.y);
            Input::FeedFinger(0, FingerPhase::Began, place - screen / 2.0f);
            engine::RunFrames(2);
            Input::FeedFinger(0, FingerPhase::Ended, place - screen / 2.0f);
            engine::RunFrames(int(chance() % 30));
        }
    }
    using Belongings = std::vector<std::pair<std::string, std::int64_t>>;
    static Belongings Owned() {
        Belongings all;
        for (eCurrency currency : Currencies::All)
            all.emplace_back(NameOf(currency), PlayerData::Instance->m_wallet->m_Currencies[currency]);
        for (auto& [name, robot] : PlayerData::Instance->m_ownedCharacters) all.emplace_back(name, robot->Quantity());
        return all;
    }

    std::uint32_t seed = 1, answers = 0, changed = 0;
    std::atomic<bool> isMad = false;
    std::mutex mutex;
    std::string earlier;
    LocalService service{{}};
    Line line{service.Address(), [this](auto&, auto& reply) {
                  std::lock_guard lock(mutex);
                  Change(reply);
              }};
};

TEST_F(WildPlay, KeepsThePlayersMoneyAndRobots) {
    AllowErrors("");
    const std::uint32_t sessions = std::getenv("TEST_LONG") ? 200 : 3;
    ASSERT_TRUE(Starts());
    PlayerProgressionData::Instance->m_tutorial->SetTutorialCompleteAll();
    Belongings last = Owned();
    for (; seed <= sessions; ++seed) {
        SCOPED_TRACE(seed);
        engine::Reset();
        isMad = true;
        if (Starts()) Touch(100), last = Owned();
        isMad = false;
        engine::Reset();
        ASSERT_TRUE(Starts());
        Belongings now = Owned();
        for (auto& [name, count] : last) {
            auto kept = std::ranges::find(now, name, &std::pair<std::string, std::int64_t>::first);
            EXPECT_TRUE(count >= 0 && kept != now.end() && kept->second >= count) << name << " " << count;
        }
        last = now;
    }
    std::cout << changed << " of " << answers << " answers changed\n";
    EXPECT_GT(changed, 2 * sessions);
}

}  // namespace

#include "player/items/Rewarder.h"

#include "Test.h"
#include "core/GameClock.h"

namespace {

struct Due : IReward {
    int amount = 0;
    double passed = 0;
    std::string Type() const override { return "due"; }
    int Amount() const override { return amount; }
    void Update(double deltaSeconds) override { passed += deltaSeconds; }
};

TEST(Rewarder, ReportsAvailabilityOnlyWhenItChanges) {
    auto* object = SceneObject::New("rewards");
    auto* rewarder = object->Add<Rewarder>();
    auto& due = static_cast<Due&>(*rewarder->rewards.emplace_back(std::make_unique<Due>()));
    std::vector<bool> told;
    std::size_t handed = 0;
    rewarder->RewardAvaliblity.Add(rewarder, [&](bool available) { told.push_back(available); });
    rewarder->RewardDelivery.Add(rewarder, [&](const Rewarder::Rewards& rewards) { handed += rewards.size(); });
    engine::RunFrames(1);
    rewarder->ClaimAvaliablity();
    EXPECT_EQ(handed, 0);
    for (int amount : {0, 1, 2, 0, 0}) {
        due.amount = amount;
        rewarder->TimelyUpdate(10);
        rewarder->ClaimAvaliablity();
    }
    EXPECT_EQ(told, (std::vector{true, false}));
    EXPECT_EQ(handed, 2);
    EXPECT_EQ(due.passed, 50);
    engine::Destroy(object);
}

TEST(Rewarder, APollerReportsAChangeWithTheNewOrThePreviousValue) {
    int value = 1;
    std::vector<int> told;
    Poller poller;
    poller.Add([&] { return value; }, [&](int now) { told.push_back(now); });
    for (bool before : {false, true, true}) {
        value = std::min(value + 1, 3);
        poller.Poll(before);
    }
    EXPECT_EQ(told, (std::vector{2, 2}));
}

}  // namespace

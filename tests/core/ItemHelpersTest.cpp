#include "Test.h"
#include "core/Utility.h"
#include "economy/ItemInfo.h"
#include "economy/RewardItem.h"

namespace {

TEST(ItemHelpersTest, TheStoreNamesItemsByTheirCategory) {
    EXPECT_EQ(Utility::GetProductId(ItemInfo(eItemCategory::BOOSTS, 7, 3)), "zelt2.boosts.xp_boost_1");
    EXPECT_EQ(Utility::GetProductId(eItemCategory::CHARACTERS, 5, -1), "zelt2.characters.zada.none");
    EXPECT_EQ(Utility::GetProductId(eItemCategory::BOOSTS, 555), "zelt2.boosts.555");
    EXPECT_EQ(Utility::GetProductId(eItemCategory::CURRENCY, 1), "Invalid CURRENCY");
}

TEST(ItemHelpersTest, CertainRewardsAreScaledAsCopies) {
    std::vector<RewardItem> rewards{{eItemCategory::XP, 0, 0, 5}, {eItemCategory::XP, 0, 0, 9, 0.999f}};
    for (int time = 0; time < 2; ++time) {
        std::vector<RewardItem> given = Utility::GenerateValidRewardList(rewards, 1.5f);
        ASSERT_EQ(given.size(), 1u);
        EXPECT_EQ(given[0].m_quantity, 7);
    }
}

}  // namespace

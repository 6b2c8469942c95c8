#include "Test.h"
#include "progression/events/EventData.h"
#include "progression/events/PromotionEvent.h"

TEST(Promotion, AppearsOnlyAsOftenAndWithThePauseThatItsPlanAllows) {
    constexpr std::int64_t Now = 1'800'000'000, Hour = 3600;
    auto plan = [](const char* rules) { return std::string("sale;13;") + rules + ";Come and see;1"; };
    struct {
        const char* rules;  // how often it appears; hours in between; from; until
        int shown;
        std::int64_t last;
        bool appears;
    } cases[] = {{"2;24;-1;-1", 0, -1, true},
                 {"2;24;-1;-1", 1, Now - 23 * Hour, false},
                 {"2;24;-1;-1", 1, Now - 24 * Hour, true},
                 {"2;24;-1;-1", 1, Now + 720 * Hour, true},  // a time in the future, because the clock was wrong then
                 {"2;24;-1;-1", 2, Now - 99 * Hour, false},
                 {"2;24;1799999999;1800000001", 0, -1, true},
                 {"2;24;1800000000;1800000001", 0, -1, false},
                 {"2;24;-1;100", 0, -1, false}};
    for (auto& [rules, shown, last, appears] : cases) {
        auto promotion = BasePromotion::Read(ePromotionType::EVENT, plan(rules));
        ASSERT_TRUE(promotion) << rules;
        promotion->AppearedCount = shown, promotion->AppearedLastTime = last;
        EXPECT_EQ(promotion->MayAppear(Now), appears) << rules << " after " << shown;
    }
    EXPECT_FALSE(BasePromotion::Read(ePromotionType::EVENT, "sale;13;2")) << "an incomplete plan is refused";
}

#include "core/Utility.h"

#include "Test.h"

namespace {

ENUM(eTool, NULL_ = -1, SAW, Drill, HAMMER = 8)

TEST(UtilityTest, EnumerationsAreReadFromSaveTexts) {
    EXPECT_EQ(Utility::ParseEnum(eTool::SAW, " HAMMER "), eTool::HAMMER);
    EXPECT_EQ(int(Utility::ParseEnum(eTool::SAW, "Drill, HAMMER")), 9);
    EXPECT_EQ(int(Utility::ParseEnum(eTool::SAW, "77")), 77);
    for (const char* none : {"", "drill", "Drill,", "x"})
        EXPECT_EQ(Utility::ParseEnum(eTool::HAMMER, none), eTool::HAMMER);
    EXPECT_EQ(Utility::EnumValue(eTool::SAW, " DRILL"), eTool::Drill);
    EXPECT_EQ(Utility::EnumValue(eTool::SAW, "null"), eTool::NULL_);
    EXPECT_EQ(Utility::EnumValue(eTool::SAW, "8"), eTool::SAW);
}

TEST(UtilityTest, VersionsAreComparedByNumber) {
    struct {
        const char *a, *b;
        int order;
    } cases[] = {{"1.10", "1.9", 1}, {"1.2", "1.2.0", -1}, {"1,2,3", "1.2.3", 0}, {"1", "1.2", -1}, {"x.1", "1.2", -1}};
    for (auto& c : cases) EXPECT_EQ(Utility::CompareVersions(c.a, c.b), c.order) << c.a << " " << c.b;
}

TEST(UtilityTest, TimesAndDistances) {
    EXPECT_EQ(Utility::getTimeMinAndSec(3700), "01:40");
    EXPECT_NEAR(Utility::DistanceTo(52.52, 13.405, 48.137, 11.575, 'K'), 504, 2);
    EXPECT_LT(Utility::DistanceTo(10, 10, 10, 10, 'K'), 5) << "no number at one place";
}

}  // namespace

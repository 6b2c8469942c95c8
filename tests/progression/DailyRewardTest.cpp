#include "Test.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "progression/daily/QV_DailyRewardManager.h"

namespace {

// A set of rewards for three days, which repeats, and another one for the last day of the year.
daily::QV_RewardData Calendar() {
    return FromJson<daily::QV_RewardData>(R"({"Configuration": {"IsCalendarBased": true, "StartTime": "2026-01-05"},
        "DailyRewardSetDataCollection": [{"SetDataCollection": [{"RewardsList": [
            {"key": "Day 1", "RewardItem": {"m_quantity": 1}}, {"key": "Day 2", "RewardItem": {"m_quantity": 2}},
            {"key": "Day 3", "RewardItem": {"m_quantity": 3}}]}]},
            {"SetKey": "party", "StartDate": "2026-12-31", "EndDate": "2027-01-01", "SetDataCollection": [
                {"RewardsList": [{"key": "Day 1", "RewardItem": {"m_quantity": 100}}]}]}]})")
        .Or({});
}

class DailyRewards : public testing::Test {
protected:
    ~DailyRewards() override { GameClock::SetTest(0); }
    static void At(const char* time) { GameClock::SetTest(DateTime::Parse(time)->UnixSeconds()); }
    static int Claim(QV_DailyRewardManager& calendar) {
        auto reward = calendar.ClaimReward();
        return reward ? reward->m_quantity : 0;
    }
};

}  // namespace

TEST_F(DailyRewards, OneRewardCanBeClaimedEachDayAndTheListRepeats) {
    At("2026-01-05 23:50:00");
    QV_DailyRewardManager calendar("RewardData_Week", Calendar(), "");
    EXPECT_EQ(calendar.SecondsUntil(0), 0);
    EXPECT_EQ(calendar.SecondsUntil(2), 600 + 86400);
    EXPECT_EQ(Claim(calendar), 1);
    EXPECT_EQ(Claim(calendar), 0);
    EXPECT_EQ(calendar.ResetsInSeconds(), 600);
    EXPECT_EQ(calendar.SecondsUntil(2), 600 + 86400) << "claiming today's reward changes no other day";

    At("2026-01-09 00:10:00");  // missed days aren't made up for, and cost nothing
    QV_DailyRewardManager later("RewardData_Week", Calendar(), calendar.SaveString());
    EXPECT_EQ(later.DaysRemaining(), 2);
    EXPECT_EQ(Claim(later), 2);
    EXPECT_EQ(Claim(later), 0);
    At("2026-01-08 12:00:00");
    EXPECT_EQ(Claim(later), 0) << "a clock that is set back gives nothing twice";

    At("2026-01-10 12:00:00");
    EXPECT_EQ(Claim(later), 3);
    EXPECT_EQ(Claim(later), 0);
    EXPECT_EQ(later.NextReward()->m_quantity, 1) << "the home page shows it already";
    At("2026-01-11 12:00:00");
    EXPECT_EQ(Claim(later), 1);
    At("2026-12-31 12:00:00");
    EXPECT_EQ(Claim(later), 100);
    EXPECT_EQ(later.NextReward()->m_quantity, 1);
}

TEST_F(DailyRewards, AfterTheLastListOfRewardsTheLaterHalfOfTheListsIsRepeated) {
    daily::QV_RewardData calendars = Calendar();
    auto& months = calendars.DailyRewardSetDataCollection[0].SetDataCollection;
    months[0].RewardsList.resize(1);
    for (int first : {2, 3, 4}) {
        months.push_back(months[0]);
        months.back().RewardsList[0].RewardItem.m_quantity = first;
    }
    At("2026-01-05 12:00:00");
    QV_DailyRewardManager calendar("RewardData_Month", calendars, "");
    std::string given;
    for (int day = 5; day < 12; ++day) {
        At(fmt::format("2026-01-{:02} 12:00:00", day).c_str());
        given += std::to_string(Claim(calendar));
    }
    EXPECT_EQ(given, "1234343");
}

TEST_F(DailyRewards, ADayWithANumberInItsKeyHasThatNumber) {
    daily::QV_RewardData calendars = Calendar();
    auto& days = calendars.DailyRewardSetDataCollection[0].SetDataCollection[0].RewardsList;
    days[0].key = "Day 14", days[1].key = "A feast";
    At("2026-01-05 12:00:00");
    QV_DailyRewardManager calendar("RewardData_Week", calendars, "");
    EXPECT_EQ(calendar.DayNumber(0), 14);
    EXPECT_EQ(calendar.DayNumber(1), 2);
}

TEST_F(DailyRewards, TheNextRewardComesOnTheNextDayAfterTheClockWasWrong) {
    At("2026-03-05 12:00:00");
    QV_DailyRewardManager calendar("RewardData_Week", Calendar(), "");
    EXPECT_GT(Claim(calendar), 0);
    At("2026-02-05 12:00:00");
    EXPECT_EQ(Claim(calendar), 0);
    At("2026-02-06 12:00:00");
    EXPECT_GT(Claim(calendar), 0);
}

TEST_F(DailyRewards, RewardsCanBeClaimedOnlyBetweenStartAndEnd) {
    daily::QV_RewardData party = Calendar();
    // Only the set for the last day of the year is left.
    party.DailyRewardSetDataCollection.erase(party.DailyRewardSetDataCollection.begin());
    party.Configuration.StartTime = "2026-12-31 12:00:00";
    struct {
        const char* time;
        bool isWaiting;
    } moments[] = {{"2026-12-31 11:00:00", false}, {"2026-12-31 13:00:00", true}, {"2027-01-01 13:00:00", false}};
    for (const char* first : {"2026-12-31", ""}) {
        party.DailyRewardSetDataCollection[0].StartDate = first;
        QV_DailyRewardManager calendar("RewardData_Month", party, "");
        for (auto [time, isWaiting] : moments) {
            At(time);
            calendar.Update();
            EXPECT_EQ(calendar.HasStarted(), isWaiting) << first << " " << time;
            EXPECT_EQ(calendar.CurrentRewardUnlocked(), isWaiting) << first << " " << time;
        }
        EXPECT_EQ(Claim(calendar), 0) << "an unclaimed reward is lost after the end";
    }
}

// The set has three rewards, but lasts only two days.
TEST_F(DailyRewards, DaysThatCannotBeReachedAnyMoreAreNotPromised) {
    daily::QV_RewardData calendars = Calendar();
    auto& party = calendars.DailyRewardSetDataCollection[1];
    party.StartDate = "2026-12-30";
    party.SetDataCollection[0].RewardsList.resize(3, party.SetDataCollection[0].RewardsList[0]);
    QV_DailyRewardManager calendar("RewardData_Month", calendars, "");
    struct {
        const char* time;
        int days, daysLater, next;
    } moments[] = {{"2026-12-30 12:00:00", 2, 1, 100}, {"2026-12-31 12:00:00", 1, 0, 1}};
    for (auto [time, days, daysLater, next] : moments) {
        At(time);
        calendar.Update();
        EXPECT_EQ(calendar.DaysRemaining(), days) << time;
        EXPECT_EQ(Claim(calendar), 100) << time;
        EXPECT_EQ(calendar.DaysRemaining(), daysLater) << time;
        EXPECT_EQ(calendar.NextReward()->m_quantity, next) << time;
    }
}

TEST_F(DailyRewards, WithoutAnIntervalOneRewardComesEachDay) {
    for (bool isByDate : {false, true}) {
        daily::QV_RewardData untimed = Calendar();
        QV_DailyRewardConfig& rules = untimed.Configuration;
        rules.IsCalendarBased = isByDate;
        rules.DailyRewardUnlockInterval = rules.DailyRewardUserReturnDuration = 0;
        At("2026-03-05 12:00:00");
        QV_DailyRewardManager calendar("RewardData_Week", untimed, "");
        EXPECT_EQ(Claim(calendar), 1);
        At("2026-03-05 12:01:00");
        EXPECT_EQ(Claim(calendar), 0);
        At("2026-03-06 12:00:00");
        EXPECT_EQ(Claim(calendar), 2);
    }
}

TEST_F(DailyRewards, AListOfRewardsThatIsShorterForAWhileKeepsTheProgress) {
    daily::QV_RewardData whole = Calendar(), shorter = whole;
    shorter.DailyRewardSetDataCollection[0].SetDataCollection[0].RewardsList.resize(1);
    At("2026-01-05 12:00:00");
    QV_DailyRewardManager calendar("RewardData_Week", whole, "");
    EXPECT_EQ(Claim(calendar), 1);
    At("2026-01-06 12:00:00");
    EXPECT_EQ(Claim(calendar), 2);
    QV_DailyRewardManager meanwhile("RewardData_Week", shorter, calendar.SaveString());
    QV_DailyRewardManager again("RewardData_Week", whole, meanwhile.SaveString());
    EXPECT_EQ(again.CurrentReward(), 2);
}

TEST_F(DailyRewards, ASaveOfAnOlderVersionContinues) {
    At("2026-01-06 12:00:00");
    const std::string saved = fmt::format(R"({{"HasDRMInitialized": true, "NextRewardUnlockTimestamp": {0},
        "UserReturnTimestamp": {0}, "m_HasUnlocked": false, "RewardSet": {{"SetKey": "set_0", "StartDate": "",
        "SetDataCollection": [{{"RewardsList": [{{"key": "Day 1", "index": 0, "status": 2, "Rewards": []}},
        {{"key": "Day 2", "index": 1, "status": 0, "Rewards": []}}]}}, {{"RewardsList": [{{"status": 0}}]}}],
        "StartDateAndTimeInSeconds": 0}}}})",
                                          GameClock::Seconds() - 86400);
    QV_DailyRewardManager calendar("RewardData_Month", Calendar(), saved);
    EXPECT_EQ(Claim(calendar), 2);
}

// A set with two lists of two rewards, and then a set with a single one.
TEST_F(DailyRewards, AStreakOfDaysContinuesIfThePlayerReturnsInTimeAndOtherwiseRestarts) {
    const char* text = R"({"Configuration": {"DailyRewardUserReturnDuration": 172800, "CycleRestartSetKey": "a"},
        "DailyRewardSetDataCollection": [{"SetKey": "a", "ResetKey": "a", "SetDataCollection": [
            {"RewardsList": [{"RewardItem": {"m_quantity": 1}}, {"RewardItem": {"m_quantity": 2}}]},
            {"RewardsList": [{"RewardItem": {"m_quantity": 3}}, {"RewardItem": {"m_quantity": 4}}]}]},
            {"SetKey": "b", "ResetKey": "a", "SetDataCollection": [
            {"RewardsList": [{"RewardItem": {"m_quantity": 5}}]}]}]})";
    auto data = FromJson<daily::QV_RewardData>(text).Or({});
    std::string saved;
    struct {
        const char* time;
        int claimed, next;
    } evenings[] = {
        {"2026-03-01 20:00:00", 1, 2}, {"2026-03-02 11:59:00", 0, 2}, {"2026-03-02 20:00:00", 2, 3},
        {"2026-03-03 20:00:00", 3, 4}, {"2026-03-05 20:00:00", 4, 5},  // the evening of March 4 was missed
        {"2026-03-06 20:00:00", 5, 1}, {"2026-03-07 20:00:00", 1, 2}, {"2026-03-08 20:00:00", 2, 3},
        {"2026-03-11 20:00:00", 1, 2},  // the evenings of March 9 and 10 were missed
        {"2026-03-12 11:00:00", 0, 2},
    };
    for (auto [time, claimed, next] : evenings) {
        At(time);
        QV_DailyRewardManager row("RewardData_Week", data, saved);
        EXPECT_EQ(Claim(row), claimed) << time;
        EXPECT_EQ(Claim(row), 0) << time;
        EXPECT_EQ(row.NextReward()->m_quantity, next) << time;
        saved = row.SaveString();
    }
}

TEST_F(DailyRewards, AfterTheLastSetOfRewardsTheConfiguredSetFollows) {
    At("2026-03-01 20:00:00");
    auto data = FromJson<daily::QV_RewardData>(R"({"Configuration": {"CycleRestartSetKey": "again"},
        "DailyRewardSetDataCollection": [
            {"SetKey": "welcome", "SetDataCollection": [{"RewardsList": [{"RewardItem": {"m_quantity": 1}}]}]},
            {"SetKey": "again", "SetDataCollection": [{"RewardsList": [{"RewardItem": {"m_quantity": 2}}]}]}]})");
    QV_DailyRewardManager row("RewardData_Week", data.Or({}), "");
    EXPECT_EQ(Claim(row), 1);
    for (const char* time : {"2026-03-02 20:00:00", "2026-03-03 20:00:00"}) {
        EXPECT_EQ(row.NextReward()->m_quantity, 2) << time;
        At(time);
        EXPECT_EQ(Claim(row), 2) << time;
    }
    EXPECT_EQ(row.NextReward()->m_quantity, 2);
}

TEST_F(DailyRewards, AnEmptyListOfRewardsIsSkipped) {
    daily::QV_RewardData row = Calendar();
    row.Configuration.IsCalendarBased = false;
    row.Configuration.CycleRestartSetKey.clear();
    auto& lists = row.DailyRewardSetDataCollection.front().SetDataCollection;
    lists.resize(3);
    lists[2] = lists[0];
    At("2026-03-05 12:00:00");
    QV_DailyRewardManager calendar("RewardData_Week", row, "");
    for (int day = 5; day < 15; ++day) {
        At(fmt::format("2026-03-{:02} 12:00:00", day).c_str());
        calendar.Update();
        EXPECT_GT(Claim(calendar), 0) << day;
    }
}

TEST_F(DailyRewards, AStreakOfDaysBeginsAnewAfterTheLastRewardOfAShortenedList) {
    At("2026-03-01 20:00:00");
    auto list = [](const char* more) {
        return FromJson<daily::QV_RewardData>(fmt::format(R"({{"DailyRewardSetDataCollection": [{{"SetDataCollection": [
            {{"RewardsList": [{{"RewardItem": {{"m_quantity": 7}}}}{}]}}]}}]}})",
                                                          more))
            .Or({});
    };
    QV_DailyRewardManager before("RewardData_Week", list(R"(, {"RewardItem": {"m_quantity": 8}})"), "");
    EXPECT_EQ(Claim(before), 7);
    At("2026-03-02 20:00:00");
    before.Update();
    ASSERT_TRUE(before.CurrentRewardUnlocked());
    QV_DailyRewardManager now("RewardData_Week", list(""), before.SaveString());
    EXPECT_EQ(now.CurrentReward(), 0);
    EXPECT_EQ(Claim(now), 7);
}

TEST_F(DailyRewards, AClaimBeforeANewStartDateCostsNoDay) {
    for (bool isByDate : {false, true}) {
        daily::QV_RewardData calendar = Calendar();
        QV_DailyRewardConfig& rules = calendar.Configuration;
        rules.IsCalendarBased = isByDate, rules.DailyRewardUnlockInterval = 86400;
        At("2026-02-28 20:00:00");
        QV_DailyRewardManager before("RewardData_Month", calendar, "");
        EXPECT_GT(Claim(before), 0);
        rules.StartTime = "2026-03-01";
        At("2026-03-01 12:00:00");
        QV_DailyRewardManager now("RewardData_Month", calendar, before.SaveString());
        EXPECT_GT(Claim(now), 0) << isByDate;
        EXPECT_EQ(Claim(now), 0) << isByDate;
    }
}

TEST_F(DailyRewards, ClaimingARewardDoesNotChangeTheLaterDaysOfAStreak) {
    for (std::string start : {"", R"("StartTime": "2026-01-05",)"}) {
        At("2026-01-06 20:00:00");
        auto data =
            FromJson<daily::QV_RewardData>(R"({"Configuration": {)" + start + R"("DailyRewardUnlockInterval": 86400},
            "DailyRewardSetDataCollection": [{"SetKey": "a", "SetDataCollection": [{"RewardsList": [
                {"RewardItem": {"m_quantity": 1}}, {"RewardItem": {"m_quantity": 2}},
                {"RewardItem": {"m_quantity": 3}}]}]}]})");
        QV_DailyRewardManager row("RewardData_Week", data.Or({}), "");
        std::int64_t tomorrow = row.SecondsUntil(1), then = row.SecondsUntil(2);
        EXPECT_EQ(tomorrow, start.empty() ? 86400 : 4 * 3600);
        EXPECT_EQ(Claim(row), 1);
        EXPECT_EQ(row.SecondsUntil(1), tomorrow) << start;
        EXPECT_EQ(row.SecondsUntil(2), then) << start;
    }
}

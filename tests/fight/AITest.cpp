#include <map>

#include "Test.h"
#include "engine/base/Files.h"
#include "fight/ai/AIBalanceInfo.h"
#include "fight/ai/NewAISettings.h"
#include "fight/ai/Smartness.h"

namespace {

AIBalanceInfo Row() {
    AIBalanceInfo row;
    row.OnAttackLPHitPointsEasy = row.OnAttackLPHitPointsHard = 2;
    row.OnDamageByLPHitPointsEasy = row.OnDamageByLPHitPointsHard = 1;
    row.OnAttackHitPointBoundEasy = 8, row.OnAttackHitPointBoundHard = 4;
    row.OnDamageHitPointBoundEasy = row.OnDamageHitPointBoundHard = -2;
    row.DecisionsToRemember = {0, 1, 1, 2, 2};
    row.MaxSuccessiveHits = {1, 2, 3, 4, 5};
    return row;
}

}  // namespace

TEST(AI, EachChoiceIsMadeAsOftenAsItsChanceSays) {
    Decision row;
    float chances[] = {20, 0, 0, 0, 0, 30, 0, 0, 0, 0, 50};
    for (int i = 0; i < 11; ++i) row.NewChoice(MajorChoice(i), chances[i]);
    row.Prepare();
    std::map<MajorChoice, int> drawn;
    for (int i = 0; i < 100000; ++i) ++drawn[row.GetProbableChoice()];
    EXPECT_EQ(3u, drawn.size());
    EXPECT_NEAR(21, drawn[MajorChoice::LP] / 1000.0, 1);
    EXPECT_NEAR(30, drawn[MajorChoice::BLOCK] / 1000.0, 1);
    EXPECT_NEAR(49, drawn[MajorChoice::IDLE] / 1000.0, 1);

    Decision nothing;
    nothing.NewChoice(MajorChoice::LP, 0);
    nothing.Prepare();
    EXPECT_EQ(MajorChoice::NONE, nothing.GetProbableChoice());
    EXPECT_EQ(MajorChoice::NONE, Decision().GetProbableChoice());
}

TEST(AI, GetsSmarterWhenItHitsAndLessSmartWhenItIsHit) {
    using enum Smartness::Move;
    Smartness fixed(Smartness::Behavior::ALWAYS_2), low(Smartness::Behavior::SWITCH_0_2);
    std::vector<std::pair<int, int>> changes;
    struct : engine::Tracked {
    } listener;
    low.OnSmartnessChangeEvent.Add(&listener, [&](int from, int to) { changes.emplace_back(from, to); });
    for (Smartness* smartness : {&fixed, &low}) {
        smartness->SetBounds(Row(), 1);
        for (int i = 0; i < 20; ++i) smartness->Impacted(LP, false);
    }
    EXPECT_EQ(2, fixed.Level());
    EXPECT_EQ(0, low.Level());
    for (int i = 0; i < 30; ++i) low.Impacted(LP, true);
    EXPECT_EQ(2, low.Level());
    EXPECT_EQ(3, low.MaxSuccessiveHits());
    EXPECT_EQ((std::vector<std::pair<int, int>>{{2, 1}, {1, 0}, {0, 1}, {1, 2}}), changes);

    AIBalanceInfo tooShort = Row();
    tooShort.MaxSuccessiveHits.resize(4);
    EXPECT_THROW(Smartness(Smartness::Behavior::SWITCH_0_4).SetBounds(tooShort, 1), std::invalid_argument);
}

TEST(AI, AFaultySettingsFileIsRejectedAndTheErrorNamesItsLine) {
    std::string folder = Files::ContentFolder() + "/QuorvelGamesData/game_variable_api_files/cdn_files/aiconfig/";
    std::string good = *Files::Read(folder + "AINew.txt");
    auto outcome = [](std::string text) {
        NewAISettings settings;
        settings.aiDataFile = std::move(text);
        auto read = settings.ReadAIDatafromFile();
        EXPECT_EQ(bool(read), settings.AggressiveDecisions.size() == 150);
        return read ? std::string() : read.Error();
    };
    EXPECT_EQ("", outcome(good));
    EXPECT_EQ("", outcome(good + "more\n"));
    auto line10 = good.find('\n');
    for (int i = 1; i < 9; ++i) line10 = good.find('\n', line10 + 1);
    EXPECT_NE(std::string::npos, outcome(std::string(good).insert(line10 + 1, "x")).find("line 10"));
    EXPECT_NE(std::string::npos, outcome(good.substr(0, good.size() / 2)).find("line"));

    NewAISettings settings;
    EXPECT_TRUE(settings.ReadSPMoveProbabilites("# only a comment\n\n name , 10, 20,70 \r\n"));
    EXPECT_EQ(70, settings.SpMovePobabilities[0][2]);
    EXPECT_FALSE(settings.ReadSPMoveProbabilites("a,1,2\n"));
}

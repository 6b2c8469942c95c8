#include <set>

#include "Test.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/VersusMode.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "player/items/RwdData.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapEvents.h"
#include "progression/PlayedSession.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/EventScores.h"
#include "progression/events/FeaturedCharacters.h"
#include "progression/events/ModeData.h"
#include "progression/versus/EventSpecificData.h"

namespace {

Ptr<QV_League> LeagueOf(const char* custom, const char* rewards) {
    Json plan = *Json::Parse(fmt::format(
        R"({{"league_id": "120001", "name": "Scrapyard Day", "description": "", "start_time": "2026-01-01 00:00:00",
             "end_time": "2030-01-01 00:00:00", "start_time_timestamp": 1, "end_time_timestamp": 4000000000,
             "remaining_time": 1000, "config": [
             {{"config_type": "custom", "config_data": [{}]}},
             {{"config_type": "rewards", "config_data": {}}},
             {{"config_type": "leaderboards", "config_data": [
                {{"lb_id": "120001001", "lb_description": "main", "lb_field": "session.data['a']"}},
                {{"lb_id": "120001002", "lb_description": "points", "lb_field": "league_scores['pts']"}}]}}]}})",
        custom, rewards));
    return *engine::FromJson<Ptr<QV_League>>(plan);
}

// The rewards that the player sees with this score and rank on a leaderboard with 40 entries.
EventPrizes PrizesAt(EventData& event, double score, std::int64_t rank) {
    QV_GameScores page;
    page.id = "120001001";
    page.you = Make<QV_GameScore>();
    page.you->score = score, page.you->rank = rank;
    event.UpdateScores(page);
    return EventPrizeList::OfRanks(event, rank, 40);
}

constexpr const char* Milestones = R"([{"progressRewards": [
    {"cond": "score;>=;100", "rwd": {"rwItem": "Currency", "subType1": "Cash", "qty": 50}},
    {"cond": "score;>=;250", "rwd": {"rwItem": "Gacha", "subType1": "PREMIUM", "qty": 1}},
    {"cond": "score;>=;500", "rwds": [{"rwItem": "currency", "subType1": "Gold", "qty": 5}]}]},
    {"rankRewards": [{"cond": "top;==;1", "rwd": {"rwItem": "currency", "subType1": "Gold", "qty": 60}},
                     {"cond": "top;<=;10!score;>=;20", "rwd": {"rwItem": "currency", "subType1": "Gold", "qty": 15}},
                     {"cond": "score;>=;5000", "rwd": {"rwItem": "nonsense", "qty": 15}}]}])";

struct Listener : engine::Tracked {
    ~Listener() { ExpireMark(); }
};

}  // namespace

TEST(LiveEvents, RulesAndRewardsAreReadFromThePlan) {
    EventData event(LeagueOf(R"({"mode": "PVP_EVENT", "subMode": "TAG", "category": "SPECIAL", "priority": "7",
        "modeData": {"cost": {"curr": "gold", "qty": "25"},
                     "eligibility": {"level": "4", "class": ["", "SCRAPYARD"], "starRating": ["star_2", "3", "77"]}},
        "missionData": "PvP_Tag", "progress_lb_tag": "points", "ranked_lb_tag": "main", "minScoreForLB": "50",
        "extra": {"tagPlayerCount": "3", "canReplaySameDifficulty": "1", "EnableDifficultyScaling": "True",
                  "WinStreakThresholds_S": ["3", "3", "5"]}})",
                             Milestones));
    EXPECT_EQ(event.mode, eGameMode::PVP_EVENT);
    EXPECT_EQ(event.objective, eVersusMode::TAG);
    EXPECT_EQ(event.priority, 7);
    EXPECT_EQ(event.m_TagPlayerCount, 3);
    EXPECT_TRUE(event.CanReplay && event.EnableDifficultyScaling && event.HasLBRewards() && event.IsProgressBased());
    EXPECT_EQ(event.modeData->Cost(), 25);
    EXPECT_EQ(event.modeData->unlockLevel, 4);
    EXPECT_EQ(event.modeData->colorList, std::vector{eCharacterColors::SCRAPYARD});
    EXPECT_EQ(event.modeData->rarityList, (std::vector{eRarity::STAR_2, eRarity(3)}));
    EXPECT_EQ(event.Role(EventBoard::Progress).lb_id, "120001002");
    EXPECT_EQ(event.Role(EventBoard::Ranked).lb_id, "120001001");
    ASSERT_EQ(event.progressRewards().size(), 3u);
    EXPECT_EQ(event.progressRewards()[1]->rewards.at(0).m_ItemCategory, eItemCategory::GACHA);
    EXPECT_EQ(event.ScoreMax(), 500);

    auto before = event.modeData->colorList;
    event.CopyFrom(event.league);  // reading the plan again duplicates nothing
    EXPECT_EQ(event.modeData->colorList, before);
    EXPECT_EQ(event.progressRewards().size(), 3u);
}

TEST(LiveEvents, TeamSizeAndPriceReturnToTheirDefaultsIfANewerPlanSetsNone) {
    auto planWith = [](const char* extra) {
        return LeagueOf(fmt::format(R"({{"mode": "PVP_EVENT", "missionData": "", "extra": {}}})", extra).c_str(), "[]");
    };
    EventData event(planWith(R"({"tagPlayerCount": "3", "findCostType": "Gold", "findCostAmt": "5"})"));
    EXPECT_EQ(event.m_TagPlayerCount, 3);
    event.CopyFrom(planWith(R"({"findCostAmt": "as usual"})"));
    EXPECT_EQ(event.m_TagPlayerCount, 2);
    EXPECT_EQ(event.m_findCostType, eCurrency::Gold);
    EXPECT_EQ(event.m_findCostAmt, -1) << "the usual price";
}

// Before a player joins an event, he sees the rewards of the group that fits him at that moment. Until he joins, the
// group can still change.
TEST(LiveEvents, EachGroupOfPlayersHasItsOwnRewards) {
    EventData event(LeagueOf(R"({"mode": "PVP_EVENT", "missionData": "", "groups": [{"id": "new", "cond": "ps.x1;<;5"},
                                                                                  {"id": "old", "cond": "ps.x1;>=;5"}]})",
                             R"([{"rankRewards": [{"cond": "top;==;1", "rwds": [
        {"rwItem": "currency", "subType1": "Gold", "qty": 5, "group": "new"},
        {"rwItem": "currency", "subType1": "Gold", "qty": 50, "group": "old"}]}]}])"));
    for (auto [group, gold] : {std::pair("new", 5), std::pair("old", 50)}) {
        event.SetGroup(group, false);
        ASSERT_EQ(event.rankRewards().size(), 1u);
        ASSERT_EQ(event.rankRewards()[0]->rewards.size(), 1u);
        EXPECT_EQ(event.rankRewards()[0]->rewards[0].m_quantity, gold);
    }
}

TEST(LiveEvents, TheLastMilestoneIsThatOfThePlayersGroup) {
    EventData event(LeagueOf(R"({"mode": "QUEST", "missionData": "", "groups": [{"id": "new", "cond": "ps.x1;<;5"}]})",
                             R"([{"progressRewards": [
        {"cond": "score;>=;100", "rwd": {"rwItem": "currency", "subType1": "Gold", "qty": 5, "group": "new"}},
        {"cond": "score;>=;900", "rwd": {"rwItem": "currency", "subType1": "Gold", "qty": 9, "group": "old"}}]}])"));
    event.SetGroup("new", false);
    event.UpdateProgress(-1, 100);
    EXPECT_TRUE(event.AllProgressRewardsTaken());
}

TEST(LiveEvents, TheRequiredLevelOfTheLeagueReplacesThatOfThePlan) {
    Ptr<QV_League> league = LeagueOf(
        R"({"mode": "PVE_EVENT", "missionData": "", "modeData": {"eligibility": {"level": "4"}}})", Milestones);
    league->eligiblityConfigs.emplace_back(*Json::Parse(R"({"value": "9"})"));
    EXPECT_EQ(EventData(league).modeData->unlockLevel, 9);
}

TEST(LiveEvents, TheFirstEntryDecidesInWhichRarityARobotIsFeatured) {
    const auto hopsy = eCharacterNames::Hopsy;
    CharacterBonus bonus{10, {{hopsy, eRarity::STAR_2}, {hopsy, eRarity::STAR_3}}};
    EXPECT_TRUE(bonus.Contains({hopsy, eRarity::STAR_2}));
    EXPECT_FALSE(bonus.Contains({hopsy, eRarity::STAR_3}));
    FeaturedCharacters stars(Json::Object());
    stars.featureBonusLst = {bonus};
    EXPECT_EQ(stars.BonusOf({{hopsy, eRarity::STAR_3}}), 10) << "bonus points count for each entry";
}

TEST(LiveEvents, ARewardForARankCanAlsoAskForAScore) {
    EventData event(LeagueOf(R"({"mode": "PVP_EVENT", "missionData": "", "ranked_lb_tag": "main"})", Milestones));
    struct {
        double score, rank;
        int gold;  // 0: no reward
    } cases[] = {{10, 1, 60}, {30, 7, 15}, {10, 7, 0}, {30, 11, 0}, {6000, 11, 0}};
    for (auto& [score, rank, gold] : cases) {
        auto reward = event.GetReward(EventBoard::Ranked, score, rank, 200);
        EXPECT_EQ(reward && !reward->rewards.empty() ? reward->rewards[0].m_quantity : 0, gold) << rank;
    }
    event.rankRewards()[0]->bRewarded = true;
    // Once the reward for a rank was given, the player doesn't get that for a lower rank in its place.
    EXPECT_FALSE(event.GetReward(EventBoard::Ranked, 30, 1, 200));
}

TEST(LiveEvents, ARewardForASharedOpponentIsEarnedWhenItHasFallen) {
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "ranked_lb_tag": "main",
        "cooperativeTargets": [{"id": "7", "cond": "damage;>=;300"}, {"cond": "damage;>=;400"}]})",
                             R"([{"rankRewards": [
        {"cond": "score;>=;10", "coop_id": "7", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}]},
        {"cond": "score;>=;20", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 3}]}]}])"));
    auto gold = [&] { return event.GetReward(EventBoard::Ranked, 30, 5, 200)->rewards.at(0).m_quantity; };
    EXPECT_EQ(gold(), 3);
    const_cast<SharedOpponent&>(event.coopTargets->GetTarget("7")->group).capturedBy = "somebody";
    EXPECT_EQ(gold(), 15);
    EXPECT_TRUE(event.coopTargets->GetTarget("1")) << "without an id in the plan, its index is the id";
}

TEST(LiveEvents, TheSaveKnowsWhichLeaderboardsHaveGivenTheirRewards) {
    const char* plan = R"({"mode": "ALLIANCE_SEASONS", "missionData": ""})";
    using enum EventBoard;
    struct {
        std::vector<std::optional<EventBoard>> paid;
        bool ranked, alliance;
    } cases[] = {{{}, false, false}, {{Ranked}, true, false}, {{Ranked, Alliance}, true, true}, {{{}}, true, true}};
    for (auto& [paid, ranked, alliance] : cases) {
        EventData event(LeagueOf(plan, Milestones)), later(LeagueOf(plan, Milestones));
        for (auto& table : paid) event.SetRewarded(table);
        later.LoadSaved(event.GetSaveProgressData());
        EXPECT_EQ(later.HasPaid(Ranked), ranked) << paid.size();
        EXPECT_EQ(later.HasPaid(Alliance), alliance) << paid.size();
    }
}

TEST(LiveEvents, ALeaderboardCanAskForAScoreOnAnotherOneBeforeItGivesRewards) {
    EventData event(LeagueOf(R"({"mode": "PVP_EVENT", "missionData": "", "ranked_lb_tag": "main",
        "progress_lb_tag": "points", "modeData": {"rewardEligibility": [
            {"rewards": "rankRewards", "lb_tag": "points", "cond": "score;>=;100"}]}})",
                             Milestones));
    const std::string ranked = event.Role(EventBoard::Ranked).lb_id, points = event.Role(EventBoard::Progress).lb_id;
    auto isPaid = [&](const std::string& board) { return event.GivesRewardsOf(board); };
    EXPECT_FALSE(isPaid(ranked));  // the score on the other leaderboard isn't known yet
    for (double score : {99, 100}) {
        event.cachedScores->CacheScore(points, score, 3);
        EXPECT_EQ(isPaid(ranked), score >= 100) << score;
        EXPECT_TRUE(isPaid(points));
    }

    const std::vector<RwdCondition> bestTenth = RwdCondition::ReadAll("per;<=;10");
    for (double rank : {-1, 20, 21})  // a player without a rank isn't among the best
        EXPECT_EQ(AreMet(bestTenth, {nullptr, rank, 100, 200}), rank == 20) << rank;
}

TEST(LiveEvents, EachBoostForAnAllianceHasAnIdOfItsOwn) {
    EventData event(LeagueOf(R"({"mode": "PVP_EVENT", "missionData": ""})", Milestones));
    const RewardItem boost(eItemCategory::ALLIANCE_POINT_MULTIPLIER, 1, -1, 1);
    std::set<std::string> origins;
    for (int milestone : {-1, 0, 1, 0})
        for (const RewardItem& item : event.WithOrigin({boost, boost}, milestone)) origins.insert(item.m_override_id);
    // Not 8, because milestone 0 comes twice: a boost has the same id, whichever machine gives it.
    EXPECT_EQ(origins.size(), 6);
}

// In alliance modes, the game always refuses more points than one fight can give. In other modes, it does so only if
// the developers have switched that on.
TEST(LiveEvents, MorePointsThanOneFightCanGiveAreRefused) {
    struct {
        const char* mode;
        double points, counted;
    } cases[] = {{"ALLIANCE_SEASONS", 100, 100},
                 {"ALLIANCE_SEASONS", 101, 0},
                 {"ALLIANCE_WAR", 101, 0},
                 {"PVP_SEASONS", 101, 101}};
    for (auto& [mode, points, counted] : cases) {
        EventData event(LeagueOf(
            fmt::format(R"({{"mode": "{}", "missionData": "", "maxDeltaScore": 100}})", mode).c_str(), Milestones));
        EXPECT_EQ(event.ValidateDeltaScore(points), counted) << mode << " " << points;
    }
}

TEST(LiveEvents, AScoreThatGrowsByMoreThanTheSentFightsCanGiveIsTakenBack) {
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "maxDeltaScore": 100})", Milestones));
    Scores scores;
    QV_LeaderboardConfig board(Json::Object());
    board.id = "board";
    scores.Update(event.league, board, 50, event.maxDeltaScore);
    // The service has taken the points of three fights, which were sent after a lost connection.
    for (int fight = 0; fight < 3; ++fight) scores.OnTaken();
    scores.Update(event.league, board, 320, event.maxDeltaScore);
    EXPECT_EQ(scores.Pack(), "320;50;320;0;board;#");
    scores.OnTaken();
    scores.Update(event.league, board, 520, event.maxDeltaScore);
    EXPECT_EQ(scores.Pack(), "520;320;320;0;board;#");
}

TEST(LiveEvents, TheFirstPointsOnTheLeaderboardIncludeAllEarlierOnes) {
    EventData event(LeagueOf(R"({"mode": "PVP_EVENT", "missionData": "", "minScoreForLB": 100})", Milestones));
    event.UpdateProgress(-1, 60);
    EXPECT_EQ(event.ScoreAfter(130), 130);
    event.UpdateProgress(-1, 130);
    EXPECT_EQ(event.ScoreAfter(70), 200);
}

TEST(LiveEvents, EachMilestoneIsRewardedOnce) {
    const char* plan = R"({"mode": "PVP_EVENT", "missionData": "", "progress_lb_tag": "points"})";
    auto event = std::make_unique<EventData>(LeagueOf(plan, Milestones));
    Listener listener;
    std::vector<std::size_t> paid;
    EventData::OnProgressLimitCrossed.Add(&listener, [&](EventData& of, const List<RwdData>& reached, int, int now) {
        paid.push_back(reached.size());
        of.paidRewardIndex = now;
    });
    // A first score with a rank may be old, so only the last milestone that it has passed is rewarded.
    EXPECT_TRUE(event->UpdateProgress(4, 260));
    EXPECT_EQ(event->progressRewardIndex, 1);
    EXPECT_FLOAT_EQ(event->progress, 0.52f);
    EXPECT_FLOAT_EQ(event->currentRewardProgress, 0.04f);
    EXPECT_FALSE(event->UpdateProgress(3, 260));

    Json saved = event->GetSaveProgressData();
    event = std::make_unique<EventData>(LeagueOf(plan, Milestones));
    event->LoadSaved(saved);
    EXPECT_EQ(event->progressRewardIndex, 1);
    event->UpdateProgress(4, 90);  // the leaderboard was wrong for a moment
    event->UpdateProgress(4, 260);
    event->UpdateProgress(4, 600);
    EXPECT_EQ(paid, (std::vector<std::size_t>{1, 1}));
    EXPECT_TRUE(event->AllProgressRewardsTaken());
}

TEST(LiveEvents, RewardsForRanksInTheVersusSeasonAreLockedUntilAllMilestonesAreReached) {
    struct {
        const char* mode;
        double score;
        bool isLocked;
    } cases[] = {{"PVP_SEASONS", 260, true}, {"PVP_SEASONS", 500, false}, {"PVP_EVENT", 260, false}};
    for (auto& [mode, score, isLocked] : cases) {
        std::string plan = fmt::format(R"({{"mode": "{}", "missionData": "", "progress_lb_tag": "main"}})", mode);
        EventData event(LeagueOf(plan.c_str(), Milestones));
        event.UpdateProgress(1, score);
        EventPrizes places = EventPrizeList::OfRanks(event, 1, 10);
        ASSERT_FALSE(places.empty());
        EXPECT_EQ(places[0].isLocked, isLocked) << mode << " " << score;
    }
}

TEST(LiveEvents, ThePrizeForThePlayersRankIsMarkedEvenInEventsWithoutMilestones) {
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "ranked_lb_tag": "main"})",
                             R"([{"rankRewards": [
        {"cond": "top;<>;1|3", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}]},
        {"cond": "top;<>;4|100", "rwds": [{"rwItem": "CURRENCY", "subType1": "Cash", "qty": 800}]}]}])"));
    auto isLit = [&](double score) {
        EventPrizes places = PrizesAt(event, score, 18);
        return places.size() == 2 && !places[0].isNext && places[1].isNext;
    };
    EXPECT_FALSE(isLit(0)) << "the player has only looked";
    EXPECT_TRUE(isLit(200));
}

TEST(LiveEvents, TheMarkedPrizeFitsThePlayersRankAndScore) {
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "ranked_lb_tag": "main"})",
                             R"([{"rankRewards": [
        {"cond": "top;<=;3!score;>=;500", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}]},
        {"cond": "top;<=;10", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 5}]}]}])"));
    for (double score : {200, 600}) {
        EventPrizes places = PrizesAt(event, score, 2);
        ASSERT_EQ(places.size(), 2u);
        EXPECT_EQ(places[0].isLocked, score < 500);
        EXPECT_EQ(places[0].isNext, score >= 500);
        EXPECT_EQ(places[1].isNext, score < 500);
    }
}

TEST(LiveEvents, TitlesSayWhichPercentageOfThePlayersAPrizeIsFor) {
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "ranked_lb_tag": "main"})",
                             R"([{"rankRewards": [
        {"cond": "per;<=;1", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 50}]},
        {"cond": "per;<=;2", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}]},
        {"cond": "per;<=;10", "rwds": [{"rwItem": "CURRENCY", "subType1": "Cash", "qty": 800}]},
        {"cond": "per;>;10", "rwds": [{"rwItem": "CURRENCY", "subType1": "Cash", "qty": 100}]}]}])"));
    std::vector<std::string> titles;
    for (const EventPrize& prize : EventPrizeList::OfRanks(event, 0, 0)) titles.push_back(prize.title);
    EXPECT_EQ(titles, (std::vector<std::string>{"Top 1%", "Top 2%", "Top 3 to 10%", "Below the top 10%"}));
}

TEST(LiveEvents, RanksOfAPrizeBeginAfterThoseOfThePrizeBefore) {
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "ranked_lb_tag": "main"})",
                             R"([{"rankRewards": [
        {"cond": "top;<>;1|3", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}]},
        {"cond": "top;<;11", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 5}]},
        {"cond": "top;<=;20", "rwds": [{"rwItem": "CURRENCY", "subType1": "Cash", "qty": 800}]}]}])"));
    std::vector<std::string> titles;
    for (const EventPrize& prize : EventPrizeList::OfRanks(event, 0, 0)) titles.push_back(prize.title);
    EXPECT_EQ(titles, (std::vector<std::string>{"Top 3", "Place 4 to 10", "Place 11 to 20"}));
}

TEST(LiveEvents, APrizeForARangeOfPointsNamesTheLowestScore) {
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "ranked_lb_tag": "main"})",
                             R"([{"rankRewards": [
        {"cond": "score;<>;500|5000", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 5}]},
        {"cond": "top;<=;3!score;<>;500|5000", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 9}]}]}])"));
    EventPrizes places = EventPrizeList::OfRanks(event, 0, 0);
    ASSERT_EQ(places.size(), 2u);
    EXPECT_EQ(places[0].title, "500 points");
    EXPECT_EQ(places[1].note, "Needs 500 points");
}

TEST(LiveEvents, RewardsForAnAlliancesRankAreListed) {
    EventData season(LeagueOf(R"({"mode": "ALLIANCE_SEASONS", "missionData": "", "alliance_lb_tag": "main"})",
                              R"([{"allianceRewards": [
        {"cond": "top;<>;1|3", "rwds": [{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}]}]}])"));
    EventPrizes places = EventPrizeList::OfPlaces(season);
    ASSERT_EQ(places.size(), 1u);
    EXPECT_EQ(places[0].items.at(0).m_quantity, 15);
}

TEST(LiveEvents, TheLastRewardedRankIsReadFromTheConditions) {
    const std::pair<const char*, bool> cases[] = {{"top;<>;4|40", false}, {"per;<=;50", false}, {"top;>;3", true}};
    for (auto& [condition, paysPlace41] : cases) {
        std::string prizes = fmt::format(
            R"([{{"rankRewards": [{{"cond": "{}", "rwds": [{{"rwItem": "CURRENCY", "subType1": "Gold", "qty": 15}}]}}]}}])",
            condition);
        EventData event(
            LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "", "ranked_lb_tag": "main"})", prizes.c_str()));
        EXPECT_GE(EventPrizeList::LastPlace(event, 80), 40) << condition;
        EXPECT_EQ(EventPrizeList::LastPlace(event, 80) >= 41, paysPlace41) << condition;
    }
}

TEST(LiveEvents, SharedPointsCountOnlyForPlayersWhoTakePart) {
    EventData event(LeagueOf(
        R"({"mode": "PVE_EVENT", "subMode": "COOP", "missionData": "", "progress_lb_tag": "main"})", Milestones));
    auto show = [&](double own, double all) {
        auto page = Make<QV_GameScores>();
        page->id = "120001001", page->totalScore = all;
        page->you = Make<QV_GameScore>();
        page->you->score = own;
        event.UpdateScores(*page);
    };
    show(0, 300);
    EXPECT_EQ(event.progressRewardIndex, -1) << "the player has only looked";
    show(10, 310);
    EXPECT_EQ(event.progressRewardIndex, 1);
}

TEST(LiveEvents, EachEventHasItsOwnRecordOfVersusFights) {
    EventData event(LeagueOf(R"({"mode": "PVP_EVENT"})", "[]"));
    EventSpecificDataHandler records, loaded;
    for (int i = 0; i < 3; ++i) records.Of(event).IncrementWinsteak();
    records.Of(event).m_Winsteak = 0;
    records.Of(event).m_locScore = 12.5;
    loaded.Load(records.Pack());
    ASSERT_TRUE(loaded.GetEventSpecificData("120001"));
    EXPECT_EQ(loaded.GetEventSpecificData("120001")->m_BestWinSteak, 3);
    EXPECT_EQ(loaded.Pack(), records.Pack());
    EXPECT_FALSE(loaded.GetEventSpecificData("120002"));

    loaded.Of(event).m_EventEndTimeStamp = GameClock::Seconds() - 40 * 86400;
    loaded.UpdateEventSpecificDataList();
    EXPECT_TRUE(loaded.GetEventSpecificData("120001")) << "the clock may be wrong";
}

// A reward that the game doesn't know would give the player nothing.
TEST(LiveEvents, AllRewardsInTheShippedPlanExist) {
    Json plan = *Json::Parse(*Files::Read(Files::ContentFolder() + "/localservice/events.json"));
    int prizes = 0;
    auto look = [&](auto&& self, const Json& part) -> void {
        for (const Json& item : part.Items()) self(self, item);
        for (const auto& [name, value] : part.Members()) self(self, value);
        if (part["rwItem"].Text().empty()) return;
        RewardItem prize = RwdData::ParseReward(part);
        EXPECT_NE(prize.m_ItemCategory, eItemCategory::NONE) << PrintJson(part);
        EXPECT_TRUE(part["subType1"].Text().empty() || prize.m_subType1 >= 0) << PrintJson(part);
        EXPECT_TRUE(part["subType2"].Text().empty() || prize.m_subType2 >= 0) << PrintJson(part);
        ++prizes;
    };
    look(look, plan);
    EXPECT_GT(prizes, 50);
}

TEST(LiveEvents, TheCurrentNodeIsAddedToTheRecordedPathBeforeThePlayerLeavesIt) {
    PlayedSession game(true);
    EventData event(LeagueOf(R"({"mode": "PVE_EVENT", "missionData": "Event_Show_Legends"})", "[]"));
    event.m_episodeData = EpisodeData::FromAsset(event.missionData);
    ASSERT_TRUE(event.m_episodeData && event.m_episodeData->m_IsBranchNode);
    PvEProgressionData map(event);
    map.InitFromSO();
    map.EnterDifficulty(0);
    Listener listener;
    std::vector<int> told, way;
    MapEvents::OnWayExtended.Add(&listener, [&](MapProgress& at, const std::string& nodes, bool) {
        told.push_back(at.m_currentNodeIndex), way = DifficultyProgressionData::GetNodeListFromString(nodes);
    });
    while (map.FinishNode()) {
    }
    EXPECT_GT(told.size(), 2u);
    EXPECT_EQ(told, way);
}

#include <bit>
#include <limits>
#include <set>

#include "PlayedSession.h"
#include "Test.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/VersusMode.h"
#include "engine/base/Json.h"
#include "online/records/QV_User.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/OpponentData.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPOpponentUserData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/SquadIncome.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusOpponents.h"
#include "progression/versus/VersusRewards.h"
#include "progression/versus/VersusSearch.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDataSummary.h"

namespace {

using Robots = VersusOpponents::Robots;

float RatingOf(const VersusOpponents::Team& team) {
    float sum = 0;
    for (const auto& opponent : team) sum += opponent->m_characterDetails->m_CharRating;
    return sum;
}

// A random squad, of any rank and level that robots can have.
Robots Squad(Random& chance, int places) {
    Robots squad;
    while (int(squad.size()) < places) {
        auto robot = chance.Pick(CharMasterCollection::Instance().m_CharCollection)->Copy();
        if (robot->m_disableCharacter || robot->m_eNames == eCharacterNames::Platzhalter) continue;
        int rank = chance.Range(0, robot->MaxRank() + 1);
        robot->InitCharacterDetailsForExactRankAndLevel(rank, chance.Range(0, robot->RankAt(rank)->MaxLevel() + 1), 1);
        squad.push_back(robot);
    }
    return squad;
}

}  // namespace

TEST(Versus, GeneratedTeamsAreCompleteAndAsStrongAsTheRulesAsk) {
    Random chance(7);
    VersusOpponents opponents(11);
    int next = Random(1).Range(0, 1 << 30);
    Random::Game.Seed(1);
    for (int i = 0; i < 1000; ++i) {
        Robots own = Squad(chance, 1 + i % 3);
        OpponentRules rules{.least = -0.1f, .most = 0.1f, .rarityByRating = i % 3 == 0};
        if (i % 10 == 9) rules.least = 0.2f, rules.most = 0.4f, rules.rarity = eRarity::STAR_5;
        rules.sparesClass = own.size() == 1;
        auto team = opponents.Make(own, rules);
        ASSERT_EQ(team.size(), own.size());
        if (rules.sparesClass) {
            EXPECT_GE(CharacterDetails::checkClassBonus(own[0]->m_characterColors,
                                                        team[0]->m_characterDetails->m_characterColors),
                      0);
        }
        std::set<eCharacterNames> names;
        for (const auto& opponent : team) {
            names.insert(opponent->m_eName);
            EXPECT_LE(opponent->m_statMultiplier, 1);
            EXPECT_GT(opponent->m_characterDetails->CurrentHealth(), 0);
        }
        EXPECT_EQ(names.size(), team.size()) << "no robot comes twice";
        float strength = 0;
        for (const auto& robot : own) strength += robot->m_CharRating;
        // The strongest robots in the game limit how strong a team can be.
        bool isReachable = strength * (1 + rules.most) < 2500 * float(own.size());
        if (isReachable) {
            EXPECT_GE(RatingOf(team), strength * (1 + rules.least) * 0.999f) << i;
        }
        EXPECT_LE(RatingOf(team), strength * (1 + rules.most) * 1.001f) << i;
    }
    EXPECT_EQ(Random::Game.Range(0, 1 << 30), next) << "the game's own random numbers are untouched";
}

TEST(Versus, AnotherPlayersTeamConsistsOfRobotsOfFittingStrength) {
    auto robot = [](eCharacterNames name, int level) {
        auto details = CharMasterCollection::Instance().GetCharacter(name, eRarity::STAR_1, true);
        details->InitCharacterDetailsForExactRankAndLevel(0, level, 1);
        return details;
    };
    auto own = robot(eCharacterNames::UNIT_K7R, 2);
    std::vector<CharacterDataSummary> roster = {CharacterDataSummary(*robot(eCharacterNames::Gourd_Helm, 2))};
    CharacterDataSummary liar = roster[0];
    liar.m_rank = 900, liar.m_classBonusMultiplier = 50, liar.m_rating = own->m_CharRating;
    VersusOpponents opponents(3);
    auto team = opponents.Choose({liar, roster[0]}, {own}, {});
    ASSERT_EQ(team.size(), 1u);
    EXPECT_NEAR(RatingOf(team), own->m_CharRating, own->m_CharRating * 0.1f)
        << "the summary's own rating isn't trusted";
    EXPECT_TRUE(opponents.Choose({liar}, {own}, {}).empty());
    EXPECT_TRUE(opponents.Choose(roster, {own, own}, {}).empty()) << "no robot fights twice";

    auto strong = CharMasterCollection::Instance().GetCharacter(eCharacterNames::Tavro, eRarity::STAR_4, true);
    strong->InitCharacterDetailsForExactRankAndLevel(0, 5, 1);
    roster.push_back(CharacterDataSummary(*robot(eCharacterNames::Gourd_Helm, 0)));
    EXPECT_TRUE(opponents.Choose(roster, {strong}, {}).empty());
    auto nearest = VersusOpponents::Nearest(roster, {strong}, {});
    ASSERT_EQ(nearest.size(), 1u);
    EXPECT_FLOAT_EQ(RatingOf(nearest), RatingOf(team)) << "the strongest robot of the roster, unchanged";
}

// A cheat's game can send values that cancel out in the rating, but not in the health.
TEST(Versus, AnotherPlayersRobotIsNoStrongerThanItsRatingTells) {
    auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames::UNIT_K7R, eRarity::STAR_1, true);
    robot->InitCharacterDetailsForExactRankAndLevel(0, 0, 1);
    const float usual = robot->m_Health / robot->m_CharRating;
    const float infinite = std::numeric_limits<float>::infinity(), none = std::numeric_limits<float>::quiet_NaN();
    for (auto [overdrive, bonus] : {std::pair(50'000'000, -0.999999f), std::pair(1'000'000'000, 1e9f),
                                    std::pair(-1'000'000, 0.0f), std::pair(0, infinite), std::pair(0, none)}) {
        CharacterDataSummary summary(*robot);
        summary.m_OverDriveLevel = overdrive, summary.m_classBonusMultiplier = bonus;
        const CharacterDetails& sent = *OpponentData(summary, false, eAiBalanceInfo::NONE, 0).m_characterDetails;
        EXPECT_GT(sent.m_CharRating, 0) << overdrive << " " << bonus;
        EXPECT_LT(sent.m_CharRating, robot->m_CharRating * 5) << overdrive << " " << bonus;
        EXPECT_LT(sent.m_Health / sent.m_CharRating, usual * 1.5f) << overdrive << " " << bonus;
    }
}

TEST(Versus, NobodyMeetsMoreRobotsThanALineHas) {
    PlayedSession game(true);
    const std::string robot = CharacterDataSummary(*CharMasterCollection::Instance().m_CharCollection[0]).Pack();
    std::string line = robot;
    for (int i = 0; i < 5000; ++i) line += "92;" + robot;
    PvPOpponentUserData rival;
    rival.LoadData(line + "93;" + line + "93;93;93;93;");
    EXPECT_EQ(rival.m_OpponetUserDefenceCharacter.size(),
              PlayerData::Instance->RivalDefenseTeam().m_characterSlots.size());
    EXPECT_LT(rival.m_OpponetUserAllCharacter.size(), 5000u);
}

TEST(Versus, AGeneratedTeamPrefersTheRobotsOnTheOpponentsProfile) {
    const auto& all = CharMasterCollection::Instance();
    auto robot = [&](eCharacterNames name, eRarity rarity, int level) {
        auto details = all.GetCharacter(name, rarity, true);
        details->InitCharacterDetailsForExactRankAndLevel(0, level, 1);
        return details;
    };
    auto own = robot(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 2);
    auto ready = robot(eCharacterNames::Gourd_Helm, eRarity::STAR_1, 2),
         weak = robot(ready->m_eNames, eRarity::STAR_1, 0), grown = ready,
         tooStrong = robot(ready->m_eNames, eRarity::STAR_4, 0);
    ASSERT_NEAR(ready->m_CharRating, own->m_CharRating, 0.1f * own->m_CharRating);
    ASSERT_GT(tooStrong->m_CharRating, 1.1f * own->m_CharRating);
    for (int level = 3; level < 10 && grown->m_CharRating < 1.15f * own->m_CharRating; ++level)
        grown = robot(ready->m_eNames, eRarity::STAR_1, level);
    ASSERT_GT(grown->m_CharRating, 1.1f * own->m_CharRating);
    VersusOpponents opponents(5);
    for (int i = 0; i < 50; ++i) {
        auto met = opponents.Make({own}, {.rarityByRating = true, .shown = {ready}});
        EXPECT_EQ(met[0]->m_eName, ready->m_eNames);
        EXPECT_FLOAT_EQ(RatingOf(met), ready->m_CharRating) << "as strong as the profile shows it";
        EXPECT_EQ(opponents.Make({own}, {.rarityByRating = true, .shown = {weak}})[0]->m_eName, weak->m_eNames);
        EXPECT_NE(opponents.Make({own}, {.rarityByRating = true, .shown = {grown}})[0]->m_characterDetails->Info(),
                  grown->Info())
            << "it would be weaker than on the profile";
        auto awaited = opponents.Make({own}, {.rarityByRating = true, .leader = ready->m_eNames, .shown = {grown}});
        EXPECT_FLOAT_EQ(RatingOf(awaited), grown->m_CharRating) << "a robot that the player has seen comes unchanged";
        auto other = opponents.Make({own}, {.rarityByRating = true, .shown = {tooStrong}});
        EXPECT_NE(other[0]->m_eRarityType, tooStrong->m_characterRarity)
            << "it would be far weaker than its rarity suggests";
        EXPECT_EQ(other[0]->m_eName, tooStrong->m_eNames) << "the same robot in another rarity";
    }
}

TEST(Versus, NoOpponentIsWeakerThanItsOwnersProfileShows) {
    Random chance(9);
    OpponentRules rules;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (robot->m_disableCharacter || !chance.Chance(0.5f)) continue;
        auto best = robot->Copy();
        best->InitCharacterDetailsForExactRankAndLevel(best->MaxRank(), 0, 1);
        rules.shown.push_back(best);
    }
    for (unsigned seed = 0; seed < 100; ++seed) {
        const Robots own = Squad(chance, 2);
        VersusOpponents opponents(seed);
        for (const auto& team : {opponents.Make(own, rules), opponents.Mirror(own, rules)})
            for (const auto& met : team) {
                auto isKnownStronger = [&](auto& shown) {
                    return shown->Info() == met->m_characterDetails->Info() &&
                           shown->m_CharRating > 1.001f * met->m_characterDetails->m_CharRating;
                };
                EXPECT_FALSE(std::ranges::any_of(rules.shown, isKnownStronger)) << seed;
            }
    }
}

TEST(Versus, ARobotThatHasBeatenThePlayerReturnsUnchangedOrNotAtAll) {
    auto robot = [](eCharacterNames name, eRarity rarity, int level) {
        auto details = CharMasterCollection::Instance().GetCharacter(name, rarity, true);
        details->InitCharacterDetailsForExactRankAndLevel(0, level, 1);
        return details;
    };
    auto winner = robot(eCharacterNames::Tavro, eRarity::STAR_3, 5);
    auto equal = robot(eCharacterNames::Zada, eRarity::STAR_3, 5), weak = robot(winner->m_eNames, eRarity::STAR_1, 2);
    ASSERT_NEAR(equal->m_CharRating, winner->m_CharRating, 0.1f * winner->m_CharRating);
    ASSERT_LT(2 * weak->m_CharRating, winner->m_CharRating);
    const OpponentRules rules{.rarityByRating = true, .shown = {winner, weak}, .winners = {winner}};
    for (unsigned seed = 0; seed < 20; ++seed) {
        auto team = VersusOpponents(seed).Make({weak, equal, weak}, rules);
        ASSERT_EQ(team.size(), 3u);
        EXPECT_EQ(team[0]->m_characterDetails->Info(), winner->Info());
        EXPECT_FLOAT_EQ(team[0]->m_characterDetails->m_CharRating, winner->m_CharRating);
        EXPECT_LT(RatingOf(team), 1.2f * (equal->m_CharRating + 2 * weak->m_CharRating))
            << "the others match the player's robots";
        team = VersusOpponents(seed).Make({weak, weak}, rules);
        ASSERT_EQ(team.size(), 2u);
        EXPECT_EQ(std::ranges::count(team, winner->m_eNames, &OpponentData::m_eName), 0)
            << "not in another rarity either";
    }
}

TEST(Versus, RecordsKeepTheirFormatInTheSave) {
    const char* saved =
        "2"
        "83;"
        "5"
        "83;"
        "700"
        "83;"
        "1"
        "83;"
        "3"
        "83;"
        "9"
        "83;"
        "4"
        "83;"
        "6"
        "83;"
        "2"
        "79;"
        "0"
        "79;"
        "28;"
        "79;";
    PvPProgressionData progress;
    progress.Load(saved);
    EXPECT_EQ(progress.m_PvPStatsData.HighestWinstreak_1v1, 5);
    EXPECT_EQ(progress.m_PvPStatsData.LoseCount_Tag, 2);
    EXPECT_EQ(progress.m_PvPStatsData.AllModeTotalRespectPoints, 700);
    EXPECT_EQ(progress.m_TagModeUnPlayed, 0);
    progress.m_PvPStatsData.Win(eVersusMode::SINGLE, 120);
    progress.m_PvPStatsData.Lose(eVersusMode::TAG);
    PvPProgressionData again;
    again.Load(progress.Pack());
    EXPECT_EQ(again.m_PvPStatsData.Winstreak_1v1, 3);
    EXPECT_EQ(again.m_PvPStatsData.RespectPoints_1v1, 820);
    EXPECT_EQ(again.m_PvPStatsData.Winstreak_Tag, 0);
    EXPECT_EQ(again.m_PvPStatsData.Adj_WinLoseCount_Tag, -1);
    EXPECT_EQ(again.Pack(), progress.Pack());
}

TEST(Versus, AStrongerOpponentGivesMoreRespect) {
    EXPECT_EQ(VersusRespect::OfSingle(400, 400), 100);
    EXPECT_EQ(VersusRespect::OfSingle(400, 475), 125);
    EXPECT_EQ(VersusRespect::OfSingle(400, 900), 150);
    EXPECT_EQ(VersusRespect::OfSingle(900, 400), 50);
}

TEST(Versus, OpponentsGetBetterAfterVictoriesAndWeakerAfterDefeats) {
    PvPStatsData stats;
    OpponentRules even = VersusBout::SingleRules(stats);
    stats.Win(eVersusMode::SINGLE, 100);
    OpponentRules afterWin = VersusBout::SingleRules(stats);
    EXPECT_GT(afterWin.difficulty, even.difficulty);
    EXPECT_EQ(afterWin.most, even.most) << "at first, only the AI gets better";
    for (int i = 0; i < 9; ++i) stats.Win(eVersusMode::SINGLE, 100);
    OpponentRules afterTen = VersusBout::SingleRules(stats);
    EXPECT_GT(afterTen.least, even.most) << "later, the robots get stronger, too";
    stats.Lose(eVersusMode::SINGLE);
    EXPECT_LT(VersusBout::SingleRules(stats).most, afterTen.most);
    EXPECT_TRUE(even.sparesClass) << "a beginner's opponents have no advantage by their class";
    EXPECT_FALSE(afterTen.sparesClass);
}

TEST(Versus, OpponentsHaveAMediumDifficultyIfTheEventSetsNone) {
    PlayedSession game(true);
    VersusBout bout;
    bout.mode = eVersusMode::TAG, bout.event = Make<EventData>();
    for (auto [told, difficulty] : {std::pair("NONE|0", 50), std::pair("B2_Aggro|70", 70)}) {
        const auto rules = Json::Parse(fmt::format(R"({{"WinStreakThresholds_S":["5"],"AIConfig":["{}"]}})", told));
        bout.event->m_VsThresholdData = Make<VsThresholdData>(*rules);
        EXPECT_EQ(bout.Rules().difficulty, difficulty) << told;
    }
}

TEST(Versus, ADamagedRobotKeepsItsPlaceIfNoOtherCanReplaceIt) {
    PlayedSession game(true);
    for (auto name : {eCharacterNames::UNIT_K7R, eCharacterNames::Tavro})
        game.player.AddedCharactersToOwnedList(name, eRarity::STAR_1, 1);
    VersusBout bout;
    bout.mode = eVersusMode::RIVALS;
    bout.FillTeam();
    const auto before = bout.Squad();
    ASSERT_EQ(before.size(), 2u);
    before[0]->SetCurrentHealth(before[0]->m_Health / 4);
    bout.FillTeam();
    EXPECT_EQ(bout.Squad(), before);
}

static VersusBout SingleBout(PlayedSession& game) {
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    VersusBout bout;
    bout.mode = eVersusMode::SINGLE;
    bout.FillTeam();
    return bout;
}

TEST(Versus, ARobotThatThePlayerHasChosenFightsUnlessItIsOnARunAgainstARival) {
    PlayedSession game(true);
    game.player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
    VersusBout bout = SingleBout(game);
    const auto best = bout.Squad().at(0);
    const auto robots = game.player.AllCharacters();
    const auto chosen = *std::ranges::find_if(robots, [&](auto& robot) { return robot != best; });
    TeamSystem& teams = *game.player.m_teamSystem;
    teams.m_pvpRivalTeam.SetCharacterForSlot(chosen, 0);
    for (bool isUnderWay : {false, true}) {
        teams.m_pvpEventTeam.SetCharacterForSlot(chosen, 0);
        teams.m_pvpEventTeam.m_id = Team::PlayersChoice;
        teams.m_pvpRivalTeam.SetTeamEditable(!isUnderWay);
        bout.FillTeam();
        EXPECT_EQ(bout.Squad().at(0), isUnderWay ? best : chosen);
    }
}

TEST(Versus, TheGameProposesARestedRobotForADuel) {
    PlayedSession game(true);
    game.player.AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
    VersusBout bout = SingleBout(game);
    auto best = bout.Squad().at(0);
    game.player.GetOwnedCharacter(best->m_eNames, best->m_characterRarity)->StartPVPCoolDown();
    bout.isChallenge = true;
    bout.FillTeam();
    EXPECT_NE(bout.Squad().at(0), best);
    EXPECT_FALSE(bout.IsForPointsAlone());
}

TEST(Versus, StrengthLimitsOfASearchAreFloatsForOneRobotAndDoublesForATeam) {
    PlayedSession game(true);
    VersusBout bout = SingleBout(game);
    bout.Squad().at(0)->m_CharRating = 1000;
    EXPECT_EQ(VersusSearch::Query(bout)["src_val"], "1000");
    EXPECT_EQ(VersusSearch::Query(bout)["target_range"], R"(["900","1100"])");
    bout.mode = eVersusMode::TAG, bout.event = Make<EventData>();
    bout.event->m_TagPlayerCount = 1;
    EXPECT_EQ(VersusSearch::Query(bout)["target_range"], R"(["799.999997019768","1200.00000298023"])");
}

TEST(Versus, TeamsHaveAtLeastOneRobotAndAtMostAsManyAsFindRoomWhateverTheEventSays) {
    PlayedSession game(true);
    for (auto name : {eCharacterNames::UNIT_K7R, eCharacterNames::Tavro, eCharacterNames::Bulwark,
                      eCharacterNames::Krillo, eCharacterNames::Cudgel})
        game.player.AddedCharactersToOwnedList(name, eRarity::STAR_3, 1);
    VersusBout bout;
    bout.mode = eVersusMode::TAG, bout.event = Make<EventData>();
    for (auto [planned, come] : {std::pair(0, 1u), std::pair(2, 2u), std::pair(4, 3u)}) {
        bout.event->m_TagPlayerCount = planned;
        bout.FillTeam();
        EXPECT_EQ(bout.Squad().size(), come) << planned;
    }
}

TEST(Versus, ABotsRecordFollowsItsProfileAndNotThePlayersRecord) {
    PlayedSession game(true);
    VersusBout bout = SingleBout(game);
    PvPProgressionData& own = PvPProgressionData::Own();
    own.m_PvPStatsData.WinCount_1v1 = 400, own.m_PvPStatsData.HighestWinstreak_1v1 = 150;
    own.bots.Keep("met long ago", {120, 3, 387, 200});
    for (const std::string name : {"new", "met long ago", "beginner"}) {
        QV_User other;
        other.userName = name, other.bIsBot = true;
        if (name == "beginner") other.extras = "1`2`1`0`0`0`0`0`Zada|STAR_1|0|0|1|0`";
        bout.Meet(other, "");
        const VersusRecord& record = bout.opponent->record;
        EXPECT_LT(record.won, 50) << name;
        EXPECT_LT(record.best, 10) << name;
        EXPECT_LE(record.best, record.won) << name;
        EXPECT_TRUE(name != "beginner" || record.won == 0) << "as its profile says";
    }
}

TEST(Versus, ADefeatEndsABotsWinningStreak) {
    PlayedSession game(true);
    VersusBout bout = SingleBout(game);
    Random chance(3);
    for (const std::string name : {"one", "another"}) {
        VersusRecord before;
        for (int won = 0; won < 300; won += chance.Range(0, 4)) {
            QV_User other;
            other.userName = name, other.bIsBot = true;
            other.extras = fmt::format("1`20`1`0`{}`0`{}`0`Zada|STAR_1|0|0|1|0`", won, std::bit_width(unsigned(won)));
            bout.Meet(other, "");
            VersusRecord now = bout.opponent->record;
            const int more = won - before.won;
            EXPECT_EQ(now.won, won);
            EXPECT_GE(now.lost, before.lost);
            if (now.lost == before.lost) {
                EXPECT_EQ(now.streak, before.streak + more) << won;
            } else {
                EXPECT_LE(now.streak, more) << won;
            }
            EXPECT_GE(now.best, now.streak);
            if (chance.Chance(0.2f)) {  // a fight against the player
                const bool isWon = chance.Chance(0.5f);
                now.Count(isWon), won += isWon;
                PvPProgressionData::Own().bots.Keep(name, now);
            }
            before = now;
        }
        EXPECT_GT(before.lost, before.won / 3) << "every bot loses sometimes";
        EXPECT_LT(before.lost, before.won * 3 / 2);
    }
}

TEST(Versus, DefendersEarnNothingForTheTimeBeforeTheyBeganEvenIfTheSaveIsIncomplete) {
    constexpr std::int64_t Noon = 1'800'000'000;
    GameClock::SetTest(Noon);
    for (const char* counted : {"-1", "0"}) {
        SquadIncome income;
        const std::string coins = fmt::format("{}c;5c;0c;{}c;{}c;0c;pvpSquadDatac;", Noon + 30, Noon - 30, counted);
        income.Load(fmt::format("{}b;18000b;{}b;0b;pvpSquadDatab;{}b;", Noon + 17970, Noon - 30, coins));
        income.Synchronize();
        EXPECT_EQ(income.TotalIncome(), 0) << counted;
    }
    GameClock::SetTest(0);
}

TEST(Versus, DefendersEarnAgainAfterTheClockWasWrong) {
    constexpr std::int64_t Noon = 1'800'000'000, Day = 86400;
    const std::int64_t whole = GameVariables::Instance().VersusSquad.ClaimCoinsTimeSec;
    SquadIncome income;
    GameClock::SetTest(Noon + 40 * Day);
    income.Intiate(5);
    GameClock::SetTest(Noon);
    income.Synchronize();
    EXPECT_EQ(income.TimeRemaining(), whole);
    GameClock::SetTest(Noon + whole);
    income.Synchronize();
    EXPECT_EQ(income.State(), eCoinGenerationStates::Claim);
    EXPECT_GT(income.TotalIncome(), 0);
    GameClock::SetTest(0);
}

// The live events of the local service, which follow from its plans and the clock.
#include <algorithm>
#include <map>
#include <set>

#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/desktop/Place.h"
#include "online/Asked.h"
#include "online/OnlineFixture.h"
#include "online/records/BoardCalls.h"
#include "online/records/LeagueCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_ProfileScores.h"
#include "player/PlayerData.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RwdData.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/OpponentData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventMap.h"
#include "robots/CharMasterCollection.h"

constexpr std::int64_t Day = 86400, Monday = 1'800'230'400;  // 2027-01-18, midnight

class EventCalendar : public OnlineService {
protected:
    std::vector<Json> Ask(const std::string& list, Json criteria = Json::Object()) {
        Json reply;
        HttpRequest request = HttpRequest::PostJson(service->Address() + "/qvgamesapi/" + list, criteria.Print());
        Http::Send(std::move(request), {this, [&](const HttpReply& http) { reply = Json::Parse(http.body).Or({}); }});
        EXPECT_TRUE(RunUntil([&] { return bool(reply); }, 10));
        return reply["leagues"].Items();
    }
    std::vector<Json> Running() { return Ask("fetchRunningLeague2.0"); }
    static const Json& Custom(const Json& league) {
        for (const Json& block : league["config"].Items())
            if (block["config_type"].Text() == "custom") return block["config_data"][0];
        return league["none"];
    }
    static std::vector<std::string> Names(const std::vector<Json>& leagues) {
        std::vector<std::string> names;
        for (const Json& league : leagues) names.push_back(league["name"].Text());
        return names;
    }
    static bool Has(const std::vector<Json>& leagues, const std::string& name) {
        return std::ranges::count(Names(leagues), name) == 1;
    }
};

TEST_F(EventCalendar, EachDayHasEventsAndEachRoundOfAnEventHasItsOwnId) {
    std::set<std::string> ids, maps;
    int pauses = 0;  // days between two seasons of the alliances
    for (int day = 0; day < 35; ++day) {
        now = Monday + day * Day;
        std::vector<Json> leagues = Running();
        EXPECT_GE(leagues.size(), 5u) << day;
        auto runs = [&](const char* mode) {
            return std::ranges::any_of(leagues, [&](auto& one) { return Custom(one)["mode"].Text() == mode; });
        };
        bool isPause = !runs("ALLIANCE_SEASONS");
        pauses += isPause;
        EXPECT_FALSE(isPause && (runs("ALLIANCE_EVENT") || runs("ALLIANCE_RIVAL"))) << day;
        for (const Json& league : leagues) {
            ids.insert(league["league_id"].Text());
            if (Custom(league)["mode"].Text() == "PVE_EVENT") maps.insert(Custom(league)["missionData"].Text());
            EXPECT_GT(league["time_remaining"]["total_seconds"].Long(), 0);
        }
    }
    EXPECT_EQ(ids.size(),
              // Rounds of all events in these 35 days; seasons and their goals change once.
              30 + 7 * 5 + 2 + 3 + 35 + 3 * 3u + 9 + 6 + 2 + 6 + 3 + 2);
    EXPECT_GE(pauses, 1);
    EXPECT_EQ(maps.size(), 6 + 5 * 4 + 3 * 3u + 2);  // most events have a different map each time

    now = Monday + Day - 1;
    EXPECT_TRUE(Has(Running(), "Spotlight Day"));
    ++now;
    EXPECT_TRUE(Has(Running(), "Scrapyard Day"));
    EXPECT_TRUE(Has(Running(), "The Gambler"));
}

TEST_F(EventCalendar, NoTwoEventsOnAPageShowTheSameRobot) {
    auto faceOf = [](const Json& plan) {
        if (plan["face"]) return plan["face"].Text();
        auto map = EpisodeData::FromAsset(plan["missionData"].Text());
        const EpisodeNode* last = map->GetDifficulty(map->GetValidDifficultyCount() - 1).GetLastFight();
        return std::string(NameOf(last->GetOpponent(0, 0)->m_eName));
    };
    for (int day = 0; day < 400; day += 2) {
        now = Monday + day * Day;
        std::map<std::string, std::string> events;
        for (const char* list : {"fetchRunningLeague2.0", "fetchUpcomingLeague2.0"})
            for (const Json& league : Ask(list)) {
                const Json& plan = Custom(league);
                if (plan["mode"].Text() != "PVE_EVENT") continue;
                auto [other, isNew] =
                    events.emplace(plan["category"].Text() + " " + faceOf(plan), league["name"].Text());
                EXPECT_TRUE(isNew) << other->first << ": " << other->second << " and " << league["name"].Text();
            }
    }
}

TEST_F(EventCalendar, AnEventWithALocationTakesPlaceNearThePlayer) {
    struct Case {
        const char* zone;
        const char* city;
        double latitude, longitude;
        engine::Place::Position otherEnd;  // a place at the far end of the time zone: Miami, Tweed Heads, Kashgar
    };
    for (const Case& c : {Case{"America/New_York", "New York", 40.714, -74.006, {25.76, -80.19}},
                          {":Australia/Sydney", "Sydney", -33.867, 151.217, {-28.18, 153.54}},
                          {"Asia/Shanghai", "Shanghai", 31.233, 121.467, {39.47, 75.99}},
                          {"UTC", "", 0, 0, {}}}) {
        setenv("TZ", c.zone, 1);
        tzset();
        Json rules;
        for (now = Monday; rules.IsNull() && now < Monday + 20 * Day; now += Day / 2)
            for (const Json& league : Running())
                if (Custom(league)["missionData"].Text().starts_with("Event_HomeCrowd"))
                    rules = Custom(league)["modeData"]["eligibility"];
        EXPECT_EQ(rules["level"].Text(), "3") << rules.Print();
        const Json& place = rules["location"];
        EXPECT_EQ(place[3].Text(), c.city);
        EXPECT_NEAR(place[0].Double(), c.latitude, 0.001);
        EXPECT_NEAR(place[1].Double(), c.longitude, 0.001);
        EXPECT_LE(engine::Place::Kilometres({c.latitude, c.longitude}, c.otherEnd), place[2].Double()) << c.city;
    }
}

TEST_F(EventCalendar, ListsOfEventsAreSortedAndLimited) {
    now = Monday;
    std::vector<Json> upcoming = Ask("fetchUpcomingLeague2.0", Json::Object({{"count", 3}}));
    EXPECT_EQ(Names(upcoming), (std::vector<std::string>{"Scrapyard Day", "The Gambler", "To the End"}));
    for (const Json& league : upcoming) EXPECT_LE(league["start_time_timestamp"].Long(), now + 3 * Day);
    for (const Json& league : Ask("fetchUpcomingLeague2.0")) {
        auto told = Asked(Elsewhere<GetLeague>{{league["league_id"].Text()}});
        ASSERT_TRUE(told);
        EXPECT_EQ((*told)->startTimeStamp, league["start_time_timestamp"].Long()) << (*told)->name;
    }
    std::vector<Json> over =
        Ask("fetchExpiredLeague2.0", Json::Object({{"count", 50}, {"expiredDurationSec", 2 * Day}}));
    ASSERT_FALSE(over.empty());
    EXPECT_TRUE(
        std::ranges::is_sorted(over, std::greater(), [](auto& league) { return league["end_time_timestamp"].Long(); }));
    EXPECT_GE(over.back()["end_time_timestamp"].Long(), now - 2 * Day);
}

// A player who comes back weeks after the event still has the same rank.
TEST_F(EventCalendar, ARankOnALeaderboardIsFinalWhenTheEventEnds) {
    now = Monday + 4 * Day;
    ASSERT_TRUE(SignUp("ana"));
    Json league;
    for (const Json& running : Running())
        if (running["name"].Text() == "Night League") league = running;
    std::string id = league["league_id"].Text(), board;
    for (const Json& block : league["config"].Items())
        if (block["config_type"].Text() == "leaderboards") board = block["config_data"][0]["lb_id"].Text();

    auto call = [&](const char* method, const std::string& path, HttpFields fields) {
        fields.emplace(fields.begin(), "secret_key", QV_ServerLayer::SecretKey);
        std::string address = service->BackendUrl() + "/10001/" + path;
        HttpRequest request = std::string_view(method) == "GET"
                                  ? HttpRequest::Get(address + "?" + Http::EncodeForm(fields))
                                  : HttpRequest::PostForm(address, fields);
        Json reply;
        Http::Send(std::move(request), {this, [&](const HttpReply& http) { reply = Json::Parse(http.body).Or({}); }});
        EXPECT_TRUE(RunUntil([&] { return bool(reply); }, 10));
        return reply;
    };
    Json group = call("POST", "leagues/" + id + "/join", {{"mode", "username"}, {"id", "ana"}})["segment"];
    EXPECT_EQ(group["members"].Size(), 20u);
    EXPECT_EQ(call("POST", "leagues/" + id + "/join", {{"mode", "username"}, {"id", "ana"}})["segment"], group);
    call("POST", "session/username/ana/new_completed",
         {{"oppn:mode", "username"},
          {"oppn:id", "Bot_03"},
          {"my_score", "1500"},
          {"result", "win"},
          {"league_id", id},
          {"temp_sess", "1"}});
    auto place = [&] {
        Json reply = call("GET", "leaderboards/user/username/ana/" + board + "/nearby",
                          {{"user.segment.segment_id", group["segment_id"].Text()}});
        const auto& [score, page] = reply["leaderboards"].Members().at(0);
        EXPECT_EQ(page["you"][score].Double(), 1500);
        return page["you"]["rank_global"].Int();
    };
    int early = place();
    now = league["end_time_timestamp"].Long();
    int atTheEnd = place();
    EXPECT_GT(atTheEnd, early);  // the player's rank has got worse, because the bots have played until the end
    auto all = Asked(GetBoard::Own(board, 50, {{"user.segment.segment_id", group["segment_id"].Text()}}));
    ASSERT_TRUE(all && (*all)->global.size() == 20);
    int first = 0, last = 0;
    for (std::size_t i = 0; i < 20; ++i)
        if (const auto& row = (*all)->global[i]; row->userName != "ana")
            (i < 10 ? first : last) += row->profileScores->level;
    EXPECT_GT(first, last) << "experienced bots must be ahead of others";
    for (int days : {1, 16, 200}) {
        now = league["end_time_timestamp"].Long() + days * Day;
        EXPECT_EQ(place(), atTheEnd) << days;
        EXPECT_EQ(call("GET", "leagues/" + id, {})["league"]["name"].Text(), "Night League");
    }
}

// Each bot fights for one of the event's sides.
TEST_F(EventCalendar, EachSideOfAnEventHasItsOwnLeaderboard) {
    now = Monday;
    ASSERT_TRUE(SignUp("ana"));
    std::string board, sides;
    for (int day = 0; day < 14 && board.empty(); ++day, now += Day)
        for (const Json& running : Running())
            if (std::string groups = Custom(running)["groups"].Text(); !groups.empty()) {
                sides = groups;
                for (const Json& block : running["config"].Items())
                    if (block["config_type"].Text() == "leaderboards") board = block["config_data"][0]["lb_id"].Text();
            }
    ASSERT_FALSE(board.empty());
    std::set<std::string> names;
    std::size_t rows = 0;
    for (const std::string& side : engine::Split(sides, ';')) {
        auto found = Asked(GetBoard::Own(board, 50, {{"user.attrib.event_group_id", side}}));
        ASSERT_TRUE(found);
        EXPECT_GT((*found)->totalScore, 0) << side;
        for (const auto& row : (*found)->global) names.insert(row->userName), ++rows;
    }
    EXPECT_GT(rows, 4u);
    EXPECT_EQ(names.size(), rows) << "nobody may be on both sides";
}

TEST_F(EventCalendar, EveryMapCanBeFinishedOnEveryPath) {
    std::set<std::string> names;
    for (int day = 0; day < 35; ++day) {
        now = Monday + day * Day;
        for (const Json& league : Running())
            if (Custom(league)["mode"].Text() == "PVE_EVENT") names.insert(Custom(league)["missionData"].Text());
    }
    for (const std::string& name : names) {
        Ptr<EpisodeData> map = EpisodeData::FromAsset(name);
        ASSERT_TRUE(map) << name;
        bool isShared = map->m_difficulty[0].Nodes.back()->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
        EXPECT_GE(map->GetValidDifficultyCount(), isShared || name.starts_with("Event_Run") ? 1 : 3) << name;
        for (const EpisodeDifficulty& difficulty : map->m_difficulty) {
            if (!difficulty.IsValid()) continue;
            EXPECT_EQ(difficulty.m_difficultyReward.m_ItemList.empty(), isShared) << name;
            for (const auto& node : difficulty.Nodes) {
                EXPECT_EQ(node->HasFight(), bool(node->GetOpponent(0, 0))) << name;
                if (!map->m_IsBranchNode) continue;
                bool isFirst = node == difficulty.Nodes.front(), isLast = node == difficulty.Nodes.back();
                EXPECT_EQ(node->m_parentID.empty(), isFirst) << name;
                EXPECT_EQ(node->m_childrenID.empty(), isLast) << name;
            }
        }
    }
}

static void ExpectNoLessMoney(const std::vector<RewardItem>& better, const std::vector<RewardItem>& worse,
                              const std::string& what) {
    for (eCurrency currency : {eCurrency::Cash, eCurrency::Gold}) {
        auto amount = [&](const std::vector<RewardItem>& prize) {
            int sum = 0;
            for (const RewardItem& item : prize) sum += item.IsMoney(currency) ? item.m_quantity : 0;
            return sum;
        };
        EXPECT_GE(amount(better), amount(worse)) << what;
    }
}

static double WorthOf(const std::vector<RewardItem>& prize) {
    double worth = 0;
    for (const RewardItem& item : prize) worth += WorthToPlayer(item);
    return worth;
}

// The player here already has all robots.
TEST_F(EventCalendar, EachPrizeIsWorthPlayingForAtEveryLevel) {
    struct Earner {
        int level;
        double cashPerMinute;
    };
    std::map<std::string, Json> events;
    for (int day = 0; day < 56; day += 2) {
        now = Monday + day * Day;
        for (const Json& league : Running()) events[league["name"].Text()] = league;
    }
    EXPECT_GT(events.size(), 50u);
    PlayerData player;
    for (int name = 0; name < Number(eCharacterNames::MAX); ++name)
        for (int stars = 0; stars < Number(eRarity::MAX); ++stars)
            if (CharMasterCollection::Instance().GetCharacterValid(eCharacterNames(name), eRarity(stars)))
                player.AddedCharactersToOwnedList(eCharacterNames(name), eRarity(stars), 1);
    for (const Earner& earner : {Earner{19, 1300}, Earner{39, 3000}, Earner{65, 3500}}) {
        player.m_XpLevels->m_CurrentXpLevel = earner.level;
        auto check = [&](const std::string& what, const std::vector<RewardItem>& prize, double minutes) {
            const double worth = WorthOf(prize);
            EXPECT_TRUE(prize.empty() || worth / earner.cashPerMinute >= 0.7 * minutes)  // tiny sums aren't added
                << what << ", level " << earner.level << ": " << worth;
        };
        for (auto& [name, league] : events) {
            const EventData event(*engine::FromJson<Ptr<QV_League>>(league));
            for (auto [board, last] : {std::pair(EventBoard::Progress, 10), std::pair(EventBoard::Ranked, 3)}) {
                const List<RwdData>& rewards = event.Role(board).rewards;
                for (auto& reward : rewards) check(name, reward->rewards, reward == rewards.back() ? last : 1);
            }
            for (auto& reward : event.Role(EventBoard::Fight).rewards)
                if (!reward->coop_id.empty()) check(name + " shared opponent", reward->rewards, 3);
            const List<RwdData>& places = event.rankRewards();
            for (std::size_t i = 1; i < places.size(); ++i)
                ExpectNoLessMoney(places[i - 1]->rewards, places[i]->rewards, name + " " + std::to_string(i));
            if (!event.missionData.starts_with("Event_")) continue;
            const Ptr<EpisodeData> map = ReadMapOf(event);
            for (int i = 0; map && i < map->GetValidDifficultyCount(); ++i) {
                check(name + " whole map", map->GetDifficulty(i).m_difficultyReward.m_ItemList, 3);
                check(name + " every place", map->GetDifficulty(i).m_completionReward.m_ItemList, 1);
                for (auto which : {&EpisodeDifficulty::m_difficultyReward, &EpisodeDifficulty::m_completionReward}) {
                    const auto& easier = (map->GetDifficulty(std::max(0, i - 1)).*which).m_ItemList;
                    const auto& harder = (map->GetDifficulty(i).*which).m_ItemList;
                    if (i == 0 || easier.empty()) continue;
                    const std::string what = fmt::format("{}, difficulty {}, level {}", name, i, earner.level);
                    EXPECT_GT(WorthOf(harder), WorthOf(easier)) << what;
                    ExpectNoLessMoney(harder, easier, what);
                }
            }
        }
    }
}

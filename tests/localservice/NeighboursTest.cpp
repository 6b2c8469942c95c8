// The service's bots, whose functions are called directly here, not over a connection.
#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <map>
#include <set>

#include "Test.h"
#include "alliance/AllianceMessage.h"
#include "alliance/events/EventSetData.h"
#include "core/CharacterTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanMerits.h"
#include "localservice/ClanPoints.h"
#include "localservice/Clans.h"
#include "localservice/FriendGifts.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/Names.h"
#include "localservice/PlayerLife.h"
#include "localservice/PlayerPages.h"
#include "online/clan/QV_Clan.h"
#include "player/ProfileSelectData.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharacterDetails.h"

using namespace localservice;

class Neighbours : public testing::Test {
protected:
    Neighbours() {
        state.now = [this] { return now; };
        state.events = EventPlans("");
        SeedAccounts(state), SeedClans(state);
    }
    void Call(const std::string& number, const char* name) {
        PlayerRecord record = state.Record(number);
        record.attribs.Set("first_name", name);
        state.Keep(number, record);
    }
    PlayerProfileData PageOf(const std::string& number) const {
        PlayerProfileData page;
        page.Load(state.Profile(number)["attribs"]["extras"].Text());
        return page;
    }
    // The season's leaderboard: points and names of the alliances, the best first.
    std::vector<std::pair<double, std::string>> SeasonBoard(std::int64_t time) {
        const Moment then(state, time);
        const Turn season = TurnsBetween(state, time, time, "ALLIANCE_SEASONS").at(0);
        std::vector<std::pair<double, std::string>> rows;
        for (const std::string& id : Clan::All(state))
            rows.emplace_back(AllianceScore(state, season, AllianceBoardOf(season), id), NameOf(id));
        std::ranges::sort(rows, std::greater());
        return rows;
    }
    std::string NameOf(const std::string& alliance) { return Clan::Find(state, alliance).record["name"].Text(); }
    std::int64_t now = 1'800'000'000;
    State state{""};
};

TEST_F(Neighbours, MembersOfAnAllianceHaveDifferentNames) {
    auto nearlyAlike = [&] {
        int count = 0;
        for (const std::string& id : Clan::All(state)) {
            std::set<std::string> names;
            const Clan clan = Clan::Find(state, id);
            for (auto& [number, member] : clan.Members().Members())
                count += !names.insert(CoreOf(DisplayNameOf(state, number))).second;
        }
        return count;
    };
    EXPECT_EQ(nearlyAlike(), 0);
    const auto members = Clan::Find(state, Clan::All(state)[0]).Members().Members();
    Call(members.at(1).first, "Spanner"), Call(members.at(2).first, "Spanner 9"),
        Call(members.at(3).first, "Spanner P.");
    EXPECT_GE(nearlyAlike(), 2) << "as in worlds of older versions";
    SeedClans(state);  // as the service does at its next start
    EXPECT_EQ(nearlyAlike(), 0);
}

TEST_F(Neighbours, AnAllianceIsDescribedWithEachFieldThatTheGameReads) {
    Clan clan = Clan::Find(state, Clan::All(state)[0]);
    clan.record.Set("image_url", "picture");  // the test needs a picture, which alliances of bots don't have
    const Json told = clan.Describe();
    for (std::string_view field : engine::fields::names<ClanDetails>)
        EXPECT_TRUE(field.starts_with("attributes.") || told.Has(field))
            << "Clan::Describe in Clans.cpp leaves out " << field;
}

// A bot that joins an alliance is shown in the members' list with its best robot.
TEST_F(Neighbours, EveryBotsProfileNamesABestRobot) {
    for (auto& [key, account] : state.store.Below("account/")) {
        ProfileSelectData shown;
        shown.Load((*account)["attribs"]["customData"].Text());
        EXPECT_GE(Number(shown.m_bestCharacter.ID), 0) << (*account)["attribs"]["username"].Text();
    }
}

TEST_F(Neighbours, ChatLinesAreNotRepeatedBeforeAllWereUsed) {
    const std::string alliance = Clan::All(state)[0];
    std::string ana = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    Clan::Find(state, alliance).TakeIn(ana, "member", ana);
    std::set<std::string> said;
    std::size_t lines = 0;
    for (int fight = 0; fight < 7; ++fight) {
        now += 3600;
        Clan::Find(state, alliance).Tell(ana, {eAllianceActivityCustomMessageState::FIGHT_END, "31", {}});
        now += 600;
        for (const ChatLine& line : NewTalk(state, EventRoom + alliance)) ++lines, said.insert(PlainText(line.text));
    }
    EXPECT_GE(lines, 5u) << "bots that have left say nothing";
    EXPECT_EQ(said.size(), lines);
}

TEST_F(Neighbours, AReturningMemberIsGreetedAsSuch) {
    auto size = [&](auto& id) { return Clan::Find(state, id).Members().Members().size(); };
    // The smallest alliance must still have room after some hours.
    const std::string alliance = std::ranges::min(Clan::All(state), {}, size);
    std::string ana = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    auto comes = [&] {
        Clan::Find(state, alliance).TakeIn(ana, "member", ana);
        now += 600;
        std::string said;
        for (const ChatLine& line : NewTalk(state, "#" + alliance)) said += PlainText(line.text);
        return said.find("back") != said.npos || said.find("again") != said.npos;
    };
    EXPECT_FALSE(comes());
    Clan::Find(state, alliance).Part(ana, ana, "left");
    now += 10 * 3600;
    NewTalk(state, "#" + alliance);
    EXPECT_TRUE(comes());
}

TEST_F(Neighbours, ABotWhoBecomesLeaderOpensNoEventSetsInThePast) {
    Clan alliance = Clan::Find(state, Clan::All(state)[0]);
    const std::string leader = alliance.Owner(),
                      ana = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    alliance.TakeIn(ana, "member", ana);
    alliance.HandOver(ana, "member", leader);
    auto siege = [&] {
        auto events = TurnsBetween(state, now, now, "ALLIANCE_EVENT");
        auto found = std::ranges::find_if(events, [&](const Turn& turn) {
            return turn.plan["type_id"].Text() == "31" && now - turn.start > 86400 && turn.end - now > 86400;
        });
        return found == events.end() ? Turn() : *found;
    };
    while (!siege().plan) now += 3600;
    auto sets = [&] {
        PlayEvents(state, alliance.id);
        int count = 0;
        for (auto& [key, report] : state.store.Below("clanfeed/" + alliance.id + "/"))
            count += (*report)["type"].Text() == "CLAN_EVENT_START" &&
                     (*report)["extra"]["tag"].Text() == siege().Id() && (*report)["time"].Long() <= now;
        return count;
    };
    EXPECT_EQ(sets(), 0) << "the new leader hasn't opened any";
    Clan::Find(state, alliance.id).HandOver(leader, "member", ana);
    EXPECT_EQ(sets(), 0);
    now += 3600;
    EXPECT_EQ(sets(), 1);
}

// The service must read the same files as the games, also those that the developers have changed.
TEST_F(Neighbours, EventSetsUseTheMapAndDurationThatTheDevelopersOffer) {
    const std::string offered = state.offered = TestFolder() + "/offered";
    ASSERT_TRUE(Files::WriteWhole(offered + "/12_ProgressionData/PveEpisodes/AllianceEvent_New.txt",
                                  GameFile(state, "12_ProgressionData/PveEpisodes/AllianceEvent_Siege").Print()));
    ASSERT_TRUE(Files::WriteWhole(offered + "/GameBalancing/_GameVariables.txt",
                                  R"({"m_AllianceBGConstants": {"EventSetDurationInMinutes": 90}})"));
    std::string plans = engine::Replace(state.events.Print(), "AllianceEvent_Siege", "AllianceEvent_New");
    state.events = *Json::Parse(engine::Replace(plans, "setMinutes", "unknown"));
    const std::string alliance = Clan::All(state)[0];
    Turn siege;
    for (; !siege.plan; now += 3600)
        for (const Turn& turn : TurnsBetween(state, now, now, "ALLIANCE_EVENT"))
            if (turn.plan["type_id"].Text() == "31" && now - turn.start > 86400 && turn.end - now > 86400) siege = turn;
    PlayEvents(state, alliance);
    const std::string shared =
        state.store.Get("clandata/" + alliance + "/" + EventSets::Key(siege.Id()))["value"].Text();
    const EventSets sets = engine::FromJson<EventSets>(shared).Or({});
    ASSERT_FALSE(sets.sets.empty());
    EXPECT_EQ(sets.sets[0].m_EndTimeStamp - sets.sets[0].m_StartTimeStamp, 90 * 60);
}

// The service works out later what has happened while nobody was online. Bots must not act for an alliance before they
// have joined it, or after they have left it.
TEST_F(Neighbours, OnlyMembersActForAnAlliance) {
    std::string founder = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    Clan::Found(state, founder, Json::Object({{"max_member_count", 30}}));
    for (int visit = 0; visit < 14; ++visit, now += 8 * 3600)
        for (const std::string& id : Clan::All(state)) PlayEvents(state, id);
    std::map<std::string, int> gifts;
    std::size_t joined = 0;
    for (const std::string& id : Clan::All(state)) {
        std::vector<Json> news;
        for (auto& [key, report] : state.store.Below("clanfeed/" + id + "/")) news.push_back(*report);
        std::ranges::stable_sort(news, {}, [](const Json& report) { return report["time"].Long(); });
        std::map<std::string, bool> isIn;
        for (const Json& report : news) {
            const std::string who = report["creator"].Text(), type = report["type"].Text();
            const bool isNew = type == "CLAN_JOINED";
            joined += isNew, gifts[who] += type == "GIFT_RECEIVED";
            EXPECT_TRUE(!isIn.contains(who) || isIn[who] != isNew)
                << DisplayNameOf(state, who) << " isn't a member at that time: " << type;
            isIn[who] = type != "CLAN_LEFT";
            const Json& asker = report["extra"]["request"]["sender"]["attribs"]["username"];
            const std::string got = type == "GIFT_RECEIVED" ? state.FindAccount("username", asker.Text()) : who;
            EXPECT_TRUE(!isIn.contains(got) || isIn[got] || got == who)
                << DisplayNameOf(state, got) << " received a gift after leaving";
        }
    }
    EXPECT_GT(joined, 40u);
    for (auto& [who, given] : gifts) {
        const std::string alliance = AllianceOf(state, who);
        if (alliance.empty()) continue;
        Json profile = state.Profile(who);
        ClanMerits(state, alliance).Tell(who, profile);
        PlayerProfileData page;
        page.Load(profile["attribs"]["extras"].Text());
        EXPECT_GE(page.allianceGiftsGiven, given) << DisplayNameOf(state, who) << " has given more than the page says";
    }
}

TEST_F(Neighbours, BotsOnlyChallengePlayersAfterBecomingFriends) {
    std::string ana = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    PlayerRecord record = state.Record(ana);
    record.profile_scores.Set("level", 20);
    state.Keep(ana, record);
    std::vector<std::string> others = Bots(state);
    others.resize(15);
    for (const std::string& number : state.Accounts())
        if (state.LevelOf(number) < VersusOpens) others.push_back(number);
    ASSERT_GT(others.size(), 18u) << "some must be beginners, who can't be challenged";
    int turned = 0;
    for (std::size_t day = 0; day < 3 * others.size(); ++day) {
        now += 86400;
        const std::string& other = others[day % others.size()];
        const Moment evening(state, now / 86400 * 86400 + 22 * 3600);
        MakeFriends(state, ana, other);
        SimulateFriends(state, ana);
        for (auto& [key, challenge] : state.store.Below("challenge/")) {
            ++turned;
            EXPECT_GE(state.LevelOf((*challenge)["from"].Text()), VersusOpens) << DisplayNameOf(state, other);
            EXPECT_GE((*challenge)["time"].Long(), FriendsSince(state, ana, (*challenge)["from"].Text()));
        }
        PartFriends(state, ana, other);
    }
    EXPECT_GT(turned, 3);
}

// An exception here would stop all notices for the player.
TEST_F(Neighbours, ABotWithSeveralFriendsCanAskAllOfThemForItems) {
    const std::string common = Bots(state)[0];
    std::vector<std::string> players;
    for (const char* name : {"ana", "ben", "cem", "dan"}) {
        players.push_back(state.NewAccount(name, Json::Object({{"username", name}}), false));
        MakeFriends(state, common, players.back());
    }
    int gifts = 0;
    for (int visit = 0; visit < 60 * 8; ++visit, now += 3 * 3600)
        for (const std::string& player : players) {
            EXPECT_NO_THROW(SimulateFriends(state, player)) << DisplayNameOf(state, player) << ", visit " << visit;
            for (const Wish& wish : WishesFrom(state, common)) gifts += AnswerWish(state, wish.id, player, true);
        }
    EXPECT_GT(gifts, 30);
}

TEST_F(Neighbours, AFightDoesNotChangeABotsRobots) {
    for (const std::string& number : state.Accounts()) {
        const PlayerProfileData before = PageOf(number);
        std::vector<Ptr<CharacterDetails>> team;
        for (auto& robot : before.GetTopCharacters(before.totalNumberOfHeroes))
            if (robot) team.push_back(robot->m_character);
        Reveal(state, number, PlayerProfileData::Pack(team), true);
        EXPECT_EQ(PageOf(number).totalNumberOfHeroes, before.totalNumberOfHeroes) << DisplayNameOf(state, number);
        EXPECT_EQ(PageOf(number).totalBaseHeroRating, before.totalBaseHeroRating) << DisplayNameOf(state, number);
    }
}

// Older versions of the service accepted any record. Too many of them hide the others from games.
TEST_F(Neighbours, ARestartRemovesSharedRecordsThatGamesDoNotWrite) {
    const std::string id = Clan::All(state).at(0);
    Clan clan = Clan::Find(state, id);
    for (const char* key : {"!00", "BoostItems", "312973:1:0:@0:@eve", "|<WAR>|-Data"}) clan.Share(key, "[]");
    SeedClans(state);
    std::vector<std::string> left;
    for (auto& [path, record] : state.store.Below("clandata/" + id + "/")) left.push_back(path.substr(10 + id.size()));
    EXPECT_EQ(left, (std::vector<std::string>{"BoostItems", "|<WAR>|-Data"}));
}

TEST_F(Neighbours, ABotGetsANameEvenIfCheatsHaveTakenAllNames) {
    Random chance(1);
    EXPECT_NE(NewName(chance, [](auto&) { return true; }), "");
    const std::string name = NewName(chance, [](auto& one) { return one.size() < 12 || !std::isdigit(one.back()); });
    EXPECT_TRUE(std::isdigit(name.back())) << name;
}

TEST_F(Neighbours, BotsRobotsGrowWithTheirLevelAndMatchTheirNews) {
    auto mostAt = [](int level) { return level < 8 ? 750 : level < 12 ? 1600 : level < 16 ? 2700 : 5000; };
    std::map<std::string, PlayerProfileData> before;
    // As if a player of a higher level had met this bot with a strong robot.
    const std::string met = state.FindAccount("username", "Bot_00");
    Reveal(state, met, "Tavro|STAR_4|1500|2|0|0", true);
    SeedClans(state);
    int risen = 0, robots = 0;
    for (int day = 0; day < 24; ++day, now += 86400) {
        SimulateLoners(state);
        for (const std::string& id : Clan::All(state)) CatchUp(state, id);
        if (day % 4) continue;
        if (day % 8) SeedClans(state);  // as at a restart of the service
        for (const std::string& number : state.Accounts()) {
            const PlayerProfileData page = PageOf(number), last = std::exchange(before[number], page);
            const std::string who = fmt::format("{} on day {}", DisplayNameOf(state, number), day);
            EXPECT_LT(page.GetTopCharacters(1)[0]->CharacterRating(), mostAt(page.playerLevel)) << who;
            EXPECT_GE(page.totalVersusFightsWon, last.totalVersusFightsWon) << who;
            EXPECT_GE(page.totalExtendedStoryFightsCompleted, last.totalExtendedStoryFightsCompleted) << who;
            risen += day > 0 && page.playerLevel > last.playerLevel;
            const Json news = ActivitiesOf(state, {number}, 0, 20, "app");
            for (const Json& deed : news["activities"].Items()) {
                const Json& told = deed["extra_data"];
                if (!told.Has("robot")) continue;
                const SquadInfo robot(ParseEnum(told["robot"].Text(), eCharacterNames::None),
                                      ParseEnum(told["rarity"].Text(), eRarity::NONE));
                EXPECT_GE(RankOf(state.Record(number), robot), std::max(1, ParseInt(told["rank"].Text())))
                    << who << " " << told.Print();
                ++robots;
            }
        }
    }
    EXPECT_GT(risen, 100);
    EXPECT_GT(robots, 1000);
}

TEST_F(Neighbours, BotsAcceptFriendsButNotIfThePlayersListIsFull) {
    auto join = [this](const std::string& name) {
        return state.NewAccount(name, Json::Object({{"username", name}}), false);
    };
    const std::string ana = join("ana"), ben = join("ben"), popular = state.FindAccount("username", "Bot_00");
    for (int i = 0; i < 200; ++i) {
        const std::string other = join(fmt::format("player{}", i));
        MakeFriends(state, other, popular), MakeFriends(state, other, ben);
    }
    for (const std::string& number : {ana, ben}) AskToBeFriends(state, number, popular);
    now += 900;
    for (const std::string& number : {ana, ben})
        EXPECT_NO_THROW(SimulateFriends(state, number)) << "the player would get no notices";
    EXPECT_TRUE(AreFriends(state, ana, popular));
    EXPECT_FALSE(AreFriends(state, ben, popular));
}

TEST_F(Neighbours, BotFriendsKeepUpWithThePlayer) {
    for (const float aDay : {100.f, 0.f}) {
        const std::string name = fmt::format("ana{}", aDay);
        const std::string ana = state.NewAccount(name, Json::Object({{"username", name}}), false);
        std::vector<std::string> friends;
        for (const std::string& number : state.Accounts())
            if (state.IsBot(number) && state.LevelOf(number) == 5 && friends.size() < 5)
                MakeFriends(state, ana, friends.emplace_back(number));
        float best = 340;
        for (int day = 0; day < 21; ++day, best += aDay, now += 86400) {
            PlayerRecord record = state.Record(ana);
            const std::string page = fmt::format("1`5`1`0`0`0`0`0`Zada|STAR_3|{}|0|0|0|0`0`", best);
            record.attribs = Json::Object({{"username", name}, {"extras", page}});
            state.Keep(ana, record);
            SimulateFriends(state, ana), SimulateLoners(state);
            SeedClans(state);  // as at a restart of the service
        }
        for (const std::string& number : friends) {
            const float his = PageOf(number).GetTopCharacters(1)[0]->CharacterRating();
            EXPECT_GT(his, 0.6f * best) << DisplayNameOf(state, number) << ", " << aDay << " a day";
            EXPECT_LT(his, 1.6f * best) << DisplayNameOf(state, number) << ", " << aDay << " a day";
        }
    }
}

TEST_F(Neighbours, ABotsProgressIsReportedInOrder) {
    const std::string who = state.FindAccount("username", "Bot_00");
    Random chance = ChanceOf("rise");
    ASSERT_TRUE(Achieve(state, {who}, now - 3600, chance));  // as when the service simulates the bot for a friend
    EXPECT_FALSE(Achieve(state, {who}, now - 7200, chance)) << "simulated for the alliance, up to an earlier time";
    EXPECT_TRUE(Achieve(state, {who}, now, chance));
}

TEST_F(Neighbours, WinsOfPastDaysAreRememberedNotWorkedOutAgain) {
    now += 365 * 86400;
    auto workOfTelling = [&] {  // measures processor time, so that a busy machine doesn't matter
        const std::clock_t begin = std::clock();
        std::int64_t wins = 0;
        for (const std::string& number : state.Accounts()) wins += VersusWinsOfBot(state, number);
        EXPECT_GT(wins, 1000);
        return std::clock() - begin;
    };
    const std::clock_t first = workOfTelling();
    EXPECT_LT(workOfTelling(), first / 5);
}

TEST_F(Neighbours, ABotKeepsItsMeritsWhenItLeavesAnAlliance) {
    const std::vector<std::string> all = Clan::All(state);
    const auto members = Clan::Find(state, all[0]).Members().Members();
    const std::string who = members.back().first;
    auto page = [&] {
        Json profile = state.Profile(who);
        const std::string alliance = AllianceOf(state, who);
        if (alliance.empty()) ClanMerits::TellWithoutAlliance(state, who, profile);
        else ClanMerits(state, alliance).Tell(who, profile);
        PlayerProfileData told;
        told.Load(profile["attribs"]["extras"].Text());
        return std::tuple(told.allianceGiftsGiven, told.allianceNormalEventsComplete, told.allianceLoyaltyEarned);
    };
    const auto first = page();
    EXPECT_GT(std::get<2>(first), 0);
    Clan::Find(state, all[0]).Part(who, who, "left");
    EXPECT_EQ(page(), first);
    for (std::size_t next : {1u, 0u}) {  // the bot joins another alliance, and then its old one again
        Clan::Find(state, all[next]).TakeIn(who, "member", who);
        EXPECT_EQ(page(), first);
        Clan::Find(state, all[next]).Part(who, who, "left");
    }
}

TEST_F(Neighbours, ABotWithAnOpenJoinRequestJoinsNoOtherAlliance) {
    const std::vector<std::string> all = Clan::All(state);
    std::vector<std::string> asking;
    for (const std::string& number : state.Accounts())
        if (AllianceOf(state, number).empty()) asking.push_back(number), AskToJoin(state, all[0], number);
    auto joined = [&](int days) {
        now += days * 86400;
        for (const std::string& id : all) CatchUp(state, id);
        return std::ranges::count_if(asking, [&](auto& number) { return !AllianceOf(state, number).empty(); });
    };
    EXPECT_EQ(joined(2), 0);
    EXPECT_GT(joined(4), 0) << "requests must be answered in the end";
}

TEST_F(Neighbours, AlliancesNamedInMessagesAsNeighboursAreNextInTheRanking) {
    constexpr std::int64_t Pause = 3600;
    std::vector<std::string> alliances = Clan::All(state);
    std::erase_if(alliances, [&](auto& id) { return Clan::Find(state, id).IsFull(); });
    alliances.resize(8);
    for (const std::string& id : alliances) {
        const std::string reader = state.NewAccount(id, Json::Object({{"username", id}}), false);
        Clan::Find(state, id).TakeIn(reader, "member", reader);
    }
    int told = 0;
    std::map<std::string, std::string> last;
    for (int look = 0; look < 480; ++look) {
        now += Pause;
        for (const std::string& id : alliances) {
            CatchUp(state, id);
            for (auto& [key, report] : state.store.Below("clanfeed/" + id + "/")) {
                const std::string text = (*report)["extra"]["customData"].Text();
                const std::int64_t time = (*report)["time"].Long();
                if ((*report)["type"].Text() != "CLAN_MSG" || time <= now - Pause) continue;
                EXPECT_EQ(text.find('{'), text.npos) << text;
                EXPECT_NE(std::exchange(last[id], text), text) << "the same message twice in a row";
                const bool isAbove = text.find(" one place above us") != text.npos;
                if (!isAbove && text.find(" right behind us") == text.npos) continue;
                const auto board = SeasonBoard(time);
                auto own = std::ranges::find(board, NameOf(id), [](auto& row) { return row.second; });
                auto named = std::ranges::find_if(board, [&](auto& row) { return text.find(row.second) != text.npos; });
                ASSERT_NE(named, board.end()) << text;
                auto [first, last] = std::minmax(own, named);
                EXPECT_EQ(named < own, isAbove) << text;
                for (auto between = first + 1; between < last; ++between)
                    EXPECT_TRUE(between->first == first->first || between->first == last->first)
                        << text << " " << between->second << " stands between them";
                ++told;
            }
        }
    }
    EXPECT_GT(told, 10);
}

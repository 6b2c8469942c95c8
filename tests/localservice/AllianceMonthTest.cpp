// Tests several weeks in small and large alliances, as a member sees them.
#include <algorithm>
#include <map>
#include <set>

#include "alliance/AllianceMessage.h"
#include "alliance/war/WarRecords.h"
#include "core/CharacterTypes.h"
#include "engine/base/Json.h"
#include "online/Asked.h"
#include "online/BackendFixture.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanStoreCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/ActivityCalls.h"
#include "online/records/ProfileCalls.h"
#include "player/ProfileSelectData.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharacterDetails.h"

class AllianceMonth : public BackendFixture {
protected:
    static constexpr std::int64_t Day = 86400;

    struct Alliance {
        std::string name, id;
        UserId member;
        Amounts wallet;
        std::set<std::string> begun;  // events whose beginning was reported
        int duels = 0;                // number of reported duels
        int won = 0;  // number of reports on this day about beaten opponents, and about finished wars and sets of maps
    };

    Alliance Enter(const std::string& name) {
        Alliance one{name, "", NewUser("of_" + name.substr(0, name.find(' ')))};
        auto found = Asked(SearchClans::Where({{"name", "=" + name}}));
        if (!found || found->clans.empty()) return ADD_FAILURE() << name, one;
        one.id = found->clans[0]->id;
        auto joined = Asked(JoinClan{{one.id, one.member}});
        for (int days = 0; !joined && joined.Error().err_str == "E_GROUP_MEMBERSHIP_FULL" && days < 60; ++days) {
            now += Day;  // waits for a day, because some member will leave
            joined = Asked(JoinClan{{one.id, one.member}});
        }
        EXPECT_TRUE(joined) << joined.Error().Message();
        one.wallet = Asked(GetClanWallet{one.id})->currencies;
        return one;
    }
    // Collects the ids of the alliances' running events, and returns how many of them have rewards.
    int Prizes(std::set<std::string>& events) {
        std::optional<Json> reply;
        Http::Send(HttpRequest::PostJson(service->Address() + "/qvgamesapi/fetchRunningLeague2.0", "{}"),
                   {this, [&](const HttpReply& http) { reply = Json::Parse(http.body).Or({}); }});
        EXPECT_TRUE(RunUntil([&] { return reply.has_value(); }, 10));
        int paying = 0;
        for (const Json& league : (*reply)["leagues"].Items()) {
            bool isShared = false, pays = false;
            for (const Json& block : league["config"].Items()) {
                isShared |= block["config_data"][0]["mode"].Text().starts_with("ALLIANCE_");
                pays |= block["config_type"].Text() == "rewards" && block["config_data"].Size();
            }
            if (isShared) events.insert(league["league_id"].Text());
            paying += isShared && pays;
        }
        return paying;
    }
    void Hear(Alliance& one) {
        using enum eAllianceActivityCustomMessageState;
        // Reading the data makes the service simulate the members' fights.
        auto shared = Asked(GetClanSavedData{one.id, one.member});
        auto news = Asked(GetClanActivities{one.id, now - Day, 0, 500});
        ASSERT_TRUE(shared && news);
        for (auto& activity : *news) {
            if (activity->creationTimeStamp <= now - Day) continue;
            AllianceMessage told = AllianceMessage::Read(activity->tag, activity->message);
            if (told.state == NORMAL_EVENT_START || told.state == SEASON_EVENT_START || told.state == WAR_RIVAL)
                one.begun.insert(told.league);
            one.duels += told.state == DUEL_OVER && told.fields.size() == 3;
            one.won += told.state == FIGHT_END || told.state == TARGET_BEATEN || told.state == WAR_OVER ||
                       activity->activityType == ActivityType::CLAN_EVENT_END;
        }
    }
    // Checks that the treasury has changed by the sum of its bookings since the day before.
    void Audit(Alliance& one) {
        auto wallet = Asked(GetClanWallet{one.id});
        ASSERT_TRUE(wallet);
        for (const OBBooking& booking : wallet->bookings)
            if (booking.time > now - Day)
                for (auto& [currency, amount] : booking.currencies) one.wallet[currency] += amount;
        for (auto& [currency, amount] : wallet->currencies) {
            EXPECT_GE(amount, 0) << one.name << currency;
            EXPECT_NEAR(amount, one.wallet[currency], 1) << one.name << " " << currency;
        }
        one.wallet = wallet->currencies;
    }
};

TEST_F(AllianceMonth, EveryAllianceWinsSomethingEachDayAndItsBookingsAddUp) {
    std::vector<Alliance> alliances;
    for (const char* name : {"Sparks & Sons", "Nachtschicht", "Moonlight Foundry"}) alliances.push_back(Enter(name));
    ASSERT_FALSE(HasFailure());
    // Reads the treasuries again, because days may have passed until the last alliance had room.
    for (Alliance& one : alliances) one.wallet = Asked(GetClanWallet{one.id})->currencies;
    std::set<std::string> before, begun, last;
    Prizes(before);
    for (int day = 0; day < 28; ++day) {
        SCOPED_TRACE(day);
        now += Day;
        // `begun` leaves out the events of the final day, because they may not be in the alliances' news yet, such as a
        // war without a rival.
        begun.merge(last), last.clear();
        EXPECT_GT(Prizes(last), 0);
        auto isSeason = [](auto& league) { return league.starts_with("20"); };
        bool rests = std::ranges::none_of(last, isSeason);  // true on the day between two seasons
        for (Alliance& one : alliances) {
            Hear(one), Audit(one);
            bool hasWon = std::exchange(one.won, 0) > 0;
            EXPECT_TRUE(hasWon || rests) << one.name << " nothing was won on this day";
        }
    }
    for (Alliance& one : alliances) {
        for (const std::string& event : begun)
            EXPECT_TRUE(before.contains(event) || one.begun.contains(event)) << one.name << " " << event;
        EXPECT_GE(one.duels, 3) << one.name;
        auto shared = Asked(GetClanSavedData{one.id, one.member, {PastDuelsKey}});
        ASSERT_TRUE(shared && !shared->empty());
        auto past = engine::FromJson<std::vector<PastWar>>(shared->front().value).Or({});
        EXPECT_EQ(int(past.size()), one.duels) << one.name;
        for (const PastWar& duel : past) {
            int points = 0;
            for (auto& [member, won] : duel.Members) points += won;
            EXPECT_FALSE(duel.RivalTag.empty());
            EXPECT_GT(points, 0);
            EXPECT_LE(points, duel.Points) << one.name << " against " << duel.RivalName
                                           << "the members' points must include those of former members";
        }
        std::int64_t stored = 0;
        for (const QV_Item& item : *Asked(GetClanStore{{one.id, one.member}})) stored += item.quantity;
        EXPECT_GT(stored, 0) << one.name << " has an empty store room";
    }
}

TEST_F(AllianceMonth, TheResultOfADuelIsKeptIfNobodyWasOnlineAtItsEnd) {
    Alliance one = Enter("Nachtschicht");
    auto past = [&] {
        auto shared = Asked(GetClanSavedData{one.id, one.member, {PastDuelsKey}});
        return shared && !shared->empty() ? engine::FromJson<std::vector<PastWar>>(shared->front().value).Or({})
                                          : std::vector<PastWar>();
    };
    for (int day = 0; day < 28 && past().empty(); ++day) now += Day;
    ASSERT_EQ(past().size(), 1u);
    const std::int64_t first = past()[0].Time;
    while (now < first + 9 * Day / 2) now += Day / 4, past();  // until the alliance has a rival in the next duel
    now += 12 * Day;
    ASSERT_GE(past().size(), 2u);
    EXPECT_LT(past()[0].Time, now - 2 * Day);
}

TEST_F(AllianceMonth, NewsAboutRobotsAgreesWithTheMembersPages) {
    using enum eAllianceActivityCustomMessageState;
    Alliance one = Enter("Moonlight Foundry");
    std::map<std::string, int> ranks;  // the rank in the latest news, by member and robot
    for (int day = 0; day < 14; ++day) {
        now += Day;
        StartService();  // restarts the service, because bots must keep their progress
        Point(service->BackendUrl());
        auto answer = Asked(GetClanActivities{one.id, now - Day, 0, 500});
        ASSERT_TRUE(answer);
        auto news = *answer;
        std::ranges::stable_sort(news, {}, [](auto& activity) { return activity->creationTimeStamp; });
        for (auto& activity : news) {
            AllianceMessage told = AllianceMessage::Read(activity->tag, activity->message);
            if (told.state != RANK_UP || activity->creationTimeStamp <= now - Day) continue;
            int& rank = ranks[fmt::format("{} {} {}", activity->user->userName, told.fields[0], told.fields[1])];
            int now = ParseInt(told.fields[2]);
            EXPECT_GT(now, rank) << "a robot's rank must not fall";
            rank = now;
        }
    }
    EXPECT_GT(ranks.size(), 5u);
    auto members = Asked(GetClanMembers{one.id});
    ASSERT_TRUE(members);
    std::size_t seen = 0;
    for (auto& member : *members) {
        PlayerProfileData page;
        page.Load(member->extras);
        ProfileSelectData glance;
        glance.Load(member->customData);
        auto first = page.FirstRobot();
        if (!first) continue;  // the player who reads the pages has no robots
        EXPECT_EQ(glance.m_bestCharacter, first->m_character->Info())
            << member->userName << " the list and the page show different robots";
        for (auto& robot : page.GetTopCharacters(page.totalNumberOfHeroes)) {
            if (!robot) continue;
            SquadInfo is = robot->m_character->Info();
            auto told = ranks.find(fmt::format("{} {} {}", member->userName, Number(is.ID), Number(is.Rarity)));
            if (told == ranks.end()) continue;
            EXPECT_GE(robot->m_character->m_currentRank + 1, told->second) << told->first;
            ++seen;
        }
    }
    EXPECT_GT(seen, 3u);
}

TEST_F(AllianceMonth, NewsAboutAPlayerAgreesWithHisPage) {
    constexpr std::int64_t Pause = Day / 2;
    Alliance one = Enter("Moonlight Foundry");
    std::vector<std::string> players;
    const auto members = *Asked(GetClanMembers{one.id});
    for (auto& member : members) players.push_back(member->userName);
    for (int i = 0; i < 16; ++i) players.push_back(fmt::format("Bot_{:02}", i));  // most of them are in no alliance
    std::map<std::string, int> ranks;  // ranks on the players' pages, by player and robot; the lowest is 1
    std::set<std::string> told;
    auto nameOf = [](const std::string& player, const SquadInfo& robot) {
        return fmt::format("{} {} {}", player, Number(robot.ID), Number(robot.Rarity));
    };
    for (int look = 0; look < 20; ++look, now += Pause) {
        Mail(one.member);
        auto news = Asked(GetClanActivities{one.id, now - Pause, 0, 500});
        const std::map<std::string, int> before = ranks;
        for (const std::string& player : players) {
            PlayerProfileData page;
            page.Load((*Asked(GetProfile::Of(player)))->extras);
            for (auto& robot : page.GetTopCharacters(page.totalNumberOfHeroes))
                if (robot) ranks[nameOf(player, robot->m_character->Info())] = robot->m_character->m_currentRank + 1;
            const auto deeds = Asked(GetActivityOutbox{{{"username", player}}})->activities;
            for (auto& deed : deeds) {
                if (look == 0 || deed->creationTimeStamp <= now - Pause || !deed->data.contains("robot")) continue;
                std::string robot = nameOf(player, {ParseEnum(deed->data.at("robot"), eCharacterNames::None),
                                                    ParseEnum(deed->data.at("rarity"), eRarity::NONE)});
                int rank = deed->data.contains("rank") ? ParseInt(deed->data.at("rank")) : 1;
                EXPECT_LT(before.contains(robot) ? before.at(robot) : 0, rank) << robot << " had this rank before";
                EXPECT_LE(rank, ranks[robot]) << robot;
                told.insert(fmt::format("{} {}", robot, deed->creationTimeStamp));
            }
        }
        for (auto& activity : *news) {
            AllianceMessage message = AllianceMessage::Read(activity->tag, activity->message);
            using enum eAllianceActivityCustomMessageState;
            bool isOfRobot = message.state == RANK_UP || message.state == HEADLINER_LOOTCASE_DROP;
            if (look == 0 || !isOfRobot || !std::ranges::count(players, activity->user->userName)) continue;
            EXPECT_TRUE(told.contains(fmt::format("{} {} {} {}", activity->user->userName, message.fields[0],
                                                  message.fields[1], activity->creationTimeStamp)))
                << "the news isn't on the player's own page";
        }
    }
    EXPECT_TRUE(std::ranges::any_of(told, [](auto& deed) { return deed.starts_with("Bot_"); }));
    EXPECT_GT(told.size(), 20u);
}

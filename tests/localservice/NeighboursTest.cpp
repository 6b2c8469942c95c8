// The service's own players among themselves, without a wire in between.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "alliance/AllianceMessage.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanMerits.h"
#include "localservice/ClanWars.h"
#include "localservice/Clans.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/Names.h"
#include "save/PlayerProfileData.h"

using namespace localservice;

class Neighbours : public testing::Test {
protected:
    Neighbours() {
        state.now = [this] { return now; };
        state.events = EventPlans("");
        SeedAccounts(state), SeedClans(state);
    }
    void Call(const std::string& number, const char* name) {
        Json record = state.Record(number), attributes = record["attribs"];
        attributes.Set("first_name", name), record.Set("attribs", attributes);
        state.Keep(number, record);
    }
    std::int64_t now = 1'800'000'000;
    State state{""};
};

TEST_F(Neighbours, MembersOfAnAllianceHaveNamesThatNobodyMixesUp) {
    auto nearlyAlike = [&] {
        int count = 0;
        for (const std::string& id : Clan::All(state)) {
            std::set<std::string> names;
            const Clan clan = Clan::Find(state, id);
            for (auto& [number, member] : clan.Members().Members())
                count += !names.insert(CoreOf(Called(state, number))).second;
        }
        return count;
    };
    EXPECT_EQ(nearlyAlike(), 0);
    const auto members = Clan::Find(state, Clan::All(state)[0]).Members().Members();
    Call(members.at(1).first, "Spanner"), Call(members.at(2).first, "Spanner 9"),
        Call(members.at(3).first, "Spanner P.");
    EXPECT_GE(nearlyAlike(), 2) << "as in older worlds";
    SeedClans(state);  // at the next start
    EXPECT_EQ(nearlyAlike(), 0);
}

TEST_F(Neighbours, NoSentenceComesAgainBeforeAllOthers) {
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
    EXPECT_GE(lines, 5u) << "who has left meanwhile says nothing";
    EXPECT_EQ(said.size(), lines);
}

TEST_F(Neighbours, WhoComesBackIsNoNewFace) {
    auto size = [&](auto& id) { return Clan::Find(state, id).Members().Members().size(); };
    const std::string alliance = std::ranges::min(Clan::All(state), {}, size);  // it has room after hours, too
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

// The service works out later what has happened while nobody looked.
TEST_F(Neighbours, WhoDoesSomethingForAnAllianceIsInIt) {
    std::string founder = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    Clan::Found(state, founder, Json::Object({{"max_member_count", 30}}));
    for (int visit = 0; visit < 14; ++visit, now += 8 * 3600)
        for (const std::string& id : Clan::All(state)) PlayEvents(state, id), LiveWars(state, id);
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
            EXPECT_TRUE(!isIn.contains(who) || isIn[who] != isNew) << Called(state, who) << " isn't there: " << type;
            isIn[who] = type != "CLAN_LEFT";
            const Json& asker = report["extra"]["request"]["sender"]["attribs"]["username"];
            const std::string got = type == "GIFT_RECEIVED" ? state.FindAccount("username", asker.Text()) : who;
            EXPECT_TRUE(!isIn.contains(got) || isIn[got] || got == who) << Called(state, got) << " has left and got";
        }
    }
    EXPECT_GT(joined, 40u);
    for (auto& [who, given] : gifts) {
        const std::string alliance = AllianceOf(state, who);
        if (alliance.empty()) continue;
        Json profile = state.Profile(who);
        ClanMerits(state, Clan::Find(state, alliance)).Tell(who, profile);
        PlayerProfileData page;
        page.Load(profile["attribs"]["extras"].Text());
        EXPECT_GE(page.allianceGiftsGiven, given) << Called(state, who) << " has given more than his page says";
    }
}

TEST_F(Neighbours, AFriendTurnsToAPlayerOnceTheyAreFriends) {
    std::string ana = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    Json record = state.Record(ana);
    record.Set("profile_scores", Json::Object({{"level", 20}}));
    state.Keep(ana, record);
    const std::vector<std::string> others = Bots(state);
    int turned = 0;
    for (std::size_t day = 0; day < 20; ++day) {
        now += 86400;
        const Moment evening(state, now / 86400 * 86400 + 22 * 3600);
        MakeFriends(state, ana, others[day]);
        KeepCompany(state, ana);
        for (auto& [key, challenge] : state.store.Below("challenge/")) {
            ++turned;
            EXPECT_GE((*challenge)["time"].Long(), FriendsSince(state, ana, (*challenge)["from"].Text()));
        }
        PartFriends(state, ana, others[day]);
    }
    EXPECT_GT(turned, 3);
}

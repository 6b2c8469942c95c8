// What cheats could try at a service that several players share.
#include <ctime>
#include <tuple>

#include "alliance/economy/AllianceBoostItem.h"
#include "alliance/events/EventSetData.h"
#include "alliance/war/WarRecords.h"
#include "core/BoostTypes.h"
#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "engine/net/Tcp.h"
#include "localservice/ServiceRoutes.h"
#include "online/BackendFixture.h"
#include "online/backend/ChatConnectionInfo.h"
#include "online/backend/TimerCalls.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/clan/QV_ClanPerformanceRewards.h"
#include "online/records/ActivityCalls.h"
#include "online/records/BoardCalls.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/SavedDataCalls.h"
#include "online/records/ScoreCalls.h"
#include "online/records/SearchCalls.h"
#include "online/records/SocialCalls.h"
#include "online/records/WalletCalls.h"
#include "platform/manager/PlayerKey.h"
#include "platform/util/CryptoUtil.h"
#include "player/COwnedCharacter.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

class ForgedCalls : public BackendFixture {
protected:
    void SetUp() override {
        BackendFixture::SetUp();
        Http::Close();
        service = std::make_unique<LocalService>(
            LocalService::Options{.gameName = "GAME", .isShared = true, .clock = [this] { return now; }});
        Point(service->BackendUrl());
        ana = At("ana"), eve = At("eve");
    }
    ~ForgedCalls() override { PlayerKey::SetForTests(""); }
    static UserId At(const std::string& name) {  // creates a player with his own machine, which makes the next calls
        PlayerKey::SetForTests(name);
        return NewUser(name);
    }
    template <class Call>
    static std::string Word(const Call& call) {
        return Asked(call).Error().err_str;
    }
    // Sends a score for the leaderboard of the most wins, and returns the status in the service's answer.
    std::string TellWins(const std::string& body) {
        HttpRequest score = HttpRequest::PostJson(service->Address() + "/leaderboard/submitScoreQV", body);
        PlayerKey::AddTo(score, {service->Address()});
        return Json::Parse(Http::SendAndWait(score).Text()).Or({})["status"].Text();
    }
    // Returns the id of an event with this word in its plan. Lets days pass until one runs.
    std::string IdOf(const char* word) {
        for (int days = 0; days < 30; ++days, now += 86400) {
            const std::string running =
                Http::SendAndWait(HttpRequest::PostJson(service->Address() + "/qvgamesapi/fetchRunningLeague2.0", "{}"))
                    .Text();
            const Json told = Json::Parse(running).Or({});
            for (const Json& league : told["leagues"].Items())
                if (league["config"].Print().find(word) != std::string::npos) return league["league_id"].Text();
        }
        return ADD_FAILURE() << "no such event", "";
    }
    // Lets time pass until a war begins, and returns its id.
    std::string NextWar() {
        const std::string before = IdOf("ALLIANCE_WAR");
        std::string war = before;
        for (; war == before; war = IdOf("ALLIANCE_WAR")) now += 3600;
        return war;
    }
    // Begins a set with two battle groups, and returns the event's id. `leader` makes the next calls.
    std::string OpenSet(const std::string& clan, const UserId& leader) {
        const std::string event = IdOf("EVENT_SET");
        now += 60;  // members who join in the same second would come too late
        EventSetData set{.m_StartTimeStamp = now, .m_EndTimeStamp = now + 4 * 3600, .openedBy = leader.id};
        set.m_BattleGroupList = {{.id = 0}, {.id = 1}};
        TextMap data;
        EventSets().Open(event, set, 0, data);
        PlayerKey::SetForTests(leader.id);
        EXPECT_TRUE(Asked(UpdateClanSavedData(clan, leader, data)));
        return event;
    }
    UserId ana, eve;
};

// Seconds for which this program and its service have used a processor. Other programs don't change that.
static double Worked() { return double(std::clock()) / CLOCKS_PER_SEC; }

// A connection to the chat that can send any line, even one that the game would never send.
class ChatLines {
public:
    explicit ChatLines(const ChatConnectionInfo& info)
        : line_(*TcpConnection::Open("127.0.0.1", ParseInt(info.server.substr(info.server.find(':') + 1)), 5)) {}
    ChatLines(const ChatConnectionInfo& info, const std::string& nick) : ChatLines(info) {
        Say("PASS " + info.auth.password), Say("NICK " + nick), Say("USER " + info.auth.username + " here there :me");
    }
    void Say(const std::string& line) { (void)line_.Write(line + "\r\n"); }
    // Reads up to a line with this text. Returns false if the connection ends before.
    bool Hears(const std::string& part) {
        while (Result<std::string> line = line_.ReadLine())
            if (line->find(part) != line->npos) return true;
        return false;
    }

private:
    TcpConnection line_;
};

TEST_F(ForgedCalls, InvalidNamesAreRefused) {
    for (const char* name : {"ana-x", "ana ", " ana", "a na",
                             "an\xE2\x80\x8B"
                             "a",
                             "ana\xC2\xA0", "\xE3\x85\xA4\xE3\x85\xA4\xE3\x85\xA4", "ana_alias_1", "Bot_99", "an",
                             "a_name_that_is_too_long_by_far"}) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(Asked(CreateProfile{{"username", name}, {}}).IsRefused());
        EXPECT_TRUE(Asked(Elsewhere<UpdateProfile>{{eve, {{"username", name}}}}).IsRefused());
    }
    for (const char* name : {"ana ",
                             "an\xE2\x80\x8B"
                             "a",
                             "\xE3\x85\xA4"})
        EXPECT_TRUE(
            Asked(Elsewhere<UpdateProfile>{{eve, {{"display_name", "FirstName"}, {"first_name", name}}}}).IsRefused())
            << name;
    EXPECT_TRUE(Asked(Elsewhere<UpdateProfile>{{eve, {{"username", "Eve_2"}}}}));
}

TEST_F(ForgedCalls, NobodyCanDeleteAnothersData) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id, stats = EventSets::StatsKey(OpenSet(id, ana), 0, 0, "ana");
    ASSERT_TRUE(Asked(UpdateClanSavedData(id, ana, {{stats, R"({"Points": 500})"}})));
    PlayerKey::SetForTests("eve");
    EXPECT_EQ(Word(GetClanWallet{id}), "E_GROUP_CLAN_PERMISSION_DENIED");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    EXPECT_TRUE(Asked(GetClanWallet{id}));
    for (const char* forged : {"", "none", R"({"Points": 0})"})
        EXPECT_EQ(Word(UpdateClanSavedData(id, eve, {{stats, forged}})), "E_GROUP_CLAN_PERMISSION_DENIED") << forged;
}

TEST_F(ForgedCalls, NoMemberCanTakeBackAnothersDamage) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    const std::string opponent = EventSets::NodeKey(OpenSet(id, ana), 0, 1, 5);
    BattleGroupNodeData beaten;
    beaten.userContribution["ana"] = 500, beaten.capturedBy = "ana";
    ASSERT_TRUE(Asked(UpdateClanSavedData(id, ana, {{opponent, engine::PrintJson(beaten)}})));
    PlayerKey::SetForTests("eve");
    for (const char* forged : {"", "{}", R"({"capturedBy": "eve"})"}) {
        (void)Asked(UpdateClanSavedData(id, eve, {{opponent, forged}}));
        auto now = Asked(GetClanSavedData{id, eve, {opponent}});
        ASSERT_TRUE(now && now->size() == 1) << forged;
        auto left = engine::FromJson<BattleGroupNodeData>(now->front().value).Or({});
        EXPECT_TRUE(left.TotalScore() == 500 && left.capturedBy == "ana") << forged;
    }
}

TEST_F(ForgedCalls, ALeadersOutdatedRecordDoesNotUndoTheDamageByMembers) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    const std::string opponent = EventSets::NodeKey(OpenSet(id, ana), 0, 1, 5);
    auto write = [&](const UserId& who, const std::string& record) {
        EXPECT_TRUE(Asked(UpdateClanSavedData(id, who, {{opponent, record}})));
        auto now = Asked(GetClanSavedData{id, who, {opponent}});
        return now && !now->empty() ? engine::FromJson<BattleGroupNodeData>(now->front().value).Or({}).TotalScore() : 0;
    };
    PlayerKey::SetForTests("eve");
    EXPECT_EQ(write(eve, R"({"userContribution": {"eve": 70}})"), 70);
    PlayerKey::SetForTests("ana");
    EXPECT_EQ(write(ana, R"({"userContribution": {"ana": 500}})"), 570);
    EXPECT_EQ(write(ana, ""), 0) << "a leader can delete the record";
}

// A member claims that an event ended long ago. The service must not delete what the alliance has done in it.
TEST_F(ForgedCalls, NoMemberCanMakeTheServiceDeleteTheDataOfAnEvent) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id, event = OpenSet(id, ana), stats = EventSets::StatsKey(event, 0, 0, "ana");
    ASSERT_TRUE(Asked(UpdateClanSavedData(id, ana, {{stats, R"({"Points": 500})"}, {"BoostItems", "[]"}})));
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    const std::string note = "ClearData_:";
    for (const std::string& forged : {note + event + ":", note + event.substr(0, 5), note + event.substr(0, 5) + ":",
                                      note + "Boost", note + ":", note + "B:"})
        (void)Asked(UpdateClanSavedData(id, eve, {{forged, "1"}}));
    for (int looks = 0; looks < 2; ++looks) {
        auto now = Asked(GetClanSavedData{id, eve, {stats, "BoostItems"}});
        EXPECT_TRUE(now && now->size() == 2);
    }
}

TEST_F(ForgedCalls, NoMemberCanEndASetByCallingItsOpponentsBeaten) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    const UserId ben = At("ben");
    ASSERT_TRUE(Asked(JoinClan{{id, ben}}));
    const std::string set = OpenSet(id, ana), opponent = EventSets::NodeKey(set, 0, 1, 0);
    auto beat = [&](const UserId& who, const std::string& key, double damage) {
        PlayerKey::SetForTests(who.id);
        BattleGroupNodeData told;
        told.userContribution[who.id] = damage, told.capturedBy = who.id;
        EXPECT_TRUE(Asked(UpdateClanSavedData(id, who, {{key, engine::PrintJson(told)}})));
        const auto known = Asked(GetClanSavedData{id, who, {key}});
        return known && !known->empty() ? engine::FromJson<BattleGroupNodeData>(known->front().value).Or({})
                                        : BattleGroupNodeData();
    };
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    EXPECT_TRUE(beat(eve, opponent, 1e9).IsUntouched()) << "she came after the set's beginning";
    EXPECT_FALSE(beat(eve, EventSets::TargetKey(set, 0, 0, 0), 0.001).IsCaptured());
    EXPECT_FALSE(beat(ben, opponent, 0.001).IsCaptured());
    EXPECT_EQ(beat(ben, opponent, 1e9).capturedBy, "ben");
}

TEST_F(ForgedCalls, NoMemberCanMakeAnOpponentInvincible) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    const std::string opponent = EventSets::NodeKey(OpenSet(id, ana), 0, 1, 5);
    PlayerKey::SetForTests("eve");
    for (const char* who : {"eve", "ana", "nobody"}) {
        BattleGroupNodeData forged;
        forged.userContribution[who] = -1e12;
        ASSERT_TRUE(Asked(UpdateClanSavedData(id, eve, {{opponent, engine::PrintJson(forged)}})));
        auto now = Asked(GetClanSavedData{id, eve, {opponent}});
        ASSERT_TRUE(now && now->size() == 1);
        EXPECT_EQ(engine::FromJson<BattleGroupNodeData>(now->front().value).Or({}).TotalScore(), 0) << who;
    }
}

// The shared records name the nodes where members are fighting, and games let nobody else in there. So a false record
// could block a node.
TEST_F(ForgedCalls, NoMemberCanBlockANodeForOthers) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    const std::string siege = OpenSet(id, ana), war = IdOf("ALLIANCE_WAR"),
                      opponent = EventSets::NodeKey(siege, 0, 1, 5), place = war + ":_Fighter-1",
                      lock = "|<WAR>|-|<FightAccess>|-:" + war + ":1";
    PlayerKey::SetForTests("eve");
    auto write = [&](const char* who) {
        BattleGroupNodeData node;
        node.activeUserName = who, node.activeUserEndTime = now + 1'000'000;
        EXPECT_TRUE(Asked(UpdateClanSavedData(id, eve, {{opponent, engine::PrintJson(node)}})));
        EXPECT_TRUE(
            Asked(UpdateClanSavedData(id, eve, {{place, engine::PrintJson(WarFighter{who, now + 1'000'000})}})));
        OrderedMap<std::string, std::string> told;
        for (auto& entry : *Asked(GetClanSavedData{id, eve, {opponent, place}})) told[entry.key] = entry.value;
        return std::pair(engine::FromJson<BattleGroupNodeData>(told[opponent]).Or({}),
                         engine::FromJson<WarFighter>(told[place]).Or({}));
    };
    auto [node, fighter] = write("ana");
    EXPECT_EQ(node.activeUserName + fighter.UserName, "");
    ASSERT_TRUE(Asked(AcquireClanLock{id, eve, lock, 60}));
    std::tie(node, fighter) = write("eve");
    EXPECT_EQ(node.activeUserName + fighter.UserName, "eveeve");
    EXPECT_LT(std::max(node.activeUserEndTime, fighter.Until), now + 3600);
}

TEST_F(ForgedCalls, NoMemberCanTakeOrKeepTheLocksThatOthersNeed) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    EXPECT_TRUE(Asked(AcquireClanLock{id, eve, "Gameplay::ana", 600}).IsRefused()) << "ana couldn't fight any more";
    EXPECT_TRUE(Asked(AcquireClanLock{id, eve, "Gameplay::eve", 600}));
    // The programs of these members take the lock again as soon as they can.
    const char* cheats[] = {"eve", "fay", "gil"};
    for (const char* cheat : {"fay", "gil"}) ASSERT_TRUE(Asked(JoinClan{{id, At(cheat)}}));
    const std::int64_t begin = now;
    for (;; now += 30) {
        for (const char* cheat : cheats) {
            PlayerKey::SetForTests(cheat);
            for (int seconds : {3600, 60}) (void)Asked(AcquireClanLock{id, {"username", cheat}, "|<RCA>|-", seconds});
        }
        PlayerKey::SetForTests("ana");
        if (now > begin + 3600 || Asked(AcquireClanLock{id, ana, "|<RCA>|-", 120})) break;
    }
    EXPECT_LT(now - begin, 800);
    EXPECT_TRUE(Asked(ReleaseClanLock{id, ana, "|<RCA>|-"}));
    EXPECT_TRUE(Asked(AcquireClanLock{id, ana, "|<RCA>|-", 120})) << "she has hardly used it, and may return";
}

TEST_F(ForgedCalls, APlainMemberCannotTakeAwayAnothersMultiplier) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    auto write = [&](const UserId& who, const std::string& name, std::int64_t end) {
        PlayerKey::SetForTests(who.id);
        const std::string packed = end ? QV_ClanReward(name, "", "", end).Pack() : "";
        return bool(Asked(UpdateClanSavedData(id, who, {{QV_ClanPerformanceRewards::GetKey(name), packed}})));
    };
    EXPECT_TRUE(write(ana, "new", now + 3600) && write(ana, "old", now - 3600));
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    EXPECT_FALSE(write(eve, "new", 0) || write(eve, "new", now + 10));
    EXPECT_TRUE(write(eve, "old", 0)) << "each member's game cleans up";
    EXPECT_TRUE(write(eve, "eve's", now + 3600) && write(eve, "eve's", 0));
}

TEST_F(ForgedCalls, NoMemberCanLockAllNodesOfAMap) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    int locked = 0;
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    for (int place = 0; place < 30; ++place)
        locked += bool(Asked(AcquireClanLock{id, eve, EventSets::NodeKey("311270", 0, 1, place), 3600}));
    EXPECT_LT(locked, 15);
}

TEST_F(ForgedCalls, NoMemberCanTakeAwayTheAlliancesPoints) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string event = IdOf("EVENT_SET");
    ASSERT_TRUE(Asked(UpdateProfileScores{ana, event, {{"x11", "+500"}, {"hp", "500"}}}));
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{(*wolves)->id, eve}}));
    for (const char* score : {"+70", "-1e9", "-5"})
        ASSERT_TRUE(Asked(UpdateProfileScores{eve, event, {{"x11", score}, {"hp", score}}}));
    auto points = Asked(GetBoard{{eve, fmt::format("{:0>32}", event + "1")}, 0, 1}),
         strength = Asked(GetBoard{{eve, localservice::AllianceBoard}, 0, 1});
    ASSERT_TRUE(points && (*points)->you && strength && (*strength)->you);
    EXPECT_EQ((*points)->you->score, 500);
    EXPECT_EQ((*strength)->you->score, 500);
}

TEST_F(ForgedCalls, OnlyMembersSeeWhatAnAllianceOwns) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves && Asked(CreditClanWallet{(*wolves)->id, ana, {{"currency_3", 500}}}));
    PlayerKey::SetForTests("eve");
    auto seen = Asked(GetClanInfo{(*wolves)->id});
    auto found = Asked(SearchClans::Where({{"name", "=Wolves"}}));
    ASSERT_TRUE(seen && found && found->clans.size() == 1);
    EXPECT_EQ((*seen)->wallet->GetValue("currency_3"), 0);
    EXPECT_EQ(found->clans[0]->wallet->GetValue("currency_3"), 0);
}

TEST_F(ForgedCalls, NoMemberCanSetTheAlliancesStrength) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves && Asked(UpdateProfileScores{ana, "", {{"hp", "500"}}}));
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{(*wolves)->id, eve}}));
    auto scores = Asked(UpdateClanProfileScores{(*wolves)->id, eve, "", {{"hp", "1e9"}, {"x13", "1e9"}}});
    ASSERT_TRUE(scores && scores->profile_scores);
    EXPECT_EQ(engine::ToJson(*scores->profile_scores)["hp"].Double(), 500);
    EXPECT_EQ(engine::ToJson(*scores->profile_scores)["x13"].Double(), 0);
    EXPECT_TRUE(Asked(UpdateClanProfileScores{(*wolves)->id, eve, "3112", {{"x1", "1e9"}}}).IsRefused());
}

TEST_F(ForgedCalls, APlainMemberCanOnlyAddMultipliersToTheAlliancesBoosts) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    std::vector<AllianceBoostItem> items{{.m_ID = "paid", .m_EndTimeStamp = now + 3600}};
    items[0].m_Boost = engine::EnumValues<eAllianceBoostID>().back();
    auto write = [&](const UserId& user) {
        return bool(Asked(UpdateClanSavedData(id, user, {{"BoostItems", engine::PrintJson(items)}})));
    };
    ASSERT_TRUE(write(ana));
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    EXPECT_EQ(Word(UpdateClanSavedData(id, eve, {{"BoostItems", ""}})), "E_GROUP_CLAN_PERMISSION_DENIED");
    items.push_back({.m_ID = "multiplier", .m_EndTimeStamp = now + 600});
    EXPECT_TRUE(write(eve));
    items.push_back(items[0]), items.back().m_ID = "not paid";
    EXPECT_FALSE(write(eve));
    items = {items[1]};
    EXPECT_FALSE(write(eve));
    now += 3600;
    EXPECT_TRUE(write(eve)) << "a boost that has ended may go";
}

TEST_F(ForgedCalls, NoMemberCanSpoilTheTreasury) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    ASSERT_TRUE(Asked(CreditClanWallet{id, ana, {{"currency_3", 500}}}));
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Asked(CreditClanWallet{id, eve, {{"currency_3", 1.7e308}}}).IsRefused());
    EXPECT_EQ(Asked(GetClanWallet{id})->GetValue("currency_3"), 500);
    for (const std::string& invented : {std::string("silver"), std::string(4900, 'y'), std::string()}) {
        EXPECT_TRUE(Asked(CreditClanWallet{id, eve, {{invented, 0}}}).IsRefused());
        EXPECT_TRUE(Asked(CreditWallet{eve, {{invented, 0}}}).IsRefused());
    }
    EXPECT_TRUE(Asked(CreditClanWallet{id, eve, {{"currency_4", 5}}}));
}

TEST_F(ForgedCalls, OneSenderCannotFillAnothersMailbox) {
    At("ben");
    ASSERT_TRUE(Asked(SendFriendRequests{{"username", "ben"}, {ana}}));
    PlayerKey::SetForTests("eve");
    Elsewhere<SendSession> raid;
    raid.user = eve, raid.oppn = {{"username", "ana"}}, raid.result = "win";
    raid.custom["user_customData"] = std::string(1 << 20, 'x');
    EXPECT_TRUE(Asked(raid).IsRefused());
    raid.custom = {};
    for (int i = 0; i < 250; ++i) ASSERT_TRUE(Asked(raid));
    PlayerKey::SetForTests("ana");
    int others = 0, eves = 0;
    for (std::vector<OBNotificationMessage> mail; !(mail = Mail(ana)).empty();)
        for (auto& message : mail) ++(message.type == OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION ? eves : others);
    EXPECT_GT(others, 0);
    EXPECT_LE(eves, 30);
}

// A cheat can create any number of accounts.
TEST_F(ForgedCalls, NewAccountsCannotPushOutWhatOthersLeaveForAPlayer) {
    const UserId ben = At("ben");
    for (int day = 0; day < 4; ++day, now += 86400)
        ASSERT_TRUE(Asked(UpdateSavedData{ben, TextMap{{"gameData", std::to_string(day)}}}));
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "closed"}}});
    ASSERT_TRUE(wolves);
    auto approach = [&](const UserId& player) {
        PlayerKey::SetForTests(player.id);
        EXPECT_TRUE(Asked(SendFriendRequests{player, {ana}}));
        EXPECT_TRUE(Asked(JoinClan{{(*wolves)->id, player}}));
        Elsewhere<SendChallenge> challenge;
        challenge.user = player, challenge.other = {{"username", "ana"}}, challenge.score = 500;
        EXPECT_TRUE(Asked(challenge));
    };
    approach(ben);
    for (int i = 0; i < 40; ++i) now += 1, approach(At(fmt::format("cheat{}", i)));
    PlayerKey::SetForTests("ana");
    auto names = [](const auto& list, auto name) {
        std::vector<std::string> all;
        for (auto& one : list) all.push_back(name(*one));
        return all;
    };
    const auto friends =
        names(Asked(GetPendingFriendRequests{ana})->requests, [](auto& one) { return one.user->userName; });
    const auto duels = names(Asked(GetChallenges{ana})->sessions, [](auto& one) { return one.userName; });
    const auto joining =
        names(*Asked(GetClanJoinRequests{(*wolves)->id, ana}), [](auto& one) { return one.user->userName; });
    for (auto& list : std::vector{friends, duels, joining}) {
        EXPECT_EQ(list.size(), 31u);
        EXPECT_EQ(std::ranges::count(list, "ben"), 1);
        EXPECT_EQ(std::ranges::count(list, "cheat39"), 1);
    }
}

TEST_F(ForgedCalls, ARemovedMemberNeedsAnInvitationToComeBack) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const ClanCall byEve{(*wolves)->id, eve}, byAna{(*wolves)->id, ana};
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{byEve}));
    ASSERT_TRUE(Asked(LeaveClan{byEve}));
    ASSERT_TRUE(Asked(JoinClan{byEve})) << "who leaves may come back";
    PlayerKey::SetForTests("ana");
    ASSERT_TRUE(Asked(RemoveClanMember{{byAna, {{"username", "eve"}}}}));
    PlayerKey::SetForTests("eve");
    EXPECT_TRUE(Asked(JoinClan{byEve}).IsRefused());
    PlayerKey::SetForTests("ana");
    ASSERT_TRUE(Asked(SendClanInvites{byAna, {eve}}));
    PlayerKey::SetForTests("eve");
    EXPECT_TRUE(Asked(JoinClan{byEve}));
}

// Names that players can't tell apart must not belong to different players, wherever the game shows them.
TEST_F(ForgedCalls, NobodyCanTakeANameThatLooksLikeAnotherPlayers) {
    At("AnaVolt"), At("Coco"), PlayerKey::SetForTests("eve");
    const TextMap disguises[] = {
        {{"first_name", "AnaVolt"}},
        {{"first_name", "AnaVolt"}, {"display_name", "whatever"}},
        {{"first_name", "AnaVolt"}, {"display_name", "FirstName_LastName"}},
        {{"fname", "AnaVolt"}},
        {{"first_name", "\u0410naVolt"}},              // a Cyrillic letter
        {{"first_name", "\u0421\u043e\u0441\u043e"}},  // only Cyrillic letters
        {{"first_name", "AnaVoIt"}},                   // a capital i
        {{"first_name", "Two\nLines"}},
        {{"first_name", "\u0430na\u03bdolt"}},         // small letters whose capitals are Latin
        {{"first_name", "AnaV0lt"}},                   // a zero, which is drawn like a capital o
        {{"first_name", "An\u00e4Volt"}},              // accents are easily overlooked
        {{"first_name", "\uff21naVolt"}},              // a wide form of the letter A
        {{"first_name", "AnaV\u0585lt"}},              // an Armenian letter
        {{"first_name", "AnaVo\u217ct"}},              // a Roman numeral instead of an l
        {{"first_name", "\ua4da\ua4f3\ua4da\ua4f3"}},  // Lisu letters, which are all drawn like Latin capitals
        {{"first_name", "AnaVolt\U000e0100"}},         // a variation selector, which is never drawn
        {{"first_name", "AnaVolt\u1ab0"}},             // accents outside of the usual block
        {{"first_name", "AnaVolt\u20d0"}},
        {{"first_name", "Ana\u2065Volt"}},  // not assigned, and never drawn
    };
    for (const TextMap& disguise : disguises) {
        SCOPED_TRACE(engine::PrintJson(disguise));
        EXPECT_TRUE(Asked(Elsewhere<UpdateProfile>{{eve, disguise}}).IsRefused());
        EXPECT_TRUE(Asked(CreateProfile{{"username", "Mallory"}, disguise}).IsRefused());
    }
    EXPECT_TRUE(Asked(CreateProfile{{"username", "AnaVoIt"}, {}}).IsRefused());
    for (const char* name : {"Ana Volta", "\u0410\u043d\u043d\u0430", "J\u00fcrgen", "\u5c71\u7530\u30bf\u30ed\u30a6"})
        EXPECT_TRUE(Asked(Elsewhere<UpdateProfile>{{eve, {{"display_name", "FirstName"}, {"first_name", name}}}}))
            << name;
}

TEST_F(ForgedCalls, NoAllianceCanTakeANameThatLooksLikeAnothers) {
    PlayerKey::SetForTests("ana");
    ASSERT_TRUE(Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}}));
    PlayerKey::SetForTests("eve");
    for (const char* name : {"wolves", "W\u043elves", "Wo\u04cfves"})
        EXPECT_TRUE(Asked(CreateClan{eve, {{"tag", "Eve"}}, {{"name", name}, {"membership", "open"}}}).IsRefused())
            << name;
}

TEST_F(ForgedCalls, AMessageForAnAbsentPlayerHasItsRealSender) {
    const std::string key = "#OLH#|#Private|0|ben|1|1";
    At("ben"), PlayerKey::SetForTests("eve");
    for (const char* from : {"ben<ben", "eve<ben"}) {
        const std::string text = fmt::format("0<{}<ana<ana<Give me your robots<{}<ben|1|1<", from, now);
        if (!Asked(Elsewhere<UpdateSavedData>{{ana, TextMap{{key, text}}}})) continue;
        PlayerKey::SetForTests("ana");
        EXPECT_EQ(Asked(GetSavedData{ana})->Texts()[key].find("ben<"), std::string::npos);
    }
}

TEST_F(ForgedCalls, MessagesForAnAbsentPlayerHinderNeitherSavesNorOtherSenders) {
    At("ben"), PlayerKey::SetForTests("ana");
    const auto saved = Asked(UpdateSavedData{ana, TextMap{{"gameData", "an evening"}}});
    ASSERT_TRUE(saved);
    auto leave = [&](const std::string& from, const std::string& key) {
        PlayerKey::SetForTests(from);
        const std::string text = fmt::format("0<{0}<{0}<ana<ana<Hello<{1}<{0}|1|1<", from, now);
        return bool(Asked(Elsewhere<UpdateSavedData>{{ana, TextMap{{key, text}}, saved->revision}}));
    };
    EXPECT_FALSE(leave("eve", "#OLH#games never read this one"));
    int left = 0;
    for (int i = 0; i < 100; ++i) left += leave("eve", fmt::format("#OLH#|#Private|0|eve|1|{}", i));
    EXPECT_GT(left, 1);
    EXPECT_TRUE(leave("ben", "#OLH#|#Private|0|ben|1|1"));
    PlayerKey::SetForTests("ana");
    EXPECT_TRUE(Asked(UpdateSavedData{ana, TextMap{{"gameData", "the next evening"}}, saved->revision}));
}

TEST_F(ForgedCalls, APlayerStandsOnceOnTheWinnersBoardUnderTheRealName) {
    PlayerKey::SetForTests("eve");
    EXPECT_NE(TellWins(R"({"id": "ana", "point": "5"})"), "ok");
    for (const char* id : {"eve", "EVE", "eVe"})
        EXPECT_EQ(TellWins(fmt::format(R"({{"id": "{}", "point": "7", "userDetail": {{"name": "ana"}}}})", id)), "ok");
    const Json told = *Json::Parse(
        Http::SendAndWait(HttpRequest::PostJson(service->Address() + "/leaderboard/getLeaderboard",
                                                R"({"lbCategory": 1, "id": "eve", "friendList": "EVE,eVe,ana"})"))
            .Text());
    const Json& rows = told["friends"]["lifetime"];
    ASSERT_EQ(rows.Size(), 1u) << told.Print();
    EXPECT_EQ(rows[0]["userDetail"]["name"].Text(), "eve");
}

TEST_F(ForgedCalls, NobodyCanAnnounceAFoundRobotInAnothersName) {
    PlayerKey::SetForTests("eve");
    for (const char* name : {"ana", "eve"}) {
        const Json text = Json::Object({{"PlayerName", name}, {"eRarity", "STAR_4"}}),
                   message = Json::Object({{"timeStamp", std::to_string(now * 1000)}, {"data", text.Print()}}),
                   body = Json::Object({{"deviceId", "eves"}, {"data", Json::List({message.Print()})}});
        HttpRequest told =
            HttpRequest::PostJson(service->Address() + "/ticker/sendMsg", CryptoUtil::CompressToString(body.Print()));
        PlayerKey::AddTo(told, {service->Address()});
        (void)Http::SendAndWait(told);
    }
    const std::string news =
        Http::SendAndWait(HttpRequest::Get(service->Address() + "/ticker/getMsg?deviceId=anas&latest=100")).Text();
    EXPECT_EQ(news.find("ana"), news.npos) << news;
    EXPECT_NE(news.find("eve"), news.npos) << news;
}

TEST_F(ForgedCalls, NobodyCanSpeakForAnotherInTheChat) {
    PlayerKey::SetForTests("eve");
    const ChatConnectionInfo info = *Asked(JoinChat{eve});
    for (const char* nick : {"user-eve :user-eve-!username-ana@here PRIVMSG #Alias1 :hello", "user-eve-ana",
                             "user-eve-ana-", "user-eve", "user-eve_alias_x-", "user-eve_alias_1-ana"})
        EXPECT_FALSE(ChatLines(info, std::string(":") + nick).Hears(" 001 ")) << nick;
    ChatLines second(info, "user-eve_alias_3-");
    EXPECT_TRUE(second.Hears(" 001 "));
    second.Say("NICK :user-eve-ana"), second.Say("NICK :user-eve :x"), second.Say("PING :done");
    EXPECT_TRUE(second.Hears(" 432 ") && second.Hears(" 432 ") && second.Hears("PONG"));
}

TEST_F(ForgedCalls, NobodyCanUseUpAllConnectionsOfTheChat) {
    PlayerKey::SetForTests("eve");
    const ChatConnectionInfo info = *Asked(JoinChat{eve});
    std::vector<std::unique_ptr<ChatLines>> eves;
    for (int device = 0; device < 100; ++device) {
        eves.push_back(std::make_unique<ChatLines>(info, fmt::format("user-eve_alias_{}-", device)));
        EXPECT_TRUE(eves.back()->Hears(" 001 ")) << device;
    }
    PlayerKey::SetForTests("ana");
    const ChatConnectionInfo anas = *Asked(JoinChat{ana});
    EXPECT_TRUE(ChatLines(anas, anas.auth.nick).Hears(" 001 "));
}

TEST_F(ForgedCalls, NewAccountsCannotKeepOthersOutOfTheChat) {
    std::vector<std::unique_ptr<ChatLines>> cheats;
    for (int i = 0; i < 26; ++i) {
        const UserId cheat = At(fmt::format("cheat{}", i));
        const ChatConnectionInfo info = *Asked(JoinChat{cheat});
        for (int device = 0; device < 4; ++device) {
            cheats.push_back(std::make_unique<ChatLines>(info, fmt::format("user-{}_alias_{}-", cheat.id, device)));
            EXPECT_TRUE(cheats.back()->Hears(" 001 ")) << i;
        }
    }
    PlayerKey::SetForTests("ana");
    const ChatConnectionInfo anas = *Asked(JoinChat{ana});
    EXPECT_TRUE(ChatLines(anas, anas.auth.nick).Hears(" 001 "));
}

// Each room with somebody in it costs the chat's service work, so a player can't enter any number of them.
TEST_F(ForgedCalls, NobodyCanEnterAnyNumberOfRooms) {
    PlayerKey::SetForTests("eve");
    auto pack = Asked(CreateClan{eve, {{"tag", "Pac"}}, {{"name", "The Pack"}}});
    ASSERT_TRUE(pack);
    const ChatConnectionInfo info = *Asked(JoinChat{eve});
    ChatLines chat(info, info.auth.nick);
    for (int i = 0; i < 50; ++i) chat.Say(fmt::format("JOIN #{}{}", i, GuidDigits((*pack)->id)));
    EXPECT_TRUE(chat.Hears(" 473 "));
}

// A player signs in and out on somebody else's machine.
TEST_F(ForgedCalls, AMachineCanUseAnAccountOnlyBetweenSigningInAndOut) {
    auto isIn = [this] { return Word(GetSavedData{ana}) != "E_NOT_YOURS"; };
    auto use = [](const SocialAccount& account) { return bool(Asked(UpdateToken{{"fb", account.id}, account.token})); };
    PlayerKey::SetForTests("ana");
    const SocialAccount own = *Asked(CreateSocial{"AnaVolt", "a long one"});
    ASSERT_TRUE(use(own) && Asked(Elsewhere<UpdateProfile>{{ana, {{"fbid", own.id}}}}));
    PlayerKey::SetForTests("eve");
    const SocialAccount there = *Asked(SignInSocial{"AnaVolt", "a long one"});
    EXPECT_FALSE(isIn()) << "the player hasn't chosen the account's profile yet";
    PlayerKey::SetForTests("mallory");
    EXPECT_FALSE(use(there)) << "the token works only on the machine that has got it";
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(use(there) && isIn());
    const ChatConnectionInfo info = *Asked(JoinChat{ana});
    ChatLines chat(info, info.auth.nick);
    ASSERT_TRUE(chat.Hears(" 001 "));
    ASSERT_TRUE(Asked(LeaveSocial{{"fb", there.id}, there.token, true}));
    EXPECT_FALSE(isIn() || use(there));
    EXPECT_FALSE(chat.Hears("forever")) << "the connection stays open";
    EXPECT_FALSE(ChatLines(info, info.auth.nick).Hears(" 001 "));
}

// By mistake, a visitor has made an account for ana's progress at her machine, and has signed in to it at home.
TEST_F(ForgedCalls, APlayerCanTakeProgressBackFromAVisitorsAccount) {
    auto isIn = [this](const char* machine) {
        PlayerKey::SetForTests(machine);
        return Word(GetSavedData{ana}) != "E_NOT_YOURS";
    };
    auto link = [this](const char* name) {
        const SocialAccount account = *Asked(CreateSocial{name, "a long one"});
        return Asked(UpdateToken{{"fb", account.id}, account.token}) &&
               Asked(Elsewhere<UpdateProfile>{{ana, {{"fbid", account.id}}}});
    };
    PlayerKey::SetForTests("ana");
    ASSERT_TRUE(link("Visitor"));
    PlayerKey::SetForTests("the visitor's");
    const SocialAccount there = *Asked(SignInSocial{"Visitor", "a long one"});
    ASSERT_TRUE(Asked(UpdateToken{{"fb", there.id}, there.token}) && isIn("the visitor's"));
    ASSERT_TRUE(link("Thief"));
    EXPECT_TRUE(isIn("ana")) << "nobody can take a profile from the machine on which it began";
    ASSERT_TRUE(link("AnaVolt"));
    EXPECT_TRUE(isIn("ana"));
    EXPECT_FALSE(isIn("the visitor's"));
}

TEST_F(ForgedCalls, APlainMemberCanMoveAnothersDefendersButNotRemoveThem) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    auto guards = [war = IdOf("ALLIANCE_WAR")](const char* owner, std::vector<int> places) {
        ActiveMemberInfo member{.UserName = owner};
        for (int place : places) member.m_ListOfDefendingCharacters.emplace_back().m_NodeID = place;
        return std::pair(war + ":_MemInfo-" + owner, engine::PrintJson(member));
    };
    ASSERT_TRUE(Asked(UpdateClanSavedData(id, ana, {guards("ana", {1, 2})})));
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    ASSERT_TRUE(Asked(UpdateClanSavedData(id, eve, {guards("eve", {-1, 4})})));
    EXPECT_TRUE(Asked(UpdateClanSavedData(id, eve, {guards("ana", {3, 1})})));
    EXPECT_EQ(Word(UpdateClanSavedData(id, eve, {guards("ana", {-1, -1})})), "E_GROUP_CLAN_PERMISSION_DENIED");
    EXPECT_TRUE(Asked(UpdateClanSavedData(id, eve, {guards("ana", {-1, 1}), guards("eve", {3, 4})})))
        << "eve's guard stands there instead";
    EXPECT_TRUE(Asked(UpdateClanSavedData(id, eve, {guards("eve", {})}))) << "her own guards";
    for (const char* nobody : {"!", "Nobody", "EVE"})
        EXPECT_FALSE(Asked(UpdateClanSavedData(id, eve, {guards(nobody, {5, 6})}))) << nobody;
}

TEST_F(ForgedCalls, AScoreCannotPassForTheIdOfAnAccount) {
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(UpdateProfileScores{eve, "", {{"fbid", "7000000001"}}}));
    EXPECT_TRUE(Asked(SearchProfiles::Where({{"fbid", "7000000001"}}))->profiles.empty());
}

TEST_F(ForgedCalls, NobodyCanFillTheServiceWithSaves) {
    PlayerKey::SetForTests("eve");
    const std::string large(3 << 20, 'x');
    EXPECT_TRUE(Asked(UpdateSavedData{eve, TextMap{{"gameData", large}}}));
    EXPECT_EQ(Word(UpdateSavedData{eve, TextMap{{"more", large}}}), "E_STORAGE_SIZE");
    EXPECT_EQ(Word(UpdateSavedData{eve, TextMap{{large, "1"}}}), "E_STORAGE_SIZE");
    EXPECT_TRUE(Asked(UpdateSavedData{eve, TextMap{{"gameData", "usual"}}}));
    EXPECT_TRUE(Asked(UpdateSavedData{eve, TextMap{{"more", large}}}));
}

// Games of older versions never call UpdateToken after the password was typed.
TEST_F(ForgedCalls, AGameOfAnOlderVersionCanStillMakeAnAccountAndSignIn) {
    PlayerKey::SetForTests("old at home");
    const SocialAccount own = *Asked(CreateSocial{"AnaVolt", "a long one"});
    const UserId volt{"username", "AnaVolt"};
    ASSERT_TRUE(Asked(CreateProfile{volt, {}}));
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{volt, {{"fbid", own.id}}}}));
    PlayerKey::SetForTests("old elsewhere");
    EXPECT_EQ(Word(LoginProfile{volt}), "E_NOT_YOURS");
    const SocialAccount there = *Asked(SignInSocial{"AnaVolt", "a long one"});
    EXPECT_TRUE(Asked(LoginProfile{volt}));
    EXPECT_NE(Word(GetSavedData{volt}), "E_NOT_YOURS");
    ASSERT_TRUE(Asked(LeaveSocial{{"fb", there.id}, there.token, true}));
    EXPECT_EQ(Word(LoginProfile{volt}), "E_NOT_YOURS");
}

// A player's user name may be the number of another player's account.
TEST_F(ForgedCalls, AnAccountOpensNoProfileThatOnlyHasItsNumberAsAName) {
    PlayerKey::SetForTests("eve");
    const SocialAccount eves = *Asked(CreateSocial{"EveVolt", "a long one"});
    const UserId victim = At(eves.id);
    PlayerKey::SetForTests("eve");
    EXPECT_TRUE(Asked(UpdateToken{victim, eves.token}));
    EXPECT_EQ(Word(GetSavedData{victim}), "E_NOT_YOURS");
}

// Cheats on other machines may type wrong passwords, but the player must still be able to sign in.
TEST_F(ForgedCalls, NobodyCanLockAPlayerOutOfHisAccount) {
    PlayerKey::SetForTests("ana");
    const SocialAccount own = *Asked(CreateSocial{"AnaVolt", "a long one"});
    ASSERT_TRUE(Asked(UpdateToken{{"fb", own.id}, own.token}));
    PlayerKey::SetForTests("ana's other machine");
    const SocialAccount other = *Asked(SignInSocial{"AnaVolt", "a long one"});
    ASSERT_TRUE(Asked(LeaveSocial{{"fb", other.id}, other.token}));
    At("friend");
    std::vector<std::string> others;
    for (int i = 0; i < 80; ++i) others.push_back(At(fmt::format("Other{}", 100 + i)).id);
    now += 600;
    auto guess = [] { return Asked(SignInSocial{"AnaVolt", "a wrong one"}).Error().err_code; };
    std::string cheat = "eve";
    for (int tries = 0; tries < 60; ++tries) {
        PlayerKey::SetForTests(cheat);
        if (guess() == SignInSocial::Locked) cheat += "!";
    }
    EXPECT_EQ(guess(), SignInSocial::Locked) << "even under new keys";
    for (const char* machine : {"ana", "ana's other machine", "friend"}) {
        PlayerKey::SetForTests(machine);
        EXPECT_TRUE(Asked(SignInSocial{"AnaVolt", "a long one"})) << machine;
    }
    int guesses = 0;
    for (const std::string& player : others) {
        PlayerKey::SetForTests(player);
        for (int tries = 0; tries < 5; ++tries) guesses += guess() != SignInSocial::Locked;
    }
    EXPECT_LE(guesses, 150) << "many players together can't guess without limit";
    PlayerKey::SetForTests("a new machine");
    now += 601;
    EXPECT_TRUE(Asked(SignInSocial{"AnaVolt", "a long one"}));
}

TEST_F(ForgedCalls, TooLargeProfilesAreRefused) {
    PlayerKey::SetForTests("eve");
    EXPECT_TRUE(Asked(Elsewhere<UpdateProfile>{{eve, {{"extras", std::string(2 << 20, 'x')}}}}).IsRefused());
    TextMap many;
    HttpFields fields{{"secret_key", "0123456789abcdef0123456789abcdef"}};
    for (int i = 0; i < 100'000; ++i) fields.emplace_back(fmt::format("attrib:{}", i), "x");
    HttpRequest request = HttpRequest::PostForm(service->BackendUrl() + "/10001/profile/username/eve", fields);
    PlayerKey::AddTo(request, {service->Address()});
    const double begin = Worked();
    EXPECT_EQ(Json::Parse(Http::SendAndWait(request).Text()).Or({})["status"].Text(), "error");
    EXPECT_LT(Worked() - begin, 2) << "seconds in which nobody else is answered";
}

// All members' games load the shared data, and read only the first 1,000 records.
TEST_F(ForgedCalls, NoMemberCanWriteWhatGamesDoNotWrite) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    const std::string event = OpenSet(id, ana), stats = R"({"Joined": 1})", large(300'000, 'x'),
                      past = fmt::format("{}{:04}", event.substr(0, 2), (ParseInt(event.substr(2)) + 9990) % 10000);
    TextMap before;
    for (auto& entry : *Asked(GetClanSavedData{id, ana})) before[entry.key] = entry.value;
    const std::pair<std::string, std::string> forged[] = {
        {"junk", "x"},
        {"!00", "x"},
        {"|<EVENTS>|-Told", large},
        {"PERFRWD::gift", large},
        {"PERFRWD::" + large, "x"},
        {"|<DUEL>|-History", "[]"},
        {event + ":", "{}"},              // only leaders open sets
        {event + ":0:0:@0:@eve", stats},  // games would read it as a fighter called "0:@eve"
        {event + ":0:0:@nobody", stats},
        {event + ":0:0:@eve", R"({"Points": -1e15})"},  // would take away the points of others
        {event + ":1:0:@eve", stats},                   // a set to come
        {event + ":0:2:@eve", stats},                   // a battle group that the set doesn't have
        {event + ":00:0:@eve", stats},
        {event + ":0:0:500", "{}"},                            // no map has so many places
        {event + ":_MemInfo-eve", "{}"},                       // this event isn't a war
        {past + ":target:0:0:0", R"({"capturedBy": "eve"})"},  // this event ended weeks ago
    };
    PlayerKey::SetForTests("eve");
    for (auto& [key, value] : forged) (void)Asked(UpdateClanSavedData(id, eve, {{key, value}}));
    TextMap after;
    for (auto& entry : *Asked(GetClanSavedData{id, eve})) after[entry.key] = entry.value;
    EXPECT_EQ(engine::PrintJson(after), engine::PrintJson(before));

    EXPECT_TRUE(Asked(UpdateClanSavedData(id, eve, {{event + ":0:1:@eve", stats}})));
    (void)Asked(UpdateClanSavedData(id, eve, {{event + ":0:0:@eve", stats}}));
    auto fighters = Asked(GetClanSavedData{id, eve, {event + ":0:0:@eve", event + ":0:1:@eve"}});
    ASSERT_TRUE(fighters);
    EXPECT_EQ(fighters->size(), 1u) << "nobody fights in two battle groups";
    ASSERT_TRUE(Asked(LeaveClan{{id, eve}}));
    PlayerKey::SetForTests("ana");
    EXPECT_EQ(Asked(GetClanSavedData{id, ana})->size(), before.size()) << "a place that eve hasn't used is free again";
}

// Many members come, give the alliance multipliers, and leave.
TEST_F(ForgedCalls, WhoJoinsAndLeavesCannotFillUpTheAlliancesData) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    ASSERT_TRUE(Asked(UpdateClanSavedData(id, ana, {{"PERFRWD::ana's", "a gift"}})));
    for (const char* cheat : {"fay", "gil", "hal"}) {
        const UserId user = At(cheat);
        ASSERT_TRUE(Asked(JoinClan{{id, user}}));
        TextMap many;
        for (int i = 0; i < 400; ++i) many[fmt::format("PERFRWD::{} {}", cheat, i)] = std::string(1000, 'x');
        (void)Asked(UpdateClanSavedData(id, user, many));
        ASSERT_TRUE(Asked(LeaveClan{{id, user}}));
    }
    PlayerKey::SetForTests("ana");
    EXPECT_LT(Asked(GetClanSavedData{id, ana})->size(), 500u);
    EXPECT_EQ(Asked(GetClanSavedData{id, ana, {"PERFRWD::ana's"}})->size(), 1u);
}

// A member takes all places of a war with one call, without a fight.
TEST_F(ForgedCalls, AWarIsNotWonWithoutFights) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id, war = NextWar(), map = war + ":_WarMap";
    now += 47 * 3600;  // the battle has begun
    auto taken = [&](const std::vector<int>& places) {
        std::vector<WarPlace> told(12);
        for (int place : places) told[std::size_t(place)].CapturedBy = "ana";
        EXPECT_TRUE(Asked(UpdateClanSavedData(id, ana, {{map, engine::PrintJson(told)}})));
        const auto known = Asked(GetClanSavedData{id, ana, {map}});
        auto now = engine::FromJson<std::vector<WarPlace>>(known->front().value).Or({});
        return std::ranges::count_if(now, &WarPlace::IsTaken);
    };
    auto fight = [&](int place) {
        EXPECT_TRUE(Asked(AcquireClanLock{id, ana, fmt::format("|<WAR>|-|<FightAccess>|-:{}:{}", war, place), 60}));
    };
    const std::vector<int> all{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
    EXPECT_EQ(taken(all), 0);
    for (int place : {3, 2, 1, 0}) fight(place);
    EXPECT_EQ(taken(all), 0) << "no fight is so short";
    now += 30;
    EXPECT_EQ(taken(all), 1) << "nobody fights at several places at once";
    fight(11);
    now += 30;
    EXPECT_EQ(taken({11}), 1) << "no path leads there yet";
    fight(1);
    now += 400;
    EXPECT_EQ(taken({1}), 2) << "the lock has ended during the fight";
}

// Each attempt at a place lowers the points for taking it.
TEST_F(ForgedCalls, NobodyCanTellOfAttemptsAtAWarsPlacesWithoutFights) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id, war = NextWar(), map = war + ":_WarMap", place = "|<WAR>|-|<FightAccess>|-:";
    now += 47 * 3600;  // the battle has begun
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    auto told = [&] {  // tells of one more attempt at each place, and returns the number that the service counts
        std::vector<WarPlace> places(12);
        auto read = [&] {
            if (const auto known = Asked(GetClanSavedData{id, eve, {map}}); known && !known->empty())
                places = engine::FromJson<std::vector<WarPlace>>(known->front().value).Or({});
        };
        read();
        for (WarPlace& one : places) ++one.Attempts;
        EXPECT_TRUE(Asked(UpdateClanSavedData(id, eve, {{map, engine::PrintJson(places)}})));
        read();
        int all = 0;
        for (const WarPlace& one : places) all += one.Attempts;
        return all;
    };
    EXPECT_EQ(told(), 0);
    const std::string lock = place + war + ":0";
    for (int i = 0; i < 5; ++i) {
        ASSERT_TRUE(Asked(AcquireClanLock{id, eve, lock, 60}));
        EXPECT_EQ(told(), 1) << "nobody fights so fast";
        ASSERT_TRUE(Asked(ReleaseClanLock{id, eve, lock}));
    }
    now += 60;
    ASSERT_TRUE(Asked(AcquireClanLock{id, eve, lock, 60}));
    EXPECT_EQ(told(), 2);
    now += 30;
    ASSERT_TRUE(Asked(AcquireClanLock{id, eve, lock, 60}));
    EXPECT_EQ(told(), 2) << "it is still the same fight";
}

TEST_F(ForgedCalls, NobodyCanJoinAnAllianceToCallOffItsWar) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string war = NextWar();
    auto enlist = [&](const UserId& who, const char* takesPart) {
        PlayerKey::SetForTests(who.id);
        const Json body =
            Json::Object({{"userName", who.id}, {"clanId", (*wolves)->id}, {"leagueId", war}, {"status", takesPart}});
        HttpRequest call =
            HttpRequest::PostJson(service->Address() + "/qvgamesapi/userParticipate/update", body.Print());
        PlayerKey::AddTo(call, {service->Address()});
        return Json::Parse(Http::SendAndWait(call).Text()).Or({})["status"].Text();
    };
    EXPECT_EQ(enlist(ana, "1"), "ok");
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{(*wolves)->id, eve}}));
    EXPECT_EQ(enlist(eve, "0"), "error");
    EXPECT_EQ(enlist(eve, "1"), "ok");
    EXPECT_EQ(enlist(ana, "0"), "ok");
}

TEST_F(ForgedCalls, ARequestAboutTooManyPlayersIsRefused) {
    PlayerKey::SetForTests("eve");
    const std::vector<UserId> crowd(2000, UserId{"fb", "1"});
    EXPECT_TRUE(Asked(InviteUsers{eve, crowd}).IsRefused());
    EXPECT_TRUE(Asked(SendFriendRequests{eve, crowd}).IsRefused());
    const std::vector<ItemRequestCall::Gift> gifts(100, {.item = {.item = Crypto::Hex(Crypto::Md5("a gift"))}});
    EXPECT_EQ(Asked(SendGifts{eve, gifts, std::vector<UserId>(100, ana)}).Error().err_code, -40);
}

// A short compressed text can hold very many messages.
TEST_F(ForgedCalls, PackedMessagesKeepNobodyWaiting) {
    const std::string message = engine::PrintJson(
        Json::Object({{"timeStamp", std::to_string(now * 1000)}, {"data", R"({"PlayerName": "Nobody"})"}}).Print());
    std::string all = message;
    for (int i = 0; i < 20'000; ++i) all += "," + message;
    HttpRequest request = HttpRequest::PostJson(service->Address() + "/ticker/sendMsg",
                                                CryptoUtil::CompressToString(R"({"data": [)" + all + "]}"));
    PlayerKey::AddTo(request, {service->Address()});
    const double begin = Worked();
    (void)Http::SendAndWait(request);
    EXPECT_LT(Worked() - begin, 3) << "seconds in which nobody else is answered";
}

// The games of other players load these texts, so their size is limited.
TEST_F(ForgedCalls, TooLargeTextsForOthersAreRefused) {
    PlayerKey::SetForTests("eve");
    const std::string large(2 << 20, 'x');
    auto pack = Asked(CreateClan{eve, {{"tag", "Pac"}}, {{"name", "The Pack"}, {"membership", "open"}}});
    ASSERT_TRUE(pack);
    const std::string id = (*pack)->id;
    Elsewhere<SendSession> raid;
    raid.user = eve, raid.oppn = {{"username", "ana"}}, raid.result = "win", raid.league_id = large;
    EXPECT_TRUE(Asked(raid).IsRefused());
    EXPECT_TRUE(Asked(PostActivity{eve, "STORY_ENDED", {{"map", large}}}).IsRefused());
    EXPECT_TRUE(Asked(UpdateClan{{id, eve}, {}, {{"image_url", large}}}).IsRefused());
    int written = 0;
    for (int i = 0; i < 100; ++i) {
        const std::string name = std::to_string(i) + std::string(5000, 'x');
        written += bool(Asked(UpdateClanProfileScores{id, eve, "", {{name, "1"}}}));
        written += bool(Asked(CreditClanWallet{id, eve, {{name, 1}}}));
    }
    EXPECT_LT(written, 10);
}

// The service keeps its last answers, so that a repeated call gets the same answer. Large answers must not fill its
// file.
TEST_F(ForgedCalls, LargeAnswersDoNotFillTheServicesFile) {
    const std::string file = TestFolder() + "/answers.jsonl";
    auto start = [&] {
        Http::Close();
        service.reset();
        service = std::make_unique<LocalService>(
            LocalService::Options{.file = file, .isShared = true, .clock = [this] { return now; }});
        Point(service->BackendUrl());
    };
    start();
    eve = At("eve");
    auto pack = Asked(CreateClan{eve, {{"tag", "Pac"}}, {{"name", "The Pack"}}});
    ASSERT_TRUE(pack);
    const std::string sets = EventSets::Key(IdOf("EVENT_SET"));
    for (int i = 0; i < 20; ++i)
        ASSERT_TRUE(Asked(UpdateClanSavedData((*pack)->id, eve, {{sets, std::string(500'000, char('a' + i))}})));
    start();  // a restart of the service writes its file anew
    EXPECT_LT(Files::Read(file).Or({}).size(), 10'400'000u);
}

TEST_F(ForgedCalls, NobodyCanStartAnyNumberOfTimers) {
    PlayerKey::SetForTests("eve");
    int started = 0;
    for (int i = 0; i < 200; ++i) started += bool(Asked(AddTimer{.owner = eve, .period = 1}));
    EXPECT_GT(started, 0);
    EXPECT_LT(started, 100);
}

// The answer would contain the file once for each part.
TEST_F(ForgedCalls, ARequestForPartsOfAnAnswerIsRefused) {
    HttpRequest request = HttpRequest::Get(service->Address() + "/gameVariables", 10);
    request.headers.emplace_back("Range", "bytes=0-,0-,0-");
    EXPECT_EQ(Http::SendAndWait(request).status, 400);
}

TEST_F(ForgedCalls, LongListsKeepNobodyWaiting) {
    PlayerKey::SetForTests("eve");
    auto pack = Asked(CreateClan{eve, {{"tag", "Pac"}}, {{"name", "The Pack"}, {"membership", "open"}}});
    ASSERT_TRUE(pack);
    WarPersistentData wars;
    wars.History.resize(8'000, PastWar{.LeagueID = "a war that never was"});
    TextObject names;
    for (int i = 0; i < 30'000; ++i) names[std::to_string(i)] = "1";
    const double begin = Worked();
    (void)Asked(UpdateClanSavedData((*pack)->id, eve, {{PersistantDataKey, engine::PrintJson(wars)}}));
    EXPECT_TRUE(Asked(UpdateClan{{(*pack)->id, eve}, names, {}}).IsRefused());
    EXPECT_LT(Worked() - begin, 3) << "seconds in which nobody else is answered";
}

TEST_F(ForgedCalls, OneMemberCannotPushOutWhatOthersWrite) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const ClanCall own{(*wolves)->id, ana};
    PlayerKey::SetForTests("eve");
    ASSERT_TRUE(Asked(JoinClan{{own.clanId, eve}}));
    int news = 0;
    for (int i = 0; i < 100; ++i) news += bool(Asked(PostClanActivity{{own.clanId, eve}, "CLAN_MSG", {{"tag", "x"}}}));
    EXPECT_LT(news, 50);
    Asked(UpdateClan{{own.clanId, eve}, {{"_custom_x", std::string(99'000, 'x')}}, {}}).IsRefused();
    PlayerKey::SetForTests("ana");
    EXPECT_TRUE(Asked(UpdateClan{own, {{"tag", "Pack"}, {"country", std::string(5'000, 'x')}}, {}}));
}

TEST_F(ForgedCalls, NobodyCanPushOutAnAlliancesNews) {
    PlayerKey::SetForTests("ana");
    auto wolves = Asked(CreateClan{ana, {{"tag", "Wol"}}, {{"name", "Wolves"}, {"membership", "open"}}});
    ASSERT_TRUE(wolves);
    const std::string id = (*wolves)->id;
    ASSERT_TRUE(Asked(PostClanActivity{{id, ana}, "CLAN_MSG", {{"tag", "x"}}}));
    auto newsOf = [&](const UserId& who, ActivityType type) {
        std::size_t found = 0;
        for (int start = 0; start < 400; start += 100)
            for (auto& one : *Asked(GetClanActivities{id, 0, start, 100}))
                found += one->activityType == type && one->about && one->about->userName == who.id;
        return found;
    };
    const std::size_t own = newsOf(ana, ActivityType::CLAN_MSG);
    EXPECT_EQ(own, 1u);
    PlayerKey::SetForTests("eve");
    for (int i = 0; i < 160; ++i) ASSERT_TRUE(Asked(JoinClan{{id, eve}}) && Asked(LeaveClan{{id, eve}}));
    EXPECT_LT(newsOf(eve, ActivityType::CLAN_JOINED), 10u);
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    for (int i = 0; i < 320; ++i, now += 31) (void)Asked(PostClanActivity{{id, eve}, "CLAN_MSG", {{"tag", "x"}}});
    EXPECT_GT(newsOf(eve, ActivityType::CLAN_MSG), 200u);
    EXPECT_EQ(newsOf(ana, ActivityType::CLAN_MSG), own);
}

TEST_F(ForgedCalls, NobodyCanGiveABotRobotsThatAreTooStrongForItsLevel) {
    const UserId bot{"username", "Bot_07"};
    auto best = [&] {
        const PlayerProfileData page = PlayerProfileData::Of(**Asked(GetProfile{bot}));
        return page.GetTopCharacters(1)[0]->CharacterRating();
    };
    const float before = best();
    Elsewhere<SendSession> fight;
    fight.user = eve, fight.oppn = {bot}, fight.result = "tie";
    std::string& robots = fight.custom["oppn_customData"];
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        for (const char* strength : {"STAR_6|99999|9|99|0|0", "STAR_5|0|4|99|0|99", "STAR_1|1e30|0|0|0|9"})
            robots += fmt::format("{}|{};", NameOf(robot->m_eNames), strength);
    ASSERT_TRUE(Asked(fight));
    EXPECT_GT(before, 0);
    EXPECT_LT(best(), before * 1.5f + 150);
}

TEST_F(ForgedCalls, ScoresForUnknownEventsAreNotKept) {
    const std::string file = TestFolder() + "/scores.jsonl";
    Http::Close();
    service.reset();
    service = std::make_unique<LocalService>(LocalService::Options{.file = file, .isShared = true});
    Point(service->BackendUrl());
    eve = At("eve");
    auto size = [&] { return Files::Read(file).Or({}).size(); };
    const std::size_t before = size();
    for (int i = 0; i < 50; ++i)
        ASSERT_TRUE(Asked(UpdateProfileScores{eve, fmt::format("{}", i), {{std::string(1500, 'x'), "1"}}}));
    EXPECT_LT(size() - before, 400'000u);
}

TEST_F(ForgedCalls, NobodyCanTakeANameBetweenWhichAPlayerOftenChanges) {
    PlayerKey::SetForTests("ana");
    const char* names[] = {"ana", "AnaVolt", "Sparky"};
    for (int i = 0; i < 12; ++i)
        ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{{"username", names[i % 3]}, {{"username", names[(i + 1) % 3]}}}}));
    PlayerKey::SetForTests("eve");
    for (const char* name : names) EXPECT_TRUE(Asked(CreateProfile{{"username", name}, {}}).IsRefused()) << name;
}

// Calls that the game itself never sends, to a service that several players share.
#include "alliance/events/EventSetData.h"
#include "online/BackendFixture.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/MatchCalls.h"
#include "platform/manager/PlayerKey.h"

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
    UserId ana, eve;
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
    const std::string id = (*wolves)->id, guards = EventSets::StatsKey("5", 1, 0, "ana");
    ASSERT_TRUE(Asked(UpdateClanSavedData(id, ana, {{guards, "strong"}})));
    PlayerKey::SetForTests("eve");
    EXPECT_EQ(Word(GetClanWallet{id}), "E_GROUP_CLAN_PERMISSION_DENIED");
    ASSERT_TRUE(Asked(JoinClan{{id, eve}}));
    EXPECT_TRUE(Asked(GetClanWallet{id}));
    EXPECT_EQ(Word(UpdateClanSavedData(id, eve, {{guards, ""}})), "E_GROUP_CLAN_PERMISSION_DENIED");

    auto tells = [&](const char* name) {
        HttpRequest score = HttpRequest::PostJson(service->Address() + "/leaderboard/submitScoreQV",
                                                  Json::Object({{"id", name}, {"point", "5"}}).Print());
        PlayerKey::AddTo(score, {service->Address()});
        return Json::Parse(Http::SendAndWait(score).Text()).Or({})["status"].Text() == "ok";
    };
    EXPECT_FALSE(tells("ana"));
    EXPECT_TRUE(tells("eve"));
}

TEST_F(ForgedCalls, OneSenderCannotFillAnothersMailbox) {
    At("ben");
    ASSERT_TRUE(Asked(SendFriendRequests{{"username", "ben"}, {ana}}));
    PlayerKey::SetForTests("eve");
    Elsewhere<SendSession> raid;
    raid.user = eve, raid.oppn = {{"username", "ana"}}, raid.result = "win";
    for (int i = 0; i < 250; ++i) ASSERT_TRUE(Asked(raid));
    PlayerKey::SetForTests("ana");
    int others = 0, eves = 0;
    for (std::vector<OBNotificationMessage> mail; !(mail = Mail(ana)).empty();)
        for (auto& message : mail) ++(message.type == OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION ? eves : others);
    EXPECT_GT(others, 0);
    EXPECT_LE(eves, 30);
}

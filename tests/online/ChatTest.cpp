#include <algorithm>
#include <chrono>
#include <thread>

#include "Asked.h"
#include "Line.h"
#include "OnlineFixture.h"
#include "alliance/AllianceMessage.h"
#include "core/GameClock.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/net/Tcp.h"
#include "engine/resources/Settings.h"
#include "localservice/ChatServer.h"
#include "online/backend/ChatConnectionInfo.h"
#include "online/backend/QV_SignedIn.h"
#include "online/chat/IrcClient.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/BoardCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncSavedData.h"

namespace {

// A user of the chat beside the running game: another player, or another device of the game's player. Sends and reads
// the lines of the chat's protocol directly.
class Other : public engine::Tracked {
public:
    explicit Other(const std::string& userName, const std::string& nick = "") : name(userName) {
        info = *Asked(JoinChat{{"username", name}});
        if (!nick.empty()) info.auth.nick = nick;
        Come();
    }
    ~Other() { ExpireMark(); }
    void Come() {
        client = std::make_unique<IrcClient>(info.server, IrcUser{info.auth.nick, info.auth.username, ""},
                                             info.auth.password);
        client->MessageReceived.Add(this, [this](const IrcUser& from, const std::string&, const std::string& text) {
            heard.push_back(from.UserName() + ": " + text);
        });
        client->ConnectAsync();
        EXPECT_TRUE(Soon([&] { return client->IsConnected(); }));
    }
    bool Hears(const std::string& part) {
        return Soon([&] {
            for (const std::string& line : heard)
                if (line.find(part) != line.npos) return true;
            return false;
        });
    }

    std::string name;
    ChatConnectionInfo info;
    std::unique_ptr<IrcClient> client;
    std::vector<std::string> heard;
};

class Chat : public OnlineService {
protected:
    bool ComeIn(const std::string& name) {
        if (!SignUp(name)) return false;
        return Chatting();
    }
    bool Chatting() {
        QV_ServerLayer::IsChatEnabled = QV_ServerLayer::IgnoreUserNameCase = true;
        QV_AsyncChat::Instance->JoinChatServer({});
        return Soon([] { return QV_AsyncChat::IsConnected(); });
    }
    bool Write(const std::string& to, const std::string& text) {
        return Soon([] { return QV_AsyncChat::Instance->ChatHandler()->IsAvailable(); }) &&
               QV_AsyncChat::Instance->SendChatMessage(to, to, text);
    }
    static const List<QV_ChatMessage>& Private() {
        return QV_AsyncChat::Instance->ChatHandler()->GetChannel("Private")->messages;
    }
    void MakeAccount(const std::string& name) {
        EXPECT_TRUE(Asked(CreateProfile{{"username", name}}));
        EXPECT_TRUE(Asked(UpdateSavedData{{"username", name}, TextMap{{"JsonSave", "some"}}}));
    }
    // Ana joins an alliance that Bela has founded, and enters its chat room. Returns the room, or null.
    Ptr<QV_ChatChannel> JoinBelasAlliance() {
        EXPECT_TRUE(SignUp("Bela"));
        EXPECT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
        Begin();
        EXPECT_TRUE(SignUp("Ana"));
        auto found = Asked(SearchClans::Where({{"name", "~=night"}}));
        if (!found || found->clans.empty() || !Asked(JoinClan::Own(*found->clans[0]))) return {};
        EXPECT_TRUE(RunUntil([] { return QV_SignedIn::Clan() && !S::IsBusy(); }, 20));
        EXPECT_TRUE(Chatting());
        return QV_AsyncChat::Instance->ChatHandler()->GetChannel(QV_ChatChannel::ChannelType::Clan);
    }
    // Ana joins an alliance of bots, and the alliance's news says that it has lost a war.
    bool LoseAWar() {
        EXPECT_TRUE(SignUp("Ana"));
        auto open = Asked(SearchClans::Where({{"membership", "open"}, {"member_count", "<20"}}));
        if (!open || open->clans.empty() || !Asked(JoinClan::Own(*open->clans[0]))) return false;
        EXPECT_TRUE(RunUntil([] { return QV_SignedIn::Clan() && !S::IsBusy(); }, 20));
        EXPECT_TRUE(Chatting());
        AllianceMessage lost{eAllianceActivityCustomMessageState::WAR_OVER, "", {"Wasps", "10", "20", "Wasps", "5"}};
        return bool(Asked(PostClanActivity::Own(ActivityType::CLAN_CUSTOM_MSG, lost.Text(), lost.Tag())));
    }
    static bool HearsOfTheWar() {
        auto room = QV_AsyncChat::Instance->ChatHandler()->GetChannel(QV_ChatChannel::ChannelType::Clan);
        return room && std::ranges::any_of(room->messages, [](auto& line) { return IsOfTheWar(line->message); });
    }
    static bool IsOfTheWar(const std::string& text) {
        return text.find("Wasps") != text.npos || text.find("10 to 20") != text.npos;
    }
    static bool Enter(Other& other, const std::string& room) {
        other.client->JoinChannel(room);
        return Soon([&] { return other.client->Channel(room); });
    }
};

TEST_F(Chat, TwoPlayersExchangePrivateMessages) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    Other bela("Bela");
    ASSERT_TRUE(Write("Bela", "Hello there"));
    EXPECT_TRUE(bela.Hears("<:|:>Hello there-<<><~>Bela<~>Bela"));
    ASSERT_TRUE(Soon([] { return Private().size() == 1; }));

    bela.client->SendMessage("<>>-7<:|:>Hi Ana-<<><~>Ana<~>Ana", "user-Ana-");
    ASSERT_TRUE(Soon([] { return Private().size() == 2; }));
    EXPECT_EQ(Private()[1]->fromName, "Bela");
    EXPECT_EQ(Private()[1]->message, "Hi Ana");
    EXPECT_FALSE(QV_AsyncChat::Instance->SendChatMessage("Ana", "Ana", "to myself"));
}

TEST_F(Chat, ASecondDeviceAsksBeforeItTakesOverThePlayer) {
    int found = 0;
    QV_AsyncChat::OnChatMultipleConnectionFound.Add(this, [&] { ++found; });
    bool hasAsked = false;
    QV_AsyncChat::OnChatOtherDeviceAsked.Add(this, [&] { hasAsked = true; });
    ASSERT_TRUE(SignUp("Ana"));
    Other phone("Ana", "user-Ana_alias_0-");
    const std::string room = phone.info.channels.at(0);
    ASSERT_TRUE(Enter(phone, room));
    ASSERT_TRUE(Chatting());
    ASSERT_TRUE(phone.Hears("-<+|->"));
    EXPECT_TRUE(Soon([&] { return hasAsked; }));
    for (const std::string& line : phone.heard)
        EXPECT_EQ(line.find("-<+>"), line.npos) << "the first device must not be told to stop";
    phone.heard.clear();

    phone.client->SendMessage("<<::>>-<+|-><:>7", room);  // the phone asks whether it may take over the player
    ASSERT_TRUE(phone.Hears("-<+>"));
    EXPECT_EQ(found, 0);
    phone.heard.clear();
    phone.client->SendMessage("<<::>>-<+|-><:>7", room);  // the phone asks again while this device is asleep
    phone.client->SendMessage("<<::>>-<+><:>7", room);    // the phone takes over the player
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_TRUE(Soon([&] { return found == 1; }));
    EXPECT_TRUE(phone.heard.empty()) << "a device that wakes up must not take the player back";
    QV_ChatHandler& chat = *QV_AsyncChat::Instance->ChatHandler();
    chat.GoOnElsewhere();
    chat.HandleApplicationPause(false);
    phone.client->SendMessage("<<::>>-<+|-><:>8", room);
    engine::RunFrames(60);
    EXPECT_TRUE(phone.heard.empty()) << "a device must be silent while the player is on the other one";
    chat.SendLastSave();
    EXPECT_TRUE(phone.Hears("-<<3>>")) << "the other device must hear that everything was saved";
    chat.GoOnHere(GameClock::Seconds());
    EXPECT_TRUE(phone.Hears("-<+>"));

    bool hasSaved = false;
    QV_AsyncChat::OnChatOtherDeviceSaved.Add(this, [&] { hasSaved = true; });
    phone.client->SendMessage("<<::>>-<<3>><:>9", room);
    EXPECT_TRUE(Soon([&] { return hasSaved; }));
    EXPECT_EQ(found, 1);
}

TEST_F(Chat, APlayerStaysOnlineWhenHisOlderConnectionEnds) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    auto old = std::make_unique<Other>("Bela");
    ASSERT_TRUE(Enter(*old, room->name) && Soon([&] { return room->HasUser("Bela"); }));
    Other back("Bela", "user-Bela_alias_0-");
    ASSERT_TRUE(Enter(back, room->name));
    old.reset();
    ASSERT_TRUE(Soon([&] { return back.client->Channel(room->name)->Users.size() == 2; }));

    QV_ChatHandler& chat = *QV_AsyncChat::Instance->ChatHandler();
    chat.AskWhetherHere("Bela");
    EXPECT_TRUE(Soon([&] { return chat.GetChannel("Private")->HasUser("Bela"); }));
    EXPECT_TRUE(room->HasUser("Bela"));
    ASSERT_TRUE(Write("Bela", "Welcome back"));
    EXPECT_TRUE(back.Hears("Welcome back"));
}

TEST_F(Chat, ARemovedMemberLeavesTheAlliancesRoom) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    const std::string clan = QV_SignedIn::ClanId();
    MakeAccount("Carl");
    ASSERT_TRUE(Asked(JoinClan{{clan, {"username", "Carl"}}}));
    Other carl("Carl");
    ASSERT_TRUE(Enter(carl, room->name) && Soon([&] { return room->HasUser("Carl"); }));
    ASSERT_TRUE(Asked(RemoveClanMember{{{clan, {"username", "Bela"}}, {{"username", "Carl"}}}}));
    now += 10;
    EXPECT_TRUE(Soon([&] { return !carl.client->Channel(room->name) && !room->HasUser("Carl"); }));
    EXPECT_TRUE(room->HasUser("Ana"));
}

TEST_F(Chat, APlayerWithABrokenConnectionSoonCountsAsOffline) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    const ChatConnectionInfo info = *Asked(JoinChat{{"username", "Bela"}});
    auto cut = TcpConnection::Open("127.0.0.1", ParseInt(info.server.substr(info.server.find(':') + 1)), 5);
    ASSERT_TRUE(cut && cut->Write(fmt::format("PASS {}\r\nNICK {}\r\nUSER {} h s :Bela\r\nJOIN {}\r\n",
                                              info.auth.password, info.auth.nick, info.auth.username, room->name)));
    ASSERT_TRUE(Soon([&] { return room->HasUser("Bela"); }));
    localservice::ChatServer::Silence = 0.5;
    EXPECT_TRUE(Soon([&] { return !room->HasUser("Bela"); }));
    EXPECT_TRUE(room->HasUser("Ana"));
    localservice::ChatServer::Silence = 60;
}

TEST_F(Chat, WithoutANickThePlayerUsesHisName) {
    Line line(service->Address(), [](const HttpRequest&, httplib::Response& reply) {
        reply.body = engine::Replace(reply.body, "\"nick\"", "\"other\"");
    });
    OBManager::SetBaseUrl(ENVIRONMENT::PRODUCTION, line.Address() + "/v1/app");
    ASSERT_TRUE(ComeIn("Ana"));
    EXPECT_EQ(QV_AsyncChat::Instance->ChatHandler()->Nick(), "user-Ana-");
    engine::Reset();  // the game must end before its connection to the service does
}

TEST_F(Chat, AWorkingChatConnectionIsKeptWhenTheNetworkReturns) {
    ASSERT_TRUE(SignUp("Ana"));
    auto tell = [] { AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::Online, ""); };
    int made = 0;
    // Reports that the network is back, also while the connection to the chat is still being opened.
    QV_AsyncChat::OnJoinChatServerSuccessEvent.Add(this, [&](auto&&) { ++made, tell(); });
    ASSERT_TRUE(Chatting());
    tell();
    engine::RunFrames(120);
    QV_AsyncChat::OnJoinChatServerSuccessEvent.RemoveAll(this);
    EXPECT_TRUE(QV_AsyncChat::IsConnected());
    EXPECT_EQ(made, 1);
}

TEST_F(Chat, OpeningTheChatReconnectsSoonAfterAnOutage) {
    std::atomic<bool> isAway = true;
    Line line(service->Address(), [&](const HttpRequest&, httplib::Response& reply) {
        if (isAway) reply.body = engine::Replace(reply.body, "\"server\"", "\"none\"");
    });
    OBManager::SetBaseUrl(ENVIRONMENT::PRODUCTION, line.Address() + "/v1/app");
    ASSERT_TRUE(SignUp("Ana"));
    QV_ServerLayer::IsChatEnabled = true;
    QV_AsyncChat::Instance->JoinChatServer({});
    engine::RunFrames(60 * 100);  // after six failed attempts, the next one comes after a minute and a half
    isAway = false;
    engine::RunFrames(60 * 20);
    EXPECT_FALSE(QV_AsyncChat::IsConnected());
    const double looked = Time::Unscaled();
    QV_AsyncChat::Hurry();
    EXPECT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    EXPECT_LT(Time::Unscaled() - looked, 60);
    engine::Reset();  // the game must end before its connection to the service does
}

TEST_F(Chat, MessagesFromThePlayersOtherDeviceCountAsRead) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    Other phone("Ana", "user-Ana_alias_0-");
    ASSERT_TRUE(Enter(phone, room->name));
    phone.client->SendMessage("<>>-7<:|:>On my way-<<>", room->name);
    ASSERT_TRUE(Soon([&] { return std::ranges::count(room->messages, "On my way", &QV_ChatMessage::message); }));
    auto text = std::ranges::find(room->messages, "On my way", &QV_ChatMessage::message);
    EXPECT_FALSE((*text)->bIsNew);
}

TEST_F(Chat, MessagesHaveThePlayersNewName) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    Other bela("Bela");
    ASSERT_TRUE(Asked(UpdateUserName("Anna")));
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    ASSERT_TRUE(Write("Bela", "It is me"));
    EXPECT_TRUE(bela.Hears("Anna: "));
    auto before = QV_ChatMessage::Unpack("0<Ana<Ana<Bela<Bela<Hello<1<id<");
    ASSERT_TRUE(before);
    EXPECT_EQ(before->Partner(), "Bela");

    auto write = [](const char* name, const char* key) {
        return bool(Asked(UpdateSavedData{{"username", name}, TextMap{{key, "0<Bela<Bela<Ana<Ana<Hello<1<id<"}}}));
    };
    EXPECT_TRUE(write("Ana", "#OLH#|#Private|0|Bela|1"));  // from somebody who only knows the old name
    EXPECT_FALSE(write("Ana", "gameData"));
    EXPECT_FALSE(write("Nobody", "#OLH#|#Private|0|Bela|1"));
}

TEST_F(Chat, PrivateConversationsStayAfterAChangeOfName) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    Other bela("Bela");
    ASSERT_TRUE(Write("Bela", "Hello"));
    ASSERT_TRUE(Soon([] { return Private().size() == 1; }));
    QV_AsyncChat::Instance->FollowNewName("Bela", "Belinda");
    EXPECT_EQ(Private()[0]->Partner(), "Belinda");
    for (const char* name : {"Anna", "Annika"}) {
        ASSERT_TRUE(Asked(UpdateUserName(name)));
        ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected() && !S::IsBusy(); }));
        ASSERT_EQ(Private().size(), 1u);
        EXPECT_TRUE(Private()[0]->IsMine());
        EXPECT_EQ(Private()[0]->Partner(), "Belinda");
    }
    EXPECT_FALSE(Asked(UpdateProfile{{"username", "Bela"}, {{"username", "Ana"}}}))
        << "others may still use the old name";
    EXPECT_TRUE(Asked(UpdateUserName("Ana"))) << "she can have her old name back";
}

// The player sees the messages at each start of the game. They stay unread until he reads them.
TEST_F(Chat, APlayerFindsMessagesThatWereLeftWhileHeWasOffline) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    ASSERT_TRUE(Write("Bela", "Are you there?"));
    ASSERT_TRUE(Write("Bela", "Call me back"));
    ASSERT_TRUE(Soon([] { return Private().size() == 2; }));
    bool isRefused = false;
    QV_AsyncChat::OnChatMessageSentFailureEvent.Add(this, [&](auto&&) { isRefused = true; });
    ASSERT_TRUE(Write("Bela", "One too many"));
    EXPECT_TRUE(Soon([&] { return isRefused; }));
    QV_AsyncChat::OnChatMessageSentFailureEvent.RemoveAll(this);

    for (int time = 0; time < 3; ++time) {
        Begin();
        ASSERT_TRUE(SignIn("Bela"));
        ASSERT_TRUE(Chatting());
        ASSERT_EQ(Private().size(), 2u);
        EXPECT_EQ(Private()[0]->message, "Are you there?");
        EXPECT_EQ(Private()[1]->displayName, "Ana");
        EXPECT_EQ(Private()[1]->msgType, QV_ChatChannel::ChannelType::UserToUser);
        EXPECT_EQ(Private()[1]->bIsNew, time < 2);
        QV_ChatHandler& chat = *QV_AsyncChat::Instance->ChatHandler();
        if (time == 1) chat.HaveRead(*chat.GetChannel(QV_ChatChannel::Private), "Ana");
        EXPECT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [] {
            if (Private()[0]->message.empty()) return;
            QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"JsonSave", "progress"}});
        }));
        engine::RunFrames(60 * 12);
        ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    }
    GameClock::SetTest(now + 16 * 86400);  // the game stays open for 16 days, until the messages are too old to be kept
    EXPECT_TRUE(Soon([] { return Private().empty(); }));
    GameClock::SetTest(0);
}

TEST_F(Chat, MessagesReceivedOnAnotherDeviceOrWhileAwayAreLoaded) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    auto pack = [](const char* text) {
        return fmt::format("0<Bela<Bela<Ana<Ana<{}<{}<Bela|1|{}<new", text, GameClock::Seconds() - 100, text);
    };
    auto isRead = [](const char* text, bool isNew) {
        return std::ranges::any_of(Private(), [&](auto& one) { return one->message == text && one->bIsNew == isNew; });
    };
    auto read = [] {
        QV_ChatHandler& chat = *QV_AsyncChat::Instance->ChatHandler();
        chat.HaveRead(*chat.GetChannel(QV_ChatChannel::Private));
        engine::RunFrames(60);
        return RunUntil([] { return Http::Pending() == 0; }, 5);
    };
    QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"JsonSave", "progress"}});
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    QV_AsyncChat::Instance->DisconnectChatServer();
    const std::string key = "#OLH#|#Private|0|Bela|1|1";
    ASSERT_TRUE(Asked(UpdateSavedData{{"username", "Ana"}, TextMap{{key, pack("Left")}}}));
    ASSERT_TRUE(Chatting());
    ASSERT_TRUE(Soon([&] { return isRead("Left", true); }));
    ASSERT_TRUE(read());
    EXPECT_FALSE(Asked(GetSavedData{S::Me()})->Texts().contains(key));

    const std::int64_t known = QV_AsyncSavedData::Instance->SavedRevision();
    const TextMap there{{"#LH#|#Private|0", pack("Elsewhere") + ">"}, {"ChatBanList", "user-Carl-"}};
    ASSERT_TRUE(Asked(UpdateSavedData{S::Me(), there, known}));
    QV_AsyncSavedData::Instance->GetUserSavedData();
    ASSERT_TRUE(Soon([&] { return isRead("Elsewhere", true); }));
    EXPECT_TRUE(isRead("Left", false));
    EXPECT_TRUE(QV_AsyncChat::Instance->ChatHandler()->IsBanned("Carl"));
    ASSERT_TRUE(read());
    const std::string kept = Asked(GetSavedData{S::Me()})->Texts().at("#LH#|#Private|0");
    for (const char* text : {"Left", "Elsewhere"}) EXPECT_NE(kept.find(text), kept.npos) << text;
}

TEST_F(Chat, ABanSurvivesASaveOfAnotherDevice) {
    ASSERT_TRUE(ComeIn("Ana"));
    QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"ChatBanList", ""}});
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    const std::int64_t known = QV_AsyncSavedData::Instance->SavedRevision();
    ASSERT_TRUE(Asked(UpdateSavedData{S::Me(), TextMap{{"JsonSave", "elsewhere"}}, known}));
    ASSERT_TRUE(QV_AsyncChat::Instance->ChatHandler()->BanUser("Carl"));
    engine::RunFrames(120);
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    EXPECT_TRUE(QV_AsyncChat::Instance->ChatHandler()->IsBanned("Carl"));
    const TextMap saved = Asked(GetSavedData{S::Me()})->Texts();
    EXPECT_EQ(saved.at("ChatBanList"), "user-Carl-");
    EXPECT_EQ(saved.at("JsonSave"), "elsewhere");
}

TEST_F(Chat, AMessageToAnUnknownPlayerFails) {
    ASSERT_TRUE(ComeIn("Ana"));
    bool isRefused = false;
    QV_AsyncChat::OnChatMessageSentFailureEvent.Add(this, [&](auto&&) { isRefused = true; });
    ASSERT_TRUE(Write("Nobody", "Hello"));
    EXPECT_TRUE(Soon([&] { return isRefused; }));
    QV_AsyncChat::OnChatMessageSentFailureEvent.RemoveAll(this);
    EXPECT_TRUE(Private().empty());
}

TEST_F(Chat, MoreMessagesCanBeLeftAfterThePlayerWasOnline) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    for (const char* text : {"Are you there?", "Call me back"}) ASSERT_TRUE(Write("Bela", text));
    ASSERT_TRUE(Soon([] { return Private().size() == 2; }));
    auto isHere = [] {
        QV_ChatHandler& chat = *QV_AsyncChat::Instance->ChatHandler();
        chat.AskWhetherHere("Bela");
        engine::RunFrames(30);
        return chat.IsUserConnected("Bela");
    };
    auto bela = std::make_unique<Other>("Bela");
    ASSERT_TRUE(Soon(isHere));
    bela.reset();
    ASSERT_TRUE(Soon([&] { return !isHere(); }));
    ASSERT_TRUE(Write("Bela", "Next time, then"));
    EXPECT_TRUE(Soon([] { return Private().size() == 3; }));
}

TEST_F(Chat, MessagesOfABannedPlayerAreDroppedForGood) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    EXPECT_TRUE(QV_AsyncChat::Instance->ChatHandler()->BanUser("bela"));
    EXPECT_FALSE(QV_AsyncChat::Instance->ChatHandler()->BanUser("Ana"));
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    const std::string key = "#OLH#|#Private|0|Bela|1|1";
    const std::string left = fmt::format("0<Bela<Bela<Ana<Ana<Coward<{}<Bela|1|1<", GameClock::Seconds());
    ASSERT_TRUE(Asked(UpdateSavedData{{"username", "Ana"}, TextMap{{key, left}}}));
    Begin();
    ASSERT_TRUE(SignIn("Ana"));
    ASSERT_TRUE(Chatting());
    QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"JsonSave", "progress"}});
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    EXPECT_FALSE(Asked(GetSavedData{S::Me()})->Texts().contains(key))
        << "the message would appear after the end of the ban";
    Other bela("Bela");
    bela.client->SendMessage("<>>-1<:|:>You lose-<<>", "user-Ana-");
    bela.client->SendMessage("<>>-2<:|:>Again-<<>", "user-Ana-");
    ASSERT_TRUE(Write("Bela", "Let me be"));
    ASSERT_TRUE(bela.Hears("Let me be"));  // Bela's two messages were sent earlier, so they would have arrived by now
    EXPECT_TRUE(Private().empty() || Private().front()->message == "Let me be");
    EXPECT_TRUE(QV_AsyncChat::Instance->ChatHandler()->UnbanUser("Bela"));
    bela.client->SendMessage("<>>-3<:|:>Sorry-<<>", "user-Ana-");
    EXPECT_TRUE(Soon([] { return !Private().empty() && Private().back()->message == "Sorry"; }));
}

TEST_F(Chat, MessagesFromBeforeABanStay) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    Other bela("Bela");
    bela.client->SendMessage("<>>-1<:|:>Good luck-<<>", "user-Ana-");
    ASSERT_TRUE(Soon([] { return Private().size() == 1; }));
    EXPECT_TRUE(QV_AsyncChat::Instance->ChatHandler()->BanUser("Bela"));
    engine::RunFrames(60);
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    const std::string later = fmt::format("0<Bela<Bela<Ana<Ana<Coward<{}<Bela|1|2<", GameClock::Seconds());
    ASSERT_TRUE(Asked(UpdateSavedData{{"username", "Ana"}, TextMap{{"#OLH#|#Private|0|Bela|1|2", later}}}));
    Begin();
    ASSERT_TRUE(SignIn("Ana") && Chatting());
    ASSERT_EQ(Private().size(), 1u);
    EXPECT_EQ(Private()[0]->message, "Good luck");
}

TEST_F(Chat, MaliciousMessagesAreCleaned) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    Other bela("Bela");
    const std::pair<std::string, std::string> lines[] = {
        {"<>>-1<:|:>" + std::string(700, 'x') + "-<<>", std::string(IrcClient::LongestText, 'x')},
        {"<>>-2<:|:>a<b>c<~>Somebody<~>Else", "abc~Somebody~Else"},
        {"<>>-<:|:><<::>>-<-><:>1", "::--:1"},
        {"<>>-4|9|<:|:>0<Ana<Ana<Ana<Ana<gold<1<1<-<<>", "0AnaAnaAnaAnagold11"},
    };
    for (auto& [sent, shown] : lines) {
        std::size_t before = Private().size();
        bela.client->SendMessage(sent, "user-Ana-");
        ASSERT_TRUE(Soon([&] { return Private().size() > before; })) << sent;
        EXPECT_EQ(Private().back()->message, shown);
        EXPECT_EQ(Private().back()->fromName, "Bela");
        auto again = QV_ChatMessage::Unpack(Private().back()->Pack());
        ASSERT_TRUE(again);
        EXPECT_EQ(again->message, shown);
    }
    std::size_t known = Private().size();
    bela.client->SendMessage("just words", "user-Ana-");
    bela.client->SendMessage("<<::>>", "user-Ana-");
    bela.client->SendMessage("<<::>>-<<+>>", "user-Ana-");
    bela.client->SendMessage("BEGINHIST", "user-Ana-");
    bela.client->SendMessage("<>>-5<:|:>\x01\x02-<<>", "user-Ana-");
    bela.client->SendMessage("<>>-6<:|:>still here-<<>", "user-Ana-");
    ASSERT_TRUE(Soon([&] { return Private().size() > known; }));
    EXPECT_EQ(Private().back()->message, "still here");
    EXPECT_THROW(bela.client->SendMessage("two\r\nQUIT", "user-Ana-"), std::invalid_argument);
}

// Each player has a name, and a chat room for his own devices. No other player may use them.
TEST_F(Chat, NobodyCanEnterTheChatUnderAnothersName) {
    MakeAccount("Bela");
    ASSERT_TRUE(ComeIn("Ana"));
    Other bela("Bela");
    struct {
        IrcUser who;
        std::string password;
    } refused[] = {
        {IrcUser::Of("Ana"), bela.info.auth.password}, {IrcUser::Of("Bela"), "guessed"}, {IrcUser::Of("Bela"), ""}};
    for (auto& [who, password] : refused) {
        IrcClient client(bela.info.server, who, password);
        bool isRefused = false;
        client.NetworkError.Add(this, [&](const std::string& why) { isRefused = why.find("wrong name") != why.npos; });
        client.ConnectAsync();
        EXPECT_TRUE(Soon([&] { return isRefused; })) << who.Nick;
    }
    std::string room = QV_AsyncChat::Instance->ChatHandler()->GetChannel(QV_ChatChannel::ChannelType::Alias)->name;
    bela.client->JoinChannel(room);
    bela.client->Nick("user-Ana-");
    bela.client->SendMessage("<>>-1<:|:>It is me-<<>", "user-Ana-");
    ASSERT_TRUE(Soon([] { return !Private().empty(); }));
    EXPECT_EQ(Private().back()->fromName, "Bela");
    EXPECT_FALSE(bela.client->Channel(room));
}

// An older version of the service may have allowed a name that looks like another player's, such as "Ana-x" beside
// "Ana".
TEST_F(Chat, ANameThatBeginsLikeAnothersIsRefusedInTheChat) {
    MakeAccount("Eve_x");
    service.reset();
    const std::string file = TestFolder() + "/service.jsonl";
    const std::string before = engine::Replace(*Files::Read(file), "eve_x", "ana-x");
    ASSERT_TRUE(Files::WriteWhole(file, engine::Replace(before, "Eve_x", "Ana-x")));
    service = std::make_unique<LocalService>(
        LocalService::Options{.file = file, .gameName = "GAME", .clock = [this] { return now.load(); }});
    Begin();
    ASSERT_TRUE(ComeIn("Ana"));
    auto eve = Asked(JoinChat{{"username", "Ana-x"}});
    ASSERT_TRUE(eve);
    IrcClient client(eve->server, IrcUser{eve->auth.nick, eve->auth.username, ""}, eve->auth.password);
    bool isRefused = false;
    client.NetworkError.Add(this, [&](const std::string& why) { isRefused = why.find("wrong name") != why.npos; });
    client.ConnectAsync();
    EXPECT_TRUE(Soon([&] { return isRefused || client.IsConnected(); }) && isRefused);
}

TEST_F(Chat, AFullChatServerIsToldApartFromOtherErrors) {
    ASSERT_TRUE(SignUp("Ana"));
    int refreshed = 0;
    QV_AsyncChat::OnChatChannelsRefreshedEvent.Add(this, [&](auto&) { ++refreshed; });
    for (const char* why : {"server is full", "Throttled: Reconnecting too fast", "Ping timeout"}) {
        auto listener = TcpListener::Open(0);
        ASSERT_TRUE(listener);
        std::thread server([&] {
            auto guest = listener->Accept();
            (void)guest->ReadLine();
            (void)guest->Write(fmt::format("ERROR :Closing Link: user-Ana- ({})\r\n", why));
            (void)guest->ReadLine();
        });
        QV_ChatHandler handler("");
        handler.Connect({"127.0.0.1:" + std::to_string(listener->Port()), {"username-Ana", "", "user-Ana-"}, {}});
        EXPECT_TRUE(Soon([&] { return !handler.IsConnecting(); }));
        EXPECT_EQ(handler.TakeServerFull(), std::string_view(why).ends_with("full"));
        EXPECT_FALSE(handler.TakeServerFull()) << "must be reported only once";
        EXPECT_EQ(handler.TakeThrottled(), std::string_view(why).starts_with("Throttled"));
        refreshed = 0, handler.Update();
        EXPECT_EQ(refreshed, 1) << "pages must show that nobody is known to be online";
        server.join();
    }
}

TEST_F(Chat, SilentConnectionsDoNotBlockTheChat) {
    ASSERT_TRUE(SignUp("Ana"));
    std::string server = Asked(JoinChat{S::Me()})->server;
    std::vector<TcpConnection> strangers;
    for (int i = 0; i < 32; ++i)
        strangers.push_back(*TcpConnection::Open("127.0.0.1", ParseInt(server.substr(server.find(':') + 1)), 5));
    EXPECT_TRUE(Soon([&] { return Chatting(); }));
}

// A message that the server hasn't confirmed is sent again over the next connection.
TEST_F(Chat, AMessageIsSentAgainAfterABrokenConnection) {
    ASSERT_TRUE(SignUp("Ana"));
    auto listener = TcpListener::Open(0);
    ASSERT_TRUE(listener);
    std::vector<std::string> heard;
    std::thread server([&] {
        for (int connection = 0; connection < 2; ++connection) {
            auto guest = listener->Accept();
            while (auto line = guest->ReadLine()) {
                if (line->starts_with("USER")) (void)guest->Write(":x 422 user-Ana- :none\r\n");
                if (line->starts_with("ISON")) (void)guest->Write(":x 303 user-Ana- :user-Bela-\r\n");
                if (line->starts_with("PING")) (void)guest->Write(":x PONG x :" + line->substr(6) + "\r\n");
                if (!line->starts_with("PRIVMSG")) continue;
                heard.push_back(*line);
                if (connection == 0) break;
            }
        }
    });
    QV_ChatHandler handler("");
    ChatConnectionInfo info{"127.0.0.1:" + std::to_string(listener->Port()), {"username-Ana", "", "user-Ana-"}, {}};
    handler.Connect(info);
    ASSERT_TRUE(Soon([&] { return handler.IsConnected(); }));
    handler.AskWhetherHere("Bela");
    ASSERT_TRUE(Soon([&] { return handler.IsUserConnected("Bela"); }));
    EXPECT_TRUE(handler.SendPrivateMessage("Bela", "Bela", "Hello"));
    EXPECT_FALSE(handler.SendPrivateMessage("Bela", "Bela", "Too fast"));
    EXPECT_EQ(handler.TextsIn(*handler.GetChannel("Private")).size(), 1u)
        << "the player must see his own message at once";
    ASSERT_TRUE(Soon([&] { return !handler.IsConnected(); }));
    EXPECT_TRUE(handler.GetChannel("Private")->messages.empty());
    handler.Connect(info);
    EXPECT_TRUE(Soon([&] { return handler.GetChannel("Private")->messages.size() == 1; }));
    EXPECT_FALSE(handler.IsUserConnected("Bela")) << "without a connection, nobody is known to be online";
    // Closes the second connection, so that the server's thread ends.
    handler.Connect({"127.0.0.1:1", "username-Ana", "", "", {}});
    server.join();
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0], heard[1]);
}

TEST_F(Chat, BotsAnswerPrivateMessages) {
    ASSERT_TRUE(ComeIn("Ana"));
    ASSERT_TRUE(Write("Bot_03", "Hello!"));
    ASSERT_TRUE(Soon([] { return Private().size() == 1; }));
    now += 10;
    ASSERT_TRUE(Soon([] { return Private().size() == 2; }));
    EXPECT_EQ(Private().back()->fromName, "Bot_03");
    EXPECT_EQ(Private().back()->displayName, "Okoro");
    for (std::size_t lines : {4, 6, 8}) {
        const std::string before = Private().back()->message;
        ASSERT_TRUE(Write("Bot_03", "Really"));
        ASSERT_TRUE(Soon([&] { return Private().size() == lines - 1; }));
        now += 10;
        ASSERT_TRUE(Soon([&] { return Private().size() == lines; }));
        EXPECT_NE(Private().back()->message, before) << "the bot must not repeat itself";
    }
}

TEST_F(Chat, MessagesOfTheSameSecondKeepTheirOrderAfterARestart) {
    ASSERT_TRUE(ComeIn("Ana"));
    auto read = [] {
        std::string all;
        for (auto& text : Private()) all += text->message + " ";
        return all;
    };
    GameClock::SetTest(GameClock::Seconds());
    for (const char* text : {"One", "Two", "Three"}) ASSERT_TRUE(Write("Bot_03", text));
    ASSERT_TRUE(Soon([&] { return read() == "One Two Three "; })) << read();
    GameClock::SetTest(0);
    engine::RunFrames(60);
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    Begin();
    ASSERT_TRUE(SignIn("Ana") && Chatting());
    EXPECT_TRUE(Soon([&] { return read() == "One Two Three "; })) << read();
}

TEST_F(Chat, BotsCommentOnEventsOfTheirAlliance) {
    ASSERT_TRUE(LoseAWar());
    now += 300;
    EXPECT_TRUE(Soon(HearsOfTheWar));
}

TEST_F(Chat, MessagesStayAndBotsGoOnTalkingAfterTheClockWasAhead) {
    constexpr std::int64_t Ahead = 40 * 86400;
    now += Ahead;
    ASSERT_TRUE(LoseAWar());
    now += 300;
    ASSERT_TRUE(Write("Bot_03", "Hello!"));
    ASSERT_TRUE(Soon([] { return Private().size() == 1; }));
    engine::RunFrames(60);
    ASSERT_TRUE(RunUntil([] { return Http::Pending() == 0; }, 5));
    now -= Ahead;
    Begin();
    ASSERT_TRUE(SignIn("Ana") && Chatting());
    ASSERT_EQ(Private().size(), 1u);
    EXPECT_LE(Private()[0]->timeStampSec, now);
    // Whether the newest message is unread, and was written more than an hour after the restart.
    auto hasNews = [&, since = std::int64_t(now)] {
        auto room = QV_AsyncChat::Instance->ChatHandler()->GetChannel(QV_ChatChannel::ChannelType::Clan);
        if (!room || room->messages.empty()) return false;
        const QV_ChatMessage& last = *room->messages.back();
        return last.bIsNew && last.timeStampSec > since + 3600 && last.timeStampSec <= now + 60;
    };
    for (int hours = 0; hours < 48 && !hasNews(); hours += 6) now += 6 * 3600, engine::RunFrames(300);
    EXPECT_TRUE(hasNews()) << "bots must talk every day";
}

TEST_F(Chat, AskingForTheHistoryTakesNoMessagesFromOthers) {
    ASSERT_TRUE(LoseAWar());
    const std::string alliance = QV_SignedIn::ClanId(), room = "#" + alliance;
    for (const char* name : {"Carl", "Dora"}) {
        MakeAccount(name);
        ASSERT_TRUE(Asked(JoinClan{{alliance, {"username", name}}}));
    }
    Other carl("Carl"), dora("Dora");
    ASSERT_TRUE(Enter(dora, room) && Enter(carl, room));
    now += 300;
    carl.client->SendMessage("scrollback " + room + " 50", "history");
    EXPECT_TRUE(Soon([&] { return std::ranges::any_of(carl.heard, IsOfTheWar); }));
    EXPECT_TRUE(Soon([&] { return std::ranges::any_of(dora.heard, IsOfTheWar); }));
}

// At each visit, the chat's history is read first. Other requests would also make the service simulate what the
// alliance's bots have done since the last visit.
TEST_F(Chat, BotsThatHaveLeftAnAllianceWriteNothingThere) {
    MakeAccount("Carl");
    const UserId me{"username", "Carl"};
    auto open = Asked(SearchClans::Where({{"membership", "open"}, {"member_count", "<30"}}));
    ASSERT_TRUE(open && !open->clans.empty());
    const std::string alliance = open->clans[0]->id, room = "#" + alliance;
    ASSERT_TRUE(Asked(JoinClan{{alliance, me}}));
    Other carl("Carl");
    ASSERT_TRUE(Enter(carl, room));
    int gone = 0;
    for (int visit = 0; visit < 60; ++visit) {
        constexpr std::int64_t Away = 12 * 3600;
        now += Away;
        carl.heard.clear();
        carl.client->SendMessage("scrollback " + room + " 100", "history");
        ASSERT_TRUE(carl.Hears("ENDHIST"));
        auto members = Asked(GetClanMembers{alliance});
        auto news = Asked(GetClanActivities{alliance, now - Away, 0, 500});
        ASSERT_TRUE(members && news);
        for (auto& activity : *news) {
            if (activity->activityType != ActivityType::CLAN_LEFT || !activity->about) continue;
            const std::string& name = activity->about->userName;
            // Whether there is later news about the same bot, which may have joined and left again.
            auto isSinceThen = [&](auto& other) {
                return other->about && other->about->userName == name &&
                       other->creationTimeStamp > activity->creationTimeStamp;
            };
            if (std::ranges::count(*members, name, &QV_User::userName) || std::ranges::any_of(*news, isSinceThen))
                continue;
            ++gone;
            for (const std::string& line : carl.heard) {
                std::vector<std::string> parts = Split(line, "::!!::");  // room, sender, time, text
                bool isHis = parts.size() == 4 && IrcUser::Parse(parts[1]).UserName() == name;
                EXPECT_FALSE(isHis && ParseLong(parts[2]) > activity->creationTimeStamp) << line;
            }
        }
    }
    EXPECT_GT(gone, 5);
}

TEST_F(Chat, MembersAreNotifiedOfChangesInTheTreasury) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    const std::string clan = QV_SignedIn::ClanId();
    Other bela("Bela");
    ASSERT_TRUE(Enter(bela, room->name));
    ASSERT_TRUE(Asked(CreditClanWallet{clan, S::Me(), {{"currency_1", 500}}}));
    EXPECT_TRUE(bela.Hears("<:>CW_R<:>"));

    QV_SignedIn::Clan()->wallet->currencies = {};
    bela.client->SendMessage("<<::>>-<++><:>" + clan + "<:>CW_R<:>7", room->name);
    EXPECT_TRUE(Soon([] { return QV_SignedIn::Clan()->wallet->GetValue("currency_1") == 500; }));
}

TEST_F(Chat, MembersAreNotifiedEvenOfManyChangesAtOnce) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    Other bela("Bela");
    ASSERT_TRUE(Enter(bela, room->name));
    TextMap many;
    for (int i = 0; i < 200; ++i) many[fmt::format("PERFRWD::a multiplier of points-{}", i)] = "1";
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own({{"BoostItems", "[]"}})));
    EXPECT_TRUE(bela.Hears("-<<+>><:>BoostItems<:>"));
    ASSERT_TRUE(Asked(UpdateClanSavedData::Own(many)));
    EXPECT_TRUE(bela.Hears("-<<+>><:>|<>|<:>")) << "an empty list of keys, which means all";
    EXPECT_TRUE(QV_AsyncChat::IsConnected());
}

TEST_F(Chat, OtherLeadersAreNotifiedOfAnAnsweredJoinRequest) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    const UserId founder{"username", "Bela"}, carl{"username", "Carl"};
    const std::string clan = QV_SignedIn::ClanId();
    UpdateClan closes{{clan, founder}};
    closes.fields = {{"membership", "closed"}};
    MakeAccount("Carl");
    ASSERT_TRUE(Asked(closes) && Asked(PromoteClanMember{{{clan, founder}, {{"username", "Ana"}}}, "co_leader"}));
    ASSERT_TRUE(Asked(Elsewhere<JoinClan>{{{clan, carl}}}) && Asked(GetClanMembers{clan}));
    auto asks = Asked(GetClanJoinRequests{ClanCall::Own()});
    ASSERT_TRUE(asks && asks->size() == 1);
    Other bela("Bela");
    ASSERT_TRUE(Asked(RespondClanJoinRequests{ClanCall::Own(), {{false, {(*asks)[0]->id}}}}));
    EXPECT_TRUE(bela.Hears("-<<1>><:>Bela")) << "the other leader's game must fetch the open requests";
}

TEST_F(Chat, MembersAreNotifiedOfPointsWhateverTheSendersClock) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    Other bela("Bela");
    ASSERT_TRUE(Enter(bela, room->name));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    const List<QV_League> running = S::Instance->player->leagues->RunningLeagues();
    auto league =
        std::ranges::find_if(running, [](auto& one) { return !one->leaderboardConfigs.empty() && !one->id.empty(); });
    ASSERT_NE(league, running.end());
    const std::string board = (*league)->leaderboardConfigs[0]->id;
    // The player has just looked at this leaderboard, so the game has a recent copy.
    ASSERT_TRUE(Asked(GetBoard::Own(board, 10)));
    Ptr<QV_League> told;
    QV_AsyncChat::OnRefreshLeagueLeaderboard.Add(&bela, [&](Ptr<QV_League> about) { told = about; });
    const std::string slow = std::to_string(GameClock::Seconds() - 60);
    bela.client->SendMessage(
        "<<::>>-<><><:>" + engine::Join({(*league)->id, slow, board}, "|<>|") + "<:>" + (*league)->id + "<:>7",
        room->name);
    EXPECT_TRUE(Soon([&] { return told == *league; }));
}

TEST_F(Chat, MembersSeeANewMemberAtOnce) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    MakeAccount("Carl");
    now += 60;
    ASSERT_TRUE(Asked(JoinClan{{QV_SignedIn::ClanId(), {"username", "Carl"}}}));
    ASSERT_FALSE(QV_SignedIn::Clan()->HasMember("Carl"));
    Other carl("Carl");
    ASSERT_TRUE(Enter(carl, room->name));
    EXPECT_TRUE(Soon([] { return QV_SignedIn::Clan()->HasMember("Carl"); }));
}

TEST_F(Chat, MembersSeeANewNameAtOnce) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    ASSERT_TRUE(Asked(UpdateUserName("Anna")));
    EXPECT_TRUE(Soon([] { return QV_SignedIn::Clan()->HasMember("Anna"); }));

    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    Asked(UpdateProfile{{"username", "Bela"}, {{"username", "Belinda"}}});
    Other belinda("Belinda");
    ASSERT_TRUE(Enter(belinda, room->name));
    EXPECT_TRUE(Soon([] { return QV_SignedIn::Clan()->HasMember("Belinda"); }));
}

TEST_F(Chat, MessagesThatWereReadAsTheyArrivedStayReadAfterARestart) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    Other bela("Bela");
    ASSERT_TRUE(Enter(bela, room->name));
    ASSERT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    now += 20;  // the service's time; the clock of Ana's game doesn't follow yet
    bela.client->SendMessage("<>>-7<:|:>See you tomorrow-<<>", room->name);
    ASSERT_TRUE(Soon([&] { return room->NewMessagesCount() == 1; }));
    QV_AsyncChat::Instance->ChatHandler()->HaveRead(*room);
    now += 3600;
    bela.client->SendMessage("<>>-8<:|:>Where are you?-<<>", room->name);
    engine::Frame();
    engine::FileWriter::Flush();
    const std::string file = Files::DataFolder() + "/settings.json", settings = Files::Read(file).Or({});
    Begin();
    engine::FileWriter::Flush();
    ASSERT_TRUE(Files::WriteWhole(file, settings));
    Settings::Reload();
    ASSERT_TRUE(SignIn("Ana"));
    ASSERT_TRUE(Chatting());
    room = QV_AsyncChat::Instance->ChatHandler()->GetChannel(QV_ChatChannel::ChannelType::Clan);
    ASSERT_TRUE(room);
    auto isNew = [&](const char* text) {  // whether this message is unread, or -1 if it is missing
        auto line = std::ranges::find(room->messages, text, &QV_ChatMessage::message);
        return line == room->messages.end() ? -1 : int((*line)->bIsNew);
    };
    EXPECT_TRUE(Soon([&] { return isNew("Where are you?") == 1; }));
    EXPECT_EQ(isNew("See you tomorrow"), 0);
}

// Ana's clock is ahead when she writes her question, and is corrected before Bela answers.
TEST_F(Chat, AnAnswerIsSortedBehindItsQuestion) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    Other bela("Bela");
    ASSERT_TRUE(Enter(bela, room->name));
    auto talk = [&] {
        std::string lines;
        for (auto& line : room->messages)
            if (line->fromName == "Ana" || line->fromName == "Bela") lines += line->message + " ";
        return lines;
    };
    QV_ChatHandler& chat = *QV_AsyncChat::Instance->ChatHandler();
    GameClock::SetTest(now + 20);
    for (const char* text : {"Hello", "Ready?"}) {
        ASSERT_TRUE(Soon([&] { return chat.SendMessage(room, text); }));
        ASSERT_TRUE(bela.Hears(text));
    }
    ASSERT_TRUE(Soon([&] { return talk() == "Hello Ready? "; }));
    GameClock::SetTest(now + 2);
    bela.client->SendMessage("<>>-7<:|:>Yes-<<>", room->name);
    EXPECT_TRUE(Soon([&] { return talk().ends_with("Yes "); })) << talk();

    // The room's history contains a message that Ana has missed.
    List<QV_ChatMessage> told;
    for (auto& line : room->messages) told.push_back(Make<QV_ChatMessage>(*line));
    for (auto& line : told) line->bHistory = true, line->timeStampSec = now + (line->message == "Yes" ? 2 : 0);
    auto missed = Make<QV_ChatMessage>(*told.back());
    missed->message = "Wait", missed->timeStampSec = now + 1;
    told.insert(told.end() - 1, missed);
    for (auto& line : told) room->AddMessage(line);
    EXPECT_TRUE(talk().ends_with("Hello Ready? Wait Yes ")) << talk();
    GameClock::SetTest(0);
}

TEST_F(Chat, UnreadMessagesStayUnreadAfterAChangeOfName) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    Other bela("Bela");
    ASSERT_TRUE(Enter(bela, room->name));
    now += 20;
    bela.client->SendMessage("<>>-7<:|:>Are you there?-<<>", room->name);
    ASSERT_TRUE(Soon([&] { return room->NewMessagesCount() == 1; }));
    now += 20;
    ASSERT_TRUE(Asked(UpdateUserName("Anna")));
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    EXPECT_TRUE(Soon([&] {
        room = QV_AsyncChat::Instance->ChatHandler()->GetChannel(QV_ChatChannel::ChannelType::Clan);
        return room && room->NewMessagesCount() == 1;
    }));
}

TEST_F(Chat, OneSenderCannotPushOutOthersPrivateMessages) {
    QV_ChatChannel talks(QV_ChatChannel::Private, QV_ChatChannel::ChannelType::UserToUser);
    auto hear = [&](const std::string& from, int number) {
        auto message = Make<QV_ChatMessage>();
        message->fromName = from, message->message = std::to_string(number);
        message->timeStampSec = now + number, message->id = fmt::format("{}|{}|{}", from, now, number);
        EXPECT_TRUE(talks.AddMessage(message));
    };
    hear("Bela", 0);
    for (int i = 1; i <= 150; ++i) hear("Eve", i);
    EXPECT_EQ(talks.messages.front()->fromName, "Bela");
    EXPECT_EQ(talks.messages.back()->message, "150");
}

TEST_F(Chat, TheClockIsCorrectedSoonAfterTheMachineSlept) {
    ASSERT_TRUE(ComeIn("Ana"));
    QV_ServerLayer::NotificationPollInterval = 3600;  // an hour, so that the game doesn't ask the service by itself
    QV_AsyncNotices::Instance->StartPollingNotifications();
    engine::RunFrames(60);
    now += 5 * 3600;
    EXPECT_TRUE(Soon([&] { return std::abs(GameClock::Seconds() - now) < 60; }));
}

TEST_F(Chat, MessagesMissedDuringSleepGetTheirRealTime) {
    auto room = JoinBelasAlliance();
    ASSERT_TRUE(room);
    Other bela("Bela");
    ASSERT_TRUE(Enter(bela, room->name));
    // The message's age in hours, or -1 if it hasn't arrived. Seconds would not do, because the game's clock runs ahead
    // of the service's while the test waits.
    auto age = [&] {
        auto line = std::ranges::find(room->messages, "Still up?", &QV_ChatMessage::message);
        return line == room->messages.end() ? -1 : std::abs(now - (*line)->timeStampSec) / 3600;
    };
    now += 3 * 3600;
    bela.client->SendMessage("<>>-7<:|:>Still up?-<<>", room->name);
    // The message must arrive. Its age may still be wrong, because the game's clock may not have been corrected yet.
    ASSERT_TRUE(Soon([&] { return age() >= 0; }));
    S::Instance->GetCurrentTime();
    EXPECT_TRUE(Soon([&] { return age() == 0; }));
}

}  // namespace

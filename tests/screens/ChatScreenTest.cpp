#include "OnService.h"
#include "alliance/AllianceManager.h"
#include "alliance/AllianceMessage.h"
#include "alliance/AllianceTexts.h"
#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/DonationRequestData.h"
#include "config/ClanRulesData.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/UIInput.h"
#include "hub/AsyncGameManager.h"
#include "hub/AsyncLoginHandler.h"
#include "hub/GameManager.h"
#include "online/Asked.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/chat/QV_ChatChannel.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/frontend/MachineSign.h"
#include "online/records/FriendCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"
#include "screens/alliance/chat/PanelPopupAllianceUserSearch.h"
#include "tester/SeenPage.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

class ChatScreen : public OnService {};

TEST_F(ChatScreen, APlayerFindsAnotherPlayerAndTalksToHim) {
    ASSERT_TRUE(OpenEvents());  // on the way, the player chooses a user name
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ComesIn("PanelMenuSocial"));
    ASSERT_TRUE(OpenTab("Chat"));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuAllianceUserChat", "OnButton_SearchUsers"));
    ASSERT_TRUE(ShownWithin("PanelPopupAllianceUserSearch", 5));
    engine::RunFrames(30);
    EXPECT_TRUE(ShownWithin("PanelMenuSocialUserObject", 10)) << "some players are suggested";
    const std::string baron = MachineSign::Name("Bolt Baron", true);
    UIInput::Selected()->Type("Bolt Baron");
    Walkthrough::Hold(engine::Key::Return);
    ASSERT_TRUE(RunUntil([&] { return ui.Text("PanelMenuSocialUserObject", "labelName") == baron; }, 10));
    ASSERT_TRUE(Press("PanelMenuSocialUserObject", "OnButton_Message"));
    ASSERT_TRUE(ComesIn("PanelPopupAlliancePrivateChat"));
    UIInput::Selected()->Type("Hello~");  // the chat refuses the last character
    EXPECT_EQ(UIInput::Selected()->Text(), "Hello");
    Walkthrough::Hold(engine::Key::Return);
    ASSERT_TRUE(UIInput::Selected()) << "the player can go on writing";
    EXPECT_EQ(UIInput::Selected()->Text(), "");
    UIInput::Selected()->Type("So");
    Walkthrough::Hold(engine::Key::Return);
    ASSERT_TRUE(UIInput::Selected()) << "also while the next text has to wait";
    EXPECT_EQ(UIInput::Selected()->Text(), "So");
    const auto& messages = QV_AsyncChat::Instance->ChatHandler()->GetChannel("Private")->messages;
    ASSERT_TRUE(Soon([&] { return messages.size() == 1 && ui.Find("PanelMenuAllianceChatObject"); }));
    EXPECT_EQ(ui.Text("PanelMenuAllianceChatObject", "labelChat"), "Hello");
    now += 10;
    ASSERT_TRUE(Soon([&] { return messages.size() == 2; }));
    ASSERT_TRUE(Press("PanelPopupAlliancePrivateChat", "OnButton_Profile"));
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfile"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Message"));
    ASSERT_TRUE(ComesIn("PanelPopupAlliancePrivateChat"));
    ASSERT_TRUE(Press("PanelPopupAlliancePrivateChat", "OnButton_Ban"));
    EXPECT_TRUE(Soon([&] { return ui.Text("PanelPopupAlliancePrivateChat", "labelBan") == "Unmute"; }));
    ASSERT_TRUE(Press("PanelPopupAlliancePrivateChat", "OnButton_Close")) << "a conversation has only one popup";
    ASSERT_TRUE(Press("PanelPopupAllianceUserSearch", "OnButton_Close"));
    engine::RunFrames(60);
    EXPECT_EQ(ui.Text("PanelMenuAllianceUserChatObject", "labelName"), baron);
    EXPECT_EQ(ui.Text("PanelMenuAllianceUserChatObject", "labelLast"), messages.back()->message);
    now += 3 * 3600, QV_AsyncMultiplayer::Instance->GetCurrentTime();
    auto age = [this] { return ui.Text("PanelMenuAllianceUserChatObject", "labelTimeAgo"); };
    EXPECT_TRUE(RunUntil([&] { return age() == "3h ago"; }, 15))
        << "the age is updated while the page is open: " << age();
}

TEST_F(ChatScreen, BelowTheRequiredLevelTheChatNamesItAndCannotBeUsed) {
    ASSERT_TRUE(Start());
    PanelPopupAlliancePrivateChat::Open("Bot_03", "Okoro");
    ASSERT_TRUE(ComesIn("PanelPopupAlliancePrivateChat"));
    EXPECT_EQ(ui.Text("PanelPopupAlliancePrivateChat", "objNoChats"), "Messages open at level 4.");
    EXPECT_EQ(ui.Text("PanelPopupAlliancePrivateChat", "labelStatus"), "") << "the level is named only once";
    EXPECT_FALSE(ui.CanPress("PanelPopupAlliancePrivateChat", "OnButton_Chat"));
}

TEST_F(ChatScreen, AConversationShowsWhetherTheOtherPlayerIsOnline) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    const UserId ben{"username", "ben"};
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    PanelPopupAlliancePrivateChat::Open("ben", "ben");
    ASSERT_TRUE(ComesIn("PanelPopupAlliancePrivateChat"));
    std::unique_ptr<QV_ChatHandler> his;
    auto says = [&](const std::string& status) {
        return Soon([&] {
            if (his) his->Update();
            return ui.Text("PanelPopupAlliancePrivateChat", "labelStatus") == status;
        });
    };
    EXPECT_TRUE(says(Localize("k_CHAT_AWAY")));
    his = std::make_unique<QV_ChatHandler>("");
    his->Connect(*Asked(JoinChat{ben}));
    EXPECT_TRUE(says(Localize("k_FRIENDS_HERE")));
    his.reset();
    EXPECT_TRUE(says(Localize("k_CHAT_AWAY")));
    const auto& messages = QV_AsyncChat::Instance->ChatHandler()->GetChannel("Private")->messages;
    for (std::size_t text : {1, 2}) {
        ASSERT_TRUE(ui.CanPress("PanelPopupAlliancePrivateChat", "OnButton_Chat"));
        UIInput::Selected()->Type("Hello");
        Walkthrough::Hold(engine::Key::Return);
        ASSERT_TRUE(Soon([&] { return messages.size() == text; }));
        engine::RunFrames(180);
    }
    EXPECT_TRUE(says(Localize("k_CHAT_ENOUGH", "ben")));
    EXPECT_FALSE(ui.CanPress("PanelPopupAlliancePrivateChat", "OnButton_Chat")) << "a third text would be lost";
}

TEST_F(ChatScreen, PrivateConversationsStayHoweverFewTextsAllianceRoomsKeep) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    auto talks = [] { return QV_AsyncChat::Instance->ChatHandler()->GetChannel("Private"); };
    for (int i = 0; i < 20; ++i) {
        auto said = Make<QV_ChatMessage>();
        said->fromName = said->displayName = "ben", said->toName = QV_SignedIn::userName;
        said->message = said->id = std::to_string(i), said->timeStampSec = now, said->bIsNew = true;
        talks()->AddMessage(said);
    }
    QV_AsyncChat::Instance->ChatHandler()->HaveRead(*talks());
    ClanRulesData::Instance().displayAmt = 10;
    QV_AsyncChat::Instance->DisconnectChatServer();
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    EXPECT_EQ(talks()->messages.size(), 20u);
}

TEST_F(ChatScreen, AnOpenConversationShowsAMembersNewRole) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    auto open = Asked(SearchClans::Where({{"membership", "open"}, {"member_count", "<20"}}));
    ASSERT_TRUE(open && !open->clans.empty() && Asked(JoinClan::Own(*open->clans[0])));
    ASSERT_TRUE(RunUntil([] { return QV_SignedIn::Clan() && QV_SignedIn::Clan()->members.size() > 1; }, 20));
    Ptr<QV_User> member = QV_SignedIn::Clan()->members[0];
    if (QV_SignedIn::IsMatched(member->userName, QV_SignedIn::userName)) member = QV_SignedIn::Clan()->members[1];
    auto said = Make<QV_ChatMessage>();
    said->fromName = said->displayName = member->userName, said->toName = QV_SignedIn::userName;
    said->message = said->id = "Hello";
    PanelPopupAlliancePrivateChat::Open(member->userName, member->userName);
    ASSERT_TRUE(ComesIn("PanelPopupAlliancePrivateChat"));
    ASSERT_TRUE(QV_AsyncChat::Instance->ChatHandler()->GetChannel("Private")->AddMessage(said));
    auto isCalled = [&](::ClanRole role) {
        // Changes the role in the alliance's current list of members. A newer list may have replaced the one from which
        // `member` comes.
        QV_SignedIn::Clan()->GetMember(member->userName)->clanRole = role;
        ClanMembership::OnClanMembersEvent();  // the same event comes when another member has changed the role
        return ui.Text("PanelMenuAllianceChatObject", "labelName").find(AllianceTexts::Role(role)) != std::string::npos;
    };
    EXPECT_TRUE(isCalled(::ClanRole::owner));
    EXPECT_TRUE(isCalled(::ClanRole::member));
}

TEST_F(ChatScreen, TheAlliancesChatIsOnlyShownToItsMembers) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox") && ComesIn("PanelMenuSocial"));
    ASSERT_TRUE(OpenTab(Localize("k_ALLIANCE_AL_CHAT")) && ComesIn("PanelMenuAllianceUserChat"));
    auto hasAlliances = [this](bool does) {
        return RunUntil([=, this] { return bool(ui.Find("PanelMenuAllianceChat")) == does; }, 5);
    };
    ASSERT_TRUE(hasAlliances(false));
    auto open = Asked(SearchClans::Where({{"membership", "open"}, {"member_count", "<20"}}));
    ASSERT_TRUE(open && !open->clans.empty() && Asked(JoinClan::Own(*open->clans[0])));
    EXPECT_TRUE(hasAlliances(true));
    ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    EXPECT_TRUE(hasAlliances(false)) << "nobody would read what the player writes";
}

// The member has joined the alliance, asked for an item and written a text before he changes his name.
TEST_F(ChatScreen, AMembersNewNameAppearsInAllLinesOfTheChat) {
    ASSERT_TRUE(OpenEvents());
    const UserId ben{"username", "ben"};
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}));
    auto clan = Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}}));
    ASSERT_TRUE(clan && Asked(Elsewhere<JoinClan>{{{(*clan)->id, ben}}}));
    Elsewhere<SendItemRequests> asks{
        AllianceGifts::RequestFor(DonationRequestData::Get().ItemRequestData[0].ItemRequests[0])};
    asks.user = ben;
    ASSERT_TRUE(Asked(asks));
    ClanActivityManager::Instance->FetchNextActivities();
    auto room = [] {
        QV_ChatHandler* chat = QV_AsyncChat::IsConnected() ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
        return chat ? chat->GetChannel(QV_ChatChannel::ChannelType::Clan) : nullptr;
    };
    ASSERT_TRUE(Soon([&] { return bool(room()); }));
    auto said = Make<QV_ChatMessage>();
    said->fromName = said->displayName = "ben", said->message = said->id = "Hello", said->timeStampSec = now;
    ASSERT_TRUE(room()->AddMessage(said));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    engine::RunFrames(60);
    ASSERT_TRUE(OpenTab("Chat"));
    auto lines = [](const char* name) {
        return std::ranges::count_if(SeenPage::Now().texts, [=](auto& text) { return text.find(name) != text.npos; });
    };
    ASSERT_TRUE(Soon([&] { return lines("ben") == 3; })) << lines("ben");
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{ben, {{"username", "Kurt"}}}}));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(Soon([&] { return lines("Kurt") == 3; })) << lines("Kurt");
    EXPECT_EQ(lines("ben"), 0);
}

TEST_F(ChatScreen, TheChatStaysAtOldLinesUntilThePlayerOpensItAgain) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected() && QV_SignedIn::Clan(); }));
    auto hear = [count = 0, this](int lines, const char* speaker = "ben") mutable {
        auto room = QV_AsyncChat::Instance->ChatHandler()->GetChannel(QV_ChatChannel::ChannelType::Clan);
        for (const int end = count + lines; count < end; ++count) {
            auto said = Make<QV_ChatMessage>();
            said->fromName = said->displayName = speaker, said->message = said->id = fmt::format("Line {}", count);
            said->timeStampSec = now, said->bIsNew = true;
            room->AddMessage(said);
        }
        QV_AsyncChat::OnChatMessageReceivedEvent(room);
        engine::RunFrames(60);
    };
    hear(30);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    engine::RunFrames(60);
    ASSERT_TRUE(OpenTab("Chat"));
    engine::RunFrames(60);
    auto* scroll = ui.Find("PanelMenuAllianceChat")->Object().FindChild("scrollChat")->Get<UIScrollView>();
    auto isAtEnd = [&] { return scroll->Bounds().bottom > scroll->Panel().ClipRect().bottom - 1; };
    EXPECT_TRUE(isAtEnd());
    scroll->SetDragAmount(0, 0.5f);
    hear(1);
    EXPECT_FALSE(isAtEnd());
    ASSERT_TRUE(OpenTab("Members"));
    engine::RunFrames(60);
    hear(1);
    ASSERT_TRUE(OpenTab("Chat"));
    engine::RunFrames(60);
    EXPECT_TRUE(isAtEnd()) << "shows the latest lines";
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ComesIn("PanelMenuSocial"));
    ASSERT_TRUE(OpenTab("Chat"));
    hear(1);
    EXPECT_EQ(AllianceBadges::Texts(), 0) << "these are the same texts";
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    engine::RunFrames(60);
    hear(2);
    EXPECT_EQ(AllianceBadges::Texts(), 2) << "a closed page doesn't mark texts as read";
    const int waiting = AllianceBadges::All();
    EXPECT_GE(waiting, 2);
    hear(3, "Bot_07");
    EXPECT_EQ(AllianceBadges::Texts(), 2) << "texts of the service's players don't count";
    EXPECT_EQ(AllianceBadges::All(), waiting);
}

TEST_F(ChatScreen, TheWarningAboutALostConnectionLeavesTheChatsButtonsFree) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    engine::RunFrames(60);
    ASSERT_TRUE(OpenTab("Chat"));
    QV_ServerLayer::IsChatEnabled = false;
    QV_AsyncChat::Instance->DisconnectChatServer();
    EXPECT_TRUE(Press("PanelMenuSubNavigation", "OnButton_NetworkWarning"));
    EXPECT_TRUE(Press("PanelMenuAllianceChat", "OnButton_ChatNotify"));
}

// The message says that a member has raised a robot's rank. A newer version of the game may add a field to it.
TEST_F(ChatScreen, NewsOfAnUpgradeMayHaveAnExtraFieldButNoMissingOne) {
    ASSERT_TRUE(OpenEvents());
    AllianceMessage told{eAllianceActivityCustomMessageState::RANK_UP, "", {"7", "2", "3", "ben"}};
    QV_ClanActivity news;
    news.activityType = ActivityType::CLAN_CUSTOM_MSG, news.tag = told.Tag(), news.message = told.Text();
    news.user = Make<QV_User>(), news.user->userName = news.user->name = "ben";
    EXPECT_TRUE(AllianceTexts::Activity(news).starts_with("ben raised"));
    news.message += "^5";
    EXPECT_TRUE(AllianceTexts::Activity(news).starts_with("ben raised"));
    news.message = "7^2^3";
    EXPECT_EQ(AllianceTexts::Activity(news), "");
}

TEST_F(ChatScreen, GiftsAndMultipliersStayInTheNewsAfterTheyHaveEnded) {
    ASSERT_TRUE(OpenEvents());
    auto ben = Make<QV_User>(), ana = Make<QV_User>();
    ben->userName = ben->name = "ben", ana->userName = ana->name = "ana";
    const AllianceMessage told{eAllianceActivityCustomMessageState::MULTIPLIER_STARTED, "", {"60"}};
    auto points = Make<QV_ClanActivity>(), wish = Make<QV_ClanActivity>();
    points->activityType = ActivityType::CLAN_CUSTOM_MSG, points->tag = told.Tag(), points->message = told.Text();
    points->user = ben, points->creationTimeStamp = GameClock::Seconds() - 3601;
    wish->activityType = ActivityType::GIFT_REQUESTED, wish->about = ana;
    wish->creationTimeStamp = points->creationTimeStamp - 60;
    wish->request = Make<QV_ClanActivityItemRequested>();
    wish->request->quantity = 2;
    EXPECT_EQ(AllianceTexts::Activity(*wish), "ana asked for help");
    wish->request->AddSender(ben, 2, wish->refreshedTimeStamp = GameClock::Seconds(), "a gift");
    std::vector<std::string> texts;
    for (auto& news : AllianceTexts::News({wish, points})) texts.push_back(AllianceTexts::Activity(*news));
    EXPECT_EQ(texts, (std::vector<std::string>{"ben started a multiplier for 60 minutes", "ana got help from ben"}));
}

TEST_F(ChatScreen, AGiftThatComesTooLateIsRefusedWithAnExplanation) {
    ASSERT_TRUE(OpenEvents());
    const UserId ben{"username", "ben"}, eve{"username", "eve"};
    auto clan = Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}}));
    for (const UserId& one : {ben, eve})
        ASSERT_TRUE(Asked(CreateProfile{one, {}}) && Asked(Elsewhere<JoinClan>{{{(*clan)->id, one}}}));
    const ItemRequest& wanted = DonationRequestData::Get().ItemRequestData[0].ItemRequests[0];
    Elsewhere<SendItemRequests> asks{AllianceGifts::RequestFor(wanted)};
    asks.user = ben, asks.items[0].item.quantity = 1;
    ASSERT_TRUE(Asked(asks));
    ClanActivityManager::Instance->FetchNextActivities();
    PlayerData::Instance->m_wallet->AttemptCredit(wanted.Price.Type, int(wanted.Price.Amount));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_5"));
    engine::RunFrames(60);
    ASSERT_TRUE(OpenTab("Chat"));
    ASSERT_TRUE(Soon([&] { return ui.CanPress("PanelMenuAllianceChatObject", "OnButton_Donate"); }));
    Elsewhere<ReplyItemRequest> gift;
    gift.user = eve;
    for (auto& one : QV_SignedIn::Clan()->activities->Activities())
        if (one->request) gift.request_id = one->request->id;
    ASSERT_TRUE(Asked(gift));
    ASSERT_TRUE(Press("PanelMenuAllianceChatObject", "OnButton_Donate") && ComesIn("PanelPopupOk"));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_POP_ALLIANCE_AL_ERROR_REQUEST_ANSWERED"));
}

TEST_F(ChatScreen, ANotificationOfAPrivateTextOpensTheConversation) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Asked(CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})));
    ASSERT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    PanelPopupAlliancePrivateChat::Open("Bot_03", "Okoro");
    ASSERT_TRUE(ComesIn("PanelPopupAlliancePrivateChat"));
    UIInput::Selected()->Type("Hello");
    Walkthrough::Hold(engine::Key::Return);
    const auto& messages = QV_AsyncChat::Instance->ChatHandler()->GetChannel("Private")->messages;
    ASSERT_TRUE(Soon([&] { return messages.size() == 1; }));
    ASSERT_TRUE(Press("PanelPopupAlliancePrivateChat", "OnButton_Close"));
    now += 10;
    ASSERT_TRUE(Soon([this] { return ui.CanPress("PanelNotification", "OnButton_Open"); }));
    QV_AsyncChat::Instance->FollowNewName("Bot_03", "Bot_03");
    engine::RunFrames(30);
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("UnReadUserChatMsg").empty()) << "announced once";
    ASSERT_TRUE(Press("PanelNotification", "OnButton_Open"));
    ASSERT_TRUE(ComesIn("PanelPopupAlliancePrivateChat"));
    EXPECT_NE(ui.Text("PanelPopupAlliancePrivateChat", "labelName").find("Okoro"), std::string::npos);
    engine::RunFrames(120);
    ASSERT_TRUE(UIInput::Selected());
    EXPECT_TRUE(UIInput::Selected()->Object().GetInParents<PopUpBase>())
        << "the conversation has the keyboard, and not the page behind it";
}

TEST_F(ChatScreen, FriendsCanTalkBelowTheChatsRequiredLevel) {
    ASSERT_TRUE(Start());
    AsyncGameManager::Instance->Login().CreateNamed("Rusty", {});
    ASSERT_TRUE(RunUntil([] { return QV_SignedIn::IsInitialized(); }, 10));
    EXPECT_FALSE(GameManager::Instance->CanJoinChatServer());
    const UserId ben{"username", "ben"};
    const char* noted = R"({"clan_id": "7", "clan_tag": "WOLF"})";
    ASSERT_TRUE(Asked(CreateProfile{
        ben, {{"qv_game_name", QV_ServerLayer::QV_GameName}, {"country", "DE"}, {"clanMiscData", noted}}}));
    ASSERT_TRUE(Asked(SendFriendRequests{ben, {{"username", "Rusty"}}}));
    ASSERT_TRUE(Asked(SendFriendRequests::To("ben")));
    EXPECT_TRUE(Soon([] { return QV_AsyncChat::IsConnected(); }));
    PanelPopupAllianceUserSearch::Open();
    ASSERT_TRUE(ShownWithin("PanelMenuSocialUserObject", 10));
    EXPECT_EQ(ui.Text("PanelMenuSocialUserObject", "labelName"), "ben") << "friends come first";
    engine::RunFrames(60);
    UIInput::Selected()->Type("ben");
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(RunUntil([&] { return ui.Text("PanelMenuSocialUserObject", "labelName") == "ben"; }, 10))
        << "other players with the same name come after him";
    EXPECT_TRUE(RunUntil(
        [&] { return ui.Text("PanelMenuSocialUserObject", "labelTag").find("N/A") != std::string::npos; }, 0.5))
        << "his profile shows that his alliance is gone";
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfileScores>{{ben, "", {{"level", "5"}}}}));
    EXPECT_TRUE(RunUntil(
        [&] { return ui.Text("PanelMenuSocialUserObject", "labelLevel") == Localize("k_LEVEL_LABEL", 5); }, 5));
}

TEST_F(ChatScreen, WithoutAConnectionTheSearchSaysWhyItSuggestsNobody) {
    ASSERT_TRUE(OpenEvents());
    SetOnlineForTests(false);
    PanelPopupAllianceUserSearch::Open();
    auto says = [this] { return ui.Text("PanelPopupAllianceUserSearch", "labelResult"); };
    EXPECT_TRUE(RunUntil([&] { return says() == Localize("k_POP_NETWORK_INACTIVE"); }, 10)) << says();
    SetOnlineForTests(true);
}

TEST_F(ChatScreen, AFriendInTheSameAllianceIsSuggestedForTalkingButNotForAnInvitation) {
    ASSERT_TRUE(OpenEvents());
    const UserId ben{"username", "ben"};
    ASSERT_TRUE(Asked(CreateProfile{ben, {}}) && Asked(SendFriendRequests{ben, {QV_SignedIn::Me()}}));
    ASSERT_TRUE(Asked(SendFriendRequests::To("ben")));
    Elsewhere<CreateClan> founds{CreateClan::Own({{"name", "Night Shift"}, {"tag", "NIGHT"}, {"membership", "open"}})};
    founds.owner = ben;
    auto clan = Asked(founds);
    ASSERT_TRUE(clan && Asked(JoinClan::Own(**clan)));
    ASSERT_TRUE(RunUntil([] { return AllianceManager::IsInAlliance(); }, 10));
    auto first = [this] { return ui.Text("PanelMenuSocialUserObject", "labelName"); };
    PanelPopupAllianceUserSearch::Open();
    ASSERT_TRUE(ShownWithin("PanelMenuSocialUserObject", 10));
    EXPECT_EQ(first(), "ben");
    PopupManager::Instance->AttemptClosePopup();
    ASSERT_TRUE(RunUntil([this] { return !ui.Find("PanelPopupAllianceUserSearch"); }, 10));
    PanelPopupAllianceUserSearch::FindMembers();
    ASSERT_TRUE(ShownWithin("PanelMenuSocialUserObject", 10));
    EXPECT_NE(first(), "ben");
}

}  // namespace

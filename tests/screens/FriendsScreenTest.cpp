#include <set>

#include "OnService.h"
#include "config/Localization.h"
#include "config/inbox/Reward.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "fight/menu/MenuManagerEvents.h"
#include "online/Asked.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/ItemCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/items/InboxMessage.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProfileData.h"
#include "progression/versus/VersusBout.h"
#include "screens/alliance/chat/PanelPopupAllianceUserSearch.h"
#include "screens/alliance/treasury/PanelPopupAllianceDonateSelect.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/social/FriendCard.h"
#include "screens/social/PanelMenuSocialFriends.h"
#include "screens/social/PanelPopupChallenge.h"
#include "tester/Walkthrough.h"

namespace {

class FriendsScreen : public OnService {
protected:
    void OpenFriends() {
        ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
        ASSERT_TRUE(ComesIn("PanelMenuSocial"));
        ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
        ASSERT_TRUE(ComesIn("PanelMenuSocialFriends"));
    }
    void Pass(std::int64_t seconds) {
        now += seconds;
        engine::RunFrames(60);
        QV_AsyncNotices::Instance->PollNotificationsOnce();
        engine::RunFrames(120);
    }
    static std::size_t Friends() { return QV_Friends::Own().friendList.size(); }
    // Creates a profile for `user`, with the level of the player who is signed in.
    static bool SignsUp(const UserId& user, const std::string& page = "") {
        const std::string level = std::to_string(PlayerData::Instance->m_XpLevels->GetCurrentXpLevel());
        return Asked(CreateProfile{user, {{"extras", page}}}) &&
               Asked(UpdateProfileScores{.user = user, .scores = {{"level", level}}});
    }
    bool Lists(std::string_view name) {  // whether the list of suggested players contains this name
        auto* list = ui.Find("PanelPopupAllianceUserSearch");
        auto isHers = [=](auto* label) { return label->Text() == name; };
        return list && std::ranges::any_of(list->Object().GetAllInChildren<engine::UILabel>(), isHers);
    }
};

TEST_F(FriendsScreen, AFoundPlayerCanBecomeAFriendAndBeRemovedAgain) {
    ASSERT_TRUE(OpenEvents());  // on the way, the player chooses a user name
    engine::RunFrames(60);
    OpenFriends();
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due"));  // without friends, this button finds players
    ASSERT_TRUE(ComesIn("PanelMenuSocialUserObject"));
    ASSERT_TRUE(Press("PanelMenuSocialUserObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfile"));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Friend"));
    engine::RunFrames(60);
    EXPECT_FALSE(ui.CanPress("PanelPopupPlayerProfile", "OnButton_Friend")) << "the request waits for an answer";
    // Waits until the asked player accepts, at most two weeks.
    for (int hour = 0; hour < 24 * 14 && !Friends(); hour += 8) Pass(8 * 3600);
    ASSERT_EQ(Friends(), 1u);
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Friend"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 10));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    engine::RunFrames(120);
    EXPECT_EQ(Friends(), 0u);
    EXPECT_TRUE(ui.CanPress("PanelPopupPlayerProfile", "OnButton_Friend")) << "the player can ask again";
}

// The keys must lead from the text field to the list of found players.
TEST_F(FriendsScreen, AFoundPlayerCanBeChosenByKeyboard) {
    ASSERT_TRUE(OpenEvents());
    // Tab needs two presses, because it also stops at the search button.
    for (auto [key, presses] : {std::pair(engine::Key::Down, 1), {engine::Key::Tab, 2}}) {
        engine::RunFrames(60);
        PanelPopupAllianceUserSearch::FindFriends();
        ASSERT_TRUE(ShownWithin("PanelMenuSocialUserObject", 20));
        engine::RunFrames(60);
        ASSERT_TRUE(UIInput::Selected());
        for (int press = 0; press < presses; ++press) Walkthrough::Hold(key);
        EXPECT_FALSE(UIInput::Selected());
        Walkthrough::Hold(engine::Key::Return);
        EXPECT_TRUE(ShownWithin("PanelPopupPlayerProfile", 5)) << int(key);
        while (PopupManager::Instance->PopupActive()) PopupManager::Instance->DeactivatePopup();
    }
}

TEST_F(FriendsScreen, SuggestedFriendsMatchThePlayersLevel) {
    ASSERT_TRUE(OpenEvents(31));
    engine::RunFrames(60);
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfileScores>{{QV_SignedIn::Me(), "", {{"level", "1"}}}}))
        << "the service still has an old level";
    PanelPopupAllianceUserSearch::FindFriends();
    ASSERT_TRUE(ShownWithin("PanelMenuSocialUserObject", 20));
    const std::string level = ui.Text("PanelMenuSocialUserObject", "labelLevel");
    EXPECT_NEAR(ParseInt(level.substr(level.find_last_of(' ') + 1)), 31, 6) << level;
}

}  // namespace

TEST_F(FriendsScreen, WithoutTheChatAFriendRequestArrivesWithinSeconds) {
    ASSERT_TRUE(OpenEvents());
    QV_ServerLayer::IsChatEnabled = false;
    QV_AsyncChat::Instance->DisconnectChatServer();
    ASSERT_TRUE(Asked(CreateProfile{{"username", "Zoe"}, {}}));
    Elsewhere<SendFriendRequests> request;
    request.user = {"username", "Zoe"}, request.friends = {QV_SignedIn::Me()};
    ASSERT_TRUE(Asked(request));
    EXPECT_TRUE(RunUntil([] { return QV_FriendRequests::Own().PendingReplies() == 1; }, 6));
}

// The other player's game, which would announce the friendship, may be closed or disconnected from the chat.
TEST_F(FriendsScreen, ANewFriendIsAnnouncedWithinSecondsEvenWithoutAChatMessage) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Soon(&QV_AsyncChat::IsConnected));
    ASSERT_TRUE(Asked(CreateProfile{{"username", "Zoe"}, {}}) && Asked(SendFriendRequests::To("Zoe")));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{{"username", "Zoe"}, {QV_SignedIn::Me()}}}));
    int heard = 0;
    QV_AsyncNotices::OnNoticeEvent.Add(&UIRoot::Get(), [&](auto&) { ++heard; });
    now += 6;
    const double before = engine::Time::Unscaled();
    EXPECT_TRUE(Soon([&] { return heard > 0 || engine::Time::Unscaled() > before + 60; }));
    EXPECT_EQ(heard, 1);
    auto isTold = [this] {
        return ui.Find("PanelNotification") && PanelNotification::Instance->Shown() == eNotificationType::DEFAULT &&
               ui.Text("PanelNotification", "labelMessageDefault") == Localize("k_FRIENDS_NOW", "Zoe");
    };
    EXPECT_TRUE(RunUntil(isTold, 10));
    EXPECT_TRUE(RunUntil([&] { return !isTold(); }, 10));
    EXPECT_FALSE(RunUntil(isTold, 10)) << "announced once";
}

TEST_F(FriendsScreen, ADuelIsRefusedWhenTheSharedServiceHasStopped) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {{"extras", PlayerProfileData::Mine->Pack()}}}));
    ASSERT_TRUE(Asked(SendFriendRequests::To("Zoe")) && Asked(Elsewhere<SendFriendRequests>{{zoe, {own}}}));
    ASSERT_TRUE(RunUntil([] { return Friends() == 1; }, 10));
    OpenFriends();
    SetServicesAnswer(false);
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5));
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), Localize("k_SERVICE_GONE_INFO"));
    PopupManager::Instance->AttemptClosePopup();
    engine::RunFrames(60);
    // Reports the service as stopped once more. It still runs in this test, so the connection check may have found it.
    SetServicesAnswer(false);
    EXPECT_FALSE(PanelPopupChallenge::Refusal(FriendCard::All().at(0)).empty());
    SetServicesAnswer(true);
    EXPECT_TRUE(PanelPopupChallenge::Refusal(FriendCard::All().at(0)).empty());
}

TEST_F(FriendsScreen, APlayerWhoAsksForAGiftReadsWhetherTheItemIsOfUse) {
    ASSERT_TRUE(OpenEvents());
    PanelPopupAllianceDonateSelect::AskFriends();
    ASSERT_TRUE(ComesIn("PanelPopupAllianceDonateSelect"));
    std::set<std::string> read;
    for (auto* thing : FindAll<PanelPopupAllianceDonateSelectItemObject>())
        thing->OnButton_Select_Req(), read.insert(ui.Text("PanelPopupAllianceDonateSelect", "labelDesc"));
    EXPECT_TRUE(read.contains(Localize("k_GIFT_NO_USE_YOU"))) << "this item is useless without an alliance";
    EXPECT_GT(read.size(), 1u);
    EXPECT_FALSE(read.contains(""));
}

TEST_F(FriendsScreen, AnOpenProfileShowsNewNumbersWithinSeconds) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"};
    PlayerProfileData page;
    page.Load(PlayerProfileData::Mine->Pack());
    ASSERT_TRUE(Asked(CreateProfile{zoe, {{"extras", page.Pack()}}}));
    PanelPopupPlayerProfile::Open("Zoe");
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfileCharacterObject"));
    PopupManager::Ask("PanelPopupOk", "", {.body = "A word lies over it for a moment", .inFront = true});
    ASSERT_TRUE(ShownWithin("PanelPopupOk", 5));
    PopupManager::Instance->AttemptClosePopup();
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfileCharacterObject"));
    page.highestVersusWinStreak = 77;
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{zoe, {{"extras", page.Pack()}}}}));
    EXPECT_TRUE(RunUntil([this] { return ui.Text("PanelPopupPlayerProfile", "labelHighestPVPWinStreak") == "77"; }, 7));
}

TEST_F(FriendsScreen, AProfileShowsTheLevelAndOpenRequestsAndChallenges) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {{"extras", PlayerProfileData::Mine->Pack()}}}));
    ASSERT_TRUE(Asked(UpdateProfileScores{.user = zoe, .scores = {{"level", "23"}}}));
    PanelPopupPlayerProfile::Open("Zoe");
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfileCharacterObject"));
    auto shown = [this](const char* label) { return ui.Text("PanelPopupPlayerProfile", label); };
    EXPECT_EQ(shown("labelPlayerLevel"), Localize("k_LEVEL_LABEL", 23)) << "the same level as in all lists";

    EXPECT_EQ(shown("labelChallenge"), Localize("k_FRIENDS_CHALLENGE"));
    Elsewhere<SendChallenge> call;
    call.user = zoe, call.other = {own}, call.score = 1333;
    ASSERT_TRUE(Asked(call) && Asked(GetChallenges{own}));
    EXPECT_TRUE(RunUntil([&] { return shown("labelChallenge") == Localize("k_FRIENDS_ANSWER"); }, 6));

    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{zoe, {own}}}));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    ASSERT_TRUE(RunUntil([] { return QV_FriendRequests::Own().PendingReplies() == 1; }, 10));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Friend"));
    ASSERT_TRUE(RunUntil([] { return Friends() == 1; }, 10));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Close"));
    SceneObject* banner = PanelNotification::Instance->Object().FindChild("labelMessageDefault");
    auto isAsked = [=] { return banner->Get<UILabel>()->Text() == Localize("k_FRIENDS_WANTS", "Zoe"); };
    EXPECT_FALSE(RunUntil(isAsked, 20)) << "they are friends already";
}

TEST_F(FriendsScreen, AnOpenProfileShowsAFriendsNewName) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {{"extras", PlayerProfileData::Mine->Pack()}}}));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{zoe, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(Asked(SendFriendRequests::To("Zoe")));
    ASSERT_TRUE(RunUntil([] { return Friends() == 1; }, 10));
    PanelPopupPlayerProfile::Open("Zoe");
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfileCharacterObject"));
    auto shown = [this](const char* label) { return ui.Text("PanelPopupPlayerProfile", label); };
    const std::string part = shown("labelFriend");
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{zoe, {{"username", "Zelda"}}}}));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(RunUntil([&] { return shown("labelPlayerNameAndAllianceTag") == "Zelda"; }, 5));
    for (int frame = 0; frame < 600; ++frame, engine::RunFrames(1)) ASSERT_EQ(shown("labelFriend"), part);
}

TEST_F(FriendsScreen, AnOpenProfileAndTheListBehindItShowANewName) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(SignsUp(zoe, PlayerProfileData::Mine->Pack()));
    OpenFriends();
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due"));
    ASSERT_TRUE(RunUntil([this] { return Lists("Zoe"); }, 10));
    PanelPopupPlayerProfile::Open("Zoe");
    ASSERT_TRUE(ComesIn("PanelPopupPlayerProfileCharacterObject"));
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{zoe, {{"username", "Zelda"}, {"prev_username", "Zoe"}}}}));
    EXPECT_TRUE(
        RunUntil([this] { return ui.Text("PanelPopupPlayerProfile", "labelPlayerNameAndAllianceTag") == "Zelda"; }, 6));
    ASSERT_TRUE(Press("PanelPopupPlayerProfile", "OnButton_Close"));
    EXPECT_TRUE(RunUntil([this] { return Lists("Zelda") && !Lists("Zoe"); }, 5));
}

TEST_F(FriendsScreen, ASelectedFriendStaysSelectedAfterAChangeOfName) {
    ASSERT_TRUE(OpenEvents());
    for (const char* name : {"Adam", "Zoe"}) {
        const UserId user{"username", name};
        ASSERT_TRUE(Asked(CreateProfile{user, {}}) && Asked(SendFriendRequests::To(name)));
        ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{user, {QV_SignedIn::Me()}}}));
    }
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfileScores>{{.user = zoe, .scores = {{"level", "12"}}}}));
    GetFriendList::RefreshAll();
    ASSERT_TRUE(RunUntil([] { return Friends() == 2; }, 10));
    OpenFriends();
    auto isZoe = [this] { return ui.Text("PanelMenuSocialFriends", "labelLevel").find("12") != std::string::npos; };
    for (auto* row : ui.Find("PanelMenuSocialFriends")->Object().GetAllInChildren<PanelMenuSocialFriendObject>())
        if (!isZoe()) row->OnButton_Select();
    ASSERT_TRUE(isZoe());
    Elsewhere<SendChallenge> call;
    call.user = zoe, call.other = {QV_SignedIn::Me()}, call.score = 69;
    ASSERT_TRUE(Asked(call) && Asked(GetChallenges{QV_SignedIn::Me()}));
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfile>{{zoe, {{"username", "Zora"}}}}));
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    ASSERT_TRUE(RunUntil([] { return QV_Friends::Own().IsFriend("Zora"); }, 10));
    EXPECT_EQ(FriendCard::All().size(), 2u) << "the challenge belongs to the same friend";
    engine::RunFrames(60);
    EXPECT_TRUE(isZoe());
}

TEST_F(FriendsScreen, TheSearchForPlayersAcceptsAFriendsCode) {
    ASSERT_TRUE(OpenEvents());
    ASSERT_TRUE(Asked(CreateProfile{{"username", "Zoe"}, {}}));
    const std::string code = Asked(InviteUsers{{"username", "Zoe"}})->code.value_or("");
    OpenFriends();
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due"));
    ASSERT_TRUE(ComesIn("PanelPopupAllianceUserSearch"));
    auto& field = *ui.Find("PanelPopupAllianceUserSearch")->Object().GetInChildren<engine::UIInput>();
    // Enters the code letter by letter and in lower case, as a player might type it.
    for (char letter : code) field.SetText(field.Text() + char(std::tolower(letter)));
    ASSERT_TRUE(Press("PanelPopupAllianceUserSearch", "OnButton_Search"));
    EXPECT_TRUE(RunUntil([] { return QV_Friends::Own().IsFriend("Zoe"); }, 10));
    engine::RunFrames(5 * 60);
    EXPECT_EQ(ui.Text("PanelPopupAllianceUserSearch", "labelResult"), Localize("k_FRIENDS_BY_CODE"));
}

TEST_F(FriendsScreen, ANewFriendIsNoLongerSuggested) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(SignsUp(zoe));
    OpenFriends();
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due"));
    ASSERT_TRUE(RunUntil([this] { return Lists("Zoe"); }, 10));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{zoe, {QV_SignedIn::Me()}}}));
    ASSERT_TRUE(Asked(SendFriendRequests::To("Zoe")));
    EXPECT_TRUE(RunUntil([this] { return !Lists("Zoe"); }, 5));
}

// Some of the players that the service plays have the same name.
TEST_F(FriendsScreen, NobodyIsSuggestedWithTheNameOfAFriendOrAnAskedPlayer) {
    ASSERT_TRUE(OpenEvents());
    OpenFriends();
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due"));
    auto first = [this] { return ui.Text("PanelMenuSocialUserObject", "labelName"); };
    ASSERT_TRUE(RunUntil([&] { return ui.Find("PanelMenuSocialUserObject") != nullptr; }, 10));
    const std::string sign = MachineSign::Name("", true);
    for (bool isFriend : {true, false}) {
        const std::string name = first();
        ASSERT_TRUE(name.ends_with(sign)) << name;
        auto other = Make<QV_User>();
        other->userName = isFriend ? "Bot_998" : "Bot_999", other->bIsBot = true;
        other->firstName = name.substr(0, name.size() - sign.size());
        if (isFriend)
            QV_Friends::Own().friendList.push_back(Make<QV_Friend>()),
                QV_Friends::Own().friendList.back()->user = other;
        else QV_FriendRequests::Own().asked.push_back(other);
        QV_Friends::OnChangedEvent();
        EXPECT_NE(first(), name);
    }
}

TEST_F(FriendsScreen, ANewFriendStaysSelectedAlthoughOthersWait) {
    ASSERT_TRUE(OpenEvents());
    OpenFriends();
    for (const char* name : {"Yan", "Zoe"}) {
        ASSERT_TRUE(Asked(CreateProfile{{"username", name}, {}}));
        Elsewhere<SendFriendRequests> request;
        request.user = {"username", name}, request.friends = {QV_SignedIn::Me()};
        ASSERT_TRUE(Asked(request));
    }
    ASSERT_TRUE(RunUntil([] { return QV_FriendRequests::Own().PendingReplies() == 2; }, 10));
    engine::RunFrames(60);
    auto box = [&](const char* button) {
        SceneObject* found = ui.Find("PanelMenuSocialFriends")->Object().FindChild(button);
        return found->Get<UIWidget>()->RectIn(UIRoot::Get().Object());
    };
    EXPECT_LE(box("buttonFind").right, box("_code").left) << "the waiting request leaves room for the buttons";
    const std::string accepts = ui.Text("PanelMenuSocialFriends", "labelDue");
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due"));
    ASSERT_TRUE(RunUntil([] { return Friends() == 1; }, 10));
    engine::RunFrames(120);
    EXPECT_NE(ui.Text("PanelMenuSocialFriends", "labelDue"), accepts) << "a press would now accept another player";
}

TEST_F(FriendsScreen, AfterMutualChallengesThePlayerAlsoSeesHisOwnPoints) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(SignsUp(zoe));
    Elsewhere<SendChallenge> hers, his;
    hers.user = zoe, hers.other = {own}, hers.score = 70;
    his.user = own, his.other = {zoe}, his.score = 411;
    ASSERT_TRUE(Asked(hers) && Asked(his) && Asked(GetChallenges{own}));
    OpenFriends();
    const std::string task = ui.Text("PanelMenuSocialFriends", "labelTask");
    EXPECT_NE(task.find("70"), task.npos) << task;
    EXPECT_NE(task.find("411"), task.npos) << task;
}

TEST_F(FriendsScreen, AChallengedPlayerCanAnswerOrSendAChallengeOfHisOwn) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(SignsUp(zoe));
    Elsewhere<SendChallenge> hers;
    hers.user = zoe, hers.other = {own}, hers.score = 70;
    ASSERT_TRUE(Asked(hers) && Asked(GetChallenges{own}));
    for (const char* button : {"OnButton_Due", "OnButton_Challenge"}) {
        OpenFriends();
        ASSERT_TRUE(Press("PanelMenuSocialFriends", button) && ComesIn("PanelMenuSquadSelectTeam"));
        EXPECT_EQ(VersusBout::Current().toBeat.has_value(), button == std::string_view("OnButton_Due"));
        UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
        ASSERT_TRUE(ComesIn("PanelMenuHome"));
    }
    VersusBout& bout = VersusBout::Current();
    EXPECT_FALSE(bout.Accept() || bout.IsOutdated() || bout.IsOver()) << "the friend's challenge still waits";
}

TEST_F(FriendsScreen, TheHomeScreenShowsHowManyFriendsAreOnline) {
    ASSERT_TRUE(OpenEvents());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    EXPECT_EQ(ui.Text("PanelMenuHomeFriends", "labelFriends"), "Find players");
    ASSERT_TRUE(Asked(CreateProfile{{"username", "Zoe"}, {}}));
    Elsewhere<SendFriendRequests> request;
    request.user = {"username", "Zoe"}, request.friends = {QV_SignedIn::Me()};
    ASSERT_TRUE(Asked(request));
    ASSERT_TRUE(Asked(SendFriendRequests::To("Zoe")));
    auto hers = std::make_unique<QV_ChatHandler>("");
    auto says = [&](std::string_view text) {
        return RunUntil(
            [&] {
                if (hers) hers->Update();
                return ui.Text("PanelMenuHomeFriends", "labelFriends") == text;
            },
            30);
    };
    EXPECT_TRUE(says("1 friend"));
    hers->Connect(*Asked(JoinChat{{"username", "Zoe"}}));
    EXPECT_TRUE(says("1 here"));
    hers.reset();
    EXPECT_TRUE(says("1 friend"));
}

TEST_F(FriendsScreen, TheHomeScreenOpensTheFriendThatItShows) {
    ASSERT_TRUE(OpenEvents());
    for (const char* name : {"Adam", "Zoe"}) {
        const UserId user{"username", name};
        ASSERT_TRUE(SignsUp(user) && Asked(SendFriendRequests::To(name)));
        ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{user, {QV_SignedIn::Me()}}}));
    }
    GetFriendList::RefreshAll();
    ASSERT_TRUE(RunUntil([] { return Friends() == 2; }, 10));
    // The selected friend's name. Each row of the list has a label with the same name, so only the part beside the list
    // is searched.
    auto chosen = [this] {
        SceneObject* stage = ui.Find("PanelMenuSocialFriends")->Object().FindChild("objFriend");
        return stage->FindChild("labelName")->Get<UILabel>()->Text();
    };
    for (const char* name : {"Adam", "Zoe", "Adam"}) {
        OpenFriends();
        Elsewhere<SendChallenge> call;
        call.user = {"username", name}, call.other = {QV_SignedIn::Me()}, call.score = 69;
        auto sent = Asked(call);
        ASSERT_TRUE(sent && Press("PanelMenuSocialFriends", "OnButton_Due"));
        ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));  // the player doesn't start the fight
        UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
        ASSERT_TRUE(ComesIn("PanelMenuHome") && Asked(GetChallenges{QV_SignedIn::Me()}));
        engine::RunFrames(60);
        ASSERT_TRUE(Press("PanelMenuHomeFriends", "OnButton_Friends") && ComesIn("PanelMenuSocialFriends"));
        EXPECT_EQ(chosen(), name);
        ASSERT_TRUE(Asked(CloseSession{sent->sess_id, QV_SignedIn::Me()}) && Asked(GetChallenges{QV_SignedIn::Me()}));
        UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
        ASSERT_TRUE(ComesIn("PanelMenuHome"));
    }
}

TEST_F(FriendsScreen, AChangedButtonCannotBePressedAtOnce) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(SignsUp(zoe));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{zoe, {QV_SignedIn::Me()}}}) &&
                Asked(SendFriendRequests::To("Zoe")));
    OpenFriends();
    auto says = [this](const char* key) {
        return RunUntil([=, this] { return ui.Text("PanelMenuSocialFriends", "labelDue") == Localize(key); }, 10);
    };
    auto canPress = [this] { return ui.CanPress("PanelMenuSocialFriends", "OnButton_Due"); };
    ASSERT_TRUE(says("k_FRIENDS_CHALLENGE") && RunUntil(canPress, 5));
    Elsewhere<SendGiftRequests> wish;
    wish.user = zoe, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 1, ""}}};
    wish.expiry = 3600, wish.request_from = "friends";
    ASSERT_TRUE(Asked(wish) && says("k_FRIENDS_GIVE"));
    EXPECT_FALSE(canPress()) << "the button has only just changed";
    EXPECT_TRUE(RunUntil(canPress, 2));
}

TEST_F(FriendsScreen, AnEndedRequestForAnItemNoLongerCountsAsWaiting) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, eve{"username", "eve"};
    for (const UserId& one : {zoe, eve}) ASSERT_TRUE(Asked(CreateProfile{one, {}}));
    for (const UserId& one : {QV_SignedIn::Me(), eve}) {
        ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{zoe, {one}}}));
        ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{one, {zoe}}}));
    }
    GetFriendList::RefreshAll();
    Elsewhere<SendGiftRequests> wish;
    wish.user = zoe, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 1, ""}}};
    wish.expiry = 3600, wish.request_from = "friends";
    auto waits = [this](int count) { return RunUntil([=] { return FriendCard::Waiting() == count; }, 10); };
    ASSERT_TRUE(Asked(wish));
    Pass(60);
    ASSERT_TRUE(waits(1));
    Pass(2 * 3600);
    EXPECT_TRUE(waits(0)) << "the request has ended";

    ASSERT_TRUE(Asked(wish));
    OpenFriends();
    ASSERT_TRUE(waits(1));
    ASSERT_EQ(ui.Text("PanelMenuSocialFriends", "labelDue"), Localize("k_FRIENDS_GIVE"));
    Elsewhere<ReplyItemRequest> gift;
    gift.user = eve, gift.request_id = Asked(GetPendingGiftRequests{eve})->requests.at(0)->id;
    ASSERT_TRUE(Asked(gift));
    EXPECT_TRUE(waits(0)) << "another friend was faster";
    EXPECT_NE(ui.Text("PanelMenuSocialFriends", "labelDue"), Localize("k_FRIENDS_GIVE"));
}

TEST_F(FriendsScreen, SeveralThingsThatWaitWithAFriendAreOfferedOneAfterTheOther) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(SignsUp(zoe) && Asked(Elsewhere<SendFriendRequests>{{zoe, {own}}}));
    ASSERT_TRUE(Asked(SendFriendRequests::To("Zoe")) && RunUntil([] { return Friends() == 1; }, 10));
    Elsewhere<SendGiftRequests> wish;
    wish.user = zoe, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 1, ""}}};
    wish.expiry = 3600, wish.request_from = "friends";
    Elsewhere<SendChallenge> duel, declined;
    duel.user = zoe, duel.other = {own}, duel.score = 69;
    declined.user = own, declined.other = {zoe}, declined.score = 411;
    Elsewhere<CloseSession> no;
    no.user = zoe, no.sess_id = Asked(declined)->sess_id;
    ASSERT_TRUE(Asked(no) && Asked(GetChallenges{own}));
    OpenFriends();
    // A request for an item and a challenge arrive while the page says that the friend has declined a duel.
    ASSERT_TRUE(Asked(wish) && Asked(duel));
    ASSERT_TRUE(RunUntil([] { return FriendCard::Waiting() == 3; }, 10));
    auto rows = [this] {
        return ui.Find("PanelMenuSocialFriends")->Object().GetAllInChildren<PanelMenuSocialFriendObject>();
    };
    ASSERT_EQ(rows().size(), 1u);
    auto offers = [this](const char* key) { return ui.Text("PanelMenuSocialFriends", "labelDue") == Localize(key); };
    // Of a friend's requests, the one that ends first is offered first.
    for (const char* key : {"k_FRIENDS_GIVE", "k_FRIENDS_ANSWER", "k_CHALLENGE_SEE"}) {
        EXPECT_TRUE(offers(key)) << key;
        EXPECT_EQ(ui.Text("PanelMenuSocialFriendObject", "labelMore"), "+2");
        ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_More"));
    }
    EXPECT_TRUE(offers("k_FRIENDS_GIVE")) << "after the last one, the first comes again";
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_More"));
    Pass(30);
    EXPECT_TRUE(offers("k_FRIENDS_ANSWER")) << "the chosen one stays";
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_More") && Press("PanelMenuSocialFriends", "OnButton_More"));
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Refuse"));
    EXPECT_TRUE(RunUntil([&] { return FriendCard::Waiting() == 2; }, 10));
    EXPECT_TRUE(offers("k_FRIENDS_ANSWER")) << "the friend's next one";
}

TEST_F(FriendsScreen, AFriendsRowOffersAsManyThingsAsTheBadgeCounts) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(SignsUp(zoe));
    auto isChallenged = [&] {
        Elsewhere<SendChallenge> call;
        call.user = zoe, call.other = {own}, call.score = 70;
        return Asked(call) && Asked(GetChallenges{own});
    };
    auto waits = [] {
        const auto all = FriendCard::All();
        return all.size() == 1 && all[0].due != eFriendDue::NONE ? 1 + int(all[0].more.size()) : 0;
    };
    for (int duel = 0; duel < 2; ++duel) {
        ASSERT_TRUE(isChallenged());
        Elsewhere<ReplyChallenge> answer;
        answer.user = own, answer.other = {zoe}, answer.score = 90;
        answer.sess_id = QV_Friends::Own().OpenWith("Zoe")->id;
        ASSERT_TRUE(Asked(answer) && Asked(GetChallenges{own}));
        now += 60;
    }
    EXPECT_EQ(waits(), 2) << "each duel has its own result";
    EXPECT_EQ(FriendCard::Waiting(), waits());
    ASSERT_TRUE(isChallenged());
    EXPECT_EQ(waits(), 3) << "a new challenge hides no result";
    EXPECT_EQ(FriendCard::Waiting(), waits());
}

TEST_F(FriendsScreen, DuelsThatEndedWhileThePlayerWasAwayAreReportedWithTheirResults) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(SignsUp(zoe));
    for (int hers : {70, 1370, 1411}) {
        Elsewhere<SendChallenge> call;
        call.user = own, call.other = {zoe}, call.score = 1370;
        Elsewhere<ReplyChallenge> answer;
        answer.user = zoe, answer.other = {own}, answer.score = hers, answer.sess_id = Asked(call)->sess_id;
        ASSERT_TRUE(Asked(answer));
    }
    const std::string won = Localize("k_CHALLENGE_END_WIN", "Zoe", 1370, 70),
                      drawn = Localize("k_CHALLENGE_END_TIE", "Zoe", 1370),
                      lost = Localize("k_CHALLENGE_END_LOSS", "Zoe", 1370, 1411);
    std::set<std::string> told;
    SceneObject* banner = PanelNotification::Instance->Object().FindChild("labelMessageDefault");
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    auto areTold = [&] {
        told.insert(banner->Get<UILabel>()->Text());
        return told.contains(won) && told.contains(drawn) && told.contains(lost);
    };
    EXPECT_TRUE(RunUntil(areTold, 60));

    OpenFriends();
    auto task = [this] { return ui.Text("PanelMenuSocialFriends", "labelTask"); };
    ASSERT_EQ(FriendCard::Waiting(), 3);
    for (int other = 0; other < 2 && task() != lost; ++other)
        ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_More"));
    Pass(30);
    ASSERT_EQ(task(), lost) << "the chosen one stays";
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due") && ComesIn("PanelPopupChallenge"));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelOtherScore"), "1,411");
    ASSERT_TRUE(Press("PanelPopupChallenge", "OnButton_Close"));
    EXPECT_TRUE(RunUntil([] { return FriendCard::Waiting() == 2; }, 10)) << "the others still wait";
    Pass(5 * 86400);
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due") && ComesIn("PanelPopupChallenge"));
    ASSERT_TRUE(Press("PanelPopupChallenge", "OnButton_Close"));
    Pass(30);
    EXPECT_EQ(FriendCard::Waiting(), 1) << "also days later";
}

TEST_F(FriendsScreen, AMissedChallengeIsReportedOnce) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"};
    ASSERT_TRUE(SignsUp(zoe));
    Elsewhere<SendChallenge> call;
    call.user = zoe, call.other = {QV_SignedIn::Me()}, call.score = 1370;
    ASSERT_TRUE(Asked(call));
    now += 86400 + 600;
    ASSERT_TRUE(Asked(GetChallenges{zoe}));  // the friend has seen that the player didn't answer
    const std::string over = Localize("k_CHALLENGE_LATE", "Zoe");
    SceneObject* banner = PanelNotification::Instance->Object().FindChild("labelMessageDefault");
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    EXPECT_TRUE(RunUntil([&] { return banner->Get<UILabel>()->Text() == over; }, 60));
    OpenFriends();
    EXPECT_EQ(ui.Text("PanelMenuSocialFriends", "labelTask"), over);
    ASSERT_TRUE(Press("PanelMenuSocialFriends", "OnButton_Due") && ComesIn("PanelPopupChallenge"));
    EXPECT_EQ(ui.Text("PanelPopupChallenge", "labelOtherScore"), "1,370");
    ASSERT_TRUE(Press("PanelPopupChallenge", "OnButton_Close"));
    EXPECT_TRUE(RunUntil([] { return FriendCard::Waiting() == 0; }, 10));
}

TEST_F(FriendsScreen, EveryFightThatRaisesTheScoreIsShownOnTheFriendsScreen) {
    ASSERT_TRUE(OpenEvents());
    const UserId zoe{"username", "Zoe"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(SignsUp(zoe));
    Elsewhere<SendFriendRequests> request;
    request.user = zoe, request.friends = {own};
    ASSERT_TRUE(Asked(request) && Asked(SendFriendRequests{own, {zoe}}));
    OpenFriends();
    int won = 0, lost = 0;
    auto reads = [&](const char* deed) {
        now += 60;
        return RunUntil(
            [&] {
                return ui.Text("PanelMenuSocialFriends", "labelsDeed") == Localize(deed) &&
                       ui.Text("PanelMenuSocialFriends", "labelWon") == std::to_string(won) &&
                       ui.Text("PanelMenuSocialFriends", "labelLost") == std::to_string(lost);
            },
            20);
    };
    struct Case {
        const char *mode, *result;
        bool isOwn;  // the player has started this fight
        const char* deed;
    };
    for (const Case& fought : {Case{"RIVALS", "loss", false, "k_DEED_GUARDS_WON_OWN"},
                               {"RIVALS", "win", false, "k_DEED_RAID_WON_YOU"},
                               {"RIVALS", "loss", true, "k_DEED_GUARDS_WON_YOU"},
                               {"RIVALS", "win", true, "k_DEED_RAID_WON_OWN"},
                               {"SINGLE", "win", false, "k_DEED_VERSUS_WON_YOU"}}) {
        Elsewhere<SendSession> fight;
        fight.user = fought.isOwn ? own : zoe, fight.oppn = {fought.isOwn ? zoe : own}, fight.result = fought.result;
        fight.custom = {{{"gameType", fought.mode}}};
        ASSERT_TRUE(Asked(fight));
        ++(fought.isOwn == (fight.result == "win") ? won : lost);
        EXPECT_TRUE(reads(fought.deed)) << fought.deed;
    }
    Elsewhere<SendChallenge> call;
    call.user = own, call.other = {zoe}, call.score = 1370;
    Elsewhere<ReplyChallenge> answer;
    answer.user = zoe, answer.other = {own}, answer.score = 70, answer.sess_id = Asked(call)->sess_id;
    ASSERT_TRUE(Asked(answer));
    ++won;
    EXPECT_TRUE(reads("k_DEED_CHALLENGE_WON_OWN"));
}

TEST_F(FriendsScreen, AVictoryOverAFriendWhomTheServicePlaysIsShownOnTheFriendsScreen) {
    ASSERT_TRUE(OpenEvents());
    const UserId bot{"username", "Bot_00"}, own = QV_SignedIn::Me();
    ASSERT_TRUE(Asked(SendFriendRequests{own, {bot}}));
    Pass(900);
    ASSERT_EQ(Friends(), 1u);
    Elsewhere<SendSession> fight;
    fight.user = own, fight.oppn = {bot}, fight.result = "win", fight.custom = {{{"gameType", "SINGLE"}}};
    ASSERT_TRUE(Asked(fight));
    OpenFriends();
    EXPECT_TRUE(RunUntil(
        [&] { return ui.Text("PanelMenuSocialFriends", "labelsDeed") == Localize("k_DEED_VERSUS_WON_OWN"); }, 20));
}

TEST_F(FriendsScreen, BadgesOfTheFriendsScreenDoNotAppearOnTheNextScreensTabs) {
    ASSERT_TRUE(OpenEvents());
    OpenFriends();
    InboxMessage::Push("A gift from Ada", "For you");
    QV_Friends::OnChangedEvent();
    auto badge = [this] { return ui.Badge("PanelMenuSubNavigationObject"); };  // the badge of the first tab
    EXPECT_NE(badge(), 0);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::ALLIANCE);
    ASSERT_TRUE(ShownWithin("PanelMenuAlliance", 5));
    for (int frame = 0; frame < 30; ++frame) {  // while one screen fades out and the other fades in
        QV_Friends::OnChangedEvent();
        ASSERT_EQ(badge(), 0);
        engine::RunFrames(1);
    }
}

// The friends' screen still receives news while it fades out and the home screen fades in.
TEST_F(FriendsScreen, TheHomeScreenShowsItsRobotAfterNewsForTheFriendsScreen) {
    ASSERT_TRUE(OpenEvents());
    OpenFriends();
    struct Stage : engine::Tracked {
        ~Stage() { ExpireMark(); }
        eMenuView robot = eMenuView::NONE, camera = eMenuView::NONE;
    } stage;
    MenuManagerEvents::OnUnitPlayerPreviewEvent.Add(&stage,
                                                    [&](auto&, eMenuView place, auto&&) { stage.robot = place; });
    MenuManagerEvents::OnCameraTransitionEvent.Add(&stage, [&](eMenuView place) { stage.camera = place; });
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 5));
    for (int frame = 0; frame < 30; ++frame) QV_Friends::OnChangedEvent(), engine::RunFrames(1);
    EXPECT_EQ(stage.robot, eMenuView::HOME);
    EXPECT_EQ(stage.camera, eMenuView::HOME);
}

TEST_F(FriendsScreen, AReadMessageIsNotAnnounced) {
    ASSERT_TRUE(OpenEvents());
    engine::RunFrames(300);  // until everything from the start of the game has been shown
    SceneObject* label = PanelNotification::Instance->Object().FindChild("labelMessageDefault");
    auto comes = [=](bool isRead) {
        InboxMessage::Push("A gift from Ada", "For you");
        for (const InboxMessage& message : InboxMessage::All())
            if (isRead) message.m_RefRewardMsg->SetIsRewardVisited(true);
        PanelNotificationEvents::AddMessage("Gift", "A gift from Ada", 1, 9);
        PanelNotificationEvents::ShowPendingNotifications();
        return RunUntil([=] { return label->Get<UILabel>()->Text() == "A gift from Ada"; }, 3);
    };
    EXPECT_FALSE(comes(true));
    EXPECT_TRUE(comes(false));
}

// Tests the small web services, such as the inbox, news, prices, gift codes and the connection check.
#include "Test.h"
#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "config/TestService.h"
#include "config/VariableNewsFeed.h"
#include "config/inbox/Inbox.h"
#include "config/inbox/PluginsCloudPref.h"
#include "config/news/NewsFeedManager.h"
#include "config/services/QVGameUpdateManager.h"
#include "config/services/QVInternet.h"
#include "config/services/QVTickerSystem.h"
#include "config/services/ReedemReward.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Dates.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/render/Atlas.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Theme.h"
#include "localservice/LocalService.h"
#include "platform/internet/AskWebService.h"
#include "platform/internet/Online.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/CryptoUtil.h"
#include "platform/util/QVImageUtil.h"
#include "player/items/InboxMessage.h"
#include "player/items/RewardItem.h"
#include "player/pricing/PricingPlugin.h"
#include "robots/CharacterDetails.h"
#include "shop/QVCurrencyUtil.h"

namespace {

struct ServicesTest : testing::Test {
    TestService service;
    std::int64_t now = DateTime::Now().UnixMilliseconds();

    void SetUp() override {
        engine::Http::SetFrameWait(5);
        ProjectManager::SetServiceAddress(service.Address());
        engine::FileWriter::Flush();
        Files::Remove(QVZuvioManager::GetQVPluginsDataFolderPath());
        QVPlayerPref::Reload();
    }
    void TearDown() override { ProjectManager::SetServiceAddress({}); }
    static void Finish() {
        ASSERT_TRUE(RunUntil([] { return engine::Http::Pending() == 0; }, 60));
        engine::FileWriter::Flush();
    }

    std::string InboxReply(const std::string& status, std::int64_t id) const {
        Json gift = Json::Object({{"rwd_id", id},
                                  {"rwd_name", "Gift"},
                                  {"rwd_data", "XP`1"},
                                  {"create_ts", now - 1000},
                                  {"expire_ts", now + 3600000}});
        return Json::Object({{"status", status},
                             {"serverTime", now},
                             {"rewardVersion", "1.0"},
                             {"rewardResponseList", Json::List({gift})}})
            .Print();
    }
    std::size_t Inboxful() const {
        std::size_t count = 99;
        Inbox::RefreshServerInboxData([&](const Inbox::Rewards& rewards, bool) { count = rewards.size(); }, "English");
        EXPECT_TRUE(RunUntil([&] { return count != 99; }, 60));
        engine::FileWriter::Flush();
        return count;
    }
};

TEST_F(ServicesTest, TheInboxKeepsItsRewardsAfterABadAnswer) {
    Inbox::Reset();
    service.Answer("/inbox", InboxReply("ok", 77));
    EXPECT_EQ(Inboxful(), 1u);
    for (std::string bad : {InboxReply("error", 5), std::string("<html>busy</html>"), std::string()}) {
        Inbox::Reset();
        service.Answer("/inbox", bad);
        Inboxful();
        Inbox::Reset();
        service.Answer("/inbox", InboxReply("ok", 77));
        EXPECT_EQ(Inboxful(), 1u) << bad;
    }
    for (int i = 0; i < 3; ++i) {
        auto gift = Make<InboxSystem::Reward>();
        gift->rewardName = "Local";
        EXPECT_TRUE(Inbox::PushLocalRewardToInbox(gift));
    }
    std::set<std::int64_t> ids;
    for (auto& reward : Inbox::GetAllRewardList()) ids.insert(reward->rewardId);
    EXPECT_EQ(ids.size(), 4u) << "two rewards share an id";
    Inbox::GetReward(77)->SetIsRewardCollected(true);
    Inbox::Reset();
    EXPECT_EQ(Inboxful(), 3u) << "only the collected message must be gone after a restart";
}

TEST_F(ServicesTest, TheInboxSortsMessagesOfTheServiceByPriority) {
    Json messages = Json::List();
    for (int priority : {3, 1, 2})
        messages.Add(Json::Object({{"rwd_id", priority},
                                   {"rwd_name", std::to_string(priority)},
                                   {"create_ts", now - 1000},
                                   {"expire_ts", now + 3600000},
                                   {"priority", priority}}));
    Json reply = Json::Object({{"status", "ok"}, {"serverTime", now}, {"sortBy", "priority"}});
    reply.Set("rewardResponseList", messages);
    service.Answer("/inbox", reply.Print());
    Inbox::Reset();
    ASSERT_EQ(Inboxful(), 3u);
    for (const char* own : {"older", "newer"}) InboxMessage::Push(own, "");
    std::string read;
    for (const InboxMessage& message : InboxMessage::All()) read += message.m_RefRewardMsg->rewardName + " ";
    EXPECT_EQ(read, "newer older 3 2 1 ");
}

// A gift that a player has collected is also gone on that player's other machines, but not for other players on this
// one.
TEST_F(ServicesTest, ACollectedGiftIsGoneOnlyForThePlayerWhoCollectedIt) {
    service.Answer("/inbox", InboxReply("ok", 78));
    auto sitsDown = [&](const char* player) {
        Inbox::Reset();
        Inbox::SetOwner(player);
        return Inboxful();
    };
    ASSERT_EQ(sitsDown("1"), 1u);
    Inbox::GetReward(78)->SetIsRewardCollected(true);
    EXPECT_EQ(sitsDown("1"), 0u);
    EXPECT_EQ(PluginsCloudPref::GetStringFromCloud("78_isCollected"), "yes")
        << "the player's other machines need this value";
    PluginsCloudPref::DeleteKeysThatBegin("78_");  // the next player's account doesn't have these values
    EXPECT_EQ(sitsDown("2"), 1u);
    EXPECT_EQ(sitsDown("1"), 0u);
}

TEST_F(ServicesTest, AnExpiredGiftReturnsWhenAWrongClockIsCorrected) {
    constexpr std::int64_t Today = 1'800'000'000, Day = 86400;
    GameClock::SetTest(Today);
    Inbox::Reset();
    for (int days : {2, 20}) {
        auto gift = Make<InboxSystem::Reward>();
        gift->rewardName = "Local", gift->expiredTimeStamp = (Today + days * Day) * 1000;
        ASSERT_TRUE(Inbox::PushLocalRewardToInbox(gift));
    }
    auto look = [](std::int64_t time) {
        GameClock::SetTest(time);
        Inbox::RefreshLocalInboxData();
        // Saves the inbox and loads it again, as a restart of the program does.
        const Json saved = Inbox::Pack();
        Inbox::Reset();
        Inbox::Load(saved);
        return Inbox::RefreshLocalInboxData().size();
    };
    EXPECT_EQ(look(Today + 40 * Day), 0u);
    EXPECT_EQ(look(Today + 1 * Day), 2u);
    EXPECT_EQ(look(Today + 3 * Day), 1u);
    Inbox::RefreshLocalInboxData().at(0)->SetIsRewardCollected(true);
    EXPECT_EQ(look(Today + 40 * Day), 0u);
    EXPECT_EQ(look(Today + 4 * Day), 0u) << "the gift was already collected";
    GameClock::SetTest(0);
}

TEST_F(ServicesTest, NewsFromTheServiceIsMergedWithSavedNews) {
    NewsFeedManager::Reset();
    auto update = [&](const std::string& reply) {
        service.Answer("/news", reply);
        NewsFeedManager::List heard;
        bool done = false;
        NewsFeedManager::GetUpdatedNewsFeedList([&](const NewsFeedManager::List& list) { heard = list, done = true; });
        EXPECT_TRUE(RunUntil([&] { return done; }, 60));
        std::string names;
        for (auto& feed : heard) names += feed.feedName;
        return names;
    };
    EXPECT_EQ(
        update(R"({"newsFeeds":[{"feedId":1,"feedName":"b","position":2},{"feedId":2,"feedName":"a","position":1}]})"),
        "ab");
    EXPECT_EQ(update(R"({"newsFeeds":[{"feedId":3,"feedName":"c","position":3}],"deletedNewsFeed":[2]})"), "bc");
    NewsFeedManager::GetNewsFeedList()[0].SetCanShowFlag(false);
    EXPECT_EQ(update("{}"), "c");
}

TEST_F(ServicesTest, HiddenNewsReturnsWhenItHasChanged) {
    auto hear = [](const char* version) {
        Json reply = *Json::Parse(fmt::format(
            R"({{"newsFeeds":[{{"feedId":"1","feedName":"a","position":"1","feedVersion":"{}"}}]}})", version));
        std::vector<QVPlugins::NewsFeed> feeds = QVPlugins::NewsFeed::FromReply(reply);
        QVPlugins::NewsFeed::UpdateLocalNewsFeedData(reply, feeds);
        return feeds.at(0);
    };
    hear("1").SetCanShowFlag(false);
    EXPECT_FALSE(hear("1").canShow);
    EXPECT_TRUE(hear("2").canShow);
}

TEST_F(ServicesTest, AnUpdateOfTheGameDeletesCachedPicturesOfNews) {
    const std::string address = service.Address() + "/banner.png";
    Json reply = *Json::Parse(
        fmt::format(R"({{"newsFeeds":[{{"feedId":"1","feedName":"a","position":"1","urlBanner":"{}"}}]}})", address));
    std::vector<QVPlugins::NewsFeed> feeds = QVPlugins::NewsFeed::FromReply(reply);
    QVPlugins::NewsFeed::UpdateLocalNewsFeedData(reply, feeds);
    service.Answer("/banner.png", "spring");
    feeds.at(0).DownloadImages(), Finish();
    ASSERT_TRUE(QVImageUtil::IsImageDownloaded(address));
    PluginsManager::DeleteQVPluginsData(), Finish();
    EXPECT_FALSE(QVImageUtil::IsImageDownloaded(address));
}

// Instead of the picture, the game may get another file, such as the login page of a hotel's Wi-Fi.
TEST_F(ServicesTest, APictureIsDownloadedAgainIfAnotherFileCameInstead) {
    std::string address = service.Address() + "/news.png";
    auto isFound = [&] {
        engine::Theme::FindSprite(address), Finish();
        bool isThere = engine::Theme::FindSprite(address);
        return Finish(), isThere;
    };
    service.Answer("/news.png", "<html>Welcome!</html>");
    EXPECT_FALSE(isFound());
    service.Answer("/news.png", *Files::Read(Files::ContentFolder() + "/../package/icons/64x64/apps/iron-night.png"));
    EXPECT_TRUE(isFound());
}

TEST_F(ServicesTest, AChangedPictureReplacesTheCachedOne) {
    const std::string address = service.Address() + "/changed.png";
    auto answer = [&](const char* size) {
        const std::string icon = fmt::format("/../package/icons/{0}x{0}/apps/iron-night.png", size);
        service.Answer("/changed.png", *Files::Read(Files::ContentFolder() + icon));
    };
    answer("64"), QVImageUtil::DownloadImagesFromUrl(address, {}), Finish();
    answer("128");
    ASSERT_TRUE(engine::Theme::FindSprite(address));
    EXPECT_EQ(engine::Theme::FindSprite(address)->texture->Width(), 64);
    Finish();
    EXPECT_EQ(engine::Theme::FindSprite(address)->texture->Width(), 128);
    answer("48");
    engine::RunFrames(301 * 60);
    engine::Theme::FindSprite(address), Finish();
    EXPECT_EQ(engine::Theme::FindSprite(address)->texture->Width(), 48) << "changed while the game runs";
}

TEST_F(ServicesTest, ADownloadInterruptedByARestartIsRepeated) {
    const std::string address = service.Address() + "/late.png";
    service.Answer("/late.png", *Files::Read(Files::ContentFolder() + "/../package/icons/64x64/apps/iron-night.png"));
    engine::Theme::FindSprite(address);
    PricingPlugin::Instance().RefreshPricingItems(5);
    engine::Reset();
    EXPECT_FALSE(PricingPlugin::Instance().IsRefreshing());
    engine::Theme::FindSprite(address), Finish();
    EXPECT_TRUE(engine::Theme::FindSprite(address));
}

TEST_F(ServicesTest, TheTextsAboutAnUpdateMayHaveAnyLineBreaks) {
    GameUpdateConfigData update;
    update.LocalizationFileUrl = service.Address() + "/update.csv";
    // The file begins with a byte order mark, as files from spreadsheets do.
    for (std::string lineEnd : {"\r\n", "\r", "\n"}) {
        service.Answer("/update.csv", "\xEF\xBB\xBFKey,German,English" + lineEnd + "k_BUTTON_UPDATE,Los,Go" + lineEnd);
        update.Fetch([](bool isWhole) { EXPECT_TRUE(isWhole); });
        Finish();
        EXPECT_EQ(update.GetLocalizedValueForKey("k_BUTTON_UPDATE", ""), "Go");
    }
    ASSERT_TRUE(Localization::Merge("Key,French\nk_BUTTON_UPDATE,Installer\n") && Localization::SetLanguage("French"));
    EXPECT_EQ(update.GetLocalizedValueForKey("k_BUTTON_UPDATE", Localize("k_BUTTON_UPDATE")), "Installer")
        << "the downloaded table has no French";
    Localization::SetLanguage("English"), Localization::Reload();
}

// An encrypted text may begin with a brace by chance, like plain JSON. So the test tries 2,000 texts.
TEST_F(ServicesTest, EncryptedAndCompressedAnswersAreRecognised) {
    for (int i = 0; i < 2000; ++i) {
        const std::string text = Json::Object({{std::to_string(i * 7919), "Prei\xC3\x9F"}}).Print();
        for (const std::string& sent :
             {text, "\xEF\xBB\xBF" + text, CryptoUtil::CompressToString(text), CryptoUtil::EncryptData(text),
              CryptoUtil::EncryptBytes(text), CryptoUtil::EncryptBytes(CryptoUtil::CompressToBytes(text))})
            ASSERT_EQ(CryptoUtil::PlainText(sent), text);
    }
}

TEST_F(ServicesTest, DebugLoggingSavesTheLastAnswerOfEachService) {
    Log::isDebugOn = true;
    for (int day : {1, 2})
        for (const char* page : {"/news", "/newsboard"}) {
            GameClock::SetTest(DateTime(2027, 3, day, 12, 5, 9).UnixSeconds());
            service.Answer(page, fmt::format("[\"{}\", {}]", page, day));
            AskWebService(HttpRequest::Get(fmt::format("{}?day={}", page, day)), {});
            Finish();
        }
    Log::isDebugOn = false;
    GameClock::SetTest(0);
    const std::string folder = QVZuvioManager::GetQVPluginsDataFolderPath() + "/Debug_Data/";
    std::set<std::string> told;
    for (const std::string& file : Files::List(folder)) told.insert(Files::Read(folder + file).Or({}));
    EXPECT_EQ(told, (std::set<std::string>{R"(["/news", 2])", R"(["/newsboard", 2])"}));
}

TEST_F(ServicesTest, RenewingACachedFileDownloadsItsCurrentVersion) {
    const std::string address = service.Address() + "/texts.csv";
    for (const char* text : {"spring", "autumn", "spring"}) {
        service.Answer("/texts.csv", text);
        bool isThere = false;
        QVImageUtil::Renew(address, [&](bool found) { isThere = found; });
        Finish();
        EXPECT_TRUE(isThere);
        EXPECT_EQ(Files::Read(QVImageUtil::GetImagePath(address)).Or({}), text);
    }
    service.Answer("/texts.csv", "busy", 503);
    QVImageUtil::Renew(address, [](bool found) { EXPECT_TRUE(found); });
    Finish();
    EXPECT_EQ(Files::Read(QVImageUtil::GetImagePath(address)).Or({}), "spring");
    // An empty file, for example after a disk error.
    ASSERT_TRUE(Files::WriteWhole(QVImageUtil::GetImagePath(address), ""));
    service.Answer("/texts.csv", "winter");
    QVImageUtil::DownloadImagesFromUrl(address, {}), Finish();
    EXPECT_EQ(Files::Read(QVImageUtil::GetImagePath(address)).Or({}), "winter");
}

TEST_F(ServicesTest, ThePriceListIsDownloadedOnlyWhenItsVersionChanges) {
    ProjectManager& project = ProjectManager::GetInstance();
    project.pricingToolUrl = "/old/", project.pricingToolUrl_v2.clear();
    auto start = [](const char* gold) {
        PricingPlugin::Instance().RefreshPricingItems(5);
        EXPECT_TRUE(RunUntil([] { return !PricingPlugin::Instance().IsRefreshing(); }, 60));
        Ptr<PricingItem> item = PricingPlugin::Instance().GetItem("bolt");
        ASSERT_TRUE(item);
        EXPECT_EQ(item->currencies.Get("Gold"), gold);
    };
    service.Answer("/old/getVersion", R"({"Version": "7"})");
    service.Answer("/old/getItemData",
                   R"({"Items": [{"ItemName": "bolt", "Currency": {"Currency1": "Gold"}, "Price": {"Price1": 5}}]})");
    start("5"), start("5");
    EXPECT_EQ(service.Asked("/old/getItemData"), 1);
    service.Answer("/old/getVersion", R"({"Version": "8"})");
    service.Answer("/old/getItemData",
                   R"({"Items": [{"ItemName": "bolt", "Currency": {"Currency1": "Gold"}, "Price": {"Price1": 6}}]})");
    start("6");
    EXPECT_EQ(service.Asked("/old/getVersion"), 3);
    ProjectManager::Reload();
}

TEST_F(ServicesTest, AnAnswerWithoutPricesCanChangeThePlayersPriceGroup) {
    ProjectManager& project = ProjectManager::GetInstance();
    project.pricingToolUrl.clear(), project.pricingToolUrl_v2 = "/new/";
    auto priceAfter = [this](const char* sheet) {
        service.Answer("/new/getItemData2.0", sheet);
        PricingPlugin::Instance().RefreshPricingItems(5);
        EXPECT_TRUE(RunUntil([] { return !PricingPlugin::Instance().IsRefreshing(); }, 60));
        Ptr<PricingItem> item = PricingPlugin::Instance().GetItem("bolt");
        return item ? item->currencies.Get("Gold") : "";
    };
    EXPECT_EQ(
        priceAfter(R"({"items": {"bolt": {"0": {"currencies": {"Gold": 5}}, "4": {"currencies": {"Gold": 3}}}}})"),
        "5");
    EXPECT_EQ(priceAfter(R"({"shouldMergeWithLocalData": true, "userCohortIds": [4]})"), "3");
    EXPECT_EQ(priceAfter(R"({"shouldMergeWithLocalData": true, "error": true})"), "3");
    ProjectManager::Reload();
}

TEST_F(ServicesTest, ExchangeRatesAreDownloadedOnceADay) {
    constexpr std::int64_t Today = 1700000000, Hour = 3600;
    auto startAt = [&](std::int64_t time, const char* told) {
        service.Answer("/currency", CryptoUtil::CompressToString(told));
        GameClock::SetTest(time);
        QVCurrencyUtil::Initialize();
        Finish();
        return service.Asked("/currency");
    };
    EXPECT_EQ(startAt(Today, "busy"), 1);
    EXPECT_EQ(QVCurrencyUtil::GetPriceInUSD(79, "INR"), 0);
    EXPECT_EQ(startAt(Today, R"([{"currencyCode": "INR", "amount": 5}, {"currencyCode": "EUR", "amount": 0.5},
                                 {"currencyCode": "INR", "amount": 79}])"),
              2);
    EXPECT_EQ(QVCurrencyUtil::GetPriceInUSD(79, "INR"), 1) << "the last entry of a currency must count";
    EXPECT_EQ(startAt(Today + 23 * Hour, "[]"), 2);
    EXPECT_EQ(startAt(Today + 25 * Hour, R"([{"currencyCode": "INR", "amount": 80}])"), 3);
    EXPECT_EQ(QVCurrencyUtil::GetPriceInUSD(20, "INR"), 0.25);
    EXPECT_EQ(QVCurrencyUtil::GetPriceInUSD(2, "EUR"), 4) << "currencies that are missing in the new list must stay";
    EXPECT_EQ(QVCurrencyUtil::GetPriceInUSD(2, "CHF"), 0);
    GameClock::SetTest(0);
}

TEST_F(ServicesTest, AGiftCodeGivesItsRewardOnlyOnce) {
    service.Answer("/qvgamesapi/redeemReward", R"({"status":"ok","developerData":"GOLD`100"})");
    std::string given;
    int answers = 0;
    auto take = [&](const ReedemRewardData& result) { given += result.developerData, ++answers; };
    for (int i = 1; i <= 3; ++i) {
        ReedemReward::Reedem("ROBOT", take), ReedemReward::Reedem("ROBOT", take);
        ASSERT_TRUE(RunUntil([&] { return answers == 2 * i; }, 60));
    }
    EXPECT_EQ(given, "GOLD`100");
    using enum ReedemRewardData::Error;
    for (auto [code, error] : {std::pair(R"("E002")", E002), {"2", E001}, {"0", E000}, {R"("busy")", E000}}) {
        service.Answer("/qvgamesapi/redeemReward", fmt::format(R"({{"status":"error","code":{}}})", code));
        auto why = None;
        ReedemReward::Reedem("NONSENSE", [&](const ReedemRewardData& result) { why = result.errorCode, ++answers; });
        ASSERT_TRUE(RunUntil([&, before = answers] { return answers > before; }, 60));
        EXPECT_EQ(why, error) << code;
    }
    Finish();
}

TEST_F(ServicesTest, TheLocalServiceAcceptsAKnownGiftCodeOnce) {
    LocalService own({});
    ProjectManager::SetServiceAddress(own.Address());
    std::vector<ReedemRewardData> answers;
    for (const char* code : {"FIRSTNIGHT", "FIRSTNIGHT", "NONSENSE"}) {
        std::size_t before = answers.size();
        ReedemReward::Reedem(code, [&](const ReedemRewardData& result) { answers.push_back(result); });
        ASSERT_TRUE(RunUntil([&] { return answers.size() > before; }, 60));
    }
    EXPECT_GT(FromJson<std::vector<RewardItem>>(answers[0].developerData).Or({}).size(), 1u);
    EXPECT_EQ(answers[1].errorCode, ReedemRewardData::Error::E003);
    EXPECT_EQ(answers[2].errorCode, ReedemRewardData::Error::E002);

    QVTickerSystem::RefreshTickerMessagesFromServer();
    Finish();
    EXPECT_LE(QVTickerSystem::SavedMessageCount(), 1) << "the simulated players send at most two messages an hour";
    Finish();
}

TEST_F(ServicesTest, TickerMessagesAreShownOnceAndSentUntilTheyAreAccepted) {
    auto message = [&](const char* key, std::int64_t age, const char* text) {
        return fmt::format(R"({{"md5":"{}","timestamp":"{}","data":"{{\"data\":\"{}\"}}"}})", key, now / 1000 - age,
                           text);
    };
    service.Answer("/ticker/getMsg", "[" + message("x", 0, "Ann won") + "," + message("y", 600, "Ben won") + "]");
    QVTickerSystem::RefreshTickerMessagesFromServer();
    Finish();
    std::string heard;
    for (int i = 0; i < 2; ++i) {
        QVTickerSystem::GetTickerMessage([&](const std::string& text) { heard += text + ";"; });
        Finish();
    }
    EXPECT_EQ(heard, "Ann won;;") << "a message that is ten minutes old must not be shown";

    service.Answer("/ticker/sendMsg", "busy", 503);
    QVTickerSystem::PostUserDataToServer("first");
    Finish();
    std::string one = service.LastBody("/ticker/sendMsg");
    service.Answer("/ticker/sendMsg", R"({"status":"ok"})");
    QVTickerSystem::PostUserDataToServer("second");
    Finish();
    std::string both = CryptoUtil::DecompressToString(service.LastBody("/ticker/sendMsg"));
    EXPECT_NE(both.find("first"), both.npos);
    QVTickerSystem::PostUserDataToServer("third");
    Finish();
    std::string last = CryptoUtil::DecompressToString(service.LastBody("/ticker/sendMsg"));
    EXPECT_EQ(last.find("first"), last.npos) << "an accepted post was sent again";
}

TEST_F(ServicesTest, TheGameNoticesWhenARemoteServiceStopsAnswering) {
    service.Answer("/date.txt", "");
    QVInternet::Watch();
    ASSERT_TRUE(RunUntil([this] { return service.Asked("/date.txt") >= 3; }, 60));
    // The address must look like another machine's, because a service on this machine always counts as online.
    ProjectManager::SetServiceAddress("http://example.invalid");
    bool before = Online();  // false on a machine without a network
    service.Answer("/date.txt", "", 502);
    EXPECT_TRUE(RunUntil([] { return !Online(); }, 60));
    auto askAgain = [this](int status, double afterSeconds) {
        int asked = service.Asked("/date.txt");
        service.Answer("/date.txt", "", status, afterSeconds);
        QVInternet::Watch();
        return RunUntil([=, this] { return service.Asked("/date.txt") > asked; }, 60);
    };
    ASSERT_TRUE(askAgain(200, 0.1) && askAgain(502, 0.3));
    ASSERT_TRUE(RunUntil([] { return Online() || engine::Http::Pending() == 0; }, 60));
    EXPECT_FALSE(Online()) << "an answer to an older question counted";
    service.Answer("/date.txt", "");
    EXPECT_TRUE(RunUntil([=] { return Online() == before; }, 60));
}

TEST(FrameworkTest, TheFrameworkStartsWithoutAWindow) {
    PluginsManager& manager = PluginsManager::Initialize();
    EXPECT_EQ(&PluginsManager::Initialize(), &manager);
    EXPECT_FALSE(ProjectManager::GetInstance().GameId().empty());
    EXPECT_TRUE(Files::Exists(QVZuvioManager::GetQVPluginsDataFolderPath()));
    for (int i = 0; i < 30; ++i) engine::Frame();
}

}  // namespace

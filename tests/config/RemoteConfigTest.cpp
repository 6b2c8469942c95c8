#include <utime.h>

#include <ctime>
#include <optional>

#include "Test.h"
#include "config/CDNFileInfo.h"
#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "config/TestService.h"
#include "core/BoostTypes.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Loop.h"
#include "fight/match/FightInfo.h"
#include "hub/GameManager.h"
#include "localservice/LocalService.h"
#include "online/backend/QV_ServerLayer.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/CryptoUtil.h"
#include "platform/util/QVImageUtil.h"
#include "player/items/Boosts.h"
#include "player/items/ItemFamily.h"
#include "player/offers/OfferCollections.h"
#include "progression/SeasonData.h"
#include "progression/daily/QV_DailyReward.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharRankConfigCollection.h"

namespace {

struct RemoteConfigTest : testing::Test {
    TestService service;
    std::string file = "GameBalancing/Extra.txt";

    void SetUp() override {
        engine::Http::SetFrameWait(5);
        ProjectManager::SetServiceAddress(service.Address());
        engine::FileWriter::Flush();
        Files::Remove(QVZuvioManager::GetQVPluginsDataFolderPath());
        QVPlayerPref::Reload();
    }
    void TearDown() override {
        GameVariableAPI::Reset();
        ProjectManager::SetServiceAddress({});
    }
    // Asks the service for new files, as the game does at its start.
    void Start() {
        GameVariableAPI::Reset();
        Initialize();
    }
    void Initialize() {
        int answers = 0;
        GameVariableAPI::Initialize(
            "English", false, [&answers] { ++answers; }, false);
        ASSERT_TRUE(RunUntil([&] { return answers > 0; }, 60));
        RunUntil([] { return engine::Http::Pending() == 0; }, 60);
        EXPECT_EQ(answers, 1);
    }
    static bool IsNewStartDue() {
        std::optional<bool> answer;
        GameVariableAPI::IsAnyRequiredFileChangeOnServer([&](bool changed) { answer = changed; });
        EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }, 60));
        return answer.value_or(false);
    }
    std::string Reply(int version, const std::string& variable, const std::string& tag, const std::string& name = {}) {
        Json entry = Json::Object({{"name", name.empty() ? file : name},
                                   {"cdnUrl", "/files/extra"},
                                   {"md5", tag},
                                   {"isEncrypted", "yes"},
                                   {"isCompressed", "yes"},
                                   {"isContentInBytes", true},
                                   {"isRequiredOnLaunch", "1"}});
        return Json::Object({{"status", "ok"},
                             {"gameVariableVersion", version},
                             {"gameVariables", Json::Object({{"SPEED", variable}})},
                             {"files", Json::List({entry})}})
            .Print();
    }
    void Offer(int version, const std::string& variable, const std::string& content) {
        service.Answer("/gameVariables", CryptoUtil::EncryptData(Reply(version, variable, content)));
        service.Answer("/files/extra", CryptoUtil::EncryptBytes(CryptoUtil::CompressToBytes(content)));
    }
};

TEST_F(RemoteConfigTest, OnlyChangedFilesAreDownloadedAgain) {
    Offer(2, "fast", "one");
    Start();
    EXPECT_EQ(PluginsManager::GetVariableValue("SPEED"), "fast");
    EXPECT_EQ(PluginsManager::GetFileData(file), "one");
    EXPECT_TRUE(GameVariableAPI::IsAllRequiredFilesDownload());
    EXPECT_NE(service.LastQuery("/gameVariables").find("&gameVariableVersion=0&cohortId=0&"), std::string::npos);
    Start();
    EXPECT_EQ(service.Asked("/files/extra"), 1);
    EXPECT_NE(service.LastQuery("/gameVariables").find("&gameVariableVersion=2&"), std::string::npos);
    Offer(2, "fast", "two");
    EXPECT_TRUE(IsNewStartDue());
    EXPECT_EQ(PluginsManager::GetFileData(file), "one") << "the check must not change the file";
    Start();
    EXPECT_EQ(PluginsManager::GetFileData(file), "two");
    EXPECT_EQ(service.Asked("/files/extra"), 2);
}

TEST_F(RemoteConfigTest, TextsOfTheServiceReplaceTheShippedOnes) {
    file = "LocalizationData/LocalizationCSV.csv";
    // The file begins with a byte order mark, as files from spreadsheets do.
    Offer(2, "fast", "\xEF\xBB\xBFKey,English\r\nk_NAV_HOME,Garage\r\n");
    Start();
    GameManager::RefreshOnlineLocalizationData();
    EXPECT_EQ(Localize("k_NAV_HOME"), "Garage");
    EXPECT_EQ(Localize("k_NAV_SQUAD"), "Squad");

    file = "GameBalancing/Extra.txt";
    Offer(3, "fast", "one");
    Start();
    GameManager::RefreshOnlineLocalizationData();
    EXPECT_EQ(Localize("k_NAV_HOME"), "Home") << "the service no longer sends this text";
}

TEST_F(RemoteConfigTest, WithoutTheServiceTheLastGoodAnswerIsUsed) {
    Start();  // the service doesn't send variables yet
    EXPECT_EQ(PluginsManager::GetVariableValue("GACHA_PITY_COUNT"), "9") << "the shipped value must be used";
    Offer(2, "fast", "one");
    Start();
    Json silent = *Json::Parse(Reply(3, "", "one"));
    silent.Remove("gameVariables");
    service.Answer("/gameVariables", silent.Print());
    Start();
    EXPECT_EQ(PluginsManager::GetVariableValue("SPEED"), "fast") << "the answer contained no variables";
    for (const std::string& bad :
         {std::string("<html>busy</html>"), std::string(), CryptoUtil::EncryptData("{\"status\":\"error\"}"),
          CryptoUtil::EncryptData(Reply(3, "slow", "x")).substr(0, 200)}) {
        service.Answer("/gameVariables", bad);
        Start();
        EXPECT_EQ(PluginsManager::GetVariableValue("SPEED"), "fast") << bad;
        EXPECT_EQ(PluginsManager::GetFileData(file), "one");
    }
    ProjectManager::SetServiceAddress("http://127.0.0.1:9");  // nobody listens at this port
    Start();
    EXPECT_EQ(PluginsManager::GetVariableValue("SPEED"), "fast");
}

TEST_F(RemoteConfigTest, ABrokenDownloadKeepsTheOldFileAndIsRepeated) {
    Offer(2, "fast", "one");
    Start();
    Offer(3, "fast", "two");
    service.Answer("/files/extra", "cut");
    Start();
    EXPECT_EQ(PluginsManager::GetFileData(file), "one");
    EXPECT_FALSE(GameVariableAPI::IsAllRequiredFilesDownload());
    EXPECT_FALSE(GameVariableAPI::FetchesRequiredFiles()) << "the start must not wait for the broken file";
    Offer(3, "fast", "two");
    Start();
    EXPECT_EQ(PluginsManager::GetFileData(file), "two");
}

TEST_F(RemoteConfigTest, AnEmptyCachedFileIsDownloadedAgain) {
    Offer(2, "fast", "one");
    Start();
    ASSERT_TRUE(Files::WriteWhole(CDNFileInfo::LocalPath(file), ""));
    Start();
    EXPECT_EQ(PluginsManager::GetFileData(file), "one");
    EXPECT_EQ(service.Asked("/files/extra"), 2);
}

TEST_F(RemoteConfigTest, ABrokenOrEmptyCatalogueIsReplacedByTheShippedOne) {
    int shipped = FightDataCollection::Current()->m_RoundEndScreenWaitTime;
    file = "12_ProgressionData/FightInfoCollection.json";
    Offer(2, "fast", R"({"m_RoundEndScreenWaitTime": 77})");
    Start();
    EXPECT_EQ(FightDataCollection::Current()->m_RoundEndScreenWaitTime, 77);
    Offer(3, "fast", R"({"m_RoundEndScreenWaitTime": 78, "m_Fight)");
    Start();
    EXPECT_EQ(FightDataCollection::Current()->m_RoundEndScreenWaitTime, shipped);
    EXPECT_FALSE(IsNewStartDue()) << "the same file would be broken again";
    Offer(3, "fast", R"({"m_RoundEndScreenWaitTime": 78})");
    EXPECT_TRUE(IsNewStartDue());
    Start();
    EXPECT_EQ(FightDataCollection::Current()->m_RoundEndScreenWaitTime, 78) << "the corrected file must be downloaded";

    file = "ItemCollections/Boosts/BoostCollection.txt";
    ExpectError("BoostCollection");
    int version = 3;
    for (const char* sent : {R"({"m_BoostList": [)", "{}", R"({ "m_BoostList": [ ] })"}) {
        Offer(++version, "fast", sent);
        Start();
        const ItemFamily& boosts = *ItemFamily::Of(eItemCategory::BOOSTS);
        EXPECT_FALSE(boosts.read(boosts).empty()) << sent;
    }
    file = "12_ProgressionData/Stories/ExtendedStory_0.txt";
    Offer(++version, "fast", R"({"m_seasons": [], "m_completionReward": {"m_ItemList": [{"m_quantity": 5}]}})");
    Start();
    EXPECT_GT(SeasonDataList::FromFile("ExtendedStory_0")->Count(), 0);
    file = "Offers/daily_offer_data.txt";
    Offer(++version, "fast", R"({"m_StoreDailyOfferItemList": []})");
    Start();
    DailyOfferCollection offers;
    offers.Init();
    EXPECT_TRUE(offers.m_StoreDailyOfferItemList.empty()) << "the developers may remove all offers";
}

TEST_F(RemoteConfigTest, ARestartAsksTheServiceAgainWhileAFileIsMissing) {
    Offer(2, "fast", "one");
    service.Answer("/files/extra", "cut");
    Start();
    EXPECT_FALSE(GameVariableAPI::IsAllRequiredFilesDownload());
    Offer(3, "slow", "two");
    engine::Reset();
    Initialize();
    EXPECT_EQ(PluginsManager::GetVariableValue("SPEED"), "slow");
    EXPECT_EQ(PluginsManager::GetFileData(file), "two");
}

TEST_F(RemoteConfigTest, DownloadedFilesCannotBeWrittenOutsideTheirFolder) {
    for (const char* name : {"../QVPlayerPref.bin", "/tmp/x.txt", "a/../../x.txt"}) {
        service.Answer("/gameVariables", Reply(2, "fast", "tag", name));
        service.Answer("/files/extra", "hostile");
        Start();
        EXPECT_EQ(service.Asked("/files/extra"), 0) << name;
    }
}

TEST_F(RemoteConfigTest, TheGamesStartWaitsForASlowAnswerOfTheService) {
    Offer(2, "fast", "one");
    service.Answer("/gameVariables", Reply(2, "fast", "one"), 200, 0.5);
    Start();
    EXPECT_EQ(PluginsManager::GetVariableValue("SPEED"), "fast");
}

// If a designer puts a file into the folder of the local service, the game uses it from the next start on.
TEST_F(RemoteConfigTest, FilesInTheLocalServicesFolderReachTheGame) {
    std::string folder = TestFolder() + "/offered";
    LocalService local({.offered = folder});
    ProjectManager::SetServiceAddress(local.Address());
    Start();
    EXPECT_EQ(GameVariableAPI::GetFileData(file), "");

    ASSERT_TRUE(Files::WriteWhole(folder + "/" + file, "changed here"));
    ASSERT_TRUE(Files::WriteWhole(folder + "/variables.json", R"({"SPEED": "9"})"));
    Start();
    EXPECT_EQ(GameVariableAPI::GetFileData(file), "changed here");
    EXPECT_EQ(GameVariableAPI::GetVariableValue("SPEED"), "9");
    auto prices = [](const LocalService& service) {
        HttpReply reply =
            engine::Http::SendAndWait(HttpRequest::PostJson(service.Address() + "/pricing/getItemData2.0", "{}"));
        return CryptoUtil::DecompressBytes(CryptoUtil::DecryptBytes(reply.body));
    };
    EXPECT_EQ(prices(local), R"({"error": true})");
    ASSERT_TRUE(Files::WriteWhole(folder + "/prices.json", R"({"items": {}})"));
    EXPECT_EQ(prices(LocalService({.offered = folder})), R"({"items": {}})");

    Files::Remove(folder);
    Start();
    EXPECT_EQ(GameVariableAPI::GetVariableValue("SPEED"), "");
}

TEST_F(RemoteConfigTest, TheLogShowsTheServicesAddressWithoutItsSecretKey) {
    const std::string folder = TestFolder() + "/offered", file = TestFolder() + "/log.txt";
    LocalService local({.offered = folder});
    const std::string address = local.Address(), host = address.substr(0, address.rfind('/'));
    ProjectManager::SetServiceAddress(address);
    ASSERT_TRUE(Files::WriteWhole(folder + "/variables.json", R"({"OB_SHOW_SERVER": "1"})"));
    Start();
    engine::Log::SetFile(file);
    QV_ServerLayer::CreateOBManager();
    engine::Log::SetFile({});
    const std::string log = Files::Read(file).Or({});
    EXPECT_NE(log.find(host), log.npos);
    EXPECT_EQ(log.find(address.substr(host.size())), log.npos);
    Files::Remove(folder);
    engine::Reset();
}

// The service's catalogue lacks fields that this game has added, such as the stats that a boost raises.
TEST_F(RemoteConfigTest, BoostsFromTheServiceNameTheRaisedStats) {
    const std::string folder = TestFolder() + "/offered", file = "ItemCollections/Boosts/BoostCollection.txt";
    LocalService local({.offered = folder});
    ProjectManager::SetServiceAddress(local.Address());
    ASSERT_TRUE(Files::WriteWhole(folder + "/" + file, R"({
        "m_BoostList": [{"m_eBoostID": 9, "m_eBoostType": 1, "m_Param1": 40, "m_ActiveDuration": 60},
                        {"m_eBoostID": 30, "m_eBoostType": 7, "m_Param1": 40, "m_ActiveDuration": 60}],
        "m_AllianceBoostList": [{"m_eAllianceBoostID": 9, "m_eAllianceBoostType": 1, "m_Param1": 30}]})"));
    Start();
    const ItemFamily& family = *ItemFamily::Of(eItemCategory::BOOSTS);
    const auto boosts = family.read(family);
    ASSERT_EQ(boosts.size(), 1u) << "boosts of an unknown type must be ignored";
    const auto boost = boosts[0].As<BoostBase>();
    EXPECT_EQ(boost->m_Param1, 40);
    EXPECT_EQ(boost->m_eStatTypes, std::vector{eCharStatTypeID::Damage});
    EXPECT_EQ(boost->m_Title, "k_ITEM_ATK_BOOST");
    AllianceBoostCollection ofAlliances;
    ofAlliances.Initialize();
    ASSERT_EQ(ofAlliances.m_AllianceBoostList.size(), 1u);
    EXPECT_EQ(ofAlliances.m_AllianceBoostList[0]->m_Param1, 30);
    EXPECT_EQ(ofAlliances.m_AllianceBoostList[0]->m_eStatTypes, std::vector{eCharStatTypeID::Damage});
    Files::Remove(folder);
}

// The game may restart within the program, for example when the service has newer files.
TEST_F(RemoteConfigTest, ARestartReadsNewFilesOfRobots) {
    const std::string folder = TestFolder() + "/offered", file = "CharacterFiles/CharRankConfigCollection.txt";
    LocalService local({.offered = folder});
    ProjectManager::SetServiceAddress(local.Address());
    auto ranks = [] {
        return CharMasterCollection::Instance()
            .GetCharacter(eCharacterNames::Hopsy, eRarity::STAR_1)
            ->m_characterRankList.size();
    };
    Start();
    const std::size_t shipped = ranks();
    ASSERT_GT(shipped, 1u);
    ASSERT_TRUE(Files::WriteWhole(folder + "/" + file, R"({"m_rankConfigs": [
        {"m_rarity": 0, "m_ranks": [{"m_levelUpConfig": {"m_levelCount": 7}}]}]})"));
    engine::Reset();
    Start();
    EXPECT_EQ(ranks(), 1u);
    Files::Remove(folder);
    ProjectManager::SetServiceAddress(service.Address());
    this->file = file;
    Offer(9, "fast", Resources::Text(CharRankConfigCollection::AssetPath));
    engine::Reset();
    Start();
    EXPECT_EQ(ranks(), shipped);
}

TEST_F(RemoteConfigTest, TheServiceChoosesTheCalendarOfDailyRewards) {
    const std::string folder = TestFolder() + "/offered";
    LocalService local({.offered = folder});
    ProjectManager::SetServiceAddress(local.Address());
    ASSERT_TRUE(
        Files::WriteWhole(folder + "/DailyRewards/DailyRewardIndex.txt", R"({"FileNames": ["RewardData_Month_May"]})"));
    ASSERT_TRUE(Files::WriteWhole(folder + "/DailyRewards/RewardData_Month_May.txt",
                                  GameVariableAPI::GetLocalFileData("DailyRewards/RewardData_Month.txt")));
    Start();
    QV_DailyReward::Reset();
    ASSERT_EQ(QV_DailyReward::Instance().DailyRewardManager.size(), 1u);
    ASSERT_TRUE(QV_DailyReward::Instance().DailyRewardManager[0]->ClaimReward());
    QV_DailyReward::Load("RewardData_Month", QV_DailyReward::SaveString("RewardData_Month"));
    EXPECT_FALSE(QV_DailyReward::Instance().CurrentRewardUnlocked())
        << "only one reward a day, even if the calendar's file has another name";
    QV_DailyReward::Reset();
    Files::Remove(folder);
}

TEST_F(RemoteConfigTest, TheServiceDecidesHowLongPicturesAreCached) {
    const std::string picture = QVImageUtil::GetImagePath("http://pictures/of/old");
    const utimbuf used{std::time(nullptr) - 5 * 86400, std::time(nullptr) - 5 * 86400};
    for (const char* days : {"6", "3"}) {
        ASSERT_TRUE(Files::WriteWhole(picture, "seen"));
        ASSERT_EQ(utime(picture.c_str(), &used), 0);
        std::string reply = Json::Object({{"status", "ok"},
                                          {"gameVariableVersion", days},
                                          {"gameVariables", Json::Object({{"QV_IMAGE_DAYS_DIFF_TO_DELETE", days}})}})
                                .Print();
        service.Answer("/gameVariables", CryptoUtil::EncryptData(reply));
        Start();
        EXPECT_TRUE(Files::Exists(picture)) << "pictures must stay until a server has answered";
        service.Answer("/new", "seen");
        bool isFetched = false;
        QVImageUtil::DownloadImagesFromUrl({service.Address() + "/new?" + days}, [&](int) { isFetched = true; });
        ASSERT_TRUE(RunUntil([&] { return isFetched; }, 60));
        EXPECT_EQ(Files::Exists(picture), days == std::string("6"));
    }
}

TEST_F(RemoteConfigTest, AnExperimentChangesTheBalancingForSomePlayers) {
    std::string folder = TestFolder() + "/offered";
    LocalService local({.offered = folder});
    ProjectManager::SetServiceAddress(local.Address());
    const GameVariables& shipped = GameVariables::Shipped();
    ASSERT_NE(shipped.VersusUnlockLevel, 40);
    struct Case {
        const char* state;
        int versus, story;
        const char* name;
    };
    for (Case c :
         {Case{R"("players": 100)", 41, 51, "late"}, Case{R"("ended": true)", 40, 50, ""},
          Case{R"("players": 0)", shipped.VersusUnlockLevel, shipped.StoryModeConfig.HardLevelRequirement, ""}}) {
        ASSERT_TRUE(Files::WriteWhole(folder + "/variables.json", fmt::format(R"({{"BALANCING_EXPERIMENT": {{
            "name": "late", {}, "values": {{"VersusUnlockLevel": [40, "41"], "Nothing^Here": [1, 2],
            "AllianceUnlockLevel": [1, 2, 3], "StoryModeConfig^HardLevelRequirement": [50, 51]}}}}}})",
                                                                              c.state)));
        Start();
        GameVariables values = shipped;
        values.Load();
        EXPECT_EQ(values.VersusUnlockLevel, c.versus) << c.state;
        EXPECT_EQ(values.StoryModeConfig.HardLevelRequirement, c.story) << c.state;
        EXPECT_EQ(values.AllianceUnlockLevel, shipped.AllianceUnlockLevel)
            << "an entry without two values must be ignored";
        EXPECT_EQ(values.m_Experiment, c.name);
    }
}

}  // namespace

#include "config/Localization.h"

#include <map>

#include "Test.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "platform/native/DeviceInfoManager.h"

namespace {

struct LocalizationTest : testing::Test {
    std::string folder = TestFolder() + "/content";
    void SetUp() override {
        setenv("GAME_CONTENT", folder.c_str(), 1);
        *Files::WriteWhole(folder + "/text/menu.csv",
                           "Key,Desc,English,German\r\nk_HI,a note,\"Hello, {0}\",\"Hallo, {0}\"\nk_BYE,,Bye,\n");
        *Files::WriteWhole(folder + "/text/fight.csv", "Key,English\nk_WIN,\"You \"\"win\"\"\"\n");
        Localization::Reload();
    }
    void TearDown() override {
        unsetenv("GAME_CONTENT");
        Localization::Reload();
    }
};

TEST_F(LocalizationTest, ATextWithoutATranslationIsShownInEnglish) {
    EXPECT_EQ(Localize("k_HI", "Rob"), "Hello, Rob");
    EXPECT_EQ(Localize("k_WIN"), "You \"win\"");
    EXPECT_TRUE(Localization::SetLanguage("German"));
    EXPECT_EQ(Localize("k_HI", 7), "Hallo, 7");
    EXPECT_EQ(Localize("k_BYE"), "Bye");
    EXPECT_EQ(DeviceInfoManager::GetLanguage(), "German") << "the services must answer in the new language";
    ExpectError("k_NONE has no text");
    EXPECT_EQ(Localize("k_NONE"), "k_NONE");
    EXPECT_FALSE(Localization::SetLanguage("Klingon"));
    EXPECT_TRUE(Localization::SetLanguage("English"));
}

TEST_F(LocalizationTest, TextsFromTheServiceReplaceOldOnesAndAddNewOnes) {
    EXPECT_TRUE(Localization::Merge("Key,English\nk_BYE,See you\nk_NEW,New\n"));
    EXPECT_EQ(Localize("k_BYE") + Localize("k_NEW"), "See youNew");
    EXPECT_FALSE(Localization::Merge("<html>no table</html>"));
    EXPECT_EQ(Localize("k_BYE"), "See you");
}

TEST(Texts, NoTextKeyOccursInTwoFiles) {
    std::string folder = Files::ContentFolder() + "/text/";
    std::map<std::string, std::string> files;
    for (const std::string& name : Files::List(folder))
        for (const std::string& line : Split(*Files::Read(folder + name), '\n')) {
            std::string key = line.substr(0, line.find(','));
            if (!key.starts_with("k_")) continue;
            EXPECT_TRUE(files.emplace(key, name).second) << key << " in " << files[key] << " and " << name;
        }
    EXPECT_GT(files.size(), 1000u);
}

}  // namespace

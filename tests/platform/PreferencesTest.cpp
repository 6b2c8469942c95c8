#include "Test.h"
#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/prefs/QVPlayerPref.h"

namespace {

// A compressed dictionary, written by another program that uses this format.
const char* foreignFile =
    "eNrlVEtLw0AQ3m362FqKDxCvOUsorbbWHopCFQUPFiq9lEI3cdW120Q3iRh/hjc9+yc8+09EPIggFBEVQXdKFzz1pKB0ApmdbzbDPL4Jwgih"
    "TyWgQeJwuMWNyA9YL1fzhGBOwD3Xz20wl0nu5Nb4AKAy6iy0WsOLjUByd98ye77jScFty2wy6atr1WIuD49l1kIRhJJVXRYGkgrLrIe24M4W"
    "i3a8LnOrdrlMS05pqVBZLLL8cqVt6eDb9qFK4meDt+OqztQwDql5vSMqmSSb1D9o8DOWVV82qQhZnXLpIwMZ5HxUU4Z6/TikggeRjtcp/GqH"
    "2uR+VFLfa/jXs2q102pa6Zh6TcPBAKKC9RdnAluUggwRrBIkbtyNxZTiH+o/Mh6lAveMLosSJ1AOjiUTMG5OyEC/qz5AL5IpsARJo35iHsiA"
    "X7UHaIH3SAYhcxW/aDQD6C5JXl6AXK/gZ+3JgscmGOO+hiYB8pNTQLeAnQbmzRV+0s4Z2BCf9lga/PhR47NguRP4QQNzCojxBULelJX5AiNA"
    "EWs=";

struct PreferencesTest : testing::Test {
    std::string path = QVZuvioManager::GetQVPluginsDataFolderPath() + "/QVPlayerPref.bin";
    void SetUp() override {
        FileWriter::Flush();
        Files::Remove(path);
        QVPlayerPref::Reload();
    }
};

TEST_F(PreferencesTest, ASettingsFileOfAnotherProgramIsReadWithTheTypesOfItsValues) {
    FileWriter::Flush();
    *Files::WriteWhole(path, *Compress::Inflate(*Crypto::FromBase64(foreignFile)) + "old bytes behind the end");
    QVPlayerPref::Reload();
    EXPECT_EQ(QVPlayerPref::GetValue("i"), ObjectStream::Value(std::int32_t(5)));
    EXPECT_EQ(QVPlayerPref::GetValue("i2"), ObjectStream::Value(std::int32_t(-7)));
    EXPECT_EQ(QVPlayerPref::GetValue("l"), ObjectStream::Value(std::int64_t(5000000000)));
    EXPECT_EQ(QVPlayerPref::GetValue("f"), ObjectStream::Value(2.5f));
    EXPECT_EQ(QVPlayerPref::GetValue("d"), ObjectStream::Value(0.1));
    EXPECT_EQ(QVPlayerPref::GetValue("b"), ObjectStream::Value(true));
    EXPECT_EQ(QVPlayerPref::GetString("s"), "text ä");
    EXPECT_EQ(QVPlayerPref::GetString("same"), "text ä");
    EXPECT_TRUE(QVPlayerPref::HasKey("n"));
    EXPECT_EQ(QVPlayerPref::GetInt("n", 3), 3);
}

TEST_F(PreferencesTest, ValuesKeepTheirTypeAfterARestart) {
    QVPlayerPref::SetInt("five", 5);
    QVPlayerPref::SetFloat("half", 2.5f);
    QVPlayerPref::SetString("five_text", "5");
    QVPlayerPref::SetString("", "refused");
    QVPlayerPref::Reload();
    EXPECT_EQ(QVPlayerPref::GetInt("five"), 5);
    EXPECT_EQ(QVPlayerPref::GetFloat("five", 1.5f), 1.5f);
    EXPECT_EQ(QVPlayerPref::GetLong("five", 7), 7);
    EXPECT_EQ(QVPlayerPref::GetString("five"), "5");
    EXPECT_EQ(QVPlayerPref::GetInt("half"), 2);
}

TEST_F(PreferencesTest, ABrokenSettingsFileIsSetAsideAndNotRead) {
    QVPlayerPref::SetString("a", "value");
    FileWriter::Flush();
    std::string whole = *Files::Read(path);
    for (std::size_t size : {std::size_t(0), std::size_t(5), whole.size() / 2, whole.size() - 1}) {
        FileWriter::Flush();
        *Files::WriteWhole(path, whole.substr(0, size));
        QVPlayerPref::Reload();
        EXPECT_FALSE(QVPlayerPref::HasKey("a")) << size;
    }
    EXPECT_EQ(*Files::Read(path + ".damaged-3"), whole.substr(0, whole.size() - 1));
}

}  // namespace

/*
 * Checks that records and texts load by name from a content folder, that a broken record reports
 * its place, and that settings outlive a save and a reload. The fixture points GAME_CONTENT at its
 * own folder, so a file must be written with Put before it can be loaded. Names carry no
 * extension: crates/a stands for crates/a.json.
 */
#include "engine/resources/Resources.h"

#include "Test.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/resources/RecordAsset.h"
#include "engine/resources/Settings.h"

namespace {

struct Crate {
    int Weight = 5;
    std::string Label;
    FIELDS(Weight, Label)
};
RECORD_ASSET(Crate)

struct ResourcesTest : testing::Test {
    std::string folder = TestFolder() + "/content";
    void SetUp() override { setenv("GAME_CONTENT", folder.c_str(), 1); }
    void TearDown() override { unsetenv("GAME_CONTENT"); }
    void Put(const std::string& name, std::string_view text) { *Files::WriteWhole(folder + "/" + name, text); }
};

TEST_F(ResourcesTest, RecordsAreSharedAndErrorsNameTheirFileAndLine) {
    Put("crates/a.json", R"({"Label": "first"})");
    Put("crates/b.json", "{\n\"Weight\": 1,,\n}");
    Put("ui/panel.txt", "text");
    auto crate = Resources::Load<Crate>("crates/a");
    ASSERT_TRUE(crate);
    EXPECT_EQ(crate->Label, "first");
    EXPECT_EQ(crate, Resources::Load<Crate>("crates/a"));
    ExpectError("crates/b.json: line 2");
    EXPECT_FALSE(Resources::Load<Crate>("crates/b"));
    EXPECT_FALSE(Resources::Load<Crate>("crates/none"));
    // This path leads back to a file that exists, but a name with .. must still be refused.
    EXPECT_FALSE(Resources::Has<Crate>("../content/crates/a"));
    EXPECT_EQ(Resources::Text("ui/panel"), "text");
}

TEST_F(ResourcesTest, SettingsAreKeptWhenTheProgramEnds) {
    Settings::SetInt("count", 3);
    Settings::SetFloat("volume", 0.3f);
    Settings::SetText("name", "Ä \"x\"");
    Settings::Save();
    Settings::Reload();
    EXPECT_EQ(Settings::GetInt("count"), 3);
    EXPECT_EQ(Settings::GetFloat("volume"), 0.3f);
    EXPECT_EQ(Settings::GetText("name"), "Ä \"x\"");
    EXPECT_EQ(Settings::GetInt("none", 7), 7);
    Settings::Delete("count");
    // There is no Save here: one frame and a flush must be enough to bring the deletion into the
    // file.
    engine::RunFrames(1);
    FileWriter::Flush();
    Settings::Reload();
    EXPECT_FALSE(Settings::Has("count"));

    *Files::WriteWhole(Files::DataFolder() + "/settings.json", "{\"name\": \"cut");
    ExpectError("settings.json: line 1");
    Settings::Reload();
    EXPECT_EQ(Settings::GetText("name", "none"), "none");
}

}  // namespace

#include "Test.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/LayoutFile.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"

// Checks all layout files against their classes, the theme and the texts.
TEST(Layouts, NoLayoutFileHasErrors) {
    for (const std::string& name : Layout::All())
        for (const engine::LayoutFault& fault : Layout::Check(name))
            ADD_FAILURE() << fault.file << ":" << fault.line << ": " << fault.text;
    for (const std::string& name : Theme::SpriteNames()) EXPECT_TRUE(Theme::FindSprite(name)) << name;
    EXPECT_TRUE(Theme::Faults().empty());
    engine::Reset();
}

// Checks that nothing is cut off, too small to touch, covered or off the screen: in windows of several shapes, and with
// larger text.
TEST(Layouts, LayoutsFitWindowsOfSeveralShapes) {
    Layout::SetPreview(true);
    auto look = [](int width, bool larger) {
        UIRoot::SetScreen(width, 1080), UILabel::SetLarger(larger);
        for (const std::string& name : Layout::All()) {
            if (name.starts_with("Style/")) continue;
            SceneObject* shown = Layout::Create(name, nullptr);
            engine::Frame();
            for (const std::string& warning : Layout::Warnings(*shown))
                ADD_FAILURE() << name << " at " << width << "x1080" << (larger ? ", larger: " : ": ") << warning;
            Destroy(shown);
            engine::Frame();
        }
    };
    for (int width : {1920, 1440, 1728, 2520}) look(width, false);
    look(1920, true);
    UILabel::SetLarger(false);
    Layout::SetPreview(false);
    UIRoot::SetScreen(1920, 1080);
    engine::Reset();
}

// A row that is scrolled half out of the list must not count as covering the text below the list.
TEST(Layouts, TheCheckForCoveredTextsIgnoresPartsThatAreOutOfSight) {
    Layout::SetPreview(true);
    SceneObject* shown = Layout::Create("03_UI_Assets/Prefabs/Popup/PanelPopupAllianceWarParticipants", nullptr);
    shown->FindChild("labelDefenders")->Get<UILabel>()->SetText("Guards of many kinds give your alliance 30 points");
    engine::Frame();
    SceneObject& rows = *shown->FindChild("gridInfo");
    rows.transform.SetLocalPosition(rows.transform.LocalPosition() - glm::vec3(0, 130, 0));
    for (const std::string& warning : Layout::Warnings(*shown, true)) ADD_FAILURE() << warning;
    Layout::SetPreview(false);
    engine::Reset();
}

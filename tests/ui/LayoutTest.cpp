#include "Test.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/LayoutFile.h"
#include "engine/widgets/Theme.h"

// Every layout file fits its class, the theme and the texts.
TEST(Layouts, HaveNoFaults) {
    for (const std::string& name : Layout::All())
        for (const engine::LayoutFault& fault : Layout::Check(name))
            ADD_FAILURE() << fault.file << ":" << fault.line << ": " << fault.text;
    for (const std::string& name : Theme::SpriteNames()) EXPECT_TRUE(Theme::FindSprite(name)) << name;
    EXPECT_TRUE(Theme::Faults().empty());
    engine::Reset();
}

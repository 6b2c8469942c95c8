// Starts the game with randomly damaged saves, and looks at the pages of the main menu.
#include <random>

#include "GameScenes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Scenes.h"
#include "save/PlayerSaveData.h"
#include "save/SaveFile.h"
#include "screens/OnService.h"
#include "screens/frame/UIManager.h"

namespace {

using Chance = std::mt19937;

void SpoilText(std::string& text, Chance& chance) {
    static const char* const numbers[] = {"-1",    "0", "7", "99999", "2147483647", "-9223372036854775808",
                                          "1e308", "x", ""};
    auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    for (std::size_t hits = 1 + chance() % 3; hits > 0 && !text.empty(); --hits) {
        std::size_t at = chance() % text.size();
        if (chance() % 12 == 0) text.resize(at);
        else if (chance() % 8 == 0) text.insert(at, text.substr(at, chance() % 200));
        else if (chance() % 8 == 0) text.erase(at, 1);
        else {
            std::size_t from = std::find_if(text.begin() + std::ptrdiff_t(at), text.end(), isDigit) - text.begin(),
                        to = std::find_if_not(text.begin() + std::ptrdiff_t(from), text.end(), isDigit) - text.begin();
            text.replace(from, to - from, numbers[chance() % std::size(numbers)]);
        }
    }
}

void Spoil(Json& value, Chance& chance) {
    if (value.IsList())
        for (Json& item : value.ChangeItems()) Spoil(item, chance);
    if (value.IsObject())
        for (auto& [name, member] : value.ChangeMembers())
            if (name != "syncInfo") Spoil(member, chance);
    if (chance() % 3) return;
    if (value.IsNumber()) value = Json(std::int64_t(chance()) - 2147483648);
    else if (value.IsText()) {
        std::string text = value.Text();
        SpoilText(text, chance);
        value = Json(text);
    }
}

class WildSave : public OnService {
protected:
    void LookAtAll() {
        for (auto screen : {"HOME", "SQUAD", "STORY", "VERSUS", "EVENTS", "LOOT", "STORE", "OBJECTIVES", "ALLIANCE"}) {
            UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screen));
            engine::RunFrames(60);
            for (int page = 0; page < 8; ++page)
                if (std::string tab = "Tab_" + std::to_string(page); ui.CanPress("PanelMenuSubNavigation", tab))
                    ui.Press("PanelMenuSubNavigation", tab), engine::RunFrames(45);
        }
    }
};

TEST_F(WildSave, TheMainPagesOpenWithADamagedSave) {
    AllowErrors("");
    ASSERT_TRUE(OpenEvents());
    LookAtAll();
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    PlayerSaveData::Flush();
    SaveFile file(Files::DataFolder() + "/player.save");
    const Json whole = Json::Parse(file.Read().Or({})).Or({});
    ASSERT_GT(whole.Size(), 10u);
    const char *first = std::getenv("WILD_SEED"), *longer = std::getenv("TEST_LONG");
    std::uint32_t seed = first ? std::uint32_t(std::atoi(first)) : 1;
    for (const std::uint32_t end = seed + (longer ? 200 : 4); seed < end; ++seed) {
        SCOPED_TRACE(seed);
        engine::Reset();
        ForgetEverything();
        Settings::SetInt("EulaAccepted", 1);
        Chance chance(seed);
        Json spoiled = whole;
        Spoil(spoiled, chance);
        file.Write([text = spoiled.Print()] { return text; });
        PlayerSaveData::Flush();
        Scenes::Load("_Intro");
        auto isThere = [] {  // the menu or the first fight of a new player
            UIManager::IntroComplete = true;
            return UIManager::State() == UIManager::UIState::MENU || UIManager::State() == UIManager::UIState::GAME;
        };
        ASSERT_TRUE(RunUntil(isThere, 60));
        engine::RunFrames(120);
        LookAtAll();
    }
}

}  // namespace

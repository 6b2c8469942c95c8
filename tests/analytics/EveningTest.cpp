#include <functional>
#include <regex>

#include "app/GameManager.h"
#include "engine/base/Text.h"
#include "fight/match/InitBaseGame.h"
#include "screens/OnService.h"
#include "ui/UIManager.h"

namespace {

// A player sits down in the evening. What he does is told in the makers' file.
class Evening : public OnService {
protected:
    struct Moment {
        const char* name;
        std::function<bool()> happens;
        std::vector<const char*> lines;  // in this order, others may come between
    };

    std::vector<std::string> News() {  // without their times
        std::vector<std::string> lines =
            engine::Split(Files::Read(Files::DataFolder() + "/analytics.txt").Or({}), '\n');
        lines.erase(lines.begin(), lines.begin() + std::ptrdiff_t(std::exchange(known_, lines.size() - 1)));
        lines.pop_back();
        for (std::string& line : lines) line = line.substr(line.find('\t') + 1);
        return lines;
    }
    bool Fight() {  // from the choice of the robots on, and wins
        auto isThere = [&] {
            if (ui.CanPress("PanelMenuNarration", "OnButton_Skip")) ui.Press("PanelMenuNarration", "OnButton_Skip");
            return UIManager::State() == UIManager::UIState::GAME && InitBaseGame::Instance();
        };
        if (!PressFight() || !RunUntil(isThere, 60)) return false;
        engine::RunFrames(120);
        InitBaseGame& fight = *InitBaseGame::Instance();
        InitBaseGame::OnGameEnds(fight.m_acPlayer.Get(), fight.m_acOpponent.Get(), true);
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        return RunUntil([] { return UIManager::State() == UIManager::UIState::MENU; }, 60);
    }
    bool PlayStory() { return Press("PanelMenuHome", "OnButton_Fight") && Fight(); }

private:
    std::size_t known_ = 0;
};

}  // namespace

TEST_F(Evening, ReadsAsAStory) {
    const Moment evening[] = {
        {"he starts the game",
         [this] { return Start(); },
         {"GameLoadingQVComplete\t[0-9.]+", "Session_Start\t1;0;20;.*", "EULA\tContinue",
          "Robot_Added\tGourd_Helm;Unowned;.*", "tap_after_launch\tTap_To_Continue;1"}},
        {"he wins a fight of the story",
         [this] { return PlayStory(); },
         {"PVE_Fight_Start\tSEO0_EP0_NODE0\\|EASY\\|.*", "Wallet_Update\t.*;Source\t1\t[0-9]+\t[0-9]+",
          "PVE_Fight_End\tSEO0_EP0_NODE0.*;1;Win;.*;Source\t1\t[0-9]+\t[0-9]+", "PVE_Fight_Reward_Others\t.*",
          "PVE_Episode_End\tSEO0_EP0\\|EASY;Reward;.*"}},
    };
    for (const Moment& moment : evening) {
        ASSERT_TRUE(moment.happens()) << moment.name;
        std::vector<std::string> told = News();
        auto line = told.begin();
        for (const char* wanted : moment.lines) {
            std::regex pattern(wanted);
            line = std::find_if(line, told.end(), [&](auto& text) { return std::regex_match(text, pattern); });
            ASSERT_NE(line, told.end()) << moment.name << ": " << wanted << "\n" << engine::Join(told, "\n");
        }
    }
}

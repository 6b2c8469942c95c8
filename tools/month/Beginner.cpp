#include "month/Beginner.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <ranges>
#include <vector>

#include "GameScenes.h"
#include "core/GameClock.h"
#include "core/MatchTypes.h"
#include "core/ProgressionTypes.h"
#include "engine/base/Files.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "platform/manager/ProjectManager.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"

namespace {

// Presses the main button of each screen, which should lead to the next fight. If that fails, looks for the fight from
// the home page.
bool FindFight() {
    if (Walkthrough::EnterFight(90)) return true;
    for (int i = 0; i < 30 && !Walkthrough::Press("PanelMenuHome", "OnButton_Fight").empty(); ++i) {
        bool isAsked = PopupManager::Instance->PopupActive();
        if (isAsked && i % 2) PopupManager::Instance->AttemptClosePopup();
        // Takes the reward, because some popups stay open without that.
        else if (isAsked) Walkthrough::Hold(engine::Key::Return);
        else if (!Walkthrough::Press("PanelMenuNavigation", "Nav_0").empty()) Walkthrough::Hold(engine::Key::Escape);
        engine::RunFrames(60);
    }
    return Walkthrough::EnterFight(90);
}

// Describes where the present fight takes place. Empty for fights outside the story's first season.
std::string PlaceOfFight() {
    const StoryModeProgressionData& story = *StoryModeProgressionData::Current();
    if (MapPosition::Mode() != eGameMode::STORY_MODE || story.m_currentSeasonIndex > 0) return {};
    const AnimationController* opponent = Fight::Current().teams.GetActiveOpponentControlScript();
    return fmt::format("episode {}, {}, fight {}: {}", story.m_currentEpisodeIndex + 1,
                       NameOf(eDifficulty(PlayedMap::DifficultyIndex())), PlayedMap::NodeIndex() + 1,
                       opponent ? opponent->m_CharacterDetailsRef->GetNameDisplay() : "nobody");
}

struct Ends {
    int fights = 0, lost = 0;
    int Percent() const { return 100 * lost / fights; }
};

}  // namespace

Beginner::Beginner(unsigned seed, int fights, std::string results)
    : seed_(seed),
      now_(1'800'000'000 + std::int64_t(seed) * 3600),
      service_({.gameName = ProjectManager::GetInstance().gameName, .clock = [this] { return now_.load(); }}),
      chance_(seed),
      most_(fights ? fights : Evening),
      isPatient_(fights),
      results_(std::move(results)) {
    setenv("GAME_SERVICE", service_.Address().c_str(), 1);
    engine::Http::SetFrameWait(5);
    GameClock::SetTest(now_);
    GameScenes::Register();
    Random::Game.Seed(seed), Random::Show.Seed(seed);
}

Beginner::~Beginner() { engine::Reset(); }

bool Beginner::Live() {
    Scenes::Load("_Intro");
    for (int left = 1200; !Walkthrough::Find("PanelMenuEula"); engine::Frame())
        if (--left < 0) return false;
    int patience = isPatient_ ? most_ : chance_.Range(1, 4), lost = 0, fights = 0, won = 0;
    std::string place;
    while (fights < most_ && lost < patience && FindFight()) {
        std::string here = PlaceOfFight();
        if (!here.empty()) place = here;
        Walkthrough::Fight(300);
        bool hasWon = Fight::Current().hasPlayerWon;
        if (!here.empty()) (void)Files::Append(results_, fmt::format("{}{}\n", hasWon ? '+' : '-', place));
        lost = hasWon ? 0 : lost + 1;
        won += hasWon;
        ++fights;
        now_ += 150;
        GameClock::SetTest(now_);
    }
    fmt::print("{:2}: {} fights, {} won, up to {}; {}\n", seed_, fights, won, place,
               lost >= patience  ? "lost too often"
               : fights == most_ ? "goes to bed"
                                 : "finds no way on");
    return true;
}

// Prints the twelve fights that beginners lost most often. Fights with fewer than ten results don't count, because
// there chance matters more than the opponent.
void Beginner::PrintMostLost(const std::string& results) {
    std::map<std::string, Ends> all;
    for (std::string_view line : Split(Files::Read(results).Or({}), '\n')) {
        if (line.empty()) continue;
        Ends& ends = all[std::string(line.substr(1))];
        ++ends.fights, ends.lost += line[0] == '-';
    }
    std::vector<std::pair<std::string, Ends>> rows(all.begin(), all.end());
    std::erase_if(rows, [](auto& row) { return row.second.fights < 10; });
    std::ranges::stable_sort(rows, std::greater(), [](auto& row) { return row.second.Percent(); });
    fmt::print("lost most in the first season:\n");
    for (auto& [place, ends] : rows | std::views::take(12))
        fmt::print("{:4} % of {:3}: {}\n", ends.Percent(), ends.fights, place);
}

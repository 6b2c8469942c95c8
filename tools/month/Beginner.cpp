#include "month/Beginner.h"

#include <fmt/format.h>

#include "app/GameScenes.h"
#include "app/Walkthrough.h"
#include "core/GameClock.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "fight/match/Fight.h"
#include "plugins/manager/ProjectManager.h"
#include "ui/PopupManager.h"

namespace {

// The main button of each screen leads on. Where it doesn't, he begins again at home.
bool FindFight() {
    if (Walkthrough::EnterFight(90)) return true;
    for (int i = 0; i < 30 && !Walkthrough::Press("PanelMenuHome", "OnButton_Fight").empty(); ++i) {
        bool isAsked = PopupManager::Instance->PopupActive();
        if (isAsked && i % 2) PopupManager::Instance->AttemptClosePopup();
        else if (isAsked) Walkthrough::Hold(engine::Key::Return);  // what he must take
        else if (!Walkthrough::Press("PanelMenuNavigation", "Nav_0").empty()) Walkthrough::Hold(engine::Key::Escape);
        engine::RunFrames(60);
    }
    return Walkthrough::EnterFight(90);
}

}  // namespace

Beginner::Beginner(unsigned seed, int fights)
    : now_(1'800'000'000 + std::int64_t(seed) * 3600),
      service_({.gameName = ProjectManager::GetInstance().gameName, .clock = [this] { return now_.load(); }}),
      chance_(seed),
      most_(fights ? fights : Evening),
      isPatient_(fights) {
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
    int patience = isPatient_ ? most_ : chance_.Range(1, 4), lost = 0, fights = 0;
    while (fights < most_ && lost < patience && FindFight()) {
        Walkthrough::Fight(300);
        lost = Fight::Current().hasPlayerWon ? 0 : lost + 1;
        ++fights;
        now_ += 150;
        GameClock::SetTest(now_);
    }
    fmt::print("{} fights, {}\n", fights,
               lost >= patience  ? "lost too often"
               : fights == most_ ? "goes to bed"
                                 : "finds no way on");
    return true;
}

// Plays a fight and takes pictures of it: fight_film FOLDER ROBOT ROBOT ARENA FIRST EVERY COUNT [SEED [QUALITY]]
// FIRST and EVERY are seconds from the loading of the scene; below 0, FIRST counts back from the end. ARENA is a name
// such as STADIUM or THE_PIT. With a file "OUT.png" in place of the folder all pictures stand on one sheet.
#include <cstdio>

#include "characters/CharacterDetails.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/FightHands.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"

namespace {

constexpr int Columns = 6, Width = 400, Height = 225;

// A fight that is the same each time.
struct Film {
    const char *player, *opponent;
    eArenaType arena;
    unsigned seed;

    // How many frames it has; `see` is told each and says whether to go on.
    template <class See>
    int Play(See see) const {
        Random::Game.Seed(seed);
        GameStateMachine::Reset();
        FightSetup setup;
        setup.arena = arena, setup.aiSeed = seed, setup.isArenaNew = true;
        auto robot = [](const char* name) { return HeadlessFight::Team{HeadlessFight::RobotLike(name)}; };
        HeadlessFight fight(robot(player), robot(opponent), setup, FightHands::Human(seed, 0.8f));
        fight.ripOffSkill = 1;
        int frame = 0;
        while (fight.Step() && see(frame) && frame < 60 * 200) ++frame;
        return frame;
    }
};

void PutOnSheet(Picture& sheet, const Picture& shot, int number) {
    sheet.Put(shot.Resized(Width, Height), number % Columns * Width, number / Columns * Height);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 8) return std::puts("fight_film FOLDER ROBOT ROBOT ARENA FIRST EVERY COUNT [SEED [QUALITY]]"), 2;
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality(count > 9 ? ParseInt(arguments[9], 1) : 1));
    Film film{arguments[2], arguments[3], ParseEnum(std::string(arguments[4]), eArenaType::STADIUM),
              unsigned(count > 8 ? ParseInt(arguments[8], 1) : 1)};
    int shots = ParseInt(arguments[7], 1), taken = 0;
    float next = ParseFloat(arguments[5], 0), every = ParseFloat(arguments[6], 1);
    bool isSheet = std::string_view(arguments[1]).ends_with(".png");
    Picture sheet(Columns * Width, (shots + Columns - 1) / Columns * Height);
    if (next < 0) next += float(film.Play([](int) { return true; })) / 60;
    film.Play([&](int frame) {
        if (float(frame) / 60 < next) return true;
        next += every;
        std::string file = fmt::format("{}/{:03}.png", arguments[1], taken);
        if (isSheet) PutOnSheet(sheet, Window::Capture(), taken);
        else if (auto written = Window::Capture().Write(file); !written) std::puts(written.Error().c_str());
        return ++taken < shots;
    });
    if (isSheet)
        if (auto written = sheet.Write(arguments[1]); !written) std::puts(written.Error().c_str());
    std::printf("%d pictures, the last of %d solids in %d calls, %d particles\n", taken, Renderer::LastCount().solids,
                Renderer::LastCount().drawCalls, Renderer::LastCount().particles);
    engine::Reset();
    Window::Close();
    return 0;
}

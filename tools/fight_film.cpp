// Plays a fight and takes pictures of it: fight_film FOLDER ROBOT ROBOT ARENA FIRST EVERY COUNT [SEED [QUALITY]]
// FIRST is the time of the first picture, in seconds since the scene was loaded, or before the end if it is negative.
// EVERY is the time between two pictures. ARENA is a name such as STADIUM or THE_PIT; STADIUM:LADDER is a match of that
// kind there. With a file "OUT.png" in place of the folder, all pictures are on one sheet.
// Some words can stand in place of FIRST, and some of them ignore EVERY:
// "moments" shows the special moments of a fight: the way in, both intros, special moves, the end and the winner.
// "title" does the same for a title fight.
// "fist" starts when the opponent holds back a blow that no guard stops, while the player only waits.
// "feint" does the same with a player who always strikes first, so that the blow can be a feint.
// "hits" shows each hit that isn't guarded, EVERY seconds after it has landed.
#include <cstdio>
#include <map>

#include "core/Arenas.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/ClipPlayer.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr int Columns = 6, Width = 400, Height = 225;

HeadlessFight::Hands Patient(unsigned seed) {
    return [hands = FightHands::Human(seed, 0.8f)](AnimationController& robot) mutable {
        FightControls now = hands(robot);
        now.special = now.special && robot.battleGauge->mCurrentSplevel == robot.battleGauge->MAX_SPLVL_UNLOCKED;
        return now;
    };
}

struct Film {
    const char *player, *opponent;
    std::vector<std::string> arena;  // arena, and kind of match
    unsigned seed;
    bool isOfMoments = false, isForTitle = false, isOfFist = false, isOfFeint = false;

    // `see` is called for each frame, and returns whether to continue.
    template <class See>
    int Play(See see) const {
        Random::Game.Seed(seed);
        GameStateMachine::Reset();
        FightSetup setup;
        setup.arena = ParseEnum(arena[0], eArenaType::STADIUM), setup.aiSeed = seed, setup.isArenaNew = true;
        if (isOfFist) setup.aiDifficulty = 90;
        if (arena.size() > 1) setup.matchType = ParseEnum(arena[1], eMatchType::STANDARD);
        if (isForTitle) setup.fightType = eFightType::FIGHT_1v1_TITLE;
        auto robot = [](const char* names) {  // "k7r,zada" means a team
            HeadlessFight::Team team;
            for (const std::string& name : Split(names, ',')) team.push_back(HeadlessFight::RobotLike(name));
            return team;
        };
        FightHands::Waiting how;
        if (isOfFeint) how.answers = {FightHands::Waiting::Strike};
        HeadlessFight fight(robot(player), robot(opponent), setup,
                            isOfFist      ? FightHands::Waiter(seed, how)
                            : isOfMoments ? Patient(seed)
                                          : FightHands::Human(seed, 0.8f));
        fight.ripOffSkill = 1;
        int frame = 0;
        while (fight.Step() && see(frame) && frame < 60 * 200) ++frame;
        return frame;
    }
};

struct Moment {
    CharacterState state;
    float seconds;
};
constexpr Moment Moments[] = {{CharacterState::Intro, 1.2f},         {CharacterState::SpecialMove1, 0.6f},
                              {CharacterState::SpecialMove2, 1.2f},  {CharacterState::SpecialMove3, 1.6f},
                              {CharacterState::SpecialMove3, 2.68f}, {CharacterState::RipOff, 1.05f},
                              {CharacterState::RipOff, 1.72f},       {CharacterState::RipOff, 3.3f},
                              {CharacterState::Win, 1.6f},           {CharacterState::TitleVictory, 1.6f}};

class MomentsSeen {
public:
    bool Begins(int frame) {
        if (frame == 150) return true;
        const ZELTTagManager& teams = Fight::Current().teams;
        bool begins = false;
        for (const AnimationController* robot : {teams.GetCurrentPlayer(), teams.GetCurrentOpponent()})
            for (std::size_t i = 0; robot && robot->mechanimanimState && i < std::size(Moments); ++i) {
                bool isNow = robot->state == Moments[i].state;
                bool& isSeen = seen_[{robot->IsUserRobot(), i}];
                if (isNow && !isSeen && robot->mechanimanimState->secondsPlayed >= Moments[i].seconds)
                    begins = isSeen = true;
                if (!isNow) isSeen = false;
            }
        return begins;
    }

private:
    std::map<std::pair<bool, std::size_t>, bool> seen_;
};

class HitsSeen {
public:
    explicit HitsSeen(float seconds) : frames_(int(seconds * 60)) {}

    bool Begins() {
        const AnimationController* player = Fight::Current().teams.GetCurrentPlayer();
        const bool isHit =
            player && player->blows.IsStoppedByBlow() &&
            (player->IsInAttackReaction() || (player->Opponent() && player->Opponent()->IsInAttackReaction()));
        since_ = isHit ? since_ + 1 : -1;
        return since_ == frames_;
    }

private:
    int frames_, since_ = -1;
};

bool IsFistHeldBack() {
    const AnimationController* opponent = Fight::Current().teams.GetCurrentOpponent();
    return opponent && opponent->blows.isHeldBack;
}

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
    Film film{arguments[2], arguments[3], Split(arguments[4], ':'),
              unsigned(count > 8 ? ParseInt(arguments[8], 1) : 1)};
    film.isForTitle = std::string_view(arguments[5]) == "title";
    film.isOfMoments = film.isForTitle || std::string_view(arguments[5]) == "moments";
    film.isOfFeint = std::string_view(arguments[5]) == "feint";
    film.isOfFist = film.isOfFeint || std::string_view(arguments[5]) == "fist";
    int shots = ParseInt(arguments[7], 1), taken = 0;
    float next = ParseFloat(arguments[5], 0), every = ParseFloat(arguments[6], 1);
    bool isSheet = std::string_view(arguments[1]).ends_with(".png");
    Picture sheet(Columns * Width, (shots + Columns - 1) / Columns * Height);
    if (next < 0) next += float(film.Play([](int) { return true; })) / 60;
    MomentsSeen moments;
    const bool isOfHits = std::string_view(arguments[5]) == "hits";
    HitsSeen hits(every);
    film.Play([&](int frame) {
        if (isOfHits ? !hits.Begins() : film.isOfMoments ? !moments.Begins(frame) : float(frame) / 60 < next)
            return true;
        if (film.isOfFist && taken == 0) {
            if (!IsFistHeldBack()) return true;
            next = float(frame) / 60;
        }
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

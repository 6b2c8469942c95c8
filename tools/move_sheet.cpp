// Shows robots in all moves of a fight as a sheet of pictures:
//   move_sheet OUT.png ROBOT[,ROBOT..] [COLUMN [EVERY [OPPONENT]]]
// With a COLUMN, such as "heavy", the sheet shows only this move, with a picture every EVERY frames. Several columns,
// such as "stand,guard", are shown beside each other.
#include <algorithm>
#include <cstdio>

#include "FaceToFace.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr int Width = 250, Height = 225, Strip = 24, Wide = 400, Row = 6;  // a strip has `Row` pictures in each row

struct Column {
    const char* name;
    int frames;  // from the begin of the move to the picture
    void (*begin)(AnimationController& robot, AnimationController& other);
    FightControls held{};
};
constexpr Column Columns[] = {
    {"stand", 10, [](AnimationController&, AnimationController&) {}},
    {"walk",
     14,
     [](AnimationController& r, AnimationController& o) {
         r.transform().SetPosition({-1.8f, 0, 0}), o.transform().SetPosition({1.2f, 0, 0});
     },
     {.stick = ANALOG_STATE::RIGHT}},
    {"light", 16, [](AnimationController& r, AnimationController&) { r.SetState(CharacterState::RightPunch, 0.1f); }},
    {"heavy", 26, [](AnimationController& r, AnimationController&) { r.SetState(CharacterState::LeftUppercut, 0.1f); }},
    {"hit", 34, [](AnimationController&, AnimationController& o) { o.SetState(CharacterState::RightHook, 0.1f); }},
    {"guard", 14, [](AnimationController&, AnimationController&) {}, {.block = true}},
    {"fall", 58,
     [](AnimationController&, AnimationController& o) { o.SetState(CharacterState::DoubleUppercut, 0.1f); }},
    {"get-up", 112,
     [](AnimationController&, AnimationController& o) { o.SetState(CharacterState::PowerfulRightHook, 0.1f); }},
    {"beaten", 110,
     [](AnimationController& r, AnimationController& o) {
         r.m_HealthManager->SetCurrentHealth(1);
         o.SetState(CharacterState::RightPunch, 0.1f);
     }},
    {"special", 70,
     [](AnimationController& r, AnimationController&) {
         r.battleGauge->SetBattleGaugePoints(100);
         r.specials.PerformSpecialMove(CharacterState::SpecialMove1);
     }},
    {"blocked", 10,  // a special move that the opponent blocks
     [](AnimationController& r, AnimationController& o) {
         r.battleGauge->SetBattleGaugePoints(100);
         o.SetState(CharacterState::UpperBlock, 0.1f);
         r.specials.PerformSpecialMove(CharacterState::SpecialMove1);
     }},
    {"super", 90,
     [](AnimationController& r, AnimationController&) {
         r.battleGauge->SetBattleGaugePoints(200);
         r.specials.PerformSpecialMove(CharacterState::SpecialMove2);
     }},
    {"signature", 160,
     [](AnimationController& r, AnimationController&) {
         r.battleGauge->SetBattleGaugePoints(300);
         r.specials.PerformSpecialMove(CharacterState::SpecialMove3);
     }},
    {"ripoff", 112,
     [](AnimationController& r, AnimationController& o) {
         o.m_HealthManager->SetCurrentHealth(0.1f);
         r.ending.PerformRipOffOnQTESuccess(false);
     }},
    {"victory", 300, [](AnimationController& r, AnimationController&) { r.ending.PerformRipOffOnQTESuccess(false); }}};

HeadlessFight::Team Robot(const std::string& name) { return {HeadlessFight::RobotLike(name)}; }

Picture Shoot(int width) {
    Picture shot = Window::Capture().Resized(Wide, Height);
    return shot.Part((Wide - width) / 2, 0, width, Height);
}

std::string opponent;

// Uses a new fight for each column, so that nothing remains from the one before.
template <class Take>
void Play(const std::string& name, const Column& column, Take take) {
    Random::Game.Seed(1);
    GameStateMachine::Reset();
    FightControls controls;
    HeadlessFight fight(Robot(name),
                        Robot(!opponent.empty() ? opponent
                              : name == "tavro" ? "k7r"
                                                : "tavro"),
                        FightSetup{}, [&](AnimationController&) { return controls; });
    auto [robot, other] = FaceToFace(fight);
    column.begin(robot, other);
    controls = column.held;
    for (int frame = 0; take(frame); ++frame) fight.Step();
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return std::puts("move_sheet OUT.png ROBOT[,ROBOT..] [COLUMN]"), 2;
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    std::vector<std::string> robots = Split(arguments[2], ",");
    if (count > 5) opponent = arguments[5];
    std::vector<Column> shown;
    std::vector<std::string> asked = Split(count > 3 ? arguments[3] : "", ",");
    for (const Column& column : Columns)
        if (count <= 3 || std::ranges::count(asked, column.name) > 0) shown.push_back(column);
    const Column* one = shown.size() == 1 ? shown.data() : nullptr;
    int columns = one ? Strip : int(shown.size());
    int rows = one ? Strip / Row : 1;
    Picture sheet(one ? Wide * Row : Width * columns, Height * rows * int(robots.size()));
    for (int row = 0; row < int(robots.size()); ++row) {
        if (one) {
            int step = count > 4 ? ParseInt(arguments[4], 8) : std::max(one->frames * 3 / 2 / Strip, 2);
            Play(robots[std::size_t(row)], *one, [&](int frame) {
                if (int n = frame / step; frame % step == 0)
                    sheet.Put(Shoot(Wide), n % Row * Wide, (row * rows + n / Row) * Height);
                return frame < step * (Strip - 1);
            });
        } else {
            for (int i = 0; i < columns; ++i)
                Play(robots[std::size_t(row)], shown[std::size_t(i)], [&](int frame) {
                    if (frame == shown[std::size_t(i)].frames) sheet.Put(Shoot(Width), i * Width, row * Height);
                    return frame < shown[std::size_t(i)].frames;
                });
        }
    }
    auto written = sheet.Write(arguments[1]);
    engine::Reset();
    Window::Close();
    return written ? 0 : (std::puts(written.Error().c_str()), 1);
}

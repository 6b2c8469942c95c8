// Shows a ring fight from the first grip on as a sheet of pictures:
//   ring_film OUT.png ROBOT ROBOT MATCH ANSWERS HEALTH FIRST EVERY COUNT [BUTTON [ARENA]]
// ANSWERS is how often the held robot turns the hold around. HEALTH is the remaining health of both in percent. FIRST
// and EVERY are frames. BUTTON is the first action of the left robot, MOVE_3 if none is given. With "CHARGE/BLOCK" the
// right robot already guards; with "CHARGE/TAP.18" it strikes 18 frames later. With a folder in place of OUT.png, each
// picture is a file.
#include <algorithm>
#include <cstdio>

#include "core/Arenas.h"
#include "engine/base/Text.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/FightHands.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "fight/ring/games/QTEMeter.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr int Columns = 6, Width = 400, Height = 225;
constexpr int Ready = 30;  // frame of the player's first press; by then, the opponent's guard is up

// The format is "tavro", or "tavro+hopsy" for a team.
HeadlessFight::Team Team(std::string_view names) {
    HeadlessFight::Team team;
    const auto& all = CharMasterCollection::Instance().m_CharCollection;
    for (const std::string& name : engine::Split(names, '+')) {
        auto known = std::ranges::find_if(all, [&](auto& robot) { return robot->m_prefabName == name; });
        if (known == all.end()) continue;
        team.push_back((*known)->Copy());
        team.back()->InitCharacterDetailsForRankAndLevel(1, 5, 1);
    }
    return team;
}

void Prepare(RingMatch& match, int health) {
    Destroy(match.Opponent().Get<BrakkaRandomAI>());
    for (ControlsScript* robot : {&match.Player(), &match.Opponent()}) {
        robot->Energy().fillEnergy();
        ZELTHealthManager& own = *robot->Robot().m_HealthManager;
        own.SetCurrentHealth(own.FullHealth() * float(health + robot->IsPlayer()) / 100);
    }
    if (match.Kind().hasLadder) match.FillLadder(1, false);
}

// A robot that holds the other one calls its partner. The player wins all mini-games.
void Lead(RingExchange& exchange, int& answers) {
    if (exchange.Holder() && exchange.Holder()->Role() == eRingRole::Holding) exchange.Holder()->Press(eButton::TAG);
    if (exchange.IsAsking() && exchange.Window() < 0.5f && answers > 0) {
        --answers;
        for (eButton button : {eButton::MOVE_3, eButton::MOVE_2, eButton::MOVE_1}) exchange.Held()->Press(button);
    }
    if (auto* meter = exchange.GameAs<QTEMeter>(); meter && meter->Marker() >= meter->Zone()) exchange.Tap();
    if (auto* ring = exchange.GameAs<QTECircle>(); ring && !ring->IsResting() && ring->Radius() <= ring->Target())
        exchange.Tap();
    if (auto* match = exchange.GameAs<QTEMatch>()) exchange.Swipe(match->Wanted());
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 10) return std::puts("ring_film OUT.png ROBOT ROBOT MATCH ANSWERS HEALTH FIRST EVERY COUNT"), 2;
    auto number = [&](int index) { return ParseInt(arguments[index], 0); };
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality(1));
    FightSetup setup;
    setup.arena = ParseEnum(std::string(count > 11 ? arguments[11] : "STADIUM"), eArenaType::STADIUM);
    setup.matchType = ParseEnum(std::string(arguments[4]), eMatchType::ELIMINATION);
    auto buttons = engine::Split(count > 10 ? arguments[10] : "MOVE_3", '/');
    eButton first = ParseEnum(std::string(buttons[0]), eButton::MOVE_3), theirs = eButton::MAX;
    int later = 0;
    if (buttons.size() > 1) {
        auto words = engine::Split(buttons[1], '.');
        theirs = ParseEnum(std::string(words[0]), eButton::MAX), later = words.size() > 1 ? ParseInt(words[1], 0) : 0;
    }
    int shots = number(9), taken = 0, answers = number(5), frame = -1;
    bool isSheet = std::string_view(arguments[1]).ends_with(".png");
    Picture sheet(Columns * Width, (shots + Columns - 1) / Columns * Height);
    {
        HeadlessFight fight(Team(arguments[2]), Team(arguments[3]), setup, FightHands::Nothing());
        for (int i = 0; taken < shots && i < 9000 && fight.Step(); ++i) {
            RingMatch* match = RingMatch::Current();
            if (!match) continue;
            if (++frame == 0) Prepare(*match, number(6));
            if (frame == Ready) match->Player().Press(first);
            if (frame == (theirs == eButton::BLOCK ? 0 : Ready + later)) match->Opponent().Press(theirs);
            Lead(match->Exchange(), answers);
            if (frame - Ready < number(7) || (frame - Ready - number(7)) % number(8)) continue;
            Picture shot = Window::Capture();
            if (isSheet) sheet.Put(shot.Resized(Width, Height), taken % Columns * Width, taken / Columns * Height);
            else (void)shot.Write(fmt::format("{}/{:03}.png", arguments[1], taken));
            ++taken;
        }
    }
    if (isSheet)
        if (auto written = sheet.Write(arguments[1]); !written) std::puts(written.Error().c_str());
    engine::Reset();
    Window::Close();
    return 0;
}

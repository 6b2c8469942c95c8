#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "core/AbilityTypes.h"
#include "engine/base/Random.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/GameStateMachine.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"

// Presses random keys, changes robots, and makes random events happen to both sides: abilities start, energy fills up,
// or nearly all health is gone. Finds fights that come to a halt or end against the rules of the ring.
class RingChaos {
public:
    using Text = std::array<char, 200>;  // without pointers, so that reports can contain it

    RingChaos(Text& found, engine::Random& draw)
        : found_(found),
          draw_(draw),
          presses_(draw.Range(0.01f, 0.3f)),
          changes_(draw.Range(0.0f, 0.02f)),
          befalls_(draw.Range(0.0f, 0.002f)) {}

    void Step(RingMatch& match) {
        if (!match.IsDecided()) Press(match), Befall();
        if (!found_[0]) Watch(match);
    }

private:
    static constexpr int Longest = 3600;  // frames in which nothing happens

    void Press(RingMatch& match) {
        ControlsScript& robot = match.Player();
        if (draw_.Chance(presses_)) robot.Press(eButton(draw_.Range(0, int(eButton::MAX))));
        if (draw_.Chance(presses_)) robot.Release(eButton::BLOCK);
        if (draw_.Chance(presses_)) match.Exchange().Tap(), QTEventManager::DoAsAsked();
        if (draw_.Chance(presses_)) match.Exchange().Swipe(ANALOG_STATE(draw_.Range(0, 5)));
        if (draw_.Chance(presses_)) isDrawnBack_ = !isDrawnBack_;
        robot.DrawBack(isDrawnBack_);
        bool mayChange = GameStateMachine::State == ZELTGameState::Fight_With_AI;
        if (mayChange && draw_.Chance(changes_)) Fight::Current().rules.SwapPlayer(draw_.Range(0, 3));
    }

    void Befall() {
        for (eRobotType side : {eRobotType::USER_ROBOT, eRobotType::OPPONENT_ROBOT}) {
            const ZELTTagTeam& team = *Fight::Current().teams.Team(side);
            AnimationController& active = *team.GetActivePlayer();
            auto trigger = eAbilityTriggerType(draw_.Range(1, int(eAbilityTriggerType::INIT_SUPER) + 1));
            if (draw_.Chance(befalls_)) active.abilities.RaiseTrigger(trigger);
            auto* leader = active.Get<ControlsScript>();
            if (leader && draw_.Chance(befalls_)) leader->Energy().fillEnergy();
            if (!draw_.Chance(befalls_)) continue;
            bool isForAll = draw_.Chance(0.3f), isLast = draw_.Chance(0.5f);
            for (int i = 0; i < team.GetSize(); ++i)
                if (isForAll || i == team.GetPlayerIndex())
                    team.GetPlayerAtIndex(i)->m_HealthManager->SetCurrentHealth(isLast ? 0 : 1);
        }
    }

    void Watch(const RingMatch& match) {
        ++frame_;
        using enum ZELTGameState;
        ZELTGameState state = GameStateMachine::State;
        if (!match.IsDecided() && state != Fight_With_AI && state != Special && state != GetIn_GetOut)
            return Tell(match, "ends by other rules");
        const ZELTTagManager& teams = Fight::Current().teams;
        std::array now = {float(match.IsDecided()), match.Ladder(), float(teams.GetActivePlayerIndex()),
                          float(teams.GetActiveOpponentIndex()),
                          float(match.Player().tally.done + match.Opponent().tally.done)};
        if (now != last_) last_ = now, since_ = frame_;
        if (frame_ - since_ > Longest) Tell(match, "stands still");
    }

    void Tell(const RingMatch& match, const char* what) {
        auto of = [](const ControlsScript& robot) {
            return fmt::format("{} {} {:.3f}", NameOf(robot.Role()), NameOf(robot.Robot().GetState()), robot.Health());
        };
        fmt::format_to_n(found_.begin(), found_.size() - 1, "{} after {} s: {}{}{}; {}; {}", what, frame_ / 60,
                         NameOf(GameStateMachine::State), match.IsChanging() ? ", changing" : "",
                         match.Exchange().IsOn() ? ", held" : "", of(match.Player()), of(match.Opponent()));
    }

    Text& found_;
    engine::Random& draw_;
    float presses_, changes_, befalls_;  // chances per frame
    bool isDrawnBack_ = false;
    int frame_ = 0, since_ = 0;
    std::array<float, 5> last_{};
};

#include "fight/ring/games/QTEMatch.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "fight/FightTypes.h"
#include "fight/ring/RingTuning.h"

namespace {
constexpr float FirstLook = 0.8f,
                NextLook = 0.5f;     // seconds to look at a row of the ladder match before its clock runs
constexpr float LeastForRow = 0.7f;  // seconds; in less time nobody can read a row and press its keys
}  // namespace

QTEMatch QTEMatch::OfSubmission(bool isPlayerHeld) {
    QTEMatch game(EventType::SUBMISSION, isPlayerHeld);
    game.time_ = game.longest_ = isPlayerHeld ? RingNumbers().MATCH_TIME_INIT_PP : RingNumbers().MATCH_TIME_INIT;
    game.LoadRow();
    return game;
}
QTEMatch QTEMatch::OfLadder() {
    QTEMatch game(EventType::LADDER_DEFENSE, true);
    game.look_ = FirstLook;
    game.LoadRow();
    return game;
}

ANALOG_STATE QTEMatch::Wanted() const { return next_ < row_.size() ? row_[next_] : ANALOG_STATE::NULL_; }

void QTEMatch::LoadRow() {
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    int count = n.MATCH_COUNT;
    if (type == EventType::LADDER_DEFENSE) {
        float share = float(turn_) / float(n.MATCH_TURNS_LADDER);
        count = int(std::ceil(std::lerp(float(n.MATCH_COUNT_LADDER_MIN), float(n.MATCH_COUNT_LADDER_MAX), share)));
        time_ = longest_ = std::lerp(n.MATCH_TIME_LADDER_MIN, n.MATCH_TIME_LADDER_MAX, share) +
                           Random::Game.Range(-n.MATCH_TIME_LADDER_VARIANCE, n.MATCH_TIME_LADDER_VARIANCE);
    }
    row_.clear(), next_ = 0, shownFor_ = 0;
    while (int(row_.size()) < count)
        row_.push_back(ANALOG_STATE(Random::Game.Range(int(ANALOG_STATE::RIGHT), int(ANALOG_STATE::DOWN) + 1)));
}

void QTEMatch::Step(float seconds) {
    if (isOver_) return;
    bool wasBlocked = IsBlocked();
    blockedFor_ -= seconds, shownFor_ += seconds;
    if (wasBlocked && !IsBlocked())
        for (ANALOG_STATE way : std::exchange(kept_, {})) {
            if (way != Wanted() || isOver_) break;
            Swipe(way);
        }
    if ((look_ -= seconds) > 0 || (time_ -= seconds) > 0) return;
    if (type == EventType::LADDER_DEFENSE) EndTurn(false);
    else time_ = 0, isOver_ = true, row_.clear();
}

void QTEMatch::Swipe(ANALOG_STATE direction) {
    if (isOver_ || row_.empty() || direction == ANALOG_STATE::NULL_) return;
    if (IsBlocked()) return kept_.push_back(direction);
    if (direction != row_[next_]) {
        if (shownFor_ < FirstMoment) return;
        if (type == EventType::LADDER_DEFENSE) EndTurn(false);
        else blockedFor_ = RingNumbers().MATCH_TIME_ERROR;
        return;
    }
    ++gone_;
    if (++next_ < row_.size()) return;
    ++rows_;
    if (type == EventType::LADDER_DEFENSE) return EndTurn(true);
    // The pause between two rows takes time, too. Otherwise a player with quick hands could win with a single hold.
    time_ += (isPlayerHeld ? -RingNumbers().MATCH_TIME_SUBTRACT : RingNumbers().MATCH_TIME_ADD) -
             RingNumbers().MATCH_TIME_ANIM;
    time_ = std::clamp(time_, 0.0f, longest_);
    if (time_ >= LeastForRow) LoadRow();
    else row_.clear();
}

void QTEMatch::EndTurn(bool isDone) {
    missed_ += !isDone, gone_ += !isDone;
    isOver_ = isDone || ++turn_ >= RingNumbers().MATCH_TURNS_LADDER;
    if (!isOver_) LoadRow(), look_ = NextLook;
}

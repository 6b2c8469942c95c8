#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "ui/events/TutorialEvents.h"
#include "ui/settings/ControlText.h"

// The guard breaker against an opponent that only waits. The AI remembers how the opponent answered the last one:
// - If it leapt back, the next one can be delayed: the robot stays crouched during a new leap, and jumps after it.
// - If it struck first, the next one can be a feint: the robot has its guard up when the opponent is about to strike.

namespace {

constexpr int BlowsAwaited = 2, MostAwaited = 4;
// Seconds of the clip at which a feint and a delayed guard breaker stop.
constexpr float DrawnUp = 0.12f, Crouched = 0.24f;
// Seconds after a dash to the opponent in which the AI still plays the kind of guard breaker that it dashed for.
constexpr double ClosesIn = 1.5;
constexpr float WaitsLeast = 0.5f, WaitsMost = 1;  // seconds from its start for which a delayed guard breaker waits
// Seconds for which a delayed guard breaker still waits after the opponent has leapt back.
constexpr float AfterLeap = 0.05f, LongAfterLeap = 0.35f;
constexpr float WaitsForHim = 0.6f;  // seconds for which a delayed guard breaker waits for an opponent out of reach
// Seconds after the jump of a delayed guard breaker in which no player can have seen it yet.
constexpr float UnseenJump = 0.19f;
// Damage factors of delayed guard breakers: the first one, what each further one adds, and the highest.
constexpr float Charged = 2.5f, ChargedMore = 0.5f, MostCharged = 5;
constexpr float ChargeIsTold = 1.2f;
// Seconds before and after the moment of the opponent's last early strike, at which a feint ends.
constexpr float FeintBefore = 0.03f, FeintAfter = 0.13f;

}  // namespace

// The opponent could act when the AI began its last attacks, but hasn't attacked first.
bool AIGuardBreaker::IsWaitedFor() const { return blowsAwaited >= BlowsAwaited; }

void AIGuardBreaker::NoteAnswer(CharacterState answer) {
    const AnimationController& own = Own();
    bool isBlow = States::IsOffensive(answer);
    if (isBlow && !own.IsInOffense() && !own.IsInReaction())
        blowsAwaited = std::max(0, std::min(blowsAwaited, MostAwaited) - BlowsAwaited), awaited = 0;
    if (own.state != CharacterState::PowerfulTurbo || own.SecondsUntilHit() < 0) return;
    if (answer == CharacterState::DashBackward) next = Turbo::Waits;
    if (!isBlow || own.blows.isBraced) return;
    next = kind == Turbo::Feint ? Turbo::Waits : Turbo::Feint;
    struckFirstAfter = float(Time::Now() - ai.struckAt);
}

AIGuardBreaker::Turbo AIGuardBreaker::Draw() {
    bool mayVary = IsWaitedFor() && TutorialEvents::Tutorial() == eTutorial::NONE;
    return mayVary && Chance(Numbers().VaryEasy, Numbers().VaryHard) ? next : Turbo::Comes;
}

// Delayed guard breakers and feints begin at close range, where a quick attack can reach them.
void AIGuardBreaker::Begin() {
    bool hasClosedIn = Time::Now() < waitsTill;
    kind = hasClosedIn ? next : Draw();
    if (kind != Turbo::Comes && !Opponent()->footing.IsOpponentInRange(CharacterState::LeftPunch)) {
        waitsTill = Time::Now() + ClosesIn;
        return ai.SetState(CharacterState::DashForward);
    }
    ai.SetState(CharacterState::PowerfulTurbo);
    if (kind == Turbo::Comes || Own().state != CharacterState::PowerfulTurbo) return;
    float share = Share();
    float seconds = kind == Turbo::Waits ? std::lerp(WaitsLeast, WaitsMost, share)
                                         : struckFirstAfter + std::lerp(-FeintBefore, FeintAfter, share);
    waitsTill = Time::Now() + seconds;
    Own().blows.isBraced = kind == Turbo::Waits && struckFirstAfter != 0;
    TellToStrikeFirst();
}

// Once the player has struck first, a guard breaker may come that no quick attack stops, so the text changes.
void AIGuardBreaker::TellToStrikeFirst() const {
    std::string word = Localize("k_INGAME_UNBLOCKABLE");
    if (!ai.isPlayer)
        word += "\n" + (struckFirstAfter == 0 ? ControlText("k_INGAME_STRIKE_FIRST") : Localize("k_INGAME_LEAP_LATER"));
    const int side = ai.isPlayer ? 1 : 2;
    PanelGameNotificationEvents::OnWordEvent(side, word, !ai.isPlayer);
    if (awaited > 0) PanelGameNotificationEvents::OnUpdateMoveEvent(side, Localize("charged_text"), ChargeIsTold);
}

float AIGuardBreaker::Charge() { return std::min(Charged + ChargedMore * float(awaited++), MostCharged); }

void AIGuardBreaker::Lead() {
    AnimationController& own = Own();
    if (own.state != CharacterState::PowerfulTurbo) kind = Turbo::Comes, jumpSeenAt = -Never;
    FollowBlindLeap();
    if (own.IsInReaction()) waitsTill = 0;
    float stops = kind == Turbo::Feint ? DrawnUp : Crouched;
    if (kind == Turbo::Comes || own.myMoveSet->GetCurrentAnimationTime() < stops) return;
    own.blows.HoldBack();
    if (kind == Turbo::Waits && Opponent()->state == CharacterState::DashBackward)
        waitsTill = std::max(waitsTill, Time::Now() + std::lerp(AfterLeap, LongAfterLeap, Share()));
    if (Time::Now() < waitsTill || !Opponent()->MayBeginSoon()) return;  // the opponent must have time to leap back
    if (kind == Turbo::Feint) return EndFeint();
    if (own.footing.WillReach()) LetGo();
    else if (Time::Now() > waitsTill + WaitsForHim) ai.SetState(CharacterState::Stance);
}

void AIGuardBreaker::LetGo() {
    kind = Turbo::Comes;
    jumpSeenAt = Time::Now() + UnseenJump;
    Own().blows.LetGo(Charge());
}

// A leap back avoids a delayed guard breaker only if it answers the jump. Otherwise, a player who leaps back all the
// time would never be hit, and the fight would never end.
void AIGuardBreaker::FollowBlindLeap() {
    const AnimationController& opponent = *Opponent();
    if (opponent.state == CharacterState::DashBackward)
        hasLeaptBlindly = Time::Now() - opponent.ClipSeconds() < jumpSeenAt;
    if (hasLeaptBlindly) Own().footing.hasOpponentLeaptBack = false;
}

void AIGuardBreaker::EndFeint() {
    if (!Opponent()->IsInOffense()) next = Turbo::Waits;
    ai.SetState(CharacterState::UpperBlock);
    ai.StartRoutine("DelayedUnblockAfter", ai.DelayedUnblockAfter(ai.BlockHoldTime));
}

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

// The blow that no guard stops, for who only waits: it comes as he likes it least. If he leaps back from it, it stays
// crouched until his leap is over, and jumps then. If he strikes first, it is a feint the next time: it only draws
// itself up, fists before its face, and its guard is there when he is about to strike; and from then on it crouches so
// firmly that no quick blow stops it. Whoever looks at what it does, or attacks, loses nothing by it.

namespace {

constexpr int BlowsAwaited = 2;
constexpr float DrawnUp = 0.12f, Crouched = 0.24f;         // seconds of its clip: only from the crouch it jumps
constexpr double ClosesIn = 1.5;                           // seconds
constexpr float WaitsLeast = 0.5f, WaitsMost = 1;          // seconds from its start
constexpr float AfterLeap = 0.05f, LongAfterLeap = 0.35f;  // seconds
constexpr float WaitsForHim = 0.6f;                        // seconds, while he is out of reach
constexpr float Charged = 2.5f, ChargedMore = 0.5f, MostCharged = 5;  // times the damage
constexpr float ChargeIsTold = 1.2f;                                  // seconds
constexpr float FeintBefore = 0.03f, FeintAfter = 0.13f;              // seconds, than he began his blow the last time

}  // namespace

// Its last blows have come to somebody who was free to strike, and never did so of himself.
bool AIGuardBreaker::IsWaitedFor() const { return blowsAwaited >= BlowsAwaited; }

void AIGuardBreaker::NoteAnswer(CharacterState answer) {
    const AnimationController& own = Own();
    bool isBlow = States::IsOffensive(answer);
    if (isBlow && !own.IsInOffense() && !own.IsInReaction()) blowsAwaited = awaited = 0;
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

// One that may not come at once begins so near that a quick blow stops it.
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

// Once he has done that, it may be a feint, or come late: whoever looks at it knows.
void AIGuardBreaker::TellToStrikeFirst() const {
    std::string word = Localize("k_INGAME_UNBLOCKABLE");
    if (!ai.isPlayer)
        word += "\n" + (struckFirstAfter == 0 ? ControlText("k_INGAME_STRIKE_FIRST") : Localize("k_INGAME_LEAP_LATER"));
    const int side = ai.isPlayer ? 1 : 2;
    PanelGameNotificationEvents::OnWordEvent(side, word, !ai.isPlayer);
    if (awaited > 0) PanelGameNotificationEvents::OnUpdateMoveEvent(side, Localize("charged_text"), ChargeIsTold);
}

// He is read what to do about each: the longer he only waits, the more it costs him to overlook one.
float AIGuardBreaker::Charge() { return std::min(Charged + ChargedMore * float(awaited++), MostCharged); }

void AIGuardBreaker::Lead() {
    AnimationController& own = Own();
    if (own.state != CharacterState::PowerfulTurbo) kind = Turbo::Comes;
    if (own.IsInReaction()) waitsTill = 0;
    float stops = kind == Turbo::Feint ? DrawnUp : Crouched;
    if (kind == Turbo::Comes || own.myMoveSet->GetCurrentAnimationTime() < stops) return;
    own.blows.HoldBack();
    if (kind == Turbo::Waits && Opponent()->state == CharacterState::DashBackward)
        waitsTill = std::max(waitsTill, Time::Now() + std::lerp(AfterLeap, LongAfterLeap, Share()));
    if (Time::Now() < waitsTill || !Opponent()->MayBeginSoon()) return;  // he is always left time to leap
    if (kind == Turbo::Feint) return EndFeint();
    if (own.footing.WillReach()) kind = Turbo::Comes, own.blows.LetGo(Charge());
    else if (Time::Now() > waitsTill + WaitsForHim) ai.SetState(CharacterState::Stance);
}

// Who hasn't fallen for it gets one that waits the next time.
void AIGuardBreaker::EndFeint() {
    if (!Opponent()->IsInOffense()) next = Turbo::Waits;
    ai.SetState(CharacterState::UpperBlock);
    ai.StartRoutine("DelayedUnblockAfter", ai.DelayedUnblockAfter(ai.BlockHoldTime));
}

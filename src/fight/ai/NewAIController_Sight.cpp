#include <algorithm>
#include <cmath>

#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

namespace {
constexpr float AtOnce = 0.08f;  // seconds; an opponent that attacks so soon after it could act doesn't pause
// The weight of each new attack or guard; the share of attacks without a pause from which the AI expects another one.
constexpr float HasteLearnt = 0.1f, Hasty = 0.8f;
// Repetition factors from which a hard AI expects the same attack again: after that attack, and after a guard.
constexpr float Favourite = 1.3f, FavouriteAfterGuard = 2.1f;
// The weight of each new attack; the shares of heavy attacks from which the AI may expect another one, and from which
// it always may; the chance in percent that it then does.
constexpr float HeavyLearnt = 0.1f, HalfHeavy = 0.5f, MostlyHeavy = 0.7f, ExpectsHeavyEasy = 50, ExpectsHeavyHard = 130;
// Seconds after the opponent's last attack for which the AI awaits the next one: if it only guesses, and if it is sure.
constexpr float AwaitsLeast = 1.5f, AwaitsMost = 4.5f;

// For `Habits`.
int KindOf(CharacterState move) {
    return States::IsLightAttack(move)            ? 1
           : States::IsHeavyAttack(move)          ? 2
           : move == CharacterState::DashBackward ? 3
                                                  : 4;
}
}  // namespace

AISight::AISight(NewAIController& player) : AIPart(player) {
    float weight = 0.7f;
    for (StateBuffer& slot : bufferredStates) slot = {CharacterState::None, weight}, weight -= 0.1f;
}

void AISight::StartWatching(CharacterState attack) {
    unnoticed = attack, attackBegan = Time::Now();
    wasFree = Own().bIsReadyToAct, wasOpen = Own().blows.IsOpen();
    DrawDelay();
}

// The delay varies, because no person sees every attack equally soon.
void AISight::DrawDelay() {
    float latest = std::lerp(Numbers().SightEasy, Numbers().SightHard, std::min(ai.CurrentDifficulty / 100, 1.0f));
    delay = std::lerp(Numbers().SightHard, latest, Share());
}

void AISight::Notice() {
    if (unnoticed == CharacterState::None) return;
    CharacterState attack = std::exchange(unnoticed, CharacterState::None);
    UpdateStateBuffer(attack);
    Learn(attack);
    isAttentive =
        Chance(Numbers().AttentionEasy * moveRepitationFactor, Numbers().AttentionHard * moveRepitationFactor);
}

// From 0 to 1: how sure the AI may be of the opponent's next move.
float AISight::Foretells() const { return moves.Sure(kinds.Evidence()); }

// Heavy attacks do the most damage, but they are so slow that a guard stops nearly all of them, once they are expected.
float AISight::ExpectsHeavy() const {
    return std::clamp((heavies - HalfHeavy) / (MostlyHeavy - HalfHeavy), 0.0f, 1.0f);
}

// Guarding an attack, or striking a robot that can't guard, is an answer. A step back often is one, too.
void AISight::Learn(CharacterState move) {
    const AnimationController& own = Own();
    bool isAttack = States::IsOffensive(move), isGuard = !isAttack && ai.otherGuard.IsGuarding();
    bool isAnswer = isAttack ? wasOpen
                             : move == CharacterState::Backward || own.blows.IsOpen() ||
                                   (own.IsInOffense() && own.SecondsUntilHit() > 0);
    moves.Note(isGuard ? Habits::Guard : int(move), isAnswer);
    kinds.Note(isGuard ? Habits::Guard : KindOf(move), isAnswer);
    bool isFavourite = moveRepitationFactor >= (isAttack ? Favourite : FavouriteAfterGuard);
    if (isAttack) heavies += HeavyLearnt * (float(States::IsHeavyAttack(move)) - heavies);
    foresees = Share() < Foretells() || (isFavourite && Chance(0, 100)) ||
               Chance(ExpectsHeavyEasy * ExpectsHeavy(), ExpectsHeavyHard * ExpectsHeavy());
}

void AISight::NoteHaste(bool isBlow) {
    haste += HasteLearnt * (float(isBlow && ai.otherGuard.loweredFor < AtOnce) - haste);
    expectsHaste = haste > Hasty && Chance(Numbers().HasteEasy, Numbers().HasteHard);
}

// The AI doesn't await the attack of an opponent that waits itself, because both would stand there for long.
bool AISight::AwaitsBlow() const {
    bool isExpected = ((foresees && !wasOpen) || expectsHaste) && !ai.breaker.IsWaitedFor();
    float sure = std::max(Foretells(), ExpectsHeavy() / 2);
    return isExpected && Time::Now() - attackBegan < double(std::lerp(AwaitsLeast, AwaitsMost, sure));
}

void AISight::UpdateStateBuffer(CharacterState state) {
    if (NewAIController::AttackPosition(state) < 0) return;
    moveRepitationFactor = 0;
    for (const StateBuffer& slot : bufferredStates)
        if (slot.m_state == state) moveRepitationFactor += slot.m_weight;
    for (std::size_t i = bufferredStates.size() - 1; i > 0; --i)
        bufferredStates[i].m_state = bufferredStates[i - 1].m_state;
    bufferredStates[0].m_state = state;
}

bool AISight::SeesAttack() const {
    const AnimationController& opponent = *Opponent();
    return opponent.IsInOffense() && opponent.ClipSeconds() >= delay;
}

bool AISight::IsGuardInVain() const {
    return isAttentive && SeesAttack() && !RightMomentToAttack() &&
           !CollisionController::CanGuardStop(Opponent()->state);
}

// Lowering the guard now, against a guard breaker that can't have been seen yet, would look as if the AI read buttons.
bool AISight::HasNotSeenBreaker() const {
    return Opponent()->IsInOffense() && !SeesAttack() && !RightMomentToAttack() &&
           !CollisionController::CanGuardStop(Opponent()->state);
}

bool AISight::IsBlowComing() const { return isAttentive && SeesAttack() && !RightMomentToAttack(); }

bool AISight::RightMomentToAttack() const {
    const AnimationController& opponent = *Opponent();
    return opponent.IsInIdle() || (opponent.IsInOffense() && opponent.myMoveSet->GetCurrentAnimationTime() >
                                                                 opponent.HitFrameTime() + Time::Delta());
}

// If the AI expects a special move, its guard counts even while it is busy. It expects one from an opponent that
// repeats itself and has the energy.
void AISight::ExpectSpecial() {
    AnimationController& own = Own();
    if (!Opponent()->battleGauge->IsInSpecial()) sawNoSpecial = Time::Now();
    bool isExpected = foresees && Time::Now() - sawNoSpecial >= delay;
    if (own.blows.IsOpen()) return;  // the screen promises the player that the special move will hit
    bool isBusy = own.IsInAttackReaction() || own.IsInSpecialMoveFail() || own.IsDashing() ||
                  (own.IsInOffense() && own.SecondsUntilHit() < 0);
    if (isExpected && isBusy && !ai.m_DisableAIDecision && !ai.IsLessonPartner())
        own.blows.guardsTill = Time::Now() + Blows::GuardSinks;
}

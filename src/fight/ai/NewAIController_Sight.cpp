#include <cmath>

#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

namespace {
constexpr float SameOrder = 1.2f;  // added to the repetition factor if the attack before was the same as last time, too
constexpr float AtOnce = 0.08f;    // seconds after the opponent could attack; a later attack comes after a pause
// Weight of each new attack or guard; share of attacks without a pause that makes the AI expect another one.
constexpr float HasteLearnt = 0.1f, Hasty = 0.8f;
constexpr float KnownRow = 5;  // added if the one before that was the same, too: the AI knows the combo by heart
}  // namespace

AISight::AISight(NewAIController& player) : AIPart(player) {
    float weight = 0.7f;
    for (StateBuffer& slot : bufferredStates) slot = {CharacterState::None, weight}, weight -= 0.1f;
}

void AISight::StartWatching(CharacterState attack) {
    unnoticed = attack, attackBegan = Time::Now();
    wasFree = Own().bIsReadyToAct;
    DrawDelay();
}

// The delay varies, because no person sees every attack equally soon.
void AISight::DrawDelay() {
    float latest = std::lerp(Numbers().SightEasy, Numbers().SightHard, std::min(ai.CurrentDifficulty / 100, 1.0f));
    delay = std::lerp(Numbers().SightHard, latest, Share());
}

// The more often the AI has seen an attack of late, the better it is prepared for the next one.
void AISight::Notice() {
    if (unnoticed == CharacterState::None) return;
    beat.Note(attackBegan);
    UpdateStateBuffer(std::exchange(unnoticed, CharacterState::None));
    keepsBeat = moveRepitationFactor >= SameOrder && Chance(Numbers().BeatEasy, Numbers().BeatHard);
    meetsBlow = keepsBeat && Chance(Numbers().MeetEasy, Numbers().MeetHard);
    isAttentive =
        Chance(Numbers().AttentionEasy * moveRepitationFactor, Numbers().AttentionHard * moveRepitationFactor);
}

// An opponent that neither guards nor pauses before its attacks will attack again as soon as it can.
void AISight::NoteHaste(bool isBlow) {
    haste += HasteLearnt * (float(isBlow && ai.otherGuard.loweredFor < AtOnce) - haste);
    expectsHaste = haste > Hasty && Chance(Numbers().HasteEasy, Numbers().HasteHard);
}

bool AISight::KnowsRow() const { return keepsBeat && moveRepitationFactor >= KnownRow; }

void AISight::UpdateStateBuffer(CharacterState state) {
    if (NewAIController::AttackPosition(state) < 0) return;
    CharacterState before = bufferredStates[0].m_state;
    moveRepitationFactor = 0;
    for (std::size_t i = 0; i < bufferredStates.size(); ++i) {
        if (bufferredStates[i].m_state != state) continue;
        moveRepitationFactor += bufferredStates[i].m_weight;
        bool isSameOrder = i + 1 < bufferredStates.size() && bufferredStates[i + 1].m_state == before;
        if (!isSameOrder) continue;
        bool isKnownRow =
            i + 2 < bufferredStates.size() && bufferredStates[i + 2].m_state == bufferredStates[1].m_state;
        moveRepitationFactor += SameOrder + (isKnownRow ? KnownRow : 0);
    }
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

// A guard breaker has begun that the AI can't have seen yet. The AI must not lower its guard now, because that would
// look as if the AI read the player's buttons.
bool AISight::HasNotSeenBreaker() const {
    return Opponent()->IsInOffense() && !SeesAttack() && !RightMomentToAttack() &&
           !CollisionController::CanGuardStop(Opponent()->state);
}

bool AISight::IsBlowComing() const { return isAttentive && SeesAttack() && !RightMomentToAttack(); }

// The opponent's attack can't hit any more, or the opponent stands idle.
bool AISight::RightMomentToAttack() const {
    const AnimationController& opponent = *Opponent();
    return opponent.IsInIdle() || (opponent.IsInOffense() && opponent.myMoveSet->GetCurrentAnimationTime() >
                                                                 opponent.HitFrameTime() + Time::Delta());
}

// If the opponent plays special moves within a combo that the AI knows, the AI expects another one. While it is busy it
// holds its guard for that, as a player can. It doesn't cancel an attack that has yet to land.
void AISight::ExpectSpecial() {
    AnimationController& own = Own();
    if (!Opponent()->battleGauge->IsInSpecial()) sawNoSpecial = Time::Now();
    bool isExpected = knowsSpecial && KnowsRow() && Time::Now() - sawNoSpecial >= delay;
    bool isBusy = own.IsInAttackReaction() || own.IsInSpecialMoveFail() || own.IsDashing() ||
                  (own.IsInOffense() && own.SecondsUntilHit() < 0);
    if (isExpected && isBusy && !ai.m_DisableAIDecision && !ai.IsLessonPartner())
        own.blows.guardsTill = Time::Now() + Blows::GuardSinks;
}

bool AISight::IsBlowDue(double within) const { return expectsHaste || (keepsBeat && beat.IsDue(Time::Now(), within)); }

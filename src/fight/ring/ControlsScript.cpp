#include "fight/ring/ControlsScript.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/match/FightNames.h"
#include "fight/match/FightSetup.h"
#include "fight/ring/MoveInfo.h"
#include "fight/ring/RingHost.h"
#include "fight/ring/RingKind.h"
#include "fight/ring/RingLesson.h"
#include "fight/ring/RingTuning.h"

namespace {

constexpr float LiesBehind = 1.2f;  // metres that a robot keeps from the end of the ring
constexpr float AtEdge = 2, BodiesApart = 0.3f, FreeApart = 0.55f;  // metres

void LoadClips(MoveSetScriptZELT& clips) {
    for (const MoveInfo& move : MoveAssetRepository::Get().m_AllMoveList)
        for (const std::string& name : {move.clip, move.opponentClip}) {
            if (name.empty() || clips.AnimationExists(name)) continue;
            auto clip = Make<AnimationClip>();
            clip->Name = name, clip->Length = move.Seconds(), clip->Loop = move.loops;
            clips.attachAnimation(clip, name, 1, move.loops ? WrapMode::Loop : WrapMode::Once, true);
        }
}

// How often the robot can escape when it is counted out, without the abilities that change this.
int LastChances(bool isPlayer) {
    const FightSetup& setup = Fight::Current().setup;
    if (isPlayer || FightForm::GetFightTitle(setup.fightType)) return 1;
    if (setup.mode == eGameMode::STORY_MODE && setup.fightType == eFightType::FIGHT_SURPRISE) return 0;
    // In a versus event, `isLastNode` doesn't count.
    if (setup.mode == eGameMode::PVP_EVENT)
        return !FightForm::GetFightTag3v3(setup.fightType) &&
               Random::Game.Chance(GameVariables::Instance().StoryModeConfig.AIConfig.VersusLastChancePercent);
    if (setup.isLastNode) return 1;
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    return setup.playerLevel >= n.lastChanceXPStart && Random::Game.Chance(n.lastChancePercent);
}

bool Has(const AnimationController& robot, eAbilityCategoryType ability) {
    return bool(robot.ContenderRef()->GetAbilityByCategory(ability));
}

}  // namespace

void ControlsScript::Lead(AnimationController& robot, RingHost& match) {
    bool isFirstTime = !robot_;
    robot_ = &robot, match_ = &match;
    LoadClips(*robot.myMoveSet);
    if (isFirstTime) lastChances_ = LastChances(IsPlayer());
    wanted_ = eButton::MAX, pushedFor_ = 0;
    guard_.LetGo();
    Rest();
}

void ControlsScript::SetOpponent(ControlsScript& other) {
    other_ = &other;
    robot_->abilities.m_eSavedTriggerForHealth = false;  // the trigger was for the previous opponent
    eMatchType match = Fight::Current().setup.matchType;
    const auto &own = robot_->ContenderRef(), &theirs = other.robot_->ContenderRef();
    energy_.Init(IsPlayer(), own, theirs, match);
    Deck deck = Deck::Of(*own, *theirs, match);
    for (Card& card : deck.m_cards) card.m_cost = std::min(card.m_cost, energy_.EnergyMax());
    cards_.Init(deck);
}

Event<const RingBlow&> ControlsScript::OnBlow;
void ControlsScript::Report(eRingOutcome outcome, bool isGrip, bool isEnder) {
    OnBlow({this, outcome, isGrip, chain_ == 1, isEnder});
}

bool ControlsScript::IsPlayer() const { return robot_->IsUserRobot(); }
float ControlsScript::Health() const { return robot_->m_HealthManager->FactorHealth(); }
bool ControlsScript::IsBeaten() const { return Health() <= RingNumbers().PIN_HEALTH_WIN; }
float ControlsScript::Facing() const { return IsPlayer() ? 1 : -1; }
float ControlsScript::Distance() const {
    return std::abs(robot_->transform().Position().x - other_->robot_->transform().Position().x);
}
int ControlsScript::NormalizedDistance() const {
    float free = Footing::MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL - Room();
    return int(std::nearbyint(std::clamp((Distance() - Room()) / free, 0.0f, 1.0f) * 100));
}
bool ControlsScript::IsOnArenaEdge() const {
    return -robot_->transform().Position().x * Facing() > RingHalfLength - AtEdge;
}
float ControlsScript::Room() const {
    return robot_->footing.defaultCapsuleRadius + other_->robot_->footing.defaultCapsuleRadius + BodiesApart;
}
float ControlsScript::LeastDistance() const { return Room() - BodiesApart + FreeApart; }

void ControlsScript::Tell(eGameplayAction action, float seconds) const {
    PanelGameNotificationEvents::OnUpdateActionEvent(IsPlayer() ? 1 : 2, FightNames::GetGameplayActionName(action),
                                                     seconds);
}
void ControlsScript::Tell(const char* key, float seconds) const {
    PanelGameNotificationEvents::OnUpdateActionEvent(IsPlayer() ? 1 : 2, Localize(key), seconds);
}
void ControlsScript::Say(const char* key) const {
    PanelGameNotificationEvents::OnWordEvent(IsPlayer() ? 1 : 2, Localize(key), false);
}
void ControlsScript::Raise(eAbilityTriggerType trigger) const { robot_->abilities.RaiseTrigger(trigger); }

void ControlsScript::Guard(bool mayParry) {
    if (guard_.IsHeld()) return;
    guard_.Hold(mayParry && IsFree());  // a guard that can only begin later mustn't parry by luck
    bool isCharging = role_ == eRingRole::Gripping && playing_.IsCharge() && landsIn_ > 0;
    if ((IsPlayer() || mayFeint_) && (isWindingUp_ || isCharging)) TakeBack();
}

void ControlsScript::Press(eButton button) {
    bool isTaken = match_->Takes(*this, button);
    wanted_ = eButton::MAX;
    if (button == eButton::BLOCK) return Guard(true);
    if (isTaken) return;
    pressedBeforeHit_ = pressedBeforeHit_ || (role_ == eRingRole::Striking && landsIn_ > 0);
    if (role_ == eRingRole::Striking && landsIn_ > RingTuning::Now().early) {
        tally.broken += !isBroken_;
        isBroken_ = true;
    }
    wanted_ = button, wantedFor_ = KeptFor(button);
    hasWaited_ = false;
}

float ControlsScript::KeptFor(eButton button) const {
    const RingTuning& tuning = RingTuning::Now();
    if (!IsPlayer() || IsCard(button)) return tuning.kept;
    if (wasStopped_) return tuning.keptStopped;
    bool isChainOver = role_ == eRingRole::Open || (role_ == eRingRole::Striking && hasLanded_ && isEnder_);
    return isChainOver ? tuning.keptAtEnd : tuning.kept;
}

void ControlsScript::Daze(float seconds) {
    wanted_ = eButton::MAX, dazedFor_ = std::max(dazedFor_, seconds);
    if (!IsPlayer()) guard_.LetGo();  // the player's key may still be down
    Stun(dazedFor_);
}

void ControlsScript::Release(eButton button) {
    if (button == eButton::BLOCK) guard_.LetGo();
}

void ControlsScript::PayFor(eButton button, float price) {
    energy_.ConsumeEnergy(price);
    cards_.RemoveUsedButton(button);
}

void ControlsScript::Step(float seconds) {
    bool isEarning = role_ < eRingRole::Away && !match_->Lesson().IsOn();
    energy_.RestAbilities(!isEarning);
    robot_->abilities.UpdateAbilities();
    Move(seconds, robot_->myMoveSet->clips.Advance(seconds).forward);
    if (role_ < eRingRole::Away) {
        KeepPayable();
        const bool isFilled = energy_.IsFull();
        if (isEarning) energy_.Step(seconds, other_->Health());
        // If each step with full energy raised the event, an ability that starts by chance would soon start.
        bool wasFull = std::exchange(wasFull_, isFilled || energy_.IsFull());
        if (!wasFull && wasFull_) Raise(eAbilityTriggerType::FULL_ENERGY), Raise(eAbilityTriggerType::ALL);
    }
    sinceStood_ += seconds;
    sinceOpen_ = wasStopped_ || role_ == eRingRole::Open ? 0 : sinceOpen_ + seconds;
    StepGuard(seconds);
    landsIn_ -= seconds;
    AnnounceGrip();
    // The press of a card doesn't expire while the other robot is dazed, nor during the player's own blow.
    bool isKept = IsCard(wanted_) && (other_->IsDazed() || (IsPlayer() && role_ == eRingRole::Striking));
    if (!isKept) wantedFor_ -= seconds;
    // A dazed AI without health doesn't recover while the player's hits go on.
    bool staysOpen = !IsPlayer() && IsBeaten() && other_->HasUpperHand();
    if (role_ < eRingRole::Down && !staysOpen) dazedFor_ -= seconds;
    if (hitStreakPercent_ > 0 && (hitStreakTimeOut_ -= seconds) <= 0) SetHitStreakDamagePercent(0);
    ReportPinHealth();
    if (wantedFor_ <= 0) ForgetPress();
    if (wanted_ == eButton::DASH_FORWARD_FAR && NormalizedDistance() <= 40) wanted_ = eButton::RIGHT_SWIPE;
    if (wanted_ == eButton::MAX || !(IsFree() || MayFollowUp())) return;
    bool isStruckFirst = other_->IsAttacking() && other_->LandsIn() > 0;
    if (MustWait(wanted_)) hasWaited_ = true;
    // The other robot's attack could stop the card.
    else if (IsCard(wanted_) && hasWaited_ && isStruckFirst) ForgetPress();
    else Begin(std::exchange(wanted_, eButton::MAX));
}

// If the waiting press was for a card that the player could pay, the screen says why nothing happened.
void ControlsScript::ForgetPress() {
    if (IsPlayer() && IsCard(wanted_) && CanPay(*CardOf(wanted_)))
        Say(pressedBeforeHit_ ? "k_RING_EARLY" : "k_RING_LATE");
    wanted_ = eButton::MAX;
}

void ControlsScript::StepGuard(float seconds) {
    constexpr float Stays = 0.33f, StaysAfterBlow = 0.2f;
    guard_.Step(seconds, role_ == eRingRole::Guarding);
    bool isSeen = IsPlayer() || (guard_.SeenFor() >= Stays && guard_.SinceBlock() >= StaysAfterBlow);
    // Lowering the guard now would look as if the AI read the player's buttons.
    bool hasJustBegun = !IsPlayer() && (other_->IsDrawnBack() || (IsUnseen() && other_->role_ == eRingRole::Gripping));
    if (role_ == eRingRole::Free && guard_.IsHeld() && !IsSurprised())
        Show(eRingRole::Guarding, CharacterState::UpperBlock, {},
             IsPlayer() ? 0.05f : std::max(GuardRises - guard_.SeenFor(), 0.05f));
    else if (role_ == eRingRole::Guarding && !guard_.IsHeld() && isSeen && !hasJustBegun) Rest();
}

bool ControlsScript::IsUnseen() const {
    constexpr double Unseen = 0.25;
    return !IsPlayer() && other_->IsAttacking() && other_->landsIn_ > 0 && Time::Now() - other_->beganAt_ < Unseen;
}

// The AI guarded after the attack began, but too early to have seen it: the guard would help only by luck.
bool ControlsScript::IsSurprised() const {
    return IsUnseen() && guard_.HeldFor() < float(Time::Now() - other_->beganAt_);
}

// Gives the robot time to play a card that it can just pay, before its energy falls again.
void ControlsScript::KeepPayable() {
    float best = 0;
    for (eButton button : {eButton::MOVE_1, eButton::MOVE_2, eButton::MOVE_3})
        if (const Card* card = CardOf(button); card && CanPay(*card)) best = std::max(best, card->m_cost);
    bool waits = IsCard(wanted_) || other_->role_ == eRingRole::Down || other_->StandsFirm();
    if (best > payable_ || (best > 0 && waits)) energy_.Keep(best);
    payable_ = best;
}

bool ControlsScript::MustWait(eButton button) const {
    bool isBlow = button == eButton::TAP || button == eButton::RIGHT_SWIPE, isCard = IsCard(button);
    if (other_->role_ == eRingRole::Down) return isBlow || isCard || button == eButton::CHARGE;
    return isCard && other_->StandsFirm();
}

void ControlsScript::Move(float seconds, float clipWay) {
    float way = clipWay + (pushedFor_ > 0 ? speed_ * std::min(seconds, pushedFor_) : 0);
    pushedFor_ -= seconds;
    if (role_ == eRingRole::Away) return;
    glm::vec3 place = robot_->transform().Position();
    if (role_ < eRingRole::Holding) {
        float apart = (other_->robot_->transform().Position().x - place.x) * Facing();
        if (way > 0) way = std::clamp(apart - LeastDistance(), 0.0f, way);
        way = std::max(way, apart - Footing::MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL);
    }
    float edge = RingHalfLength - std::max(robot_->footing.defaultCapsuleRadius, LiesBehind);
    place.x = std::clamp(place.x + Facing() * way, -edge, edge);
    robot_->transform().SetPosition(place);
    robot_->footing.dist_between = Distance();
}

void ControlsScript::Show(eRingRole role, CharacterState state, const std::string& clip, float fade) {
    role_ = role, isWindingUp_ = wasStopped_ = robot_->blows.isOpen = false;
    robot_->myMoveSet->clips.RestoreSpeed();
    robot_->Show(state, clip, fade);
}

void ControlsScript::Rest() {
    chain_ = 0, hasLanded_ = isBroken_ = false;
    if (dazedFor_ > 0) {
        role_ = eRingRole::Open;
        return Stun(dazedFor_);
    }
    Show(eRingRole::Free, IsBeaten() ? CharacterState::WeakStance : CharacterState::Stance);
}

int ControlsScript::LastChanceNum() const {
    if (!match_->Kind().hasPins) return 0;
    int more = Has(*robot_, eAbilityCategoryType::PIN_2_LAST_CHANCE);
    int fewer = Has(*other_->robot_, eAbilityCategoryType::PIN_NO_LAST_CHANCE);
    return std::clamp(lastChances_ + more - fewer, 0, 2);
}

bool ControlsScript::PinsEarly() const { return Has(*robot_, eAbilityCategoryType::PIN_EARLY); }
float ControlsScript::PinHealth() const {
    const GameVariables& n = GameVariables::Instance();
    const bool isEarly = other_->PinsEarly() && n.GameplayVariables.PIN_HEALTH_QTE > 0;
    return isEarly ? n.AbilityVariables.ABILITY_PIN_EARLY_THRESHOLD : n.GameplayVariables.PIN_HEALTH_QTE;
}

void ControlsScript::ReportPinHealth() {
    const float usual = RingNumbers().PIN_HEALTH_QTE, multiplier = usual > 0 ? PinHealth() / usual : 1;
    if (std::exchange(pinMultiplier_, multiplier) != multiplier)
        PanelGamePlayerEvents::OnPinAdjustMultiplier(IsPlayer(), multiplier);
}

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/MatchTypes.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/RobotCategory.h"
#include "fight/ring/ClipAt.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/MoveInfo.h"
#include "fight/ring/RingHost.h"
#include "fight/ring/RingTuning.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/ControlText.h"

namespace {

constexpr float DashSpeed = 7, DashSeconds = 0.45f;
constexpr float DashBackMetres = 2.2f, UntouchedSeconds = 0.22f, LeapRecovers = 0.15f;
constexpr float TauntSeconds = 1.2f, BesideReach = 0.15f, GripReach = 0.7f, GripLands = 0.22f;
constexpr float CardSeenFor =
    0.52f;  // least number of seconds for which the player can see a special attack (card) of the AI before it lands
constexpr float GetUpSeconds = 0.7f;
constexpr float StepSeconds = 0.45f, StepMetres = 0.4f;
// Seconds for which the raised arm of the AI can be seen before a blow even after a run, at least.
constexpr float ArmSeenFor = 0.3f;
constexpr float SameMoment = 0.05f;  // seconds that are too short to notice

constexpr const char* DrawsBack = "Ring_Charge";

float Frames(int count) { return float(count) / MoveInfo::fps; }

float ReachOf(const AnimationController& robot, CharacterState blow) {
    const MoveData* move = robot.robotCategory ? robot.robotCategory->GetMove(blow) : nullptr;
    return move ? move->hit.range : 2;
}

}  // namespace

bool ControlsScript::MayFollowUp() const {
    if (role_ != eRingRole::Striking || !hasLanded_) return false;
    if (wanted_ == eButton::TAP) return !isBroken_ && !isEnder_;
    if (wanted_ == eButton::RIGHT_SWIPE) return !isBroken_ && playing_.m_type == eMoveType::TAP;
    return (IsCard(wanted_) || (wanted_ == eButton::CHARGE && MayFinishWaiter())) && !pressedBeforeHit_;
}

// If the player only waits and has no health left, the AI may end the fight with a charge that follows a hit.
bool ControlsScript::MayFinishWaiter() const { return !IsPlayer() && mayFeint_ && other_->IsBeaten(); }

// A robot that is hit goes on reeling while this is true of the other robot.
bool ControlsScript::HasUpperHand() const {
    bool isComing = role_ == eRingRole::Gripping && followsBlow_ && landsIn_ > -SameMoment;
    return (role_ == eRingRole::Striking && hasLanded_) || isComing;
}

void ControlsScript::Begin(eButton button) {
    const Card* card = cards_.GetCard(button);
    switch (button) {
        case eButton::TAP:
            card = cards_.GetCard(button, std::size_t(chain_));
            if (card) RestartRoutine("Move", Strike(*card));
            break;
        case eButton::RIGHT_SWIPE:
            card = cards_.GetCard(button, chain_ > 1);
            if (card) RestartRoutine("Move", Strike(*card));
            break;
        case eButton::DASH_BACK:
            RestartRoutine("Move", DashBack());
            break;
        case eButton::DASH_FORWARD_FAR:
            RestartRoutine("Move", Dash());
            break;
        case eButton::TAUNT:
            RestartRoutine("Move", Taunt());
            break;
        case eButton::TAG:
            match_->ChangeRobot(*this);
            break;
        default:
            if (card && (button == eButton::CHARGE || CanPay(*card))) RestartRoutine("Move", Grip(button));
            else if (card && IsPlayer()) Say("k_INGAME_NO_ENERGY");
    }
}

// Broad robots can't come as near as `reach`, so for them the least distance is enough.
Routine ControlsScript::Approach(float reach) {
    reach = std::max(reach, LeastDistance() + 0.01f);
    if (Distance() > reach) {
        Show(role_, CharacterState::DashForward, {}, 0.05f);
        Push(DashSpeed * DashSeconds, DashSeconds);
        co_await Until([this, reach] { return Distance() <= reach || pushedFor_ <= 0; });
        pushedFor_ = 0;
    }
}

// Slows the clip so that the attack can be seen for long enough. `since`: seconds for which it has been seen already.
float ControlsScript::PaceTo(float lands, float since) {
    ClipPlayer& clips = robot_->myMoveSet->clips;
    float slowed = std::max(lands, leastSeenFor_ - since);
    clips.SetSpeed(lands / slowed);
    landsIn_ = slowed / clips.Current()->speed;
    return lands;
}

// A run before an attack counts as time in which the attack is seen, but the raised arm has to be seen, too.
double ControlsScript::SeenSince(double began) const {
    return std::max(began, Time::Now() - double(std::max(leastSeenFor_ - ArmSeenFor, 0.0f)));
}

// Whether the robot's own attack lands although the robot is hit in the same moment.
bool ControlsScript::WouldTrade() const { return IsAttacking() && std::abs(landsIn_) <= SameMoment && !YieldsToBlow(); }
// In the same moment, a blow beats a charge, and the player's blow also beats a card of the AI.
bool ControlsScript::YieldsToBlow() const {
    bool isStopped = playing_.IsCharge() || !IsPlayer();
    return role_ == eRingRole::Gripping && other_->role_ == eRingRole::Striking && isStopped;
}
void ControlsScript::Trade() {
    if (role_ == eRingRole::Gripping) playing_ = *cards_.GetCard(eButton::RIGHT_SWIPE), Say("k_RING_AT_ONCE");
    hasLanded_ = true;
    Land();
}

// If both robots attack in almost the same moment, the earlier attack waits, so that they are seen to land together.
void ControlsScript::MeetAtOnce() {
    constexpr float Near = 0.15f;  // seconds
    float later = other_->landsIn_ - landsIn_;
    bool isDue = IsAttacking() && other_->IsAttacking() && landsIn_ > 0 && landsIn_ < Near;
    if (!isDue || later <= 1e-4f || later > SameMoment) return;
    LandIn(other_->landsIn_);
}

// A robot that has only just begun to leap back is still hit.
bool ControlsScript::HasJustLeapt() const { return robot_->myMoveSet->GetCurrentAnimationTime() < SameMoment; }

int ControlsScript::FramesOpen() const {
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    return (isEnder_ ? n.COMBOEND_STUNFRAMES : 0) + (IsPlayer() ? n.BLOCKED_STUNFRAMES : n.BLOCKED_STUNFRAMES_AI);
}

// After several guarded blows without a grab in between, the robot can't act for longer, as after a parry.
eRingOutcome ControlsScript::StandOpen(CharacterState blow) {
    eRingOutcome outcome = eRingOutcome::Guarded;
    robot_->blows.isOpen = true, robot_->bIsReadyToAct = false;
    if (IsPlayer() && !IsCard(wanted_)) wanted_ = eButton::MAX;
    float comesBack = robot_->Info(blow)->animOverFrameTime - robot_->myMoveSet->GetCurrentAnimationTime();
    float openFor = other_->robot_->blows.hitStop + comesBack + Frames(FramesOpen());
    if (++guardedSinceGrip_ >= RingNumbers().gotBlockedExploitCounterMax) {
        guardedSinceGrip_ = 0, outcome = eRingOutcome::Parried;
        openFor = RingNumbers().gotBlockedExploitFixAdd + Frames(RingNumbers().BLOCKED_STUNFRAMES);
        Stun(openFor);
    }
    PanelGameNotificationEvents::OnOpenEvent(IsPlayer() ? 1 : 2, openFor);
    return outcome;
}

eRingOutcome ControlsScript::Land() {
    landsIn_ = -1;
    const MoveInfo& move = MoveLookUpInfo::GetBasicMoveForCard(playing_);
    eRingOutcome outcome = eRingOutcome::Missed;
    if (Distance() <= ReachOf(*robot_, move.state) + BesideReach)
        outcome = other_->Take(playing_, move.state, move.damage);
    else ReportMiss(playing_);
    wasStopped_ = outcome == eRingOutcome::Guarded;
    bool isTap = playing_.m_type == eMoveType::TAP;
    isEnder_ = !isTap || chain_ >= int(cards_.CountOf(eButton::TAP));
    if (wasStopped_) outcome = StandOpen(move.state);
    hasLanded_ = outcome == eRingOutcome::Landed;
    if (outcome == eRingOutcome::Landed) CountHit(*other_);
    else robot_->blows.ReportMiss(move.state);
    Report(outcome, false, isEnder_ || isBroken_);
    return outcome;
}

Routine ControlsScript::Strike(Card card) {
    const MoveInfo& move = MoveLookUpInfo::GetBasicMoveForCard(card);
    pressedBeforeHit_ = false;
    role_ = eRingRole::Striking, hasLanded_ = false, landsIn_ = 1, playing_ = card;
    double since = beganAt_ = Time::Now();
    if (chain_ == 0) co_await Approach(ReachOf(*robot_, move.state) - 0.05f);
    since = SeenSince(since);
    ++chain_, ++blows_, ++tally.strikes;
    Show(eRingRole::Striking, move.state, {}, 0.06f);
    Raise(eAbilityTriggerType::ATTACK_PRESSED);
    co_await ClipAt(robot_.Get(), PaceTo(robot_->HitFrameTime(), float(Time::Now() - since)));
    robot_->myMoveSet->clips.RestoreSpeed();
    eRingOutcome outcome = Land();
    if (role_ != eRingRole::Striking) co_return;
    float over = robot_->Info(move.state)->animOverFrameTime;
    int frames = isEnder_ ? RingNumbers().COMBOEND_STUNFRAMES : 0;
    if (outcome != eRingOutcome::Guarded) {
        float left = over - robot_->myMoveSet->GetCurrentAnimationTime();
        robot_->myMoveSet->clips.SetSpeed(left / (left + Frames(std::exchange(frames, 0))));
    }
    co_await ClipAt(robot_.Get(), over);
    if (outcome == eRingOutcome::Guarded) {
        frames = FramesOpen();
        Show(eRingRole::Open, CharacterState::Stun);
    }
    // A robot with health left recovers at once if the other one winds up a grab.
    double until = Time::Now() + double(Frames(frames));
    auto recovers = [this, until] { return Time::Now() >= until || (other_->IsWindingUp() && !IsBeaten()); };
    if (frames > 0) co_await Until(recovers);
    Rest();
}

void ControlsScript::EndHitStreak() { hits_ = robot_->blows.comboCounter = 0; }

// Counts the blows that hit before the other robot hits back.
void ControlsScript::CountHit(ControlsScript& victim) {
    victim.EndHitStreak();
    robot_->blows.comboCounter = std::int16_t(++hits_);
    PanelGameNotificationEvents::OnUpdateComboEvent(IsPlayer() ? hits_ : 0, IsPlayer() ? 0 : hits_);
    if (hits_ % RingTuning::Now().streak == 0) SetHitStreakDamagePercent(RingTuning::Now().streakBonus);
}

void ControlsScript::SetHitStreakDamagePercent(float percent) {
    hitStreakPercent_ = percent, hitStreakTimeOut_ = RingTuning::Now().streakSeconds;
    // A text about a streak of the AI would look like praise.
    if (percent > 0 && IsPlayer()) PanelGameNotificationEvents::OnSlideDownEvent(Localize("k_RING_HIT_STREAK"), 3);
}

void ControlsScript::ReportMiss(const Card& card) {
    ++tally.missed;
    Say("k_QTE_DAMAGEBAR_MISS");
    SetHitStreakDamagePercent(0);
    if (!card.isSpecial()) energy_.ConsumeEnergyOnMiss();
    using T = eAbilityTriggerType;
    if (card.m_specialTier == eCardTier::SP_SUPER) return;
    Raise(card.m_specialTier == eCardTier::SP_CHARGE      ? T::CHARGE_MISS
          : card.m_specialTier == eCardTier::SP_SHARED    ? T::SHARED_SP_MISS
          : card.m_specialTier == eCardTier::SP_SIGNATURE ? T::SIGNATURE_MISS
                                                          : T::T2T_MISS);
}

Routine ControlsScript::Grip(eButton button) {
    Card card = *cards_.GetCard(button);
    bool isCharge = button == eButton::CHARGE;
    const MoveInfo& move = MoveLookUpInfo::GetInitMoveForCard(card);
    bool isSure = !card.IsDecider() || other_->IsWeak();
    bool isHelpless = role_ == eRingRole::Striking || other_->IsDazed() || (card.IsDecider() && other_->LooksOpen());
    // A grab of the AI is only sure to land if the player has no health left.
    bool isOver = (card.IsDecider() && other_->IsBeaten()) || (isCharge && MayFinishWaiter());
    followsBlow_ = (IsPlayer() || isOver) && isSure && isHelpless;
    role_ = eRingRole::Gripping, hasLanded_ = false, landsIn_ = 1, playing_ = card, guardedSinceGrip_ = 0;
    ++(isCharge ? tally.charges : tally.cards), ++blows_;
    float whenHeld = card.m_cost * RingTuning::Now().whenHeld;
    if (!isCharge) PayFor(button, card.m_cost - whenHeld);
    isAnnounced_ = false;
    float reach = Room() + GripReach;
    float drawn = DrawnBackFor();
    double since = beganAt_ = Time::Now();
    co_await Approach(reach);
    since = SeenSince(since);
    if (isCharge || (card.IsDecider() && !followsBlow_)) {
        float windsUp = RingTuning::Now().windUp;
        if (!isCharge && !other_->IsBeaten()) windsUp += RingTuning::Now().lifts;
        WindUp(windsUp - drawn);
        co_await ClipAt(robot_.Get(), robot_->myMoveSet->clips.Current()->length);
    }
    Show(eRingRole::Gripping, CharacterState::Stance, move.clip, 0.08f);
    float lands = PaceTo(GripLands, float(Time::Now() - since));
    if (!IsPlayer() && !isCharge && !card.IsDecider()) LandIn(std::max(landsIn_, CardSeenFor));
    Push(std::clamp(Distance() - Room(), 0.0f, GripReach), landsIn_);
    co_await ClipAt(robot_.Get(), lands);
    EndAnnouncement();
    robot_->myMoveSet->clips.RestoreSpeed();
    co_await Until([this] { return !YieldsToBlow() || !other_->WouldTrade(); });
    if (Distance() <= reach && other_->WouldTrade()) {
        Trade();
        if (role_ == eRingRole::Gripping) Rest();
        co_return;
    }
    eRingOutcome outcome = Distance() > reach ? eRingOutcome::Missed : other_->Take(card, card.m_state, 1);
    Report(outcome, true, true);
    if (outcome == eRingOutcome::Landed) energy_.ConsumeEnergy(whenHeld), match_->Hold(*this, card);
    if (outcome == eRingOutcome::Landed || outcome == eRingOutcome::Parried) co_return;
    if (outcome == eRingOutcome::Missed) ReportMiss(card);
    else ReportGuarded(card);
    int frames = IsPlayer() ? RingNumbers().INITBLOCK_STUNFRAMES : RingNumbers().INITBLOCK_STUNFRAMES_AI;
    float openFor = 0.3f + Frames(frames);
    PanelGameNotificationEvents::OnOpenEvent(IsPlayer() ? 1 : 2, openFor);
    RestartRoutine("Move", Wait(eRingRole::Open, CharacterState::Stun, openFor));
}

// Announces a grab of the AI, if the player still has time to react to it.
void ControlsScript::AnnounceGrip() {
    // Seconds that a player needs to guard, to strike and to read the word.
    constexpr float Guards = 0.15f, Strikes = 0.35f, Reads = 0.25f;
    if (IsPlayer() || role_ != eRingRole::Gripping) return;
    bool isCharge = playing_.IsCharge();
    if (isCharge && landsIn_ < Strikes) return EndAnnouncement();
    bool isSeen = !isCharge || (isWindingUp_ && !MayStillStrike() && landsIn_ > Strikes + Reads);
    if (isAnnounced_ || !isSeen || landsIn_ < Guards / 2 || !other_->IsFree()) return;
    isAnnounced_ = true;
    if (!isCharge) LandIn(std::max(landsIn_, CardSeenFor));
    std::string word = isCharge && mayFeint_ ? Localize("k_RING_FEINT")
                       : isCharge            ? Localize("k_RING_CHARGE") + "\n" + ControlText("k_RING_STRIKE_IT")
                                             : Localize("k_INGAME_GUARD_IT");
    PanelGameNotificationEvents::OnWordEvent(2, word, true);
}
void ControlsScript::LandIn(float seconds) {
    ClipPlayer& clips = robot_->myMoveSet->clips;
    clips.SetSpeed(clips.Speed() * landsIn_ / seconds);
    landsIn_ = seconds;
}
void ControlsScript::EndAnnouncement() {
    if (std::exchange(isAnnounced_, false)) PanelGameNotificationEvents::OnWordOverEvent(2);
}

float ControlsScript::DrawnBackFor() const {
    const ClipPlayer& clips = robot_->myMoveSet->clips;
    return clips.IsPlaying(DrawsBack) ? std::min(clips.Current()->secondsPlayed, UntilCharge) : 0;
}
void ControlsScript::WindUp(float seconds) {
    ClipPlayer& clips = robot_->myMoveSet->clips;
    if (!clips.IsPlaying(DrawsBack)) Show(eRingRole::Gripping, CharacterState::Stance, DrawsBack, 0.08f);
    isWindingUp_ = true, landsIn_ = seconds + GripLands;
    clips.SetSpeed((clips.Current()->length - clips.Current()->secondsPlayed) / seconds);
}

// Guarding breaks off a charge, or a card that is being wound up. What the card has already cost is lost.
void ControlsScript::TakeBack() {
    EndAnnouncement();
    StopRoutine("Move");
    Rest();
}

bool ControlsScript::MayStillStrike() const {
    return isWindingUp_ && playing_.IsCharge() && landsIn_ > RingTuning::Now().windUp + GripLands - UntilCharge;
}

bool ControlsScript::IsDrawnBack() const {
    return role_ == eRingRole::Free && robot_->myMoveSet->clips.Current()->clipName == DrawsBack;
}
void ControlsScript::DrawBack(bool isHeld) {
    if (role_ != eRingRole::Free || isHeld == IsDrawnBack() || IsAsked()) return;
    if (isHeld) Show(role_, CharacterState::Stance, DrawsBack, 0.08f);
    else Rest();
}

void ControlsScript::ReportGuarded(const Card& card) {
    ++tally.guarded;
    Tell(card.m_specialTier == eCardTier::SP_CHARGE ? eGameplayAction::CHARGE_BLOCKED
                                                    : eGameplayAction::SPECIAL_BLOCKED);
}

Routine ControlsScript::Wait(eRingRole role, CharacterState state, float seconds) {
    Show(role, state);
    double until = Time::Now() + double(seconds);
    co_await Until([this, until] { return Time::Now() >= until || RegainsBalance(); });
    Rest();
}
// A robot with enough health recovers when it sees that it is about to be thrown out.
bool ControlsScript::RegainsBalance() const {
    return other_->IsWindingUp() && other_->Playing().IsDecider() && !IsWeak() && !IsDazed();
}

Routine ControlsScript::Dash() {
    role_ = eRingRole::Striking, landsIn_ = -1;
    co_await Approach(Room() + GripReach);
    Rest();
}

// After each leap the robot can't act for a moment, so that it doesn't help to leap again and again.
Routine ControlsScript::DashBack() {
    Raise(eAbilityTriggerType::DASH_BACK);
    Push(-DashBackMetres, 0.3f);
    bool isAtEdge = IsOnArenaEdge();
    if (isAtEdge && IsPlayer()) Say("k_RING_NO_ROOM");
    Show(isAtEdge ? eRingRole::Open : eRingRole::Dodging, CharacterState::DashBackward);
    co_await ClipAt(robot_.Get(), UntouchedSeconds);
    role_ = eRingRole::Open;
    co_await ClipAt(robot_.Get(), 0.4f);
    co_await Seconds(LeapRecovers);
    Rest();
}

Routine ControlsScript::Taunt() {
    Tell(eGameplayAction::TAUNT_INIT, 1.5f);
    FightSoundEvents::OnPlayVO("Showboat", 0);
    robot_->specials.SoundTaunt();
    Show(eRingRole::Taunting, CharacterState::InfightTaunt, "Ring_Taunt");
    energy_.Keep(energy_.Value(), TauntSeconds);  // energy doesn't fall by itself during a taunt
    co_await ClipAt(robot_.Get(), TauntSeconds);
    if (const auto& gain = robot_->m_ContenderRef->m_TauntAbility)  // a taunt that nobody interrupts gives energy
        gain->StartAbilityForced(robot_->playerNum);
    Raise(eAbilityTriggerType::TAUNT_SUCCESS);
    Rest();
}

Routine ControlsScript::Lie(float seconds) {
    role_ = eRingRole::Down;
    co_await ClipAt(robot_.Get(), seconds);
    Show(eRingRole::Down, CharacterState::GetUp);
    co_await ClipAt(robot_.Get(), GetUpSeconds);
    Rest();
    sinceStood_ = 0;
}

// The arms of a robot whose grab is stopped drop at once. Otherwise they would seem to have reached the other robot.
void ControlsScript::ShowHit(eRingRole role, CharacterState reaction) {
    Show(role, reaction, {}, role_ == eRingRole::Gripping && landsIn_ > 0 ? 0.02f : 0.1f);
}

Routine ControlsScript::Reel(CharacterState reaction, float seconds) {
    ShowHit(eRingRole::Reeling, reaction);
    co_await ClipAt(robot_.Get(), seconds);
    co_await Until([this] { return !other_->HasUpperHand(); });
    Rest();
}

Routine ControlsScript::Step(CharacterState way) {
    Show(eRingRole::Free, way);
    co_await Seconds(StepSeconds);
    if (role_ == eRingRole::Free) Rest();
}
void ControlsScript::Walk() {
    bool isNear = Distance() < LeastDistance() + StepMetres;
    if (role_ != eRingRole::Free || (isNear && IsOnArenaEdge())) return;
    RestartRoutine("Move", Step(isNear ? CharacterState::Backward : CharacterState::Forward));
}

void ControlsScript::StandUp(float lies) { RestartRoutine("Move", Lie(lies)); }
void ControlsScript::Stun(float seconds) {
    if (role_ < eRingRole::Down) RestartRoutine("Move", Wait(eRingRole::Open, CharacterState::Stun, seconds));
}

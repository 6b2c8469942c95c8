#include "config/GameVariables.h"
#include "core/Arenas.h"
#include "engine/scene/Time.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/Contender.h"
#include "fight/match/MatchKinds.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/ring/ClipAt.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/MoveInfo.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHost.h"
#include "fight/ring/RingKind.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"

// The fight for the belt above the ring. The climber kicks down at the other robot, which pulls at the climber's legs.
// If that robot has no health left, the climber gets the belt, unless the first kick misses. A player who climbs goes
// on until a kick misses, and falls then, or gets the belt if none misses.

namespace {

// The positions of the ladder and of both robots beside it, in metres.
constexpr float LadderDepth = 2.6f, ClimberBeside = 1.05f, PullerBehind = 1.0f, OnRung = 0.9f;
constexpr float Kicks = 0.26f;  // seconds into the clip at which the kick hits
// Position of the climber who takes the belt, where the ladder is narrow, in metres.
constexpr float BelowBelt = 1.5f, BesideBelt = 0.78f;
constexpr float FightsApart = 1.2f, FallsSeconds = 0.45f, StepsAside = 0.8f;
constexpr float HasBelt = 0.9f;  // seconds into the clip at which the climber holds the belt up
// Frame of the clip, of 30 a second, in which the climber gets the belt into its hands.
constexpr int HasBeltFrame = 22;

}  // namespace

void RingExchange::Climb(ControlsScript& climber) { StartRoutine("Exchange", Ladder(&climber)); }

Routine RingExchange::Ladder(ControlsScript* climber) {
    for (ControlsScript* robot : {climber, &climber->Other()}) robot->StopRoutine("Move");
    if (const Card* card = CardCollection::Get().GetCardBy(eMyButton::Ladder_Attempt)) card_ = *card;
    holder_ = climber, held_ = &climber->Other();
    FightSoundEvents::OnPlayAudio(eAudioSource::VOICE_COMM1, "Ring_Ladder", false, 0);
    constexpr float asLongAsItTakes = 600;
    const MatchKind* match = MatchKind::Of(match_->Kind().match, eArenaType::NONE);
    FightEffectEvents::OnSetBigScreenTextEvent(match ? match->Title() : "", asLongAsItTakes);
    for (int answers = RingNumbers().REVERSE_COUNT_LADDER;; --answers) {
        co_await Attempt();
        if (isBeltFree_) break;
        const MoveInfo& fall = MoveLookUpInfo::GetCounterMoveForCard(card_);
        Pose(fall, eRingRole::Performing, eRingRole::Performing, 0.1f);
        co_await Fall();
        co_await ClipAt(&holder_->Robot(), fall.Seconds());
        if (answers <= 0) break;
        std::swap(holder_, held_);
    }
    if (isBeltFree_) co_await TakeBelt();
    else LeaveLadder();
}

// The player decides a climb for both robots: as the climber by taps in time with a ring, else by a row of arrows.
Routine RingExchange::Attempt() {
    Cut(0.3f);
    auto place = [this](ControlsScript& robot, float beside, float height) {
        robot.Robot().transform().SetPosition({-holder_->Facing() * beside, height, LadderDepth});
        robot.Robot().transform().SetRotation(holder_->Robot().myRot);
    };
    place(*holder_, ClimberBeside, OnRung), place(*held_, ClimberBeside + PullerBehind, 0);
    const MoveInfo& loop = MoveLookUpInfo::GetLoopMoveForCard(card_);
    Pose(loop, eRingRole::Holding, eRingRole::Held, 0);
    Film(*held_, eSpCameraState::None_);  // stops filming the robot that is held now, since it may have climbed before
    Film(*holder_, eSpCameraState::Ladder);
    const CARD_DAMAGE_DATA& n = GameVariables::Instance().CardDamageVariables;
    const QTECircle* rings = nullptr;
    QTEMatch* arrows = nullptr;
    if (holder_->IsPlayer()) rings = &Play(QTECircle::OfLadder(held_->Health()));
    else arrows = &Play(QTEMatch::OfLadder());
    for (int stomps = 0;;) {
        if (int due = rings ? rings->Hits() : arrows->MissedTurns(); stomps < due) {
            ++stomps;
            co_await Stomp(rings ? n.DAMAGE_LADDER_OFFENSE : n.DAMAGE_LADDER_DEFENSE);
        }
        bool hasStruck = arrows || stomps > 0;
        if (game_->IsOver() || (hasStruck && held_->IsBeaten())) break;
        if (!holder_->Robot().myMoveSet->IsAnimationPlaying()) Pose(loop, eRingRole::Holding, eRingRole::Held, 0.1f);
        co_await NextFrame();
    }
    if (arrows && !arrows->IsOver()) arrows->End(), held_->Tell("k_RING_NO_PULL", 2);
    bool hasSlipped = rings && rings->Hits() == 0, isAlone = rings && rings->IsDone();
    isBeltFree_ = isAlone || (held_->IsBeaten() && !hasSlipped);
    co_await Seconds(ResultShown);
    game_.reset();
}

Routine RingExchange::Stomp(float points) {
    Pose(MoveLookUpInfo::GetLoopDamageMoveForCard(card_), eRingRole::Holding, eRingRole::Held, 0.08f);
    co_await ClipAt(&holder_->Robot(), Kicks);
    held_->Robot().blows.StopInBlow(0.1f);
    Hurt(points * holder_->Robot().ContenderRef()->damage, true);
}

Routine RingExchange::Fall() {
    Transform &climber = holder_->Robot().transform(), &puller = held_->Robot().transform();
    for (float fallen = 0; fallen < 1;) {
        fallen = std::min(1.0f, fallen + Time::Delta() / FallsSeconds);
        climber.SetPosition({climber.Position().x, OnRung * (1 - fallen * fallen), LadderDepth});
        puller.SetPosition({puller.Position().x, 0, LadderDepth + StepsAside * fallen});
        co_await NextFrame();
    }
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_ripoff", false, 0);
}

Routine RingExchange::TakeBelt() {
    const MoveInfo& move = MoveLookUpInfo::GetSuccessMoveForCard(card_);
    Transform& climber = holder_->Robot().transform();
    climber.SetPosition({-holder_->Facing() * BesideBelt, BelowBelt, LadderDepth});
    Cut(0.3f);
    Pose(move, eRingRole::Performing, eRingRole::Performing, 0);
    if (auto* events = holder_->Robot().Get<AnimationEvents>())
        events->AddEvent(move.clip, {"PlayModifierAnimation", "TitleVictory_1_mod", HasBeltFrame});
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_intro", false, 0);
    co_await ClipAt(&holder_->Robot(), HasBelt);
    match_->Decide(*holder_);
}

void RingExchange::StandInRing() {
    Cut(0.3f);
    for (ControlsScript* robot : {holder_.Get(), held_.Get()}) {
        Film(*robot, eSpCameraState::None_);
        robot->Robot().transform().SetPosition({-robot->Facing() * FightsApart, 0, 0});
        robot->Robot().transform().SetRotation(robot->Robot().myRot);
    }
}

void RingExchange::LeaveLadder() {
    FightEffectEvents::OnSetBigScreenTextEvent("", 0);
    StandInRing();
    StandApart(false);
    holder_->Tell("k_RING_LAST_SLIP", 2);
    ReportHits();
    match_->ResetLadder();
    holder_ = nullptr, held_ = nullptr;
}

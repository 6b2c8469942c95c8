#include <cmath>
#include <glm/gtc/quaternion.hpp>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/arena/ArenaFile.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/ring/ClipAt.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/MoveInfo.h"
#include "fight/ring/PinCollection.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHost.h"
#include "fight/ring/RingKind.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "fight/ring/games/QTEMeter.h"
#include "fight/ring/games/QTETap.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"

using Trigger = eAbilityTriggerType;

namespace {

constexpr float PinnedAhead = 1.1f, PinnerBeside = 0.62f;  // metres
constexpr float PinSettles = 0.5f;
constexpr float KicksOut = 0.45f, GivesUp = 1.6f, Struggles = 1.3f;
// Seconds into the clip at which a twist hurts; seconds for all twists together, at most.
constexpr float Jerks = 0.25f, LongestTwists = 12;
constexpr float BesideRopes = 0.9f, LetsFly = 0.98f, FliesSeconds = 0.9f, FliesHigh = 0.7f, FliesFar = 4;

}  // namespace

void RingExchange::Cut(float seconds) {
    PanelGameCameraFadeEvents::OnSetBlackEvent();
    PanelGameCameraFadeEvents::OnFadeInEvent(seconds);
}
void RingExchange::Film(const ControlsScript& robot, eSpCameraState state, const std::string& caption) {
    if (SpecialCamera* camera = robot.Robot().MySPCam()) camera->SetSPCamState(state, caption);
    if (state != eSpCameraState::None_) PanelGameNotificationEvents::OnSceneBeginsEvent();
}

bool RingExchange::MayPin() const { return match_->Kind().hasPins && held_->IsWeak(); }

Event<const ControlsScript&, bool, bool> RingExchange::OnPinEnds;

Routine RingExchange::Pin() {
    const MoveInfo& move = MoveLookUpInfo::GetInitMoveForPin(ePinType::Generic);
    bool isCountOut = held_->IsBeaten();
    ++holder_->tally.pins, holder_->tally.countOuts += isCountOut;
    Cut(0.35f);
    Pose(move, eRingRole::Pinning, eRingRole::Pinned, 0);
    glm::vec3 place = held_->Robot().transform().Position();
    holder_->Robot().transform().SetPosition(
        {place.x + holder_->Facing() * PinnedAhead, place.y, place.z + PinnerBeside});
    holder_->Robot().transform().SetRotation(glm::angleAxis(glm::radians(180.0f), glm::vec3(0, 1, 0)));
    Film(*holder_, eSpCameraState::Pin);
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_ripoff", false, 0);
    isPinning_ = true, isKickedOut_ = false, count_ = 0;
    FightSoundEvents::OnPinAudio(true, PinSettles);
    FightSoundEvents::OnPlayAudio(eAudioSource::ENVIRONMENT, "CountDown", false, PinSettles);
    FightSoundEvents::OnPlayVO("Pin_Init", 0);
    co_await Seconds(PinSettles);
    bool isOut = false;
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    lastChanceFactor_ = Random::Game.Range(n.PIN_LAST_CHANCE_MIN, n.PIN_LAST_CHANCE_MAX);
    earlyPinFactor_ = Random::Game.Range(n.PIN_EARLY_MULTI_MIN, n.PIN_EARLY_MULTI_MAX);
    while (count_ < 3 && !isOut) {
        isLastChance_ = isCountOut && count_ == 2 && held_->LastChanceNum() > 0;
        if (isLastChance_) {  // the screen needs time to announce the last chance, so that no hasty tap wastes it
            held_->TakeLastChance();
            game_.reset();
            co_await Seconds(Random::Game.Range(0.5f, 1.0f));
        }
        QTEMeter& meter = Play(MeterOfCount(isCountOut && !isLastChance_));
        co_await Ended();
        isOut = meter.IsHit() == held_->IsPlayer() && meter.type == QTEGame::EventType::PIN;
        isKickedOut_ = isOut;
        if (isOut) {
            FightSoundEvents::OnPinAudio(false, 0);
            FightEffectEvents::OnSetBigScreenTextEvent("0", 0.65f);
            FightSoundEvents::OnPlayAudio(eAudioSource::ENVIRONMENT, "Crowd Gasp", false, 0);
            co_await Seconds(n.POST_PIN_DELAY);  // time to see on the bar why the pin has failed
            break;
        }
        ++count_;
        FightEffectEvents::OnSetBigScreenTextEvent(std::to_string(count_), 0.65f);
        for (eAudioSource source : {eAudioSource::ENVIRONMENT, eAudioSource::VOICE_COMM1})
            FightSoundEvents::OnPlayAudio(source, "Pin_" + std::to_string(count_), false, 0);
        co_await Seconds(n.POST_PIN_DELAY);
    }
    game_.reset(), isLastChance_ = false;
    if (!isOut) FightSoundEvents::OnPinAudio(false, 0);
    OnPinEnds(*holder_, isCountOut, !isOut);
    if (isOut || match_->HasMate(*held_)) ReportSuccess();
    if (isOut) {
        co_await LetGo();
        StandApart(true);
    } else {
        FightSoundEvents::OnPlayNextVO("Pin_Success", 0);
        if (match_->HasMate(*held_)) StandOff();
        Win();
    }
}

void RingExchange::Win() {
    if (match_->HasMate(*held_)) {
        Film(*holder_, eSpCameraState::None_);
        holder_->Rest();
    }
    match_->Beat(*held_);
}

QTEMeter RingExchange::MeterOfCount(bool isCountOut) const {
    bool isHeld = held_->IsPlayer();
    if (isCountOut) return QTEMeter::OfCountOut(isHeld);
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    float health = held_->Health();
    // The AI is hard to keep down as long as it has a last chance.
    if (!isHeld && (isLastChance_ || held_->LastChanceNum() > 0)) health = n.PIN_HEALTH_PERCENT_MAX * lastChanceFactor_;
    if (!isLastChance_ && holder_->PinsEarly()) health *= earlyPinFactor_;
    int level = match_->IsAmongFirst() ? 0 : Fight::Current().setup.playerLevel;
    return QTEMeter::OfPin(count_, health, isHeld, level);
}

Routine RingExchange::LetGo() {
    ++held_->tally.kickOuts;
    if (holder_->IsPlayer()) holder_->Energy().GiveBack(card_.m_cost * RingTuning::Now().whenHeld);
    FightSoundEvents::OnPlayAudio(eAudioSource::VOICE_COMM1, "Pin_Out", false, 0);
    held_->Raise(Trigger::PIN_BREAK);
    held_->Show(eRingRole::Pinned, CharacterState::GetUp, "Ring_KickOut", 0.05f);
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_intro", false, 0);
    co_await Seconds(KicksOut);
    StandOff();
}

void RingExchange::StandOff() {
    Cut(0.3f);
    isPinning_ = false;
    Film(*holder_, eSpCameraState::None_);
    AnimationController& robot = holder_->Robot();
    glm::vec3 place = held_->Robot().transform().Position();
    float apart = holder_->Room() + 0.9f;
    robot.transform().SetPosition({place.x - holder_->Facing() * apart, place.y, place.z});
    robot.transform().SetRotation(robot.myRot);
}

// The hold hurts until its mini-game is over, or the held robot has no health left.
Routine RingExchange::Squeeze(float pointsASecond) {
    QTEMatch& game = Play(QTEMatch::OfSubmission(held_->IsPlayer()));
    const ZELTHealthManager& health = *held_->Robot().m_HealthManager;
    float cost = 0;
    auto tell = [&](bool isCounting) {
        PanelGameNotificationEvents::OnUpdateDamageEvent(held_->IsPlayer() ? 1 : 2, -int(std::ceil(cost)), false,
                                                         isCounting);
    };
    while (!game.IsOver() && !held_->IsBeaten()) {
        float before = health.CurrentHealth();
        Hurt(pointsASecond * Time::Delta(), false);
        cost += before - health.CurrentHealth();
        tell(true);
        co_await NextFrame();
    }
    tell(false);
    if (game.IsOver()) co_await Seconds(ResultShown);
}

// The player earns each further twist with a tap in time with a ring. A held player only reduces the damage by taps.
Routine RingExchange::Twist(const MoveInfo* hold, float points) {
    if (held_->IsPlayer()) {
        QTETap& guard = Play(QTETap(LongestTwists));
        int left = Random::Game.Range(RingNumbers().CIRCLE_COUNT_OPP, RingNumbers().CIRCLE_COUNT_OPP_MAX + 1);
        for (; left > 0 && !held_->IsBeaten(); --left) {
            co_await Seconds(Random::Game.Range(0.5f, 1.0f));
            co_await TwistOnce(hold, points * guard.DamageFactor());
            ++guard.taken;
        }
        co_return;
    }
    co_await TwistOnce(hold, points);
    QTECircle& rings = Play(QTECircle(QTEGame::EventType::SUBMISSION_TAP));
    for (int twists = 0; !held_->IsBeaten() && (twists < rings.Hits() || !rings.IsOver());) {
        if (twists < rings.Hits()) {
            ++twists;
            co_await TwistOnce(hold, points);
        }
        co_await NextFrame();
    }
    co_await Seconds(ResultShown);
}

Routine RingExchange::TwistOnce(const MoveInfo* hold, float points) {
    Pose(*hold, eRingRole::Pinning, eRingRole::Pinned, 0.08f);
    co_await Seconds(Jerks);
    Hurt(points, true);
    held_->Robot().blows.StopInBlow(0.1f);
}

// Abilities and chips that make the card's move stronger also make its hold stronger.
static float RaisedByAbilities(const Card& card, const Contender& robot) {
    bool isSignature = card.m_state == CharacterState::SpecialMove3, isSpecial = States::IsSpecial(card.m_state);
    using Ability = eAbilityCategoryType;
    float skill = card.isStolenSignature ? 1 : robot.robot->SkillFactor(card.m_state);
    if (isSignature) return robot.WithAbilities(Ability::DAMAGE_SIGNATURE, 1) * skill;
    return isSpecial ? robot.WithAbilities(Ability::DAMAGE_SPECIAL, 1) * skill : 1;
}

// A robot without health gives up in the hold, and an AI may give up earlier. Otherwise both fight on.
Routine RingExchange::Submit() {
    ePinType hold = card_.IsSubmission() ? card_.m_pinType : ePinType::Sleeper;
    const MoveInfo& move = MoveLookUpInfo::GetInitMoveForPin(hold);
    const Contender& own = *holder_->Robot().ContenderRef();
    float points = card_.GetDamage(Card::Part::Hold, own) * own.damage * RaisedByAbilities(card_, own);
    Pose(move, eRingRole::Pinning, eRingRole::Pinned, 0.2f);
    Place(move.distance, 0.2f);
    const ControlsScript& owner = card_.isStolenSignature ? *held_ : *holder_;  // the robot whose own move it is
    Film(*holder_, eSpCameraState::Pin, owner.Robot().specials.MoveName(card_.m_state));
    double until = Time::Now() + Struggles;  // a robot without health gives up at once, but the hold should be seen
    if (card_.m_loopDamageMove) co_await Twist(&move, points);
    else if (!held_->IsBeaten()) co_await Squeeze(points);
    game_.reset();
    bool givesUp = !held_->IsPlayer() && PinCollection::Get().CheckHealthConditions(card_.m_pinType, held_->Health());
    if (held_->IsBeaten() || givesUp) {
        co_await Until([until] { return Time::Now() >= until; });
        FightSoundEvents::OnPlayAudio(eAudioSource::VOICE_COMM1, "Pin_Tapped", false, 0);
        if (match_->HasMate(*held_)) {
            held_->Tell("k_INGAME_TAPPED", GivesUp);
            FightEffectEvents::OnSetBigScreenTextEvent(Localize("k_INGAME_TAPPED"), GivesUp);
            co_await Seconds(GivesUp);
            holder_->Raise(Trigger::SUBMISSION_SUCCESS);
            ReportSuccess();
        }
        Win();
        co_return;
    }
    Film(*holder_, eSpCameraState::None_);
    holder_->Raise(Trigger::SUBMISSION_SUCCESS);
    ReportSuccess();
    if (!card_.m_loopDamageMove) held_->Raise(Trigger::PIN_BREAK);
    StandApart(true);
}

Routine RingExchange::ThrowOut() {
    const MoveInfo& move = MoveLookUpInfo::GetSuccessMoveForCard(card_);
    Transform &thrower = holder_->Robot().transform(), &thrown = held_->Robot().transform();
    Cut(0.3f);
    const ArenaDrop drop = ArenaDrop::Of(ArenaScenes::NameOf(Fight::Current().setup.arena));
    float ropes = holder_->Facing() * (RingHalfLength + drop.behind - BesideRopes);
    thrown.SetPosition({ropes, thrown.Position().y, thrown.Position().z});
    thrower.SetPosition({ropes - holder_->Facing() * holder_->Room(), thrower.Position().y, thrower.Position().z});
    Pose(move, eRingRole::Performing, eRingRole::Away, 0);
    Film(*holder_, eSpCameraState::Pin, Localize("k_RING_THROW_OUT"));
    co_await ClipAt(&holder_->Robot(), LetsFly);
    FightSoundEvents::OnPlayAudio(eAudioSource::VOICE_COMM1, "Ring_Out", false, 0);
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_ripoff", false, 0);
    glm::vec3 from = thrown.Position();
    for (float flown = 0, height = 0; height >= -drop.deep; flown += Time::Delta() / FliesSeconds) {
        height = 4 * FliesHigh * flown * (1 - flown);
        thrown.SetPosition(from + glm::vec3(holder_->Facing() * FliesFar * flown, height, 0));
        co_await NextFrame();
    }
    if (match_->HasMate(*held_)) {
        thrown.SetPosition(from);
        if (auto* body = held_->Robot().m_myCharacterController()) body->EnableDisableMeshRender(false);
        if (answers_ > 0) ReportSuccess();
    }
    Win();
}

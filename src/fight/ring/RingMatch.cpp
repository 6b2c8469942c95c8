#include "fight/ring/RingMatch.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/AITaggingController.h"
#include "fight/ai/NewAIController.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/UserInputController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingTuning.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"

namespace {

using N = GAMEPLAY_VARIABLES;
constexpr RingKind Kinds[] = {
    {eMatchType::ELIMINATION, "k_RING_END_PIN", "k_RING_NOW_PIN", true, false, false, nullptr, "Lattice"},
    {eMatchType::SUBMISSION, "k_RING_END_HE_GAVE", "k_RING_NOW_HOLD", false, true},
    {eMatchType::MELEE, "k_RING_END_OUT", "k_RING_NOW_OUT", false, false, false, &N::FIGHT_TIMER_MELEE, "Fence"},
    {eMatchType::SPECIAL_8, "k_RING_END_OUT", "k_RING_NOW_OUT", false, false, false, &N::FIGHT_TIMER_CAGE, "Cage"},
    {eMatchType::LADDER, "k_RING_END_BELT", nullptr, false, false, true, nullptr, "Ladder"},
    {eMatchType::SPECIAL_9, "k_RING_END_BELT", nullptr, false, false, true, nullptr, "ScrapHeap"}};

Ref<RingMatch> current;

constexpr float LeastWinnerHealth = 0.1f;  // share of its health that the winner has at least
constexpr float WordSeconds = 1.3f;        // seconds for which the last word is shown before the winner celebrates
// From this Heat() on, a robot without health has lost, unless there is a ladder. The AI may go on for longer.
constexpr float TooLong = 2, TooLongForOpponent = 3;

bool IsAtRest(const ControlsScript& robot) {
    return robot.Role() == eRingRole::Free || robot.Role() == eRingRole::Guarding;
}

}  // namespace

const RingKind& RingKind::Of(eMatchType match) {
    auto found = std::ranges::find(Kinds, match, &RingKind::match);
    return found == std::end(Kinds) ? Kinds[0] : *found;
}

RingMatch* RingMatch::Current() { return current.Get(); }
void RingMatch::Created() {
    current = this;
    kind_ = &RingKind::Of(Fight::Current().setup.matchType);
    if (kind_->clock) clock_ = RingNumbers().*kind_->clock;
    exchange_ = Object().Add<RingExchange>();
    exchange_->Lead(*this);
    PanelGamePlayerEvents::OnLadderDamageEvent.Add(this, &RingMatch::FillLadder);
}

void RingMatch::Begin(AnimationController& player, AnimationController& opponent, AddAI addAI) {
    auto* match = SceneObject::New("RingMatch")->Add<RingMatch>();
    match->addAI_ = addAI;
    match->player_ = match->Lead(player), match->opponent_ = match->Lead(opponent);
    match->player_->SetOpponent(*match->opponent_);
    match->opponent_->SetOpponent(*match->player_);
    match->TakeOverGauge();
    addAI(player), addAI(opponent);
    AITaggingController::Instance().SetEnabled(false);
}

ControlsScript* RingMatch::Lead(AnimationController& robot) {
    robot.SetEnabled(false);
    robot.battleGauge->SetEnabled(false);
    if (robot.m_objAIComponent) robot.m_objAIComponent->SetEnabled(false);
    if (auto* input = robot.Get<UserInputController>()) input->SetEnabled(false);
    auto* leader = robot.Object().GetOrAdd<ControlsScript>();
    leader->Lead(robot, *this);
    return leader;
}

void RingMatch::GiveBack(AnimationController& robot) {
    robot.Get<ControlsScript>()->StopAllRoutines();
    if (SpecialCamera* camera = robot.MySPCam()) camera->SetSPCamState(eSpCameraState::None_);
    robot.gameOver = true, robot.bIsReadyToAct = false;
    robot.SetEnabled(true);
}

void RingMatch::FixedUpdate() {
    if (!player_ || !opponent_ || Time::Delta() <= 0) return;
    if (isDecided_) return StepEnd();
    AnimationController &one = player_->Robot(), &two = opponent_->Robot();
    if (one.blows.hitStop > 0 || two.blows.hitStop > 0) {
        one.blows.hitStop = two.blows.hitStop = std::max(one.blows.hitStop, two.blows.hitStop) - Time::Delta();
        return;
    }
    if (leaving_) return leaving_->Other().Step(Time::Delta());
    StepRobots(Time::Delta());
    fought_ += Time::Delta();
    ShowEnergy();
    if (exchange_->IsOn() || leaving_ || lesson_.IsOn()) return;
    if (kind_->clock) StepClock(Time::Delta());
    if (kind_->hasLadder) StepLadder();
    else if (ControlsScript* robot = Exhausted(); robot && IsAtRest(*player_)) Beat(*robot);
}

void RingMatch::StepRobots(float seconds) {
    player_->Step(seconds);
    if (!player_->IsAsked()) calledMate_ = -1;
    bool waitsForBlow = lesson_.IsOn() && opponent_->IsWindingUp();
    if (!waitsForBlow) opponent_->Step(seconds);
    player_->MeetAtOnce(), opponent_->MeetAtOnce();
    exchange_->Step(seconds);
    lesson_.Step(seconds, exchange_->IsOn(), IsAtRest(*player_));
}

ControlsScript* RingMatch::Exhausted() const {
    if (kind_->hasLadder) return nullptr;
    for (ControlsScript* robot : {player_.Get(), opponent_.Get()})
        if (robot->IsBeaten() && Heat() >= (robot->IsPlayer() ? TooLong : TooLongForOpponent)) return robot;
    return nullptr;
}

// With a clock, the player needs the card that throws the opponent out, and must be able to pay it.
bool RingMatch::CanEnd() const {
    const Card* card = player_->CardOf(eButton::MOVE_2);
    return kind_->goal && opponent_->IsBeaten() && (!kind_->clock || (card && player_->CanPay(*card)));
}

bool RingMatch::CanGrab(eButton button) const {
    const Card* card = player_->CardOf(button);
    eRingRole other = opponent_->Role();
    bool isOpen = other == eRingRole::Free || other == eRingRole::Reeling || other == eRingRole::Open;
    return player_->IsFree() && isOpen && !opponent_->StandsFirm() && card && player_->CanPay(*card);
}

// The time depends on how rare the opponent's first robot is, for both sides.
float RingMatch::ParryTime(bool ofCharge) const {
    const N& n = RingNumbers();
    const std::vector<float>& times = ofCharge ? n.m_lstParryChargeTime : n.m_lstParryTime;
    auto first = Fight::Current().teams.OpponentTagTeam()->GetPlayerDetails(0);
    auto rarity = std::size_t(first->m_characterRarity);
    return rarity < times.size() ? times[rarity] : ofCharge ? n.parryChargeTime : n.parryTime;
}

float RingMatch::Heat() const {
    float patience = RingTuning::Now().patience;
    return std::max(1.0f, fought_ / patience);
}

// When time is up, the match ends as soon as the player's robot rests.
void RingMatch::StepClock(float seconds) {
    clock_ = std::max(0.0f, clock_ - seconds);
    PanelGamePlayerEvents::OnTimerEvent(clock_);
    if (!IsTimeUp() || !IsAtRest(*player_)) return;
    for (ControlsScript* robot : {player_.Get(), opponent_.Get()}) robot->StopAllRoutines(), robot->Rest();
    Decide(Ahead());
}

// If both have the same health, the opponent is ahead.
ControlsScript& RingMatch::Ahead() const { return player_->Health() > opponent_->Health() ? *player_ : *opponent_; }

// Damage to a robot without health raises the ladder twice as fast.
void RingMatch::FillLadder(float damage, bool isBeaten) {
    ladder_ += damage * (isBeaten ? 2 : 1) / RingNumbers().FIGHT_TIMER_LADDER;
}
void RingMatch::StepLadder() {
    bool staggers = opponent_->IsDazed() && opponent_->Role() == eRingRole::Open;
    if (!IsLadderUp() || !player_->IsFree() || !(opponent_->IsFree() || staggers)) return;
    PanelGamePlayerEvents::OnLadderResetEvent(false);
    exchange_->Climb(Ahead());
}

// The robots keep the energy that they had before the match, as a share of the most that each can have.
void RingMatch::TakeOverGauge() const {
    for (ControlsScript* side : {player_.Get(), opponent_.Get()}) {
        const BattleGaugeSystem& gauge = *side->Robot().battleGauge;
        float share = gauge.BattleGaugePoints() / gauge.GetMaxBGPBasedOnSPLevelUnlocked();
        side->Energy().SetEnergy(std::min(share, 1.0f) * side->Energy().EnergyMax());
    }
}

// The gauge has three parts, and each is full when its card can be paid.
void RingMatch::ShowEnergy() const {
    for (ControlsScript* side : {player_.Get(), opponent_.Get()}) {
        BattleGaugeSystem& gauge = *side->Robot().battleGauge;
        gauge.m_fBattleGaugePoints =
            gauge.GetMaxBGPBasedOnSPLevelUnlocked() * side->Energy().Value() / side->Energy().EnergyMax();
        float shown = 0, from = 0, value = side->Energy().Value();
        for (eButton button : {eButton::MOVE_3, eButton::MOVE_2, eButton::MOVE_1}) {
            const Card* card = side->CardOf(button);
            if (!card || card->m_cost <= from) continue;
            shown += std::clamp((value - from) / (card->m_cost - from), 0.0f, 1.0f) / 3;
            from = card->m_cost;
        }
        PanelGamePlayerEvents::OnUpdateBattleMeterEvent(side->IsPlayer(), shown);
        PanelGamePlayerEvents::OnSpUpdateEvent(side->IsPlayer(), int(shown * 3 + 0.01f) - 1);
    }
}

void RingMatch::Decide(ControlsScript& winner) {
    if (std::exchange(isDecided_, true)) return;
    winner_ = &winner, endsIn_ = WordSeconds, isWon_ = &winner == player_;
    player_->Robot().ending.ResetAbilitiesOnFightEnd();
    PanelGamePlayerEvents::OnEnableHudEvent(false, false);
    std::string word = Fight::Current().rules.EndWord();
    PanelGameNotificationEvents::OnLastWordEvent(word);
    FightEffectEvents::OnSetBigScreenTextEvent(word, WordSeconds);
}

void RingMatch::StepEnd() {
    if (!winner_) return;
    for (ControlsScript* robot : {player_.Get(), opponent_.Get()})
        robot->Robot().myMoveSet->clips.Advance(Time::Delta());
    if ((endsIn_ -= Time::Delta()) <= 0) Celebrate(*std::exchange(winner_, nullptr));
}

void RingMatch::Celebrate(ControlsScript& winner) {
    if (kind_->hasLadder) exchange_->StandInRing();
    AnimationController &first = winner.Robot(), &loser = winner.Other().Robot();
    ZELTHealthManager& health = *first.m_HealthManager;
    health.SetCurrentHealth(std::max(health.CurrentHealth(), health.FullHealth() * LeastWinnerHealth));
    GameStateMachine::SetState(ZELTGameState::Win_Animation);
    GiveBack(loser);
    GiveBack(first);
    loser.ending.setWinOrTitelVictoryFromCHeckZeroHealth();
}

void RingMatch::ResetLadder() {
    ladder_ = 0;
    PanelGamePlayerEvents::OnLadderResetEvent(true);
}

void RingMatch::Ask(eButton button) {
    if (player_->IsFree()) player_->Press(eButton::MAX);
    lesson_.Ask(button);
}

// If the lesson asks for a card, any card counts that works now.
bool RingMatch::IsAsked(eButton button) const {
    if (!IsCard(lesson_.Asked()) || !IsCard(button)) return button == lesson_.Asked() && button != eButton::MAX;
    const Card* card = player_->CardOf(button);
    bool isHeld = player_->Role() == eRingRole::Held;
    return card && (isHeld ? exchange_->CanAnswer(*player_, *card) : player_->CanPay(*card));
}

bool RingMatch::Takes(ControlsScript& robot, eButton button) {
    if (lesson_.IsAsking() && &robot == player_) {
        if (IsAsked(button)) lesson_.StopAsking();
        else if (lesson_.IsSurprise()) lesson_.PutOff();
        else return true;
    }
    return leaving_ || exchange_->Takes(robot, button) || IsTimeUp() || IsLadderUp() || Exhausted();
}
void RingMatch::Hold(ControlsScript& holder, const Card& card) { exchange_->Begin(holder, card); }

int RingMatch::Mate(const ControlsScript& robot) const {
    eRobotType side = robot.IsPlayer() ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT;
    const ZELTTagTeam& team = *Fight::Current().teams.Team(side);
    int best = -1;
    for (int i = 0; i < team.GetSize(); ++i)
        if (i != team.GetPlayerIndex() && team.HealthLeft(i) > (best < 0 ? 0.01f : team.HealthLeft(best))) best = i;
    return best;
}

// Index of the team mate whom the player has called, or else of the healthiest one. The call is then forgotten.
int RingMatch::TakeCall(const ControlsScript& robot) {
    const int called = robot.IsPlayer() ? std::exchange(calledMate_, -1) : -1;
    const ZELTTagManager& teams = Fight::Current().teams;
    const bool mayCome =
        called >= 0 && called != teams.GetActivePlayerIndex() && teams.IsRobotAlive(eRobotType::USER_ROBOT, called);
    return mayCome ? called : Mate(robot);
}

AnimationController* RingMatch::Partner(const ControlsScript& robot) {
    eRobotType side = robot.IsPlayer() ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT;
    return Fight::Current().teams.Team(side)->GetPlayerAtIndex(TakeCall(robot));
}

void RingMatch::ChangeRobot(ControlsScript& robot) { ChangeRobot(robot, TakeCall(robot)); }

void RingMatch::ChangeRobot(ControlsScript& robot, int mate) {
    const Card* card = CardCollection::Get().GetCardBy(eMyButton::Tag_Out);
    ZELTTagManager& teams = Fight::Current().teams;
    eRobotType side = robot.IsPlayer() ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT;
    bool isFree = !leaving_ && !exchange_->IsOn() && robot.IsFree() &&
                  robot.Other().Role() != eRingRole::Gripping;  // a change of robots is no way out of a grab
    if (!isFree || !card || mate < 0 || !teams.IsRobotAlive(side, mate)) return;
    if (!robot.CanPay(*card)) return robot.IsPlayer() ? robot.Say("k_INGAME_NO_ENERGY") : void();
    robot.Energy().ConsumeEnergy(card->m_cost);
    opponentsChanges_ += !robot.IsPlayer();
    BringIn(robot, mate, CharacterState::GetOut);
}

void RingMatch::Beat(ControlsScript& loser) {
    int mate = Mate(loser);
    if (mate < 0) return Decide(loser.Other());
    loser.Robot().m_HealthManager->SetCurrentHealth(0);
    if (kind_->clock) clock_ = RingNumbers().*kind_->clock;
    fought_ = 0;
    BringIn(loser, mate, CharacterState::GetOutBack);
}

void RingMatch::BringIn(ControlsScript& leaving, int mate, CharacterState exit) {
    bool isPlayer = leaving.IsPlayer();
    eRobotType side = isPlayer ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT;
    ZELTTagManager& teams = Fight::Current().teams;
    leaving_ = &leaving;
    leaving.StopAllRoutines();
    leaving.Other().StopAllRoutines();
    leaving.Other().Rest();
    leaving.Other().Press(eButton::MAX);  // forgets a press that was meant for the robot that leaves
    leaving.Robot().SetEnabled(true);
    teams.SwapRobot(side, mate, exit);
    ShowEnergy();
    const ZELTTagTeam& team = *teams.Team(side);
    PanelGamePlayerEvents::OnTagCharacterEvent3v3(isPlayer, team.GetPlayerIndex(), team.GetPreviousPlayerIndex());
    StartRoutine("Change", Change(&leaving, team.GetActivePlayer()));
}

Routine RingMatch::Change(ControlsScript* leaving, AnimationController* incoming) {
    co_await Until([incoming] { return incoming->GetState() != CharacterState::GetIn; });
    bool isPlayer = leaving->IsPlayer();
    float energy = leaving->Energy().Value();
    (isPlayer ? player_ : opponent_) = Lead(*incoming);
    player_->SetOpponent(*opponent_), opponent_->SetOpponent(*player_);
    incoming->Get<ControlsScript>()->Energy().SetEnergy(energy);
    if (isPlayer && leaving->HoldsGuard()) player_->Guard(false);  // the player's key is still down
    leaving_ = nullptr;
    addAI_(*incoming);
}

#include "fight/ring/ai/BrakkaRandomAI.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "robots/CharacterDetails.h"

using Arc = eAIDifficultyArc;
using Info = OpponentBalanceInfo;

void BrakkaRandomAI::Created() {
    chance_.Seed(unsigned(Random::Game.Range(0, 1 << 30)));
    ControlsScript::OnBlow.Add(this, &BrakkaRandomAI::OnBlow);
}

namespace {
// Frames until the AI sees something: at difficulty 100, just below it, and at 0.
constexpr float SeesBest = 12, SeesWell = 16.5f, SeesBadly = 18.5f;
constexpr float SeesNothing = 0.5f;  // a player with more haste wouldn't notice that the AI staggers
// Seconds behind the guard without an attack, after which the player fully counts as lurking.
constexpr float LurksAfter = 5;
}  // namespace

float BrakkaRandomAI::Late() const {
    float frames = difficulty_ >= 1 ? SeesBest : std::lerp(SeesBadly, SeesWell, difficulty_);
    return frames * Time::FrameSeconds;
}
float BrakkaRandomAI::Attention() const {
    float usual = std::lerp(RingTuning::Now().attentionEasy, RingTuning::Now().attentionHard, difficulty_);
    return std::max(usual, habits_.Haste());
}

const RingExchange& BrakkaRandomAI::Exchange() const { return RingMatch::Current()->Exchange(); }

void BrakkaRandomAI::EnableDisableAIDecision(bool enable) {
    m_enableAI = enable;
    if (!enable && own_) own_->Release(eButton::BLOCK);
}

void BrakkaRandomAI::Update() {
    const RingMatch* match = RingMatch::Current();
    if (!match || match->IsDecided() || Time::Delta() <= 0) return;
    if (!own_) own_ = Get<ControlsScript>();
    if (own_ != &match->Opponent()) return;  // a team mate fights
    if (!m_enableAI || m_balanceInfo.m_DEBUG_disableAllDecisions) return;
    bool hasChanged = faced_ && faced_ != &own_->Other();
    faced_ = &own_->Other();
    own_->ShowBlowsFor(Late() + Acts);
    if (hasChanged) MeetAnother();
    if (rests_ > 0) return void(rests_ -= Time::Delta());
    eyes_.Watch(own_->Other(), Late());
    if (match->Lesson().IsOn()) return void(next_ = foreseen_ = eMoveType::MAX);
    if (Staggers()) return void(next_ = foreseen_ = eMoveType::MAX);
    if (IsCaught()) return void(next_ = foreseen_ = eMoveType::MAX);
    StepBlock();
    WatchHold();
    if (std::exchange(wasInHold_, match->Exchange().IsOn()) && !wasInHold_) {
        m_decisionTime = Mix(&Info::m_idleAfterSpecialEasy, &Info::m_idleAfterSpecialHard);
        CheckDifficultyArc();
        if (arc_ != eAIDifficultyArc{}) Log::Debug("AI", "{} % by {}", Difficulty(), NameOf(arc_));
    }
    if (wasInHold_) {
        if (eRingRole before = std::exchange(seenRole_, eyes_.Seen().role); before != seenRole_)
            WatchFeints(before, eyes_.Seen());
        return;
    }
    if (own_->Role() < eRingRole::Down) awake_ += Time::Delta();
    if (eyes_.Seen().role == eRingRole::Guarding) lurks_ = std::min(lurks_ + Time::Delta() / LurksAfter, 1.0f);
    WatchMoves();
    StepFeint();
    bool awaits = Awaits();
    if (own_->Role() >= eRingRole::Down) next_ = eMoveType::MAX;  // a fall or a hold ends the AI's plans
    if (next_ != eMoveType::MAX) {
        if ((nextIn_ -= Time::Delta()) <= 0) ExecuteDecision(std::exchange(next_, eMoveType::MAX));
        return;
    }
    if (awaits || own_->Role() != eRingRole::Free || m_balanceInfo.m_DEBUG_disableMakeDecisions) return;
    if ((m_decisionTime -= Time::Delta()) <= 0) return TakeDecision();
    lull_ = eyes_.Seen().role == eRingRole::Free ? lull_ + Time::Delta() : 0;
    if (lull_ > RingTuning::Now().lull) lull_ = -RingTuning::Now().lull, own_->Walk();
}

// When the player can end the fight, the AI staggers from time to time, unless the player is too hasty to notice.
bool BrakkaRandomAI::Staggers() {
    if (own_->IsDazed()) return true;
    bool isDue = RingMatch::Current()->CanEnd() && own_->IsFree() && Time::Now() >= staggersAt_;
    if (!isDue || habits_.Haste() > SeesNothing) return false;
    if (own_->Other().IsAttacking()) return true;
    staggersAt_ = Time::Now() + double(RingTuning::Now().staggersEvery);
    own_->Daze(RingTuning::Now().staggers);
    return true;
}

void BrakkaRandomAI::UpdateAI() {
    const auto* fighter = Get<AnimationController>();
    const CharacterDetails& robot = *fighter->CharacterDetailsRef();
    behaviour_ = eAiBalanceInfo(robot.m_aiType), arc_ = Arc(robot.m_aiDifficultyArc), isPerfect_ = false;
    if (usualDifficulty_ < 0) usualDifficulty_ = Fight::Current().setup.ComputeRingDifficulty();
    SufferFrom(*fighter->Opponent()->ContenderRef());
    m_balanceInfo = OpponentBalanceManager::GetBalanceInfo(behaviour_);
    SetDifficulty(InitialBehaviourDiffArcDifficulty());
    Log::Debug("AI", "{} comes with {} % of {}, by {}", robot.GetNameDisplay(), Difficulty(), usualDifficulty_,
               NameOf(arc_));
    m_decisionTime = Mix(&Info::m_idleAfterStartEasy, &Info::m_idleAfterStartHard);
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    const RingMatch* match = RingMatch::Current();
    currTagProb = n.startTagProb + n.startTagProbIncr * float(match ? match->OpponentsChanges() : 0);
}

void BrakkaRandomAI::SufferFrom(const RobotStats& other) {
    easier_ = other.m_AIDifficultyReduceSynergy;
    blocksLess_ = other.m_AIBlockReduceSynergy;
}

void BrakkaRandomAI::MeetAnother() {
    rests_ = RingNumbers().m_AIEnableDelayPlayerTag;
    SufferFrom(*faced_->Robot().ContenderRef());
    SetDifficulty(ofHealth_);
}

void BrakkaRandomAI::SetDifficulty(int percent) {
    ofHealth_ = percent;
    const EPISODE_AI_CONFIG& config = GameVariables::Instance().StoryModeConfig.AIConfig;
    difficulty_ = std::clamp(float(percent + config.AIDifficultyAdjustRating) * (1 - easier_) / 100, 0.0f, 1.0f);
    auto configure = [&](WeightMatrix& matrix, eAICounterMatrix easy, eAICounterMatrix hard, const char* kind) {
        matrix.ConfigureDecisionMatrix(Info::getMatrixName(easy, kind), Info::getMatrixName(hard, kind), difficulty_);
    };
    const Info& info = m_balanceInfo;
    configure(m_weightMatrix, info.m_matrixCounterEasy, info.m_matrixCounterHard, "Counter");
    configure(m_WtMat, info.m_matrixDecisionEasy, info.m_matrixDecisionHard, "Decision");
    if (config.AIDifficultySetBlock)
        m_weightMatrix.SetT2TBlockRate(
            std::lerp(config.AIDifficultySetBlockMin, config.AIDifficultySetBlockMax, difficulty_));
    m_weightMatrix.AdjustT2TBlockRate(1 - blocksLess_);
    if (config.AIDifficultySetParry)
        m_weightMatrix.SetChargeParryRate(
            std::lerp(config.AIDifficultySetParryMin, config.AIDifficultySetParryMax, difficulty_));
}

static int RangeOf(Arc arc) {
    const EPISODE_AI_CONFIG& config = GameVariables::Instance().StoryModeConfig.AIConfig;
    switch (arc) {
        case Arc::Behaviour_LowRange:
            return config.AIBehaviourDifficultyArcLowRange;
        case Arc::Behaviour_MidRange:
            return config.AIBehaviourDifficultyArcMidRange;
        case Arc::Behaviour_HighRange:
            return config.AIBehaviourDifficultyArcHighRange;
        default:
            return 0;
    }
}

// If the difficulty changes within a certain range, a defensive AI starts above its usual one, and an aggressive one
// below.
int BrakkaRandomAI::InitialBehaviourDiffArcDifficulty() const {
    int half = RangeOf(arc_) / 2;
    if (behaviour_ == eAiBalanceInfo::B3_Defensive) return usualDifficulty_ + half;
    return usualDifficulty_ - (behaviour_ == eAiBalanceInfo::B2_Aggro ? half : 0);
}

void BrakkaRandomAI::CheckDifficultyArc() {
    float health = own_->Health(), least = RingNumbers().PIN_HEALTH_PERCENT_MAX;
    float lost = std::min((1 - health) / (1 - least), 1.0f);
    auto first = float(InitialBehaviourDiffArcDifficulty()), range = float(RangeOf(arc_));
    if (arc_ == Arc::BecomePerfect) return BecomePerfect(health);
    if (arc_ == Arc::Linear_AI_Health) return SetDifficulty(int(std::lerp(first, 100.0f, lost)));
    if (arc_ == Arc::Linear_Opp_Health) return SetDifficulty(int(std::lerp(first, 0.0f, lost)));
    if (range == 0) return;
    if (behaviour_ == eAiBalanceInfo::B3_Defensive) SetDifficulty(int(first - range * lost));
    if (behaviour_ == eAiBalanceInfo::B2_Aggro) SetDifficulty(int(first + range * lost));
    if (behaviour_ == eAiBalanceInfo::B1_Normal) SetDifficulty(int(first + std::sin(health * 100 * 100) * range / 2));
}

// Unless its health is high or low, the AI plays perfectly every other time that the difficulty is updated.
void BrakkaRandomAI::BecomePerfect(float health) {
    isPerfect_ = health > m_balanceInfo.damage.medium && health <= 0.75f && !isPerfect_;
    m_balanceInfo = OpponentBalanceManager::GetBalanceInfo(isPerfect_ ? eAiBalanceInfo::B8_Perfect : behaviour_);
    SetDifficulty(usualDifficulty_);
}

#include "fight/ai/NewAIController.h"

#include <cmath>

#include "config/GameVariableAPI.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAISettings.h"
#include "fight/ai/Smartness.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/FightSetup.h"
#include "fight/moves/FightTables.h"
#include "robots/CharacterDetails.h"
#include "ui/events/TutorialEvents.h"

namespace {
constexpr float LikedMore = 4;
// Seconds after the start of a round, and after a stun, in which the AI doesn't attack.
constexpr double FirstBlowAfter = 0.9, StrikesAgainAfter = 0.5;
}  // namespace

bool NewAIController::bPracticeModeFight = false;

NewAIController::NewAIController() = default;
NewAIController::~NewAIController() = default;

void NewAIController::Enabled() {
    strikesFrom = Time::Now() + StrikesAgainAfter;
    AnimationController::OnStateChangeEvent.Add(this, &NewAIController::OnCharacterStateChange);
}
void NewAIController::Disabled() {
    specials.Forget();  // an AI that is switched off can't make the special move that it has announced
    AnimationController::OnStateChangeEvent.Remove(this, &NewAIController::OnCharacterStateChange);
}

void NewAIController::LetPlayerBegin() { strikesFrom = Time::Now() + FirstBlowAfter; }

Ref<AnimationController> NewAIController::Opponent() const {
    return myAnimController ? myAnimController->Opponent() : nullptr;
}

void NewAIController::SetDiffculty(int index) {
    settingsIndex = index;
    bPracticeModeFight = index == 1;
    settings = settingsArray.at(std::size_t(index)).Get();
}

void NewAIController::SetBehaviour(const FightSetup& fight) {
    myAnimController = Get<AnimationController>();
    const AIBalanceManager& balance = *FightTables::Current().m_AIBalancemanager;
    behaviour = balance.Behaviour(eAiBalanceInfo(myAnimController->m_CharacterDetailsRef->m_aiType));
    AggressionPercentage += float(behaviour.Aggression);
    SetDifficultyOfFight(fight);
    ReadTables();
    WeighTables();
    SeedDraws(fight.aiSeed + isPlayer);
    m_balanceInfo = balance.GetAIBalanceInfo(0);
    bool isSet = fight.smartness != Smartness::Behavior::NONE;
    smartness = std::make_unique<Smartness>(isSet ? fight.smartness : Smartness::Behavior::SWITCH_0_4);
    smartness->SetBounds(m_balanceInfo, CurrentDifficulty / 100);
    smartness->OnSmartnessChangeEvent.Add(this, &NewAIController::SmartnessChanged);
    SetTimings(CurrentDifficulty / 100);
    exploit.SetSpamThreshold(fight.playerLevel);
}

void NewAIController::SetDifficultyOfFight(const FightSetup& fight) {
    bool isOther = isPlayer && fight.playerAIDifficulty >= 0;
    CurrentDifficulty = float(isOther ? fight.playerAIDifficulty : fight.ComputeAIDifficulty(0));
    CurrentDifficulty = std::min(CurrentDifficulty * behaviour.Difficulty, 100.0f);
}

void NewAIController::ReadTables() {
    for (auto& entry : settingsArray) {
        if (!entry || entry->aiDataFile.empty()) continue;
        auto tables = entry->ReadAIDatafromFile();
        auto specials =
            settings->ReadSPMoveProbabilites(GameVariableAPI::GetLocalFileData("aiconfig/AISpMoveProbabilities.txt"));
        if (!tables) Log::Error("AI", "{}", tables.Error());
        if (!specials) Log::Error("AI", "{}", specials.Error());
    }
}

void NewAIController::WeighTables() {
    const AIBehaviour& b = behaviour;
    const float factors[] = {b.Light, b.Heavy,   b.Heavy, b.Counter, b.Special, b.Guard,
                             b.Dash,  b.Retreat, b.Walk,  b.Retreat, b.Wait,    b.Dodge};
    auto isLiked = [&](MajorChoice move) {
        return std::ranges::any_of(b.Blows, [=](CharacterState blow) { return AttackPosition(blow) == int(move); });
    };
    for (auto* table : {&settings->AggressiveDecisions, &settings->DefensiveDecisions})
        // Numbers in the data file that stand for no choice keep their weight.
        for (Decision& row : *table)
            row.Weigh([&](MajorChoice choice) { return choice < MajorChoice::MAX ? factors[int(choice)] : 1; });
    for (auto* table : {&settings->AttackChoicesLP_HP_HPFar, &settings->LPComboAttackChoices,
                        &settings->HPComboAttackChoices, &settings->AttackChoicesCounterMove})
        for (Decision& row : *table) row.Weigh([&](MajorChoice move) { return isLiked(move) ? LikedMore : 1; });
}

// The caller gives two AIs that fight each other different seeds, so that they don't make the same random choices.
void NewAIController::SeedDraws(unsigned seed) {
    aggRandomness = DecisionRandom(seed);
    for (auto& entry : settingsArray)
        if (entry) entry->Seed(seed);
}

void NewAIController::SetTimings(float difficulty) {
    float d = std::clamp(difficulty, 0.0f, 1.0f);
    const AIBalanceInfo& row = m_balanceInfo;
    settings->AIUpdateStepSecs = std::lerp(row.AIUpdateIntervelEasy, row.AIUpdateIntervelHard, d);
    switch (TutorialEvents::Tutorial()) {
        case eTutorial::GAMEPLAY_1:
            idleDuration = 0.2f;
            break;
        case eTutorial::GAMEPLAY_2:
        case eTutorial::GAMEPLAY_3:
            idleDuration = 3.5f;
            break;
        default:
            idleDuration = settings->AIUpdateStepSecs;
    }
    watchAtStart = std::lerp(row.StartEasy, row.StartHard, d);
    watchAfterSpecial = std::lerp(row.AfterSpecialEasy, row.AfterSpecialHard, d);
    sight.delay = std::lerp(row.SightEasy, row.SightHard, d);
    riposte.leavesGuard = std::lerp(row.LeaveEasy, row.LeaveHard, d);
    reactionDelay = std::lerp(row.ReactionDelayEasy, row.ReactionDelayHard, d);
    myAnimController->blows.delayAfterSuccessiveHits =
        std::lerp(row.DelayAfterSuccessiveHitsEasy, row.DelayAfterSuccessiveHitsHard, d);
    myAnimController->blows.maxHitSuccess = smartness->MaxSuccessiveHits();
    BlockHoldTime = behaviour.Hold * std::lerp(row.BlockHoldTimeEasy, row.BlockHoldTimeHard, d);
}

void NewAIController::AssignOpponent(AnimationController* controller) {
    // The AI pauses after several hits, but a robot without an AI never has to.
    if (!controller->m_objAIComponent) controller->blows.delayAfterSuccessiveHits = 0;
    AdjustAIForSynergies();
}

// The opponent's team may have a synergy that makes the AI fight worse.
void NewAIController::AdjustAIForSynergies() {
    // A synergy takes at most this share. If it took everything, nothing could be restored for the next robot.
    constexpr float Most = 0.9f;
    const Contender& character = *Opponent()->m_ContenderRef;
    UpdateMatrixForSynergies(std::min(character.m_AIBlockReduceSynergy, Most));
    float lost = std::min(character.m_AIDifficultyReduceSynergy, Most);
    if (lost == m_aiDifficultySynergyPercent) return;
    float& usual = IsRoutineRunning("AttemptExploitBlock") ? exploit.usualDifficulty : CurrentDifficulty;
    usual *= (1 - lost) / (1 - m_aiDifficultySynergyPercent);
    m_aiDifficultySynergyPercent = lost;
    smartness->SetBounds(m_balanceInfo, usual / 100);
    SetTimings(usual / 100);
}

void NewAIController::UpdateMatrixForSynergies(float share) {
    if (share == m_aiBlockSynergyPercent || !settings) return;
    // The share of its remaining blocks that the AI loses now; below 0 if it gets some back.
    float moved = (share - m_aiBlockSynergyPercent) / (1 - m_aiBlockSynergyPercent);
    m_aiBlockSynergyPercent = share;
    for (auto* table :
         {&settings->AggressiveDecisions, &settings->DefensiveDecisions, &settings->CorneredCounterDecisions})
        UpdateDecisionsForSynergy(*table, moved);
}

// Takes a share of each row's chance to block and spreads it over other choices of the row.
void NewAIController::UpdateDecisionsForSynergy(std::vector<Decision>& decisions, float share) {
    for (Decision& row : decisions) {
        Choice* block = row.GetChoice(MajorChoice::BLOCK);
        if (!block) continue;
        float moved = block->Probability() * share;
        auto receivers = row.GetChoicesWithProbability();
        std::erase(receivers, block);
        if (receivers.empty())
            for (Choice& choice : row.ChoicesList())
                if (&choice != block) receivers.push_back(&choice);
        block->ChangeProbabilty(-moved);
        for (Choice* receiver : receivers) receiver->ChangeProbabilty(moved / float(receivers.size()));
    }
}

void NewAIController::UpdateAIDataOnCheat() {
    float d = std::clamp(CurrentDifficulty / 100, 0.0f, 1.0f);
    smartness->SetBounds(m_balanceInfo, d);
    settings->AIUpdateStepSecs = std::lerp(m_balanceInfo.AIUpdateIntervelEasy, m_balanceInfo.AIUpdateIntervelHard, d);
    BlockHoldTime = behaviour.Hold * std::lerp(m_balanceInfo.BlockHoldTimeEasy, m_balanceInfo.BlockHoldTimeHard, d);
}

void NewAIController::SmartnessChanged(int, int) {
    if (myAnimController) myAnimController->blows.maxHitSuccess = smartness->MaxSuccessiveHits();
}

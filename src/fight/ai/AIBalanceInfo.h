#pragma once
#include <algorithm>
#include <vector>

#include "core/MatchTypes.h"
#include "engine/base/Fields.h"

enum class CharacterState : int;

// The AI's numbers at difficulty 0 (...Easy) and at 100 (...Hard). Between them, chances follow the square of the
// difficulty (`NewAIController::Chance`), and `Guard...`, `Leave...` and all other values change evenly. Times are in
// seconds. Chances are in percent: below 0 means never, above 100 always.
struct AIBalanceInfo {
    // Smartness points (see `Smartness`) for landing a light attack.
    float OnAttackLPHitPointsEasy = 0, OnAttackLPHitPointsHard = 0;
    float OnAttackHPHitPointsEasy = 0, OnAttackHPHitPointsHard = 0;
    float OnAttackSPHitPointsEasy = 0, OnAttackSPHitPointsHard = 0;
    // Smartness points lost when a light attack hits the AI.
    float OnDamageByLPHitPointsEasy = 0, OnDamageByLPHitPointsHard = 0;
    float OnDamageByHPHitPointsEasy = 0, OnDamageByHPHitPointsHard = 0;
    float OnDamageBySPHitPointsEasy = 0, OnDamageBySPHitPointsHard = 0;
    // Smartness points at which the level of smartness rises.
    float OnAttackHitPointBoundEasy = 0, OnAttackHitPointBoundHard = 0;
    float OnDamageHitPointBoundEasy = 0, OnDamageHitPointBoundHard = 0;  // points at which the level of smartness falls
    float AIUpdateIntervelEasy = 0, AIUpdateIntervelHard = 0;            // usual time between two decisions
    float BlockHoldTimeEasy = 0, BlockHoldTimeHard = 0;
    float ReactionDelayEasy = 0, ReactionDelayHard = 0;
    float DelayAfterSuccessiveHitsEasy = 0, DelayAfterSuccessiveHitsHard = 0;
    float GuardEasy = 0, GuardHard = 0;  // chance to guard after being hit, and after landing a light attack
    // Chance to be prepared for an attack, before `AISight::moveRepitationFactor` multiplies it.
    float AttentionEasy = 0, AttentionHard = 0;
    float RunEasy = 0, RunHard = 0;      // chance to continue a light hit with another attack
    float StartEasy = 0, StartHard = 0;  // time for which the AI stays defensive at the start of a fight
    // Time for which the AI stays defensive after its own special move.
    float AfterSpecialEasy = 0, AfterSpecialHard = 0;
    float AnswerEasy = 100, AnswerHard = 100;  // chance to start an answer to repeated attacks (`AIExploitControl`)
    // An attack is seen after this time at the latest, and after SightHard at the earliest.
    float SightEasy = 0.35f, SightHard = 0.25f;
    // Chance of a counterattack while the opponent can't guard after its own attack.
    float RiposteEasy = 0, RiposteHard = 0;
    float LeaveEasy = 0, LeaveHard = 0;  // chance that the opponent may still guard the AI's counterattack
    float BreakEasy = 0, BreakHard = 0;  // chance to break the guard of an opponent that often guards
    float VaryEasy = 0, VaryHard = 0;    // chance to vary the guard breaker if the opponent only waits
    float SpareEasy = 0, SpareHard = 0;  // chance not to attack an opponent whose guard is up
    float HasteEasy = 0, HasteHard = 0;  // chance to guard and wait if the opponent attacks without pauses
    // By smartness level: with more queued choices than this, the AI draws no new one.
    std::vector<int> DecisionsToRemember;
    std::vector<int> MaxSuccessiveHits;  // by smartness level: hits in a row before the AI pauses

    FIELDS(OnAttackLPHitPointsEasy, OnAttackLPHitPointsHard, OnAttackHPHitPointsEasy, OnAttackHPHitPointsHard,
           OnAttackSPHitPointsEasy, OnAttackSPHitPointsHard, OnDamageByLPHitPointsEasy, OnDamageByLPHitPointsHard,
           OnDamageByHPHitPointsEasy, OnDamageByHPHitPointsHard, OnDamageBySPHitPointsEasy, OnDamageBySPHitPointsHard,
           OnAttackHitPointBoundEasy, OnAttackHitPointBoundHard, OnDamageHitPointBoundEasy, OnDamageHitPointBoundHard,
           AIUpdateIntervelEasy, AIUpdateIntervelHard, BlockHoldTimeEasy, BlockHoldTimeHard, ReactionDelayEasy,
           ReactionDelayHard, DelayAfterSuccessiveHitsEasy, DelayAfterSuccessiveHitsHard, GuardEasy, GuardHard,
           AttentionEasy, AttentionHard, RunEasy, RunHard, StartEasy, StartHard, AfterSpecialEasy, AfterSpecialHard,
           AnswerEasy, AnswerHard, SightEasy, SightHard, RiposteEasy, RiposteHard, LeaveEasy, LeaveHard, BreakEasy,
           BreakHard, VaryEasy, VaryHard, SpareEasy, SpareHard, HasteEasy, HasteHard, DecisionsToRemember,
           MaxSuccessiveHits)
};

// How one kind of AI opponent fights. The factors from Light to Wait apply to how often it makes that choice: 2 is
// about twice as often.
struct AIBehaviour {
    eAiBalanceInfo m_key = eAiBalanceInfo::B1_Normal;
    float Light = 1, Heavy = 1, Counter = 1, Special = 1, Guard = 1, Dodge = 1, Walk = 1, Dash = 1, Retreat = 1,
          Wait = 1;
    float Runs = 1;
    float Watch = 1;  // factor for the times in which the AI stays defensive
    float Hold = 1;
    int Aggression = 0;    // percent, added to the robot's own aggression
    float Difficulty = 1;  // factor on the fight's difficulty
    std::vector<CharacterState> Blows;
    FIELDS(m_key, Light, Heavy, Counter, Special, Guard, Dodge, Walk, Dash, Retreat, Wait, Runs, Watch, Hold,
           Aggression, Difficulty, Blows)
};

// The AI only uses the first entry of `m_AIBalInfoList`.
class AIBalanceManager {
public:
    void Init() { m_AIBalInfoList.clear(); }
    AIBalanceInfo GetAIBalanceInfo(int index) const { return m_AIBalInfoList.at(std::size_t(index)); }
    AIBehaviour Behaviour(eAiBalanceInfo key) const {  // all factors are 1 if `m_Behaviours` lacks `key`
        auto found = std::ranges::find(m_Behaviours, key, &AIBehaviour::m_key);
        return found == m_Behaviours.end() ? AIBehaviour() : *found;
    }

    std::vector<AIBalanceInfo> m_AIBalInfoList;
    std::vector<AIBehaviour> m_Behaviours;
    FIELDS(m_AIBalInfoList, m_Behaviours)
};

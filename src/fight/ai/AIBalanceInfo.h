#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/Fields.h"
#include "types/MatchTypes.h"

enum class CharacterState : int;

// How strong the AI is at difficulty 0 (...Easy) and at 100 (...Hard): points of its smartness, and seconds.
struct AIBalanceInfo {
    float OnAttackLPHitPointsEasy = 0, OnAttackLPHitPointsHard = 0;  // gained when it lands a light attack
    float OnAttackHPHitPointsEasy = 0, OnAttackHPHitPointsHard = 0;
    float OnAttackSPHitPointsEasy = 0, OnAttackSPHitPointsHard = 0;
    float OnDamageByLPHitPointsEasy = 0, OnDamageByLPHitPointsHard = 0;  // lost when it takes one
    float OnDamageByHPHitPointsEasy = 0, OnDamageByHPHitPointsHard = 0;
    float OnDamageBySPHitPointsEasy = 0, OnDamageBySPHitPointsHard = 0;
    float OnAttackHitPointBoundEasy = 0, OnAttackHitPointBoundHard = 0;  // the score at which the level rises
    float OnDamageHitPointBoundEasy = 0, OnDamageHitPointBoundHard = 0;  // and falls
    float AIUpdateIntervelEasy = 0, AIUpdateIntervelHard = 0;            // between decisions
    float BlockHoldTimeEasy = 0, BlockHoldTimeHard = 0;                  // a stance lasts until the next decision
    float ReactionDelayEasy = 0, ReactionDelayHard = 0;
    float DelayAfterSuccessiveHitsEasy = 0, DelayAfterSuccessiveHitsHard = 0;
    float GuardEasy = 0, GuardHard = 0;                // percent: after a hit, taken or landed, it expects a blow
    float AttentionEasy = 0, AttentionHard = 0;        // percent, to a blow that it has seen again and again
    float RunEasy = 0, RunHard = 0;                    // percent: another blow follows a light one that has landed
    float StartEasy = 0, StartHard = 0;                // seconds for which it watches when the fight begins
    float AfterSpecialEasy = 0, AfterSpecialHard = 0;  // and after a special move of its own
    float AnswerEasy = 100, AnswerHard = 100;    // percent, at each repeated hit: it stops that, as well as it can
    float SightEasy = 0.35f, SightHard = 0.25f;  // seconds until it knows that a blow has begun
    float RiposteEasy = 0, RiposteHard = 0;      // percent: it strikes back at once after a blow that it has guarded
    float LeaveEasy = 0, LeaveHard = 0;          // percent: who stands open may still guard its blow
    float BreakEasy = 0, BreakHard = 0;          // percent: it goes through the guard of who hides behind it
    float VaryEasy = 0, VaryHard = 0;            // percent: what no guard stops comes otherwise for who only waits
    float SpareEasy = 0, SpareHard = 0;          // percent: it strikes no plain blow at a guard that it sees
    float BeatEasy = 0, BeatHard = 0;            // percent: it waits for the next blow of a row that it knows
    float MeetEasy = 0, MeetHard = 0;            // percent: it guards such a blow as soon as it sees it
    float HasteEasy = 0, HasteHard = 0;          // percent: it waits for the next blow of who strikes all the time
    std::vector<int> DecisionsToRemember;        // by smartness level: how many choices may wait
    std::vector<int> MaxSuccessiveHits;          // by smartness level: hits in a run before it pauses

    FIELDS(OnAttackLPHitPointsEasy, OnAttackLPHitPointsHard, OnAttackHPHitPointsEasy, OnAttackHPHitPointsHard,
           OnAttackSPHitPointsEasy, OnAttackSPHitPointsHard, OnDamageByLPHitPointsEasy, OnDamageByLPHitPointsHard,
           OnDamageByHPHitPointsEasy, OnDamageByHPHitPointsHard, OnDamageBySPHitPointsEasy, OnDamageBySPHitPointsHard,
           OnAttackHitPointBoundEasy, OnAttackHitPointBoundHard, OnDamageHitPointBoundEasy, OnDamageHitPointBoundHard,
           AIUpdateIntervelEasy, AIUpdateIntervelHard, BlockHoldTimeEasy, BlockHoldTimeHard, ReactionDelayEasy,
           ReactionDelayHard, DelayAfterSuccessiveHitsEasy, DelayAfterSuccessiveHitsHard, GuardEasy, GuardHard,
           AttentionEasy, AttentionHard, RunEasy, RunHard, StartEasy, StartHard, AfterSpecialEasy, AfterSpecialHard,
           AnswerEasy, AnswerHard, SightEasy, SightHard, RiposteEasy, RiposteHard, LeaveEasy, LeaveHard, BreakEasy,
           BreakHard, VaryEasy, VaryHard, SpareEasy, SpareHard, BeatEasy, BeatHard, MeetEasy, MeetHard, HasteEasy,
           HasteHard, DecisionsToRemember, MaxSuccessiveHits)
};

// How one kind of opponent fights: by how much more often than others it chooses something.
struct AIBehaviour {
    eAiBalanceInfo m_key = eAiBalanceInfo::B1_Normal;
    float Light = 1, Heavy = 1, Counter = 1, Special = 1, Guard = 1, Dodge = 1, Walk = 1, Dash = 1, Retreat = 1,
          Wait = 1;
    float Runs = 1;                     // how much more often its blows follow each other
    float Watch = 1;                    // for how much longer it watches between them
    float Hold = 1;                     // and keeps its guard up
    int Aggression = 0;                 // added to the robot's own, in percent
    float Difficulty = 1;               // times the fight's, so that all are equally strong
    std::vector<CharacterState> Blows;  // that it likes best
    FIELDS(m_key, Light, Heavy, Counter, Special, Guard, Dodge, Walk, Dash, Retreat, Wait, Runs, Watch, Hold,
           Aggression, Difficulty, Blows)
};

// The balance rows, an asset of the content; the robot AI uses the first. The behaviours change what it chooses.
class AIBalanceManager {
public:
    void Init() { m_AIBalInfoList.clear(); }
    AIBalanceInfo GetAIBalanceInfo(int index) const { return m_AIBalInfoList.at(std::size_t(index)); }
    AIBehaviour Behaviour(eAiBalanceInfo key) const {  // one without a row is the normal one
        auto found = std::ranges::find(m_Behaviours, key, &AIBehaviour::m_key);
        return found == m_Behaviours.end() ? AIBehaviour() : *found;
    }

    std::vector<AIBalanceInfo> m_AIBalInfoList;
    std::vector<AIBehaviour> m_Behaviours;
    FIELDS(m_AIBalInfoList, m_Behaviours)
};

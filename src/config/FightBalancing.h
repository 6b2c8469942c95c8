#pragma once
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

// The rules of a fight, most of them for ring fights: stuns, mini-games, energy, tagging, timers and parries. Times are
// in seconds and stuns in frames, but `FIGHT_TIMER_LADDER` is damage.
struct GAMEPLAY_VARIABLES {
    // Frames for which a robot can't act after an attack that the opponent has guarded, or at the end of a combo. After
    // several guarded attacks in a row, the time is longer.
    int COMBOEND_STUNFRAMES = 8, BLOCKED_STUNFRAMES = 15, BLOCKED_STUNFRAMES_AI = 30, INITBLOCK_STUNFRAMES = 20,
        INITBLOCK_STUNFRAMES_AI = 40;
    float gotBlockedExploitFixAdd = 0.75f;
    int gotBlockedExploitCounterMax = 3;

    float PIN_HEALTH_WIN = 0.01f, PIN_HEALTH_QTE = 0.3f;
    float PIN_HEALTH_PERCENT_MIN = 0, PIN_HEALTH_PERCENT_MAX = 0.5f, PIN_METER_SPEED_MIN = 1,
          PIN_METER_SPEED_MAX = 1.6f, PIN_ZONE_SIZE_MIN = 0.008f, PIN_ZONE_SIZE_MAX = 0.1f,
          PIN_COUNT_SPEED_DECREASE = 0.06f, PIN_COUNT_ZONE_INCREASE = 0.015f, POST_PIN_DELAY = 0.35f,
          PIN_COUNT_SPEED_DECREASE_VAR = 0.75f, PIN_COUNT_ZONE_INCREASE_VAR = 0.75f, PIN_LAST_CHANCE_MIN = 0.75f,
          PIN_LAST_CHANCE_MAX = 0.95f, PIN_EARLY_MULTI_MIN = 0.1f, PIN_EARLY_MULTI_MAX = 0.4f,
          PIN_PLAYER_EARLY_MIN = 0.1f, PIN_PLAYER_EARLY_MAX = 0.9f, PIN_PLAYER_EARLY_LVL = 10;

    int MATCH_COUNT = 3;
    float MATCH_TIME_INIT = 8, MATCH_TIME_INIT_PP = 6, MATCH_TIME_ERROR = 0.75f, MATCH_TIME_ADD = 1,
          MATCH_TIME_SUBTRACT = 0.35f, MATCH_TIME_ANIM = 0.5f;
    int CIRCLE_COUNT = 8, CIRCLE_COUNT_OPP = 3, CIRCLE_COUNT_OPP_MAX = 5;
    float CIRCLE_TIME_MAX = 1.35f, CIRCLE_TIME_MIN = 0.35f, CIRCLE_TIME_INC = 0.1f, CIRCLE_TIME_DELAY_MIN = 0.25f,
          CIRCLE_TIME_DELAY_MAX = 0.675f, CIRCLE_TIME_DELAY_INC = 0.075f, CIRCLE_TARGET_MIN = 0.725f,
          CIRCLE_TARGET_MAX = 0.725f, CIRCLE_TARGET_THRESHOLD = 0.025f;

    int CIRCLE_COUNT_LADDER = 4;
    float CIRCLE_TIME_MAX_LADDER = 1.35f, CIRCLE_TIME_MIN_LADDER = 0.35f, CIRCLE_TIME_INC_LADDER = 0.1f,
          CIRCLE_TIME_DELAY_MIN_LADDER = 0.25f, CIRCLE_TIME_DELAY_MAX_LADDER = 0.675f,
          CIRCLE_TIME_DELAY_INC_LADDER = 0.075f, CIRCLE_TARGET_MIN_LADDER = 0.725f, CIRCLE_TARGET_MAX_LADDER = 0.725f;
    int MATCH_COUNT_LADDER_MIN = 6, MATCH_COUNT_LADDER_MAX = 4, MATCH_TURNS_LADDER = 5;
    float MATCH_TIME_LADDER_MIN = 2, MATCH_TIME_LADDER_MAX = 2.5f;
    int REVERSE_COUNT_LADDER = 2;
    float MATCH_TIME_LADDER_VARIANCE = 0.1f;

    int QTE_DAMAGE_BAR_DAMAGE_PERCENT_PRIMARY = 20, QTE_DAMAGE_BAR_DAMAGE_PERCENT_SECONDARY = 12;
    float QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_BASE = 10, QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_MAX = 16,
          QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_MIN = 4, QTE_DAMAGE_BAR_ZONE_SEC_SIZE_FACTOR = 1.25f,
          QTE_DAMAGE_BAR_RATING_DIFF_MAX = 1000;

    float m_MaxEnergy = 10, m_MaxEnergySuper = 12, m_MaxEnergySubmission = 15, m_fillRatePlayer = 0.05f,
          m_fillRateOpponent = 0.03f, energyOnMissMin = 0, energyOnMissMax = 0, energyLossOnBlockMin = 0,
          energyLossOnBlockMax = 0, energyGainOnBlockMin = 0.5f, energyGainOnBlockMax = 0.75f, energyOnHitMin = 0.75f,
          energyOnHitMax = 1, energyGotHitMin = 0.5f, energyGotHitMax = 0.75f, energyOnDodge = 1,
          m_fillRatePlayerFinishHim = 0.2f, m_fillRateOppFinishHim = 0.1f, energyRatingGainMin = 0.3f,
          energyRatingGainMax = 1, energyRatingGainAmt = 1.25f, energyRatingDecreaseMin = -0.3f,
          energyRatingDecreaseMax = -1, energyRatingDecreaseAmt = 0.75f;

    float energyMeleeFillRatePlayerMin = -0.6f, energyMeleeFillRatePlayerMax = -0.3f, energyMeleeFillRateOppMin = -0.6f,
          energyMeleeFillRateOppMax = -0.3f, energyMeleeFillRateFinishHimPlayer = 0.35f,
          energyMeleeFillRateFinishHimOpp = 0.3f, energyMeleeOnHitMultiplierMin = 1.25f,
          energyMeleeOnHitMultiplierMax = 2, energyMeleeGotHitMultiplierMin = 0, energyMeleeGotHitMultiplierMax = 0,
          energyMeleeOnBlockMultiplierMin = 1.25f, energyMeleeOnBlockMultiplierMax = 2,
          energyMeleeOnHitMultiplierMinOpp = 0.75f, energyMeleeOnHitMultiplierMaxOpp = 1,
          energyMeleeGotHitMultiplierMinOpp = -1.5f, energyMeleeGotHitMultiplierMaxOpp = -1,
          energyMeleeOnBlockMultiplierMinOpp = 0.5f, energyMeleeOnBlockMultiplierMaxOpp = 1,
          energyMeleeTauntMultiplier = 0.5f;

    float energyCageFillRatePlayerMin = -0.6f, energyCageFillRatePlayerMax = -0.3f, energyCageFillRateOppMin = -0.6f,
          energyCageFillRateOppMax = -0.3f, energyCageFillRateFinishHimPlayer = 0.35f,
          energyCageFillRateFinishHimOpp = 0.3f, energyCageOnHitMultiplierMin = 1.25f, energyCageOnHitMultiplierMax = 2,
          energyCageGotHitMultiplierMin = 0, energyCageGotHitMultiplierMax = 0, energyCageOnBlockMultiplierMin = 1.25f,
          energyCageOnBlockMultiplierMax = 2, energyCageOnHitMultiplierMinOpp = 0.75f,
          energyCageOnHitMultiplierMaxOpp = 1, energyCageGotHitMultiplierMinOpp = -1.5f,
          energyCageGotHitMultiplierMaxOpp = -1, energyCageOnBlockMultiplierMinOpp = 0.5f,
          energyCageOnBlockMultiplierMaxOpp = 1, energyCageTauntMultiplier = 0.5f;

    float m_TagThreshold_DeltaHP = 0.3f, m_TagThreshIncrement = 0.05f, m_TagPINFactor = 0.5f,
          m_AIEnableDelayPlayerTag = 0.25f;
    bool m_IsNewTagReversible = true;
    float startTagProb = 0.1f, startTagProbIncr = 0.1f, tagProbIncrMin = 0.1f, tagProbIncrMax = 0.1f;

    bool m_DisableGameCamOnPause = false;
    float FIGHT_TIMER_MELEE = 60, FIGHT_TIMER_CAGE = 60, FIGHT_TIMER_LADDER = 0.7f;
    int lastChanceXPStart = 10;
    float lastChancePercent = 0.125f;
    bool parryChargeEnabled = true;
    float parryChargeTime = 0.2f, parryTime = 0.12f;
    std::vector<float> m_lstParryChargeTime, m_lstParryTime;
    float blockPreventMin = 0.55f, blockPreventMax = 0.95f;
    int AIReversalLevel = 3, AIRevOfReversalLevel = 5;

    FIELDS(COMBOEND_STUNFRAMES, BLOCKED_STUNFRAMES, BLOCKED_STUNFRAMES_AI, INITBLOCK_STUNFRAMES,
           INITBLOCK_STUNFRAMES_AI, gotBlockedExploitFixAdd, gotBlockedExploitCounterMax, PIN_HEALTH_WIN,
           PIN_HEALTH_QTE, PIN_HEALTH_PERCENT_MIN, PIN_HEALTH_PERCENT_MAX, PIN_METER_SPEED_MIN, PIN_METER_SPEED_MAX,
           PIN_ZONE_SIZE_MIN, PIN_ZONE_SIZE_MAX, PIN_COUNT_SPEED_DECREASE, PIN_COUNT_ZONE_INCREASE, POST_PIN_DELAY,
           PIN_COUNT_SPEED_DECREASE_VAR, PIN_COUNT_ZONE_INCREASE_VAR, PIN_LAST_CHANCE_MIN, PIN_LAST_CHANCE_MAX,
           PIN_EARLY_MULTI_MIN, PIN_EARLY_MULTI_MAX, PIN_PLAYER_EARLY_MIN, PIN_PLAYER_EARLY_MAX, PIN_PLAYER_EARLY_LVL,
           MATCH_COUNT, MATCH_TIME_INIT, MATCH_TIME_INIT_PP, MATCH_TIME_ERROR, MATCH_TIME_ADD, MATCH_TIME_SUBTRACT,
           MATCH_TIME_ANIM, CIRCLE_COUNT, CIRCLE_COUNT_OPP, CIRCLE_COUNT_OPP_MAX, CIRCLE_TIME_MAX, CIRCLE_TIME_MIN,
           CIRCLE_TIME_INC, CIRCLE_TIME_DELAY_MIN, CIRCLE_TIME_DELAY_MAX, CIRCLE_TIME_DELAY_INC, CIRCLE_TARGET_MIN,
           CIRCLE_TARGET_MAX, CIRCLE_TARGET_THRESHOLD, CIRCLE_COUNT_LADDER, CIRCLE_TIME_MAX_LADDER,
           CIRCLE_TIME_MIN_LADDER, CIRCLE_TIME_INC_LADDER, CIRCLE_TIME_DELAY_MIN_LADDER, CIRCLE_TIME_DELAY_MAX_LADDER,
           CIRCLE_TIME_DELAY_INC_LADDER, CIRCLE_TARGET_MIN_LADDER, CIRCLE_TARGET_MAX_LADDER, MATCH_COUNT_LADDER_MIN,
           MATCH_COUNT_LADDER_MAX, MATCH_TURNS_LADDER, MATCH_TIME_LADDER_MIN, MATCH_TIME_LADDER_MAX,
           REVERSE_COUNT_LADDER, MATCH_TIME_LADDER_VARIANCE, QTE_DAMAGE_BAR_DAMAGE_PERCENT_PRIMARY,
           QTE_DAMAGE_BAR_DAMAGE_PERCENT_SECONDARY, QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_BASE,
           QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_MAX, QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_MIN,
           QTE_DAMAGE_BAR_ZONE_SEC_SIZE_FACTOR, QTE_DAMAGE_BAR_RATING_DIFF_MAX, m_MaxEnergy, m_MaxEnergySuper,
           m_MaxEnergySubmission, m_fillRatePlayer, m_fillRateOpponent, energyOnMissMin, energyOnMissMax,
           energyLossOnBlockMin, energyLossOnBlockMax, energyGainOnBlockMin, energyGainOnBlockMax, energyOnHitMin,
           energyOnHitMax, energyGotHitMin, energyGotHitMax, energyOnDodge, m_fillRatePlayerFinishHim,
           m_fillRateOppFinishHim, energyRatingGainMin, energyRatingGainMax, energyRatingGainAmt,
           energyRatingDecreaseMin, energyRatingDecreaseMax, energyRatingDecreaseAmt, energyMeleeFillRatePlayerMin,
           energyMeleeFillRatePlayerMax, energyMeleeFillRateOppMin, energyMeleeFillRateOppMax,
           energyMeleeFillRateFinishHimPlayer, energyMeleeFillRateFinishHimOpp, energyMeleeOnHitMultiplierMin,
           energyMeleeOnHitMultiplierMax, energyMeleeGotHitMultiplierMin, energyMeleeGotHitMultiplierMax,
           energyMeleeOnBlockMultiplierMin, energyMeleeOnBlockMultiplierMax, energyMeleeOnHitMultiplierMinOpp,
           energyMeleeOnHitMultiplierMaxOpp, energyMeleeGotHitMultiplierMinOpp, energyMeleeGotHitMultiplierMaxOpp,
           energyMeleeOnBlockMultiplierMinOpp, energyMeleeOnBlockMultiplierMaxOpp, energyMeleeTauntMultiplier,
           energyCageFillRatePlayerMin, energyCageFillRatePlayerMax, energyCageFillRateOppMin, energyCageFillRateOppMax,
           energyCageFillRateFinishHimPlayer, energyCageFillRateFinishHimOpp, energyCageOnHitMultiplierMin,
           energyCageOnHitMultiplierMax, energyCageGotHitMultiplierMin, energyCageGotHitMultiplierMax,
           energyCageOnBlockMultiplierMin, energyCageOnBlockMultiplierMax, energyCageOnHitMultiplierMinOpp,
           energyCageOnHitMultiplierMaxOpp, energyCageGotHitMultiplierMinOpp, energyCageGotHitMultiplierMaxOpp,
           energyCageOnBlockMultiplierMinOpp, energyCageOnBlockMultiplierMaxOpp, energyCageTauntMultiplier,
           m_TagThreshold_DeltaHP, m_TagThreshIncrement, m_TagPINFactor, m_AIEnableDelayPlayerTag, m_IsNewTagReversible,
           startTagProb, startTagProbIncr, tagProbIncrMin, tagProbIncrMax, m_DisableGameCamOnPause, FIGHT_TIMER_MELEE,
           FIGHT_TIMER_CAGE, FIGHT_TIMER_LADDER, lastChanceXPStart, lastChancePercent, parryChargeEnabled,
           parryChargeTime, parryTime, m_lstParryChargeTime, m_lstParryTime, blockPreventMin, blockPreventMax,
           AIReversalLevel, AIRevOfReversalLevel)
};

struct CARD_DAMAGE_DATA {
    float m_DamageIncPerReversal = 0.25f, DAMAGE_TAP = 0.2f, DAMAGE_SWIPE = 0.3f, DAMAGE_CHARGE = 0.3f,
          DAMAGE_SP_CHARGE = 1.5f, DAMAGE_SP_SHARED = 1.75f, DAMAGE_SP_SIGNATURE = 3, DAMAGE_SP_SUPER = 5,
          DAMAGE_SP_INIT = 0.2f, DAMAGE_SUBMISSION = 0.4f, DAMAGE_SUBMISSION_TAP = 0.2f, DAMAGE_SUBMISSION_SIG = 0.4f,
          DAMAGE_LADDER_OFFENSE = 0.2f, DAMAGE_LADDER_DEFENSE = 0.2f, DAMAGE_MULTIPLIER_WEAPON = 1,
          DAMAGE_STEAL_SIGNATURE = 3.25f, DAMAGE_DOUBLE_TEAM = 4, DAMAGE_ABILITY_BLEED = 2.75f,
          DAMAGE_ABILITY_REGEN = 2.75f, DAMAGE_PREF_ALL_MIN = 1.05f, DAMAGE_PREF_ALL_MAX = 1.15f,
          DAMAGE_PREF_STRIKE_MIN = 1.2f, DAMAGE_PREF_STRIKE_MAX = 1.35f, DAMAGE_PREF_CHARGE_MIN = 1.2f,
          DAMAGE_PREF_CHARGE_MAX = 1.35f, DAMAGE_PREF_SPECIAL_MIN = 1.2f, DAMAGE_PREF_SPECIAL_MAX = 1.35f,
          DAMAGE_PREF_SIGNATURE_MIN = 1.2f, DAMAGE_PREF_SIGNATURE_MAX = 1.35f, DAMAGE_PREF_SUBMISSION_MIN = 1.2f,
          DAMAGE_PREF_SUBMISSION_MAX = 1.35f, DAMAGE_PREF_NODQ_MIN = 1.2f, DAMAGE_PREF_NODQ_MAX = 1.35f,
          DAMAGE_STEAL_SIG_MIN = 1, DAMAGE_STEAL_SIG_MAX = 2, DAMAGE_SMASH_MIN = 1, DAMAGE_SMASH_MAX = 2,
          DAMAGE_CRITICAL_HIT = 0.5f;

    FIELDS(m_DamageIncPerReversal, DAMAGE_TAP, DAMAGE_SWIPE, DAMAGE_CHARGE, DAMAGE_SP_CHARGE, DAMAGE_SP_SHARED,
           DAMAGE_SP_SIGNATURE, DAMAGE_SP_SUPER, DAMAGE_SP_INIT, DAMAGE_SUBMISSION, DAMAGE_SUBMISSION_TAP,
           DAMAGE_SUBMISSION_SIG, DAMAGE_LADDER_OFFENSE, DAMAGE_LADDER_DEFENSE, DAMAGE_MULTIPLIER_WEAPON,
           DAMAGE_STEAL_SIGNATURE, DAMAGE_DOUBLE_TEAM, DAMAGE_ABILITY_BLEED, DAMAGE_ABILITY_REGEN, DAMAGE_PREF_ALL_MIN,
           DAMAGE_PREF_ALL_MAX, DAMAGE_PREF_STRIKE_MIN, DAMAGE_PREF_STRIKE_MAX, DAMAGE_PREF_CHARGE_MIN,
           DAMAGE_PREF_CHARGE_MAX, DAMAGE_PREF_SPECIAL_MIN, DAMAGE_PREF_SPECIAL_MAX, DAMAGE_PREF_SIGNATURE_MIN,
           DAMAGE_PREF_SIGNATURE_MAX, DAMAGE_PREF_SUBMISSION_MIN, DAMAGE_PREF_SUBMISSION_MAX, DAMAGE_PREF_NODQ_MIN,
           DAMAGE_PREF_NODQ_MAX, DAMAGE_STEAL_SIG_MIN, DAMAGE_STEAL_SIG_MAX, DAMAGE_SMASH_MIN, DAMAGE_SMASH_MAX,
           DAMAGE_CRITICAL_HIT)
};

struct SPECIAL_MOVE_CONFIG {
    float SP1_Damage_Multiplier = 1.5f, SP2_Damage_Multiplier = 2.4f, SP3_Damage_Multiplier = 3.3f;

    FIELDS(SP1_Damage_Multiplier, SP2_Damage_Multiplier, SP3_Damage_Multiplier)
};

struct CHARACTER_SETUP_DATA {
    float m_characterScaleFactor = 1;

    FIELDS(m_characterScaleFactor)
};

// How long a robot in a ring fight can usually answer a move that hits it. The frames, 30 a second, are added to the
// seconds.
struct MOVE_DATA {
    float WINDOW_DURATION_TIME = 0;  // seconds
    int LOOP_OVERLAP_FRAMES = 0;

    FIELDS(WINDOW_DURATION_TIME, LOOP_OVERLAP_FRAMES)
};

// Values for automatic fights. `hitsMin` and `hitsMax` are factors for how many hits the player's team can take, at the
// lowest and at the highest difficulty.
struct AUTO_FIGHT_CONSTANTS {
    float difficultyMin = 0, difficultyMax = 100, hitsMin = 20, hitsMax = 0.05f, randomness = 0.05f;

    FIELDS(difficultyMin, difficultyMax, hitsMin, hitsMax, randomness)
};

ENUM(GachaVO_Options, None = -1, Robot_Rarity_VO, Robot_Class_VO, Misc_VO, RobotName_VO)

struct StructGachaVO {
    GachaVO_Options Type = GachaVO_Options::Robot_Rarity_VO;
    float Probabilty = 0;

    FIELDS(Type, Probabilty)
};

// When commentators and robots speak. Times are in seconds.
struct GameVOData {
    std::vector<StructGachaVO> m_ListGachaVOData;
    int BlockCountToTreggerVO = 0, BlockCountToTreggerOpponentVO = 0, CounterHitCountToTroggerVO = 0;
    float Lack_Of_Action_ShortTime = 0, Lack_Of_Action_LongTime = 0;
    int TagInAttemptCount = 0;
    float KnockedOutVOProbability = 0, TagTeam_1v2VOProbability = 0, TagTeam_1v1VOProbability = 0,
          HealthPercentag_NOTagVO = 0, SP12MoveNameProbability = 0, SP12GenericVOProbability = 0,
          SP3MoveNameProbability = 0, SP3GenericVOProbability = 0, SP3UniqueVOProbability = 0,
          UniqueSpecialInitProbability = 0, RipOffMoveNameProbability = 0, RipOffGenericVOProbability = 0,
          UniqueRipOffInitProbability = 0, DamageVOProbability = 0, DefenceVOProbability = 0,
          LevelUpVoProbabilityOnUpgradeScreen = 0, LevelUpVoProbabilityOnTeamSelectScreen = 0, TeamRatingThreshold = 0;
    int LevelupVoTriggerLimit = 0, DashVOTriggerCounter = 0, T2T_Left_Punch_CounterLimit = 0,
        T2T_Right_Punch_CounterLimit = 0, T2T_Left_Uppercut_CounterLimit = 0, T2T_Right_Hook_CounterLimit = 0,
        T2T_Left_Lowercut_CounterLimit = 0, T2T_Right_Lowercut_CounterLimit = 0, T2T_Double_Uppercut_CounterLimit = 0,
        T2T_Aggressive_Right_Punch_CounterLimit = 0, T2T_Powerful_Right_Hook_CounterLimit = 0,
        T2T_Powerful_Turbo_CounteLimit = 0, T2T_Aggressive_Right_Punch_CounterLimit_Opponent = 0,
        T2T_Powerful_Right_Hook_CounterLimit_Opponent = 0, T2T_Powerful_Turbo_CounteLimit_Opponent = 0;
    float FirstAttackVOProbability = 0, PlayerOpponentHealthPercentaheDiffAtRoundEnd = 0,
          CounterHitVOTriggerProbability = 0;
    int T2T_Combo_count = 0;
    float T2T_Dazzler_VOTriggerProbability = 0, T2T_Dazzler_HealthDifference = 0;
    int T2T_Weakness_HitCount = 0, T2T_Hands_Up_HitCount = 0;

    void SortGachaVOData();                  // lowest probability first
    GachaVO_Options GetGachaVOType() const;  // a random type; may be None if the chances add up to less than 100 %

    FIELDS(m_ListGachaVOData, BlockCountToTreggerVO, BlockCountToTreggerOpponentVO, CounterHitCountToTroggerVO,
           Lack_Of_Action_ShortTime, Lack_Of_Action_LongTime, TagInAttemptCount, KnockedOutVOProbability,
           TagTeam_1v2VOProbability, TagTeam_1v1VOProbability, HealthPercentag_NOTagVO, SP12MoveNameProbability,
           SP12GenericVOProbability, SP3MoveNameProbability, SP3GenericVOProbability, SP3UniqueVOProbability,
           UniqueSpecialInitProbability, RipOffMoveNameProbability, RipOffGenericVOProbability,
           UniqueRipOffInitProbability, DamageVOProbability, DefenceVOProbability, LevelUpVoProbabilityOnUpgradeScreen,
           LevelUpVoProbabilityOnTeamSelectScreen, TeamRatingThreshold, LevelupVoTriggerLimit, DashVOTriggerCounter,
           T2T_Left_Punch_CounterLimit, T2T_Right_Punch_CounterLimit, T2T_Left_Uppercut_CounterLimit,
           T2T_Right_Hook_CounterLimit, T2T_Left_Lowercut_CounterLimit, T2T_Right_Lowercut_CounterLimit,
           T2T_Double_Uppercut_CounterLimit, T2T_Aggressive_Right_Punch_CounterLimit,
           T2T_Powerful_Right_Hook_CounterLimit, T2T_Powerful_Turbo_CounteLimit,
           T2T_Aggressive_Right_Punch_CounterLimit_Opponent, T2T_Powerful_Right_Hook_CounterLimit_Opponent,
           T2T_Powerful_Turbo_CounteLimit_Opponent, FirstAttackVOProbability,
           PlayerOpponentHealthPercentaheDiffAtRoundEnd, CounterHitVOTriggerProbability, T2T_Combo_count,
           T2T_Dazzler_VOTriggerProbability, T2T_Dazzler_HealthDifference, T2T_Weakness_HitCount, T2T_Hands_Up_HitCount)
};

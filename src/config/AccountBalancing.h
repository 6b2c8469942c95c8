#pragma once
#include <cstdint>
#include <string>

#include "core/Currency.h"
#include "engine/base/Fields.h"

// For each currency: what a new player has (GoldInitial), the most that a player can have (GoldMax), and how much one
// piece of gold buys (GoldToCash). LoyaltyMax is the most mettle that an alliance keeps.
struct WALLET_DATA {
    std::int64_t CashInitial = 100, GoldInitial = 10, CashMax = 999999999, GoldMax = 999999, GoldToCash = 100,
                 RespectInitial = 10, SpecialInitial = 0, Special2Initial = 0, LoyaltyMax = 999999, RespectMax = 999999,
                 SpecialMax = 999999, Special2Max = 999999, MettleInitial = 0, MatchChipsInitial = 0,
                 MettleMax = 9999999999, MatchChipsMax = 9999999999, GoldToMettle = 100, GoldToMatchChips = 100,
                 GoldToRespect = 100, GoldToSpecial = 100, GoldToSpecial2 = 100;
    float CashRewardVariancePercentMin = -5, CashRewardVariancePercentMax = 5;

    FIELDS(CashInitial, GoldInitial, CashMax, GoldMax, GoldToCash, RespectInitial, SpecialInitial, Special2Initial,
           LoyaltyMax, RespectMax, SpecialMax, Special2Max, MettleInitial, MatchChipsInitial, MettleMax, MatchChipsMax,
           GoldToMettle, GoldToMatchChips, GoldToRespect, GoldToSpecial, GoldToSpecial2, CashRewardVariancePercentMin,
           CashRewardVariancePercentMax)

    // Returns `otherwise` if there is no value with this name.
    std::int64_t Value(std::string_view name, std::int64_t otherwise = 0) const;
};

// A currency that exists for a limited time. Afterwards, what is left is converted into another currency.
struct SPECIAL_CURRENCY {
    int currencyId = 0;
    std::int64_t startTime = 0, endTime = 0;
    float conversionRate = 0;
    eCurrency convetCurrency = eCurrency::Gold;
    std::string iconName, currencyName;

    FIELDS(currencyId, startTime, endTime, conversionRate, convetCurrency, iconName, currencyName)
};

struct SPECIAL2_CURRENCY : SPECIAL_CURRENCY {};

// Maximum energy from this account level on. Entries are sorted by level.
struct PLAYER_ENERGY {
    int PlayerXPLevel = 0, PlayerEnergy = 0, AllianceEventEnergy = 0;

    FIELDS(PlayerXPLevel, PlayerEnergy, AllianceEventEnergy)
};

struct PLAYER_DATA {
    int MIN_TROPHIES = 200;

    FIELDS(MIN_TROPHIES)
};

struct TREASURY {
    int OneTimeDonationLimit = 10000, DonationStepLimit = 1, OneTimeDonationLimitInGold = 10000,
        DonationStepLimitInGold = 1;
    std::int64_t AllianceDonationStartTime = 1538388043, AllianceDonationEndDurationInSecs = 592200;

    FIELDS(OneTimeDonationLimit, DonationStepLimit, OneTimeDonationLimitInGold, DonationStepLimitInGold,
           AllianceDonationStartTime, AllianceDonationEndDurationInSecs)
};

struct ALLIANCE_DATA {
    bool AllowInAllCountries = false;
    std::string AllowedCountries;
    bool ShowCustomActivites = false, ShowSeasonActivities = false, ShowEventActivities = false;
    int PlayerProfileUpdateTime = 0;
    bool PredictiveUserSearching = false;
    int m_AlliancePointMultiplierMaxLimit = 100, m_MaxInviteLimitPerPlayer = 5, m_MultiplierReleaseLockTimeinSec = 120,
        m_InboxRewardExpiryTimeInMin = 7200, m_ClanRewardExpiryTimeInMin = 7200;
    bool EnableInvites = false;

    FIELDS(AllowInAllCountries, AllowedCountries, ShowCustomActivites, ShowSeasonActivities, ShowEventActivities,
           PlayerProfileUpdateTime, PredictiveUserSearching, m_AlliancePointMultiplierMaxLimit,
           m_MaxInviteLimitPerPlayer, m_MultiplierReleaseLockTimeinSec, m_InboxRewardExpiryTimeInMin,
           m_ClanRewardExpiryTimeInMin, EnableInvites)
};

struct AllianceEvtScoreConfig {
    float PlayerBonusStart = 0, PlayerBonusIncrease = 0;
    double AllianceMultiplierStart = 0, AllianceMultiplierIncrease = 0;
    float EasyStatMin = 1, EasyStatMax = 1, MediumStatMin = 1, MediumStatMax = 1, HardStatMin = 1, HardStatMax = 1,
          InsaneStatMin = 1, InsaneStatMax = 1;
    int CompletionStatMin = 0, CompletionStatMax = 0;
    float DiffDisplayMin = 0, DiffDisplayMax = 0;
    int EasyReplayMax = 0, MediumReplayMax = 0, HardReplayMax = 0, InsaneReplayMax = 0;

    FIELDS(PlayerBonusStart, PlayerBonusIncrease, AllianceMultiplierStart, AllianceMultiplierIncrease, EasyStatMin,
           EasyStatMax, MediumStatMin, MediumStatMax, HardStatMin, HardStatMax, InsaneStatMin, InsaneStatMax,
           CompletionStatMin, CompletionStatMax, DiffDisplayMin, DiffDisplayMax, EasyReplayMax, MediumReplayMax,
           HardReplayMax, InsaneReplayMax)
};

struct AllianceWarConstants {
    bool EnableWarTab = false;

    FIELDS(EnableWarTab)
};

struct AllianceBattleGroupsConstants {
    int PrefightLockDurationInSeconds = 60, MaxFightDurationInSeconds = 180, ActivateSetDurationInSeconds = 90,
        DefaultLockDurationInSeconds = 30;
    bool EnableTreasuryTab = false;
    int EventSetDurationInMinutes = 30;

    FIELDS(PrefightLockDurationInSeconds, MaxFightDurationInSeconds, ActivateSetDurationInSeconds,
           DefaultLockDurationInSeconds, EnableTreasuryTab, EventSetDurationInMinutes)
};

// What the player gets for an alliance multiplier that can't be kept, for example without an alliance.
struct AllianceMultiplierConversionValue {
    eCurrency m_AllianceMultiplierCurrencyType = eCurrency::Cash;
    int m_AllianceMultiplierCurrencyValue = 50;

    FIELDS(m_AllianceMultiplierCurrencyType, m_AllianceMultiplierCurrencyValue)
};

struct SeasonPassVariable {
    // Factors on the time in which energy refills.
    float m_AllianceEnergyFastRecharge = 1, m_DefaultEnergyFastRecharge = 1;
    int m_MaxGachaReRollCount = 10, m_GachaReRollSellingCostInCash = 10;
    bool m_AlwaysShowEvent = true;
    float m_InventoryIncreasePercentage = 0;  // 0.5 adds half of the normal size

    FIELDS(m_AllianceEnergyFastRecharge, m_DefaultEnergyFastRecharge, m_MaxGachaReRollCount,
           m_GachaReRollSellingCostInCash, m_AlwaysShowEvent, m_InventoryIncreasePercentage)
};

struct RateUsConfig {
    int RateUsLaterCount = 5;
    std::int64_t TimePeriodForNextShowInSeconds = 60;
    int FightCountPerSessionForShow = 2;

    FIELDS(RateUsLaterCount, TimePeriodForNextShowInSeconds, FightCountPerSessionForShow)
};

// Usual number of seconds between two updates of the player's profile, and between two saves to the service.
struct APICalculation {
    int custom_data_refresh_time_sec = 50, save_data_refresh_time_sec = 40;

    FIELDS(custom_data_refresh_time_sec, save_data_refresh_time_sec)
};

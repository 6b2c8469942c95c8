#pragma once
#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "core/CharacterTypes.h"
#include "player/store/StoreDataItem.h"

enum class eShowType : int;

ENUM(eIngameOfferPlacement, STORY_END, VAULT, HOME_SCREEN, FTUE_END, STORY_START, EVENT_START, LAYERED_HOME_SCREEN,
     EVENT_CHARACTER_UPSALE, PVP_CHARACTER_UPSALE, CHARACTER_RANKUP, STORE, CHARACTER_OVERDRIVE, CHARACTER_SKILL,
     SURPRISE_FIGHT, LEVEL_UP)
ENUM(eInstallDays, GREATER, LESS, EQUALS, RANGE)
ENUM(eEligibilityType, NONE = -1, RARITY, COLOR, SHOWTYPE, OVERDRIVE, CHARACTERS)

// Details of the moment at which an offer may begin. Moments without details use std::monostate.
struct StoryOfferCondition {
    int m_UnlockedSeason = 0, m_UnlockedEpisode = 0;
    bool isLast = false;
};
struct StoryStartOfferCondition {
    int m_Season = 0, m_Episode = 0;
};
struct EventStartOfferCondition {
    std::string m_leagueId;
    int m_Difficulty = 0;
};
struct SurpriseFightOfferCondition {
    eCharacterNames m_eCharName = eCharacterNames::None;
    int m_Rarity = 0;
};
struct VaultOfferCondition {  // a loot case has given this robot
    int m_StarHeadlinerRarity = 0, m_StarHeadlinerClass = 0;
};
struct CharacterRankUpCondition {
    int m_StarHeadlinerRarity = 0, m_StarHeadlinerClass = 0, m_StarHeadlinerRank = 0;
};
struct CharacterOverdriveAndSkillCondition {
    int m_StarHeadlinerRarity = 0, m_StarHeadlinerClass = 0;
};
struct CharacterUpsaleCondition {  // the player lacks robots that may take part in an event
    std::vector<eRarity> m_RarityList;
    std::vector<eCharacterColors> m_ColorList;
    std::vector<eShowType> m_showTypeList;
};
struct LevelUpOfferCondition {
    int m_LevelUpNo = 0;
};
using IngameOfferCondition =
    std::variant<std::monostate, StoryOfferCondition, StoryStartOfferCondition, EventStartOfferCondition,
                 SurpriseFightOfferCondition, VaultOfferCondition, CharacterRankUpCondition,
                 CharacterOverdriveAndSkillCondition, CharacterUpsaleCondition, LevelUpOfferCondition>;

// An in-game offer: one product or a choice of two, for a limited time.
class IngameOfferItem {
public:
    std::string Tag() const { return "INGAME_OFFER_" + std::to_string(m_OfferId + 1); }
    int m_OfferId = -1;
    std::vector<Ptr<StoreDataItem>> m_lstStoreDataItem;
    int m_maxLifeTimeCount = 0;   // how often the offer can begin; below 1: no limit
    int m_lifeTimeFrequency = 0;  // 3: the offer begins at the first chance, the fourth and so on
    float m_DurationHrs = 0;      // 0: the offer exists only while it is shown
    eIngameOfferPlacement m_OfferPlacement = eIngameOfferPlacement::HOME_SCREEN;
    int m_minLevel = 0, m_maxLevel = 0;
    ePlayerSpendingType m_playerType = ePlayerSpendingType::ALL;
    int fromAmt = 0, toAmt = 0;
    int m_Count = 1;        // how often a running offer is shown in one session; below 1: no limit
    int m_SessionFreq = 1;  // 2: only in every second session
    // The offer is shown for `m_ActiveHrs`, then pauses for `m_CoolDownHrs`, and so on.
    float m_ActiveHrs = 0, m_CoolDownHrs = 0;
    eInstallDays m_InstalledDays_Type = eInstallDays::GREATER;
    int m_InstalledDays_Range1 = 0, m_InstalledDays_Range2 = 0;
    int m_InactiveDays = 0;  // only for players who were away for at least this many days
    std::int64_t m_fromEpoch = 0, m_toEpoch = 0;
    int m_SeasonNo = 0, m_UnlockedEpisode = 0;  // episode -1: the last one of the season
    int m_Rarity = 0;
    bool m_isClassSpecific = false;
    int m_StarHeadlinerClass = 0;
    std::string m_ImageUrl;
    int m_StoryStartSeasonNo = 0, m_StoryStartEpisode = 0;
    std::string m_EventId;
    int m_EventDifficulty = 0;
    std::string m_PurchasedProductId;  // product of another offer, after which this offer comes
    // False: this offer comes once the player has bought `m_PurchasedProductId`. True: it comes once that product's
    // offer has expired unbought.
    bool m_isOfferNotPurchased = false;
    eEligibilityType m_eligibility = eEligibilityType::RARITY;
    std::vector<eRarity> m_RarityList;
    std::vector<eCharacterColors> m_ColorList;
    std::vector<eShowType> m_showTypeList;
    int m_StarHeadlinerRank = 2;
    std::vector<eTierOfCountry> m_TierList;
    eCharacterNames eCharName = eCharacterNames::Karvanth;
    int m_LevelUpNo = 0;
    FIELDS(m_OfferId, m_lstStoreDataItem, m_maxLifeTimeCount, m_lifeTimeFrequency, m_DurationHrs, m_OfferPlacement,
           m_minLevel, m_maxLevel, m_playerType, fromAmt, toAmt, m_Count, m_SessionFreq, m_ActiveHrs, m_CoolDownHrs,
           m_InstalledDays_Type, m_InstalledDays_Range1, m_InstalledDays_Range2, m_InactiveDays, m_fromEpoch, m_toEpoch,
           m_SeasonNo, m_UnlockedEpisode, m_Rarity, m_isClassSpecific, m_StarHeadlinerClass, m_ImageUrl,
           m_StoryStartSeasonNo, m_StoryStartEpisode, m_EventId, m_EventDifficulty, m_PurchasedProductId,
           m_isOfferNotPurchased, m_eligibility, m_RarityList, m_ColorList, m_showTypeList, m_StarHeadlinerRank,
           m_TierList, eCharName, m_LevelUpNo)
};

struct DailyOfferItem {
    Ptr<StoreDataItem> m_StoreDataItem;
    WeekDays m_Day = WeekDays::Sunday;
    bool m_showInNewsFeed = false;
    FIELDS(m_StoreDataItem, m_Day, m_showInNewsFeed)
};

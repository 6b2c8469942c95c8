#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/TieredCountry.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "robots/SquadInfo.h"

class BeltBonusList;
class COwnedCharacter;
class CharacterDetails;
class PlayerInventory;
class PlayerModeEnergy;
class PlayerTeamSystem;
class PlayerWallet;
class ProfileSelectData;
struct QV_ProfileScores;
class ShardCompletionManager;
class SpecialCurrencyManager;
class Team;
class TeamSystem;
class XpLevels;
enum class eCharacterColors : int;
enum class eShowType : int;

struct PlayerFlags {
    // Whether the player has ever won a title fight: in the story, and in an event.
    bool m_bWorldChampionshipBeltWon = false, m_bEventBeltWon = false;
    bool m_hasUpdatedSources = false, m_isFBLoginRewarded = false, m_autoFightUnlockActivityCompleted = false;
    FIELDS(m_bWorldChampionshipBeltWon, m_bEventBeltWon, m_hasUpdatedSources, m_isFBLoginRewarded,
           m_autoFightUnlockActivityCompleted)
};

struct PlayerAccount {
    std::uint32_t m_sessionCount = 0;
    std::string m_buildVersion, m_prevBuildVersion;
    // Seconds since 1970. `m_launchDate` is when the game was started. If it still runs at midnight, the new day's time
    // replaces that.
    std::string m_intallDate, m_launchDate;
    double m_totalAmountSpent = 0, m_lastAmountSpent = 0;  // US dollars
    std::string m_lastSpentIAPDate, m_lastIapItem;
    std::string m_countryCode, m_localRewardPushKey;
    std::string m_lastPvELeagueId, m_lastAllianceLeagueId;
    // Id of the player's alliance at the latest visit to the alliance events.
    std::string m_lastPlayedClanID;
    std::string m_lastPaidWar;  // only in older saves: the last alliance war whose rewards were given
    std::uint64_t m_lastAllianceActivityViewed = 0;
    std::string m_takenMessages;  // ids of the latest inbox messages whose gifts this save contains
    std::int64_t GoldCredit = 0, GoldDebit = 0, CashCredit = 0, CashDebit = 0;
    std::string m_paidWars;  // ids of the alliance wars whose rewards the player got
    FIELDS(m_sessionCount, m_buildVersion, m_prevBuildVersion, m_intallDate, m_launchDate, m_totalAmountSpent,
           m_lastAmountSpent, m_lastSpentIAPDate, m_lastIapItem, m_countryCode, m_localRewardPushKey, m_lastPvELeagueId,
           m_lastAllianceLeagueId, m_lastPlayedClanID, m_lastPaidWar, m_lastAllianceActivityViewed, m_takenMessages,
           GoldCredit, GoldDebit, CashCredit, CashDebit, m_paidWars)
};

class PlayerData : public PlayerFlags, public PlayerAccount {
public:
    PlayerData();
    PlayerData(const PlayerData&) = delete;
    ~PlayerData();
    static PlayerData* Instance;
    using Robots = std::vector<Ptr<CharacterDetails>>;

    OrderedMap<std::string, Ptr<COwnedCharacter>> m_ownedCharacters;
    std::vector<SquadInfo> m_newOwnedCharacters;
    SquadInfo m_bestCharacter;
    float m_averageRatingTopChars = 0;

    Ptr<XpLevels> m_XpLevels;
    Ptr<PlayerWallet> m_wallet;
    Ptr<PlayerInventory> m_PlayerInventory;
    Ptr<TeamSystem> m_teamSystem;
    Ptr<PlayerTeamSystem> m_PlayerTeamSystem;
    Ptr<PlayerModeEnergy> m_PlayerModeEnergy;
    Ptr<SpecialCurrencyManager> m_SpecialCurrencyMgr;
    Ptr<ShardCompletionManager> m_shardCompletionManager;
    Ptr<BeltBonusList> m_activeBeltBonusList;
    Ptr<ProfileSelectData> m_profileSelectData;
    Ptr<QV_ProfileScores> profileScores;
    std::string m_prevLaunchDate;
    eTierOfCountry m_countryTier = eTierOfCountry::DEFAULT;

    void Clear();
    // Updates values that follow from the save; call it after loading, and after replacing the whole roster.
    void Initialiaze();
    void InitialiazeTeamSystem();
    void Load(std::string_view text);
    std::string Pack() const;
    void LoadCharacters(std::string_view text);
    std::string PackCharacters() const;
    Team* CurrentTeam() const;  // null if the current game mode has no squad
    Team& RivalDefenseTeam() const;

    Ptr<COwnedCharacter> GetOwnedCharacter(eCharacterNames name, eRarity rarity) const;
    Ptr<CharacterDetails> GetOwnedCharacterDetails(eCharacterNames name, eRarity rarity) const;
    bool IsCharacterOwned(eCharacterNames name, eRarity rarity) const;
    std::vector<Ptr<COwnedCharacter>> GetOwnedCharacters() const;
    std::vector<Ptr<COwnedCharacter>> GetOwnedCharOfShow(eShowType show) const;
    void AddedCharactersToOwnedList(eCharacterNames name, eRarity rarity, int quantity);
    bool MarkSeen(SquadInfo robot);  // true if the robot was new until now
    void RemoveCharacterFromOwnedList(eCharacterNames name, eRarity rarity, int count);
    int GetCharCount(eRarity rarity) const;
    int GetFullyMaxedOutCharCount(eRarity rarity) const;
    Ptr<CharacterDetails> GetUpgradedCharacter() const;
    bool DoesContainCharacter(eRarity rarity, eCharacterColors color, int rank) const;
    bool DoesContainCharacterWithRarity(eRarity rarity) const;
    bool DoesContainCharacterWithRarityAndClass(eRarity rarity, eCharacterColors color) const;
    bool DoesContainCharacterWithRarities(const std::vector<eRarity>& list) const;
    bool DoesContainCharacterWithNames(const std::vector<eCharacterNames>& list) const;
    bool DoesContainCharacterWithClasses(const std::vector<eCharacterColors>& list) const;
    bool DoesContainCharacterWithShowTypes(const std::vector<eShowType>& list) const;
    bool DoesContainCharacterWithOverdrives(const std::vector<eRarity>& list) const;
    Robots GetUnownedCharacters() const;
    Ptr<CharacterDetails> GetOwnedCharOfHighestRarityForSynergy(eCharacterNames baseRobot) const;

    Robots GetTopCharacters(int count) const;
    Robots AllCharacters() const;
    float GetTotalTopCharacterRating(int count) const;
    double GetTotalRating() const;
    double GetAverageCharacterRating(eRarity rarity, bool isMale) const;
    void CalculateTopCharactersAverage();
    void SetTopCharacter(const Ptr<CharacterDetails>& details);
    void SetTopCharacter();

    void SetPvpCooldowns();
    void UpdatePvPCooldowns();  // call every second
    static eRarity GetDeathSquadRarityForEvent(std::vector<eRarity> list, bool isMaleTeam);
    void UnlockAutoFight() { m_autoFightUnlockActivityCompleted = true; }

private:
    void LoadNewRobots(std::string_view text);
    std::string PackScores() const;
    bool LoadCharacter(const std::string& text);
    template <class Test>
    bool AnyRobot(Test test) const;
    template <class Test>
    double AverageRating(Test test) const;
    Robots TopRobots(int count, int gender) const;
    void RobotLeft(SquadInfo robot);

    std::vector<std::string> unknownRobots_;
};

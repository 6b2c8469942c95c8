#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/GameClock.h"
#include "engine/base/Fields.h"
#include "online/records/QV_Types.h"
#include "online/records/SharedOpponent.h"
#include "robots/SquadInfo.h"

class EpisodeData;

// Some alliance events are played in sets: for some time, the members fight in battle groups, each group on its own
// map. These records are in the alliance's shared data.

// A map as a battle group plays it. Most places have an opponent, whom all members of the group fight.
struct BattleMap {
    struct Place {
        double health = 0;      // health of the opponent; 0: there is none
        bool isTarget = false;  // an opponent that the whole alliance fights
        std::vector<int> next;
    };
    std::vector<Place> places;
    double baseDifficulty = 1;    // prestige of an alliance for which the map has the right difficulty
    double completionPoints = 0;  // prestige for capturing the map
    int most = 0;                 // how many members a battle group takes on this map

    BattleMap() = default;
    BattleMap(const EpisodeData& episode, int difficulty);
    bool IsStart(int node) const;  // no place leads to it
};

// The opponent at one place. On a battle group's map, only one member at a time may fight it.
struct BattleGroupNodeData : SharedOpponent {
    std::string activeUserName;  // the member who has taken this place for a fight; or empty
    std::int64_t activeUserEndTime = 0;
    FIELDS_OF(SharedOpponent, activeUserName, activeUserEndTime)

    bool IsUntouched() const { return userContribution.empty() && activeUserName.empty(); }
    bool IsFought(std::int64_t now = GameClock::Seconds()) const {
        return !IsCaptured() && !activeUserName.empty() && now < activeUserEndTime;
    }
    // Returns an untouched opponent if the record is missing.
    static BattleGroupNodeData Read(const TextMap& data, const std::string& key);
};

struct MemberRobot {
    SquadInfo info;
    float health = 1;  // part of the full health, 0 to 1
    FIELDS(info, health)
};

// What a member has done in a battle group.
struct UserStats {
    double Points = 0;
    int Wins = 0;                            // places that the member has captured
    std::vector<MemberRobot> CharacterList;  // the member's robots, as the member's game last sent them
    OrderedMap<std::string, int> ItemsUsed;  // how often the member has used each item, by ItemUsage::Key
    std::int64_t Joined = 0;
    FIELDS(Points, Wins, CharacterList, ItemsUsed, Joined)
    void Merge(const UserStats& other);
};

struct BattleGroupData {
    int id = 0;          // index of the battle group in the set
    int m_mapIndex = 0;  // the difficulty of the event's episode that the battle group plays
    float PercentageCompletion = 0;
    bool IsConquered = false;  // the last place of the map is captured
    double TotalPoints = 0;
    int NumberUsers = 0;
    FIELDS_SOME(id, m_mapIndex, PercentageCompletion, IsConquered, TotalPoints, NumberUsers)

    // What the members have done. While the set is played, each record is saved under its own key.
    std::vector<BattleGroupNodeData> nodes;
    OrderedMap<std::string, UserStats> userStatsData;
    double CompletionPoints = 0;
    int MaxUsers = 0;

    bool HasUser(const std::string& userName) const { return userStatsData.contains(userName); }
    bool IsFull() const { return NumberUsers >= MaxUsers; }
    // The battle group may fight at this place: it isn't captured yet, and is a start of the map or behind a captured
    // place.
    bool IsOpen(const BattleMap& map, int node) const;
    void Count(const BattleMap& map);
};

// What a set is worth to the alliance. The result of a set raises or lowers the prestige that counts in the next one.
struct EventSetScoring {
    double Prestige = 0, PrestigeDifferential = 0;
    double Points = 0, Performance = 0;
    OrderedMap<std::string, double> UserPointsContribution;
    FIELDS(Prestige, PrestigeDifferential, Points, Performance, UserPointsContribution)

    double EffectivePrestige() const { return Prestige + PrestigeDifferential; }
    double GetDifficultyMultiplier(double baseDifficulty) const;
    static double GetPoints(double diffMultiplier, double fightPoints);
};

struct EventSetData {
    int id = 0;  // counted from 0
    std::int64_t m_StartTimeStamp = 0, m_EndTimeStamp = 0;
    std::string openedBy;
    bool isSettled = false;  // only the results are left, and the single records are deleted
    std::vector<BattleGroupData> m_BattleGroupList;
    EventSetScoring Scoring;
    FIELDS(id, m_StartTimeStamp, m_EndTimeStamp, openedBy, isSettled, m_BattleGroupList, Scoring)

    bool IsRunning(std::int64_t now = GameClock::Seconds()) const { return now < m_EndTimeStamp; }
    // The time of the set is over, and all its fights have ended.
    bool IsOver(std::int64_t now = GameClock::Seconds()) const;
    std::int64_t TimeRemaining() const { return std::max<std::int64_t>(0, m_EndTimeStamp - GameClock::Seconds()); }
    int GroupOf(const std::string& userName) const;  // the member's battle group; -1: none
    float Explored() const;                          // average of the captured shares of its maps, 0 to 100
    void Count(const std::vector<BattleMap>& maps);
};

struct EventSets {
    static constexpr int MostKept = 24;  // older sets are forgotten
    std::vector<EventSetData> sets;
    FIELDS(sets)

    static std::string Key(const std::string& league) { return league + ":"; }
    static std::string LockKey(const std::string& league, int set) { return league + ":" + std::to_string(set); }
    static std::string NodeKey(const std::string& league, int set, int group, int node);
    static std::string StatsKey(const std::string& league, int set, int group, const std::string& userName);

    // Key of an opponent that the whole alliance fights outside of sets. Each round of a difficulty has a new one.
    static std::string TargetKey(const std::string& league, int difficulty, int node, int round);

    // Notes when a league's event ends, so that `Expired` can find its data later.
    static void NoteEnd(const std::string& league, std::int64_t end, const TextMap& known, TextMap& data);
    static std::vector<std::string> Expired(const TextMap& data, std::int64_t now, std::int64_t claimable = 0);

    static EventSets Read(const TextMap& data, const std::string& league, const std::vector<BattleMap>& maps);
    EventSetScoring NextScoring(double prestige) const;
    void Open(const std::string& league, EventSetData next, double prestige, TextMap& data);
    void Write(const std::string& league, TextMap& data) const;
};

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

// An alliance event is played in sets: for some hours the members fight in battle groups, each on a map of its own. The
// records here are what they share, in the data of their alliance. The service's own players write the same ones.

// A map as a group plays it: at each place one opponent for all, and from there the ways on.
struct BattleMap {
    struct Place {
        double health = 0;      // of its opponent; 0: nobody is there
        bool isTarget = false;  // he stands in the way of the whole alliance
        std::vector<int> next;
    };
    std::vector<Place> places;
    double baseDifficulty = 1;    // the prestige of an alliance that it is made for
    double completionPoints = 0;  // that it adds to it when it is captured
    int most = 0;                 // members at a time

    BattleMap() = default;
    BattleMap(const EpisodeData& episode, int difficulty);  // without places when it has no such map
    bool IsStart(int node) const;                           // nothing leads there
};

// The opponent at one place. Only one member fights him at a time.
struct BattleGroupNodeData : SharedOpponent {
    std::string activeUserName;  // who is with him now, and for how long at most
    std::int64_t activeUserEndTime = 0;
    FIELDS_OF(SharedOpponent, activeUserName, activeUserEndTime)

    bool IsUntouched() const { return userContribution.empty() && activeUserName.empty(); }
    bool IsFought(std::int64_t now = GameClock::Seconds()) const {
        return !IsCaptured() && !activeUserName.empty() && now < activeUserEndTime;
    }
    static BattleGroupNodeData Read(const TextMap& data,
                                    const std::string& key);  // an untouched one when it is missing
};

struct MemberRobot {
    SquadInfo info;
    float health = 1;  // 0 to 1
    FIELDS(info, health)
};

// What a member has done in his group. He is in it as soon as he has this.
struct UserStats {
    double Points = 0;
    int Wins = 0;                            // places that he has captured
    std::vector<MemberRobot> CharacterList;  // as his last fight has left them
    OrderedMap<std::string, int> ItemsUsed;  // by ItemUsage::Key
    std::int64_t Joined = 0;                 // when he came into the group
    FIELDS(Points, Wins, CharacterList, ItemsUsed, Joined)
    void Merge(const UserStats& other);
};

struct BattleGroupData {
    int id = 0;          // its place in the set
    int m_mapIndex = 0;  // the difficulty of the event's episode that it plays
    float PercentageCompletion = 0;
    bool IsConquered = false;  // the last place of the map is captured
    double TotalPoints = 0;
    int NumberUsers = 0;
    FIELDS_SOME(id, m_mapIndex, PercentageCompletion, IsConquered, TotalPoints, NumberUsers)

    // While its set is played these have keys of their own; the numbers above follow from them.
    std::vector<BattleGroupNodeData> nodes;
    OrderedMap<std::string, UserStats> userStatsData;
    double CompletionPoints = 0;
    int MaxUsers = 0;

    bool HasUser(const std::string& userName) const { return userStatsData.contains(userName); }
    bool IsFull() const { return NumberUsers >= MaxUsers; }
    bool IsOpen(const BattleMap& map, int node) const;  // a captured place leads there, and it isn't captured itself
    void Count(const BattleMap& map);                   // brings the numbers up to date
};

// What a set is worth to the alliance. A strong one gets more for the same blow; how well it did counts in the next.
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
    int id = 0;  // from 0
    std::int64_t m_StartTimeStamp = 0, m_EndTimeStamp = 0;
    std::string openedBy;
    bool isSettled = false;  // its records have been counted together here, and are gone
    std::vector<BattleGroupData> m_BattleGroupList;
    EventSetScoring Scoring;
    FIELDS(id, m_StartTimeStamp, m_EndTimeStamp, openedBy, isSettled, m_BattleGroupList, Scoring)

    bool IsRunning(std::int64_t now = GameClock::Seconds()) const { return now < m_EndTimeStamp; }
    bool IsOver(std::int64_t now = GameClock::Seconds()) const;  // and nobody fights in it any more
    std::int64_t TimeRemaining() const { return std::max<std::int64_t>(0, m_EndTimeStamp - GameClock::Seconds()); }
    int GroupOf(const std::string& userName) const;  // -1: in none
    float Explored() const;                          // of all its maps together, 0 to 100
    void Count(const std::vector<BattleMap>& maps);
};

// All sets of one event in the data of an alliance, under keys that begin with the league's id.
struct EventSets {
    static constexpr int MostKept = 24;  // older ones are forgotten
    std::vector<EventSetData> sets;
    FIELDS(sets)

    static std::string Key(const std::string& league) { return league + ":"; }
    static std::string LockKey(const std::string& league, int set) { return league + ":" + std::to_string(set); }
    static std::string NodeKey(const std::string& league, int set, int group, int node);
    static std::string StatsKey(const std::string& league, int set, int group, const std::string& userName);

    // Of an opponent whom the whole alliance fights, outside of sets: anew each time that a difficulty is played.
    static std::string TargetKey(const std::string& league, int difficulty, int node, int round);

    // When the event of a league ends. Some days later nobody needs its data any more: the service takes them away.
    static void NoteEnd(const std::string& league, std::int64_t end, const TextMap& known, TextMap& data);
    static std::vector<std::string> Expired(const TextMap& data, std::int64_t now, std::int64_t claimable = 0);

    static EventSets Read(const TextMap& data, const std::string& league, const std::vector<BattleMap>& maps);
    EventSetScoring NextScoring(double prestige) const;  // of the set that follows
    // Opens the next one, and settles the last. What must be written is added to `data`.
    void Open(const std::string& league, EventSetData next, double prestige, TextMap& data);
    void Write(const std::string& league, TextMap& data) const;
};

#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

class QV_Player;

class SyncInfo {
public:
    SyncInfo(std::string uID, std::string uName, double timeSec);
    explicit SyncInfo(std::string_view data);

    std::string uniqueID, userName;
    double progression = 0;
    double timeStampSec = 0;  // when the save was written, by a clock that may be wrong
    bool bIsCompressed = false;
    std::int64_t saves = 0;
    std::int64_t revision = 0;  // revision of the latest service copy that this save includes
    std::string device;         // machine that wrote the save
    // For each start of the game on each machine: number of the last save in which the player had gained or spent
    // something.
    std::map<std::string, std::int64_t> played;

    void Load(std::string_view data);
    std::string Pack() const;
    void Play();
    // Makes this save a successor of the other one, even if both have progress of their own.
    void Follow(const SyncInfo& other);
    bool HasAllOf(const SyncInfo& other) const;
    // Whether this save lists the latest start of the game that the other save lists. If not, `HasAllOf` may be wrong,
    // because a save lists only a limited number of starts.
    bool KnowsLastOf(const SyncInfo& other) const;
    bool IsMatched(const QV_Player* player) const;
    // Whether the save belongs to this player, by id or by name. A player with a new name is also found by the old one.
    bool IsMatched(std::string_view id, std::string_view name, std::string_view previousName) const;
    static inline std::string Start;  // random mark of this start of the game
    // Whether user names are compared without regard to case.
    static inline bool IgnoresCase = false;
};

#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

class QV_Player;

// Stands in every save: whose it is, how far the player had come, and which save it is in their order.
class SyncInfo {
public:
    SyncInfo(std::string uID, std::string uName, double timeSec);
    explicit SyncInfo(std::string_view data);

    std::string uniqueID, userName;
    double progression = 0;
    double timeStampSec = 0;  // for people: clocks can be set
    bool bIsCompressed = false;
    std::int64_t saves = 0;     // one more than that of the save from which it grew
    std::int64_t revision = 0;  // of the service's copy that it has seen last
    std::string device;         // where it was written
    // The last save in which the player had won or spent something, of each start of the game on each machine. So what
    // has grown from a backup that was put back doesn't pass for what had been played after it.
    std::map<std::string, std::int64_t> played;

    void Load(std::string_view data);  // what can't be read keeps its value
    std::string Pack() const;
    void Play();                                 // he wins or spends something
    void Follow(const SyncInfo& other);          // it counts from now on, though he had played on from both
    bool HasAllOf(const SyncInfo& other) const;  // that he had won and spent by then, on all machines
    bool IsMatched(const QV_Player* player) const;
    // By the id, else by the name. A player who was renamed is known by his old name too, in any case of letters.
    bool IsMatched(std::string_view id, std::string_view name, std::string_view previousName) const;
    static inline std::string Start;         // this one's mark, drawn
    static inline bool IgnoresCase = false;  // of user names, as the online service says
};

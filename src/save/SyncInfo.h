#pragma once
#include <string>
#include <string_view>

class QV_Player;

// Stands in every save: whose it is, when it was written, and how far the player had come.
class SyncInfo {
public:
    SyncInfo(std::string uID, std::string uName, double timeSec);
    explicit SyncInfo(std::string_view data);

    std::string uniqueID, userName;
    double progression = 0;
    double timeStampSec = 0;
    double prevTimeStampSec = 0;  // of the save before; never written
    bool bIsCompressed = false;

    void Load(std::string_view data);  // what can't be read keeps its value
    std::string Pack() const;
    bool IsMatched(const QV_Player* player) const;
    // By the id, else by the name. A player who was renamed is known by his old name too, in any case of letters.
    bool IsMatched(std::string_view id, std::string_view name, std::string_view previousName) const;
    static inline bool IgnoresCase = false;  // of user names, as the online service says
};

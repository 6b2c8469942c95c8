#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

// The alliances that the player has left, and when, because a player can't rejoin an alliance immediately. The newest
// five are saved.
class QV_ClansLeft {
public:
    static constexpr const char* SaveKey = "QV_ClansLeft";

    void Add(const std::string& clan_id, std::int64_t timestamp);  // an older time changes nothing
    void Load(const std::string& data);
    std::string Pack() const;  // a JSON object, newest first
    bool HasLeftClan(const std::string& clan_id) const { return ClanLeftTimestamp(clan_id) > 0; }
    // 0: the player hasn't left this alliance, or too long ago.
    std::int64_t ClanLeftTimestamp(const std::string& clan_id) const;

private:
    TextMap clansData_;
};

#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "online/records/QV_Types.h"

class QV_User;
struct QV_ProfileScores;

// One row of a board: a user's, or an alliance's.
class QV_GameScore : public std::enable_shared_from_this<QV_GameScore> {
public:
    std::string userName;  // of an alliance: its name
    std::string firstName, lastName, email, country, customData, extras, clanId, picUrl;
    std::string name;  // to show
    std::string id;    // of the board
    double score = 0;
    std::int64_t rank = 0, rankFriends = 0;
    std::optional<std::int64_t> delta;  // places won or lost; only who took part has one
    std::int64_t totalEntries = -1;
    double totalScore = -1;
    std::int64_t timestamp = 0;
    bool bLocked = false, IsClanBased = false, bIsBot = false;
    Ptr<QV_ProfileScores> profileScores;

    bool DidPlayed() const { return delta.has_value(); }
    bool IsMatched(const std::string& userName) const;
    static Ptr<QV_GameScore> Create(const QV_User& user);
    void CopyFromClan(const std::string& id, const std::string& name);
    Ptr<QV_User> GetUser();
};

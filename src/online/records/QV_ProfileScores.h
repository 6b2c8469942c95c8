#pragma once
#include <optional>
#include <string>

#include "engine/base/Fields.h"
#include "online/records/QV_Types.h"

class QV_User;

// The public scores of a user. What x1 to x20 mean is up to the feature that sets them.
struct QV_ProfileScores {
    std::string type = "QV_Async.QV_ProfileScores";
    std::string userName;
    std::string loggedInOn;  // seconds since 1970, as text
    std::string name;
    int rank = 0, level = 0, played = 0;
    int wins = 0, losses = 0;  // in challenges
    // Fights won and lost as the attacker (`a`) and as the defender (`p`).
    int aWins = 0, aLosses = 0, pWins = 0, pLosses = 0;
    std::string country;
    double latitude = 0, longitude = 0, days = 0, xp = 0, hp = 0, rp = 0;
    double x1 = 0, x2 = 0, x3 = 0, x4 = 0, x5 = 0, x6 = 0, x7 = 0, x8 = 0, x9 = 0, x10 = 0;
    double x11 = 0, x12 = 0, x13 = 0, x14 = 0, x15 = 0, x16 = 0, x17 = 0, x18 = 0, x19 = 0, x20 = 0;
    bool IsClanBased = false;  // always false, but readers of the JSON expect it
    FIELDS(type, userName, loggedInOn, name, rank, level, wins, losses, played, aWins, aLosses, pWins, pLosses, country,
           latitude, longitude, days, xp, hp, rp, x1, x2, x3, x4, x5, x6, x7, x8, x9, x10, x11, x12, x13, x14, x15, x16,
           x17, x18, x19, x20, IsClanBased)

    static Ptr<QV_ProfileScores> Create(const QV_User& user);  // with the user's names and location; all scores are 0
    static Ptr<QV_ProfileScores> Create(const std::string& json);  // null for an empty or unreadable text
    std::optional<double> Find(std::string_view name) const;
    std::string ToJson() const;
};

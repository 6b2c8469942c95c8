#pragma once
#include <optional>

#include "online/clan/QV_ClanWallet.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"

struct GetClanWallet {
    static constexpr ServiceCall Way{GET, "wallet/groups/clan/{clanId}", "wallet"};
    using Reply = QV_ClanWallet;
    std::string clanId;
    FIELDS(clanId)
    void Keep(const QV_ClanWallet& now) const;
};
struct CreditClanWallet {
    static constexpr ServiceCall Way{POST, "wallet/groups/clan/{clanId}/credit", "updated_wallet"};
    using Reply = QV_ClanWallet;
    std::string clanId;
    UserId user;
    Amounts amounts;
    FIELDS(clanId, user, amounts)
    void Keep(const QV_ClanWallet& now) const;
};

struct UpdateClanProfileScores {
    static constexpr ServiceCall Way{POST, "scores/groups/clan/{clanId}/user/{mode}/{id}/set"};
    struct Reply {
        std::optional<ScoreValues> profile_scores;  // all scores as they are now, by the service's names
        FIELDS(profile_scores)
    };
    std::string clanId;
    UserId user;
    std::string league_id;
    TextMap scores;  // "+5" and "-5" change a score, "5" replaces it
    FIELDS(clanId, user, league_id, scores)
    void Keep(const Reply& now) const;
    static UpdateClanProfileScores Own(const TextMap& scores);
};
// Fetches the scores by changing one of them by 0.
struct GetClanProfileScores {
    static constexpr ServiceCall Way = UpdateClanProfileScores::Way;
    using Reply = UpdateClanProfileScores::Reply;
    std::string clanId;
    UserId user;
    std::string e5 = "+0";
    FIELDS(clanId, user, e5)
    void Keep(const Reply& now) const;
};

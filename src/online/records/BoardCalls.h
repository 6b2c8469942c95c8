#pragma once
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

class QV_GameScores;
struct OBException;

// Calls about leaderboards. If a leaderboard is divided, `part` names the part.
struct BoardCall {
    static constexpr int NoBoard = -11002;  // error code: there is no such leaderboard
    // Error code: the leaderboard is for members of an alliance, and the user is in none.
    static constexpr int NoMember = -11003;
    using Reply = Ptr<QV_GameScores>;
    UserId user;
    std::string lb_id;
    FIELDS(user, lb_id)
    void Keep(const Reply& board) const;
    void KeepRefusal(const OBException& error) const;
};
struct GetBoard : BoardCall {  // some rows from `start` on, and the user's own
    static constexpr ServiceCall Way{GET, "leaderboards/user/{mode}/{id}", "leaderboards"};
    int start = 0, limit = 0;
    TextMap part;
    FIELDS_OF(BoardCall, start, limit, part)
    static GetBoard Own(const std::string& board, int rows, const TextMap& part = {});
};
struct GetBoardAround : BoardCall {  // the rows on both sides of the user's own, and the first ones
    static constexpr ServiceCall Way{GET, "leaderboards/user/{mode}/{id}/{lb_id}/nearby", "leaderboards"};
    int top = 0, limit = 0;
    std::optional<int> higher, lower;  // null: `limit` decides
    TextMap part;
    FIELDS_OF(BoardCall, top, limit, higher, lower, part)
    static GetBoardAround Own(const std::string& board, int top, int around, const TextMap& part = {});
};

// Removes the scores from a leaderboard or a part of it, or sets them all to the same value.
struct ClearBoard {
    static constexpr ServiceCall Way{POST, "leaderboards/clear"};
    using Reply = Done;
    std::string lb_id, action = "clear", filter = "all";
    std::optional<double> reset_score;
    TextMap part;
    FIELDS(lb_id, action, filter, reset_score, part)
    static ClearBoard To(const std::string& board, std::optional<double> score, const TextMap& part = {});
    void Keep(const Reply&) const;
};

#pragma once
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

class QV_GameScores;
struct OBException;

// What can be asked about boards. `part` names the part of a divided one. The league that a board belongs to keeps the
// answer, and QV_GameScores::OnLoadedEvent tells it to everybody.
struct BoardCall {
    static constexpr int NoBoard = -11002;   // the code of a refusal: there is none of that id
    static constexpr int NoMember = -11003;  // it is for members of an alliance, and the user is in none
    using Reply = Ptr<QV_GameScores>;
    UserId user;
    std::string lb_id;
    FIELDS(user, lb_id)
    void Keep(const Reply& board) const;
    void KeepRefusal(const OBException& error) const;
};
struct GetBoard : BoardCall {  // its first rows, and the user's
    static constexpr ServiceCall Way{GET, "leaderboards/user/{mode}/{id}", "leaderboards"};
    int start = 0, limit = 0;
    TextMap part;
    FIELDS_OF(BoardCall, start, limit, part)
    static GetBoard Own(const std::string& board, int rows, const TextMap& part = {});
};
struct GetBoardAround : BoardCall {  // the rows on both sides of the user's, and the first ones
    static constexpr ServiceCall Way{GET, "leaderboards/user/{mode}/{id}/{lb_id}/nearby", "leaderboards"};
    int top = 0, limit = 0;
    std::optional<int> higher, lower;  // none: the service chooses
    TextMap part;
    FIELDS_OF(BoardCall, top, limit, higher, lower, part)
    static GetBoardAround Own(const std::string& board, int top, int around, const TextMap& part = {});
};

// Takes everybody's score off a board, or sets it anew. For the makers: in the game each event has boards of its own,
// and what a set of an alliance's event has brought stays on them.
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

#pragma once
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Friends.h"

// A challenge: two players fight for points, each at a time of their choice.

struct Challenged : UserId {
    static constexpr std::string_view Prefix = "oppn:";
};
struct ChallengeCall {
    struct Reply {
        std::string sess_id;
        FIELDS(sess_id)
    };
    UserId user;
    Challenged other;
    double score = 0;
    std::string robots;  // the robots in the player's fight, the player's own first
    FIELDS(user, other, score, robots)
    void Keep(const Reply&) const;
};
struct SendChallenge : ChallengeCall {
    static constexpr ServiceCall Way{POST, "session/challenge/{mode}/{id}/new"};
};
// The player begins the fight in answer to a challenge.
struct JoinSession {
    static constexpr ServiceCall Way{POST, "session/{sess_id}/{mode}/{id}/join"};
    using Reply = Done;
    std::string sess_id;
    UserId user;
    FIELDS(sess_id, user)
    void Keep(const Reply&) const;
};
struct ReplyChallenge : ChallengeCall {
    static constexpr ServiceCall Way{POST, "session/challenge/{sess_id}/{mode}/{id}/reply"};
    std::string sess_id;
    FIELDS_OF(ChallengeCall, sess_id)
};
struct GetChallenges {
    static constexpr ServiceCall Way{.type = GET, .path = "session/{mode}/{id}/active", .inBackground = true};
    struct Reply {
        List<QV_Challenge> sessions;
        FIELDS(sessions)
    };
    UserId user;
    FIELDS(user)
    static void Refresh();
    static void HideAnswered();  // leaves out challenges that the player has answered, while the answer is being sent
    void Keep(const Reply& now) const;
};
struct GetDuels {  // how often the player has won and lost against another player, in duels and other modes
    static constexpr ServiceCall Way{.type = GET, .path = "session/{mode}/{id}/duels", .inBackground = true};
    struct Reply {
        int won = 0, lost = 0;
        FIELDS(won, lost)
    };
    UserId user;
    Challenged other;
    FIELDS(user, other)
};
struct CloseSession {  // the player has seen the result, or doesn't want to fight
    static constexpr ServiceCall Way{POST, "session/{sess_id}/{mode}/{id}/delete"};
    using Reply = Done;
    std::string sess_id;
    UserId user;
    FIELDS(sess_id, user)
    void Keep(const Reply&) const;
};

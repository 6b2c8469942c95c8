#pragma once
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Friends.h"

// A fight for points between two players, each at his own hour. The player's record of them follows:
// QV_Friends::challenges. Each side fights once, so there are no turns, rounds or moves to tell, and no attributes to
// change meanwhile: the service keeps the two results, decides, and always tells the other side by itself.

struct Challenged : UserId {
    static constexpr std::string_view Prefix = "oppn:";
};
struct ChallengeCall {
    struct Reply {
        std::string sess_id;  // for which the points count
        FIELDS(sess_id)
    };
    UserId user;
    Challenged other;
    double score = 0;
    std::string robots;  // that stood in the ring, his own first: so he finds them again
    FIELDS(user, other, score, robots)
    void Keep(const Reply&) const;
};
struct SendChallenge : ChallengeCall {
    static constexpr ServiceCall Way{POST, "session/challenge/{mode}/{id}/new"};
};
struct JoinSession {  // the player begins his answer: from now on it is waited for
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
    static constexpr ServiceCall Way{.type = GET, .path = "session/{mode}/{id}/active", .isAside = true};
    struct Reply {
        List<QV_Challenge> sessions;
        FIELDS(sessions)
    };
    UserId user;
    FIELDS(user)
    static void Refresh();
    static void HideAnswered();  // whose answer is on its way
    void Keep(const Reply& now) const;
};
struct GetDuels {  // how those between the two ended, whether they are friends or not
    static constexpr ServiceCall Way{.type = GET, .path = "session/{mode}/{id}/duels", .isAside = true};
    struct Reply {
        int won = 0, lost = 0;  // by the player
        FIELDS(won, lost)
    };
    UserId user;
    Challenged other;
    FIELDS(user, other)
};
struct CloseSession {  // it is decided, and the player has seen it; or he doesn't want to fight
    static constexpr ServiceCall Way{POST, "session/{sess_id}/{mode}/{id}/delete"};
    using Reply = Done;
    std::string sess_id;
    UserId user;
    FIELDS(sess_id, user)
    void Keep(const Reply&) const;
};

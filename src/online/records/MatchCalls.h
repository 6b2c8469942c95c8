#pragma once
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"
#include "online/records/SoundList.h"

class QV_Friend;
class QV_Session;
class QV_User;

// Finds players whose level, "rp" or "xp" lies within `delta` of this player's, the nearest first, and this player's
// friends.
struct FindOpponents {
    static constexpr ServiceCall Way{.type = GET, .path = "lobby/{mode}/{id}", .inBackground = true};
    template <class T>
    struct Page {
        List<T> data;
        FIELDS(data)
    };
    struct Reply {
        Page<QV_User> all;
        Page<QV_Friend> friends;
        FIELDS(all, friends)
    };
    UserId user;
    std::string compare = "level";
    double delta = 3;
    int start = 0, limit = 10;
    FIELDS(user, compare, delta, start, limit)
};

// Finds random opponents. `query` narrows them down, by names that the service's rules know.
struct GetOpponents {
    static constexpr ServiceCall Way{
        .type = GET, .path = "lobby/{mode}/{id}/random", .answer = "random", .attempts = 1, .patience = 60};
    struct Reply {
        SoundList<QV_User> data;
        FIELDS(data)
    };
    UserId user;
    std::string compare = "level", delta = "3", epsilon = "5";
    int limit = 5;
    std::string exclude_friends = "0";
    TextMap query;
    FIELDS(user, compare, delta, epsilon, limit, exclude_friends, query)
};

// Sends a finished fight, for the histories of both players. A temporary fight (`temp_sess`) enters neither.
struct SendSession {
    static constexpr ServiceCall Way{POST, "session/{mode}/{id}/new_completed"};
    struct Reply {
        std::string sess_id;
        ScoreValues your_profile_scores;
        std::int64_t start_time_timestamp = 0;
        FIELDS(sess_id, your_profile_scores, start_time_timestamp)
    };
    struct Opponent : UserId {
        static constexpr std::string_view Prefix = "oppn:";
    };
    struct Attached : TextMap {
        static constexpr std::string_view Prefix = "custom:";
    };
    UserId user;
    Opponent oppn;
    double my_score = 0;
    std::string oppn_score, result, league_id, temp_sess, send_notification = "1";
    Attached custom;
    Ptr<QV_Session> session;  // not sent: the record that the game keeps
    FIELDS_SOME(user, oppn, my_score, oppn_score, result, league_id, temp_sess, send_notification, custom)
    static SendSession Of(QV_Session& session);  // also fills in the winner of `session`
    void Keep(const Reply& now) const;
};

struct GetSessions {
    static constexpr ServiceCall Way{GET, "profile/{mode}/{id}/history", "history"};
    struct Reply {
        int count = 0;
        SoundList<QV_Session> data;  // the newest first
        FIELDS(count, data)
    };
    UserId user;
    int start = 0, limit = 20;
    std::string order = "desc";
    FIELDS(user, start, limit, order)
    void Keep(const Reply& now) const;
};

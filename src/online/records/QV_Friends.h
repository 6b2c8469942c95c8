#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>

#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"
#include "online/backend/ServiceCall.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/records/QV_Types.h"

class QV_User;

// A friend of the player, or a person whom the player only knows from outside the game.
class QV_Friend {
public:
    std::string id, userName, name;  // `name` is for display
    std::string source, picUrl;
    QV_Friend_Status status = QV_Friend_Status::None;
    Ptr<QV_User> user;      // null if the friend doesn't play
    int won = 0, lost = 0;  // the player's fights against this friend, in duels and other modes

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

class QV_FriendRequest {
public:
    std::string id, userName, name;
    Ptr<QV_User> user;
    UserId sender;               // the first known id of this user
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never
    int won = 0, lost = 0;

    bool IsOpen() const;
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// A list that the service sends page by page. It stays as it was until the last page has come.
template <class T>
class PagedList : public List<T> {
public:
    // `told`: number of entries that the service has sent, with unreadable ones. Returns true if the list was replaced.
    bool AddPage(int start, const List<T>& page, int told, bool isLast) {
        if (start == 0) coming_.clear(), next_ = 0;
        if (start != next_) return false;
        next_ += told;
        // The list may shift between the requests for two pages, so an entry may come twice.
        for (const auto& one : page) {
            auto known = std::ranges::find(coming_, one->id, [](auto& other) { return other->id; });
            if (known == coming_.end()) coming_.push_back(one);
            else *known = one;
        }
        if (isLast) static_cast<List<T>&>(*this) = std::move(coming_);
        return isLast;
    }

private:
    List<T> coming_;
    int next_ = 0;
};

class QV_Challenge {
public:
    std::string id, userName;
    Ptr<QV_User> user;
    bool isMine = false;
    int own = 0, theirs = 0;  // points; 0 before the fight
    std::string robots;       // the robots in the player's fight, the player's own first
    std::string theirRobots;  // the robots in the other player's fight; empty before it, and always for bots
    int won = 0, lost = 0;    // the player's fights against this opponent, in duels and other modes
    // "win", "loss" or "tie" for the player. Empty: not decided yet. "declined" or "closed": the other player didn't
    // fight. "late": this player didn't fight in time.
    std::string result;
    std::int64_t endsAt = 0;  // seconds since 1970
    FIELDS_SOME(CALLED(sess_id) id, CALLED(oppn) user, CALLED(creator) isMine, CALLED(score.you) own,
                CALLED(score.oppn) theirs, robots, CALLED(oppn_robots) theirRobots, won, lost, result,
                CALLED(end_time_timestamp) endsAt)

    bool IsOver() const;  // the time is over, and the service will soon send the result
    bool IsUnfought() const { return result == "declined" || result == "closed" || result == "late"; }
    bool Waits() const { return !isMine || !result.empty(); }  // it's the player's turn, to fight or to see the result
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

class QV_Friends {
public:
    static QV_Friends& Own();
    static inline Event<> OnChangedEvent;
    std::string userName;
    PagedList<QV_Friend> friendList;
    List<QV_Challenge> challenges;  // undecided, or with a result that the player hasn't seen

    Ptr<QV_Friend> Find(const std::string& userName) const;
    // The player's challenge with this user. If there are several, one that ended without a fight comes first.
    Ptr<QV_Challenge> ChallengeWith(const std::string& userName) const;
    // An undecided challenge with this user. One that the user has begun comes before the player's own.
    Ptr<QV_Challenge> OpenWith(const std::string& userName) const;
    Ptr<QV_Challenge> StandingWith(const std::string& userName) const;
    Ptr<QV_Challenge> FindChallenge(const std::string& id) const;
    bool IsFriend(const std::string& userName) const { return bool(Find(userName)); }
};

class QV_FriendRequests {
public:
    static QV_FriendRequests& Own();
    std::string userName;
    List<QV_FriendRequest> requestList;
    List<QV_User> asked;  // users whom the player has asked and who haven't answered

    int PendingReplies() const;
    Ptr<QV_FriendRequest> Find(const std::string& userName) const;
    bool IsAsked(const std::string& userName) const;
    void Remove(const std::string& id);
};

// A friend's request for units of an item. Each friend can give one.
class QV_GiftRequest : public QV_ClanActivityItemRequested {
public:
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

class QV_GiftRequests {
public:
    static QV_GiftRequests& Own();
    std::string userName;
    PagedList<QV_GiftRequest> requestList;
    std::int64_t mayAskAt = 0;  // when the player may ask friends again, in seconds since 1970; 0: now

    int PendingReplies() const;
    Ptr<QV_GiftRequest> GetGiftRequest(const std::string& userName) const;
    void Update();
    void Remove(const std::string& id);
};

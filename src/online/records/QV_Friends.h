#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>

#include "engine/base/Event.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/records/QV_Types.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_User;

// One whom the player has made his friend, or whom he only knows from outside the game.
class QV_Friend {
public:
    std::string id, userName, name;  // the last one is to show
    std::string source, picUrl;
    QV_Friend_Status status = QV_Friend_Status::None;
    Ptr<QV_User> user;      // none of who doesn't play
    int won = 0, lost = 0;  // by the player, against him

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// Somebody wants to be the player's friend.
class QV_FriendRequest {
public:
    std::string id, userName, name;
    Ptr<QV_User> user;
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never
    int won = 0, lost = 0;

    bool IsOpen() const;  // its time has not run out
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// A list that is told page by page. Until the last page is there, it stays as it was; of two readings at once, one goes
// on.
template <class T>
class PagedList : public List<T> {
public:
    // `told`: as many as the service counts on it. True: the list is new.
    bool AddPage(int start, const List<T>& page, int told, bool isLast) {
        if (start == 0) coming_.clear(), next_ = 0;
        if (start != next_) return false;
        next_ += told;
        for (const auto& one : page) {  // a friendship may have begun between two pages: then one comes twice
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

// A fight for points between the player and another one.
class QV_Challenge {
public:
    std::string id, userName;
    Ptr<QV_User> user;        // the other one
    bool isMine = false;      // the player began it
    int own = 0, theirs = 0;  // points, once they are there
    std::string robots;       // that stood in the player's ring, his own first, as his game has sent them
    std::string theirRobots;  // that stood in the other one's, once he has fought
    int won = 0, lost = 0;    // by the player, against him, with this one
    // "win", "loss" or "tie", for the player; none yet: it goes on. "declined" or "closed": the other one didn't fight;
    // "late": the player didn't.
    std::string result;
    std::int64_t endsAt = 0;  // seconds since 1970

    bool IsOver() const;  // its time is: the service is about to tell how it has ended
    bool IsUnfought() const { return result == "declined" || result == "closed" || result == "late"; }
    bool Waits() const { return !isMine || !result.empty(); }  // for the player
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

class QV_Friends {
public:
    static QV_Friends& Own();              // of who is signed in
    static inline Event<> OnChangedEvent;  // the friends, or what waits between them and the player
    std::string userName;                  // the player's
    PagedList<QV_Friend> friendList;
    List<QV_Challenge> challenges;  // that go on, or whose end the player has not seen

    Ptr<QV_Friend> Find(const std::string& userName) const;
    Ptr<QV_Challenge> ChallengeWith(const std::string& userName) const;  // what waits for the player first
    Ptr<QV_Challenge> OpenWith(const std::string& userName) const;       // that goes on: his before the player's own
    Ptr<QV_Challenge> StandingWith(const std::string& userName) const;   // the player's own, that goes on
    Ptr<QV_Challenge> FindChallenge(const std::string& id) const;
    bool IsFriend(const std::string& userName) const { return bool(Find(userName)); }
};

class QV_FriendRequests {
public:
    static QV_FriendRequests& Own();  // of who is signed in
    std::string userName;             // the player's
    List<QV_FriendRequest> requestList;
    List<QV_User> asked;  // by the player, and they have not answered

    int PendingReplies() const;
    Ptr<QV_FriendRequest> Find(const std::string& userName) const;
    bool IsAsked(const std::string& userName) const;
    void Remove(const std::string& id);
};

// A friend asks the player for units of an item. Each friend can give one. What is given has no list of its own, and
// nothing there to claim or to expire: it lies in the receiver's inventory until his game takes it (QV_AsyncInventory).
class QV_GiftRequest : public QV_ClanActivityItemRequested {
public:
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// What the player's friends ask for, and when he may ask them himself again.
class QV_GiftRequests {
public:
    static QV_GiftRequests& Own();  // of who is signed in
    std::string userName;           // the player's
    PagedList<QV_GiftRequest> requestList;
    std::int64_t mayAskAt = 0;  // seconds since 1970; 0: now

    int PendingReplies() const;
    Ptr<QV_GiftRequest> GetGiftRequest(const std::string& userName) const;  // an open one of this friend
    void Update();                                                          // some end by themselves
    void Remove(const std::string& id);
};

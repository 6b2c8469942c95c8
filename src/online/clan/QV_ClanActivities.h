#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/clan/QV_ClanActivity.h"

// What happened in the player's alliance; what was said in its room is the chat's. What it reports of members, roles
// and the owner goes into the alliance's record at once.
class QV_ClanActivities {
public:
    explicit QV_ClanActivities(QV_Clan& clan) : clan_(clan) {}

    const List<QV_ClanActivity>& Activities() const { return activities_; }
    int Count() const { return int(activities_.size()); }
    std::int64_t lastActivityTimeStamp = 0;  // of the newest one that came from the service

    struct Donation {
        Ptr<QV_ClanActivity> activity;
        Ptr<QV_User> user;  // who gave
        int quantity = 0;
    };
    struct News {
        List<QV_ClanActivity> added;
        std::vector<Donation> received;  // by the player since his login: what came before is in his inbox
        bool membersChanged = false, detailsChanged = false, requestsChanged = false;  // and are worth asking for
    };
    // Takes in what the service tells; what is already known raises no event.
    News Follow(const List<QV_ClanActivity>& told);

    Ptr<QV_ClanActivity> GetActivity(const std::string& id) const;
    List<QV_ClanActivity> GetActivities(ActivityType type, const std::string& userName = "") const;
    void FollowNewName(const std::string& before, const std::string& now);  // of a member
    void Update();                                                          // the countdowns of requests
    void Clear();

private:
    void Add(const Ptr<QV_ClanActivity>& told);
    void AddGift(const Ptr<QV_ClanActivity>& told);
    bool HasPlace(const QV_ClanActivity& request) const;
    void FollowMembers(const QV_ClanActivity& activity);
    void RemoveGiftingActivities(const std::string& userName, std::int64_t until);  // what he asked for
    void ChangeRole(const Ptr<QV_User>& user, ::ClanRole role);
    void TransferOwnership(const QV_ClanActivity& activity);
    QV_Clan& clan_;
    List<QV_ClanActivity> activities_;
    News news_;
};

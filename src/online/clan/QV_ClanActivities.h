#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/clan/QV_ClanActivity.h"

class QV_Clan;

// The news feed of the player's alliance, without the chat. News about members, roles and the owner also update the
// alliance's record.
class QV_ClanActivities {
public:
    explicit QV_ClanActivities(QV_Clan& clan) : clan_(clan) {}

    const List<QV_ClanActivity>& Activities() const { return activities_; }
    int Count() const { return int(activities_.size()); }
    std::int64_t lastActivityTimeStamp = 0;  // of the newest entry from the service

    struct Donation {
        Ptr<QV_ClanActivity> activity;
        Ptr<QV_User> user;
        int quantity = 0;
    };
    struct News {
        List<QV_ClanActivity> added;
        std::vector<Donation> received;  // gifts to the player since the login
        // The members, the alliance's details or the join requests should be fetched again.
        bool membersChanged = false, detailsChanged = false, requestsChanged = false;
    };
    // Adds entries of the service. Known ones aren't reported again.
    News Follow(const List<QV_ClanActivity>& told);

    Ptr<QV_ClanActivity> GetActivity(const std::string& id) const;
    List<QV_ClanActivity> GetActivities(ActivityType type, const std::string& userName = "") const;
    void FollowNewName(const std::string& before, const std::string& now);
    void Update();
    void Clear();

private:
    void Add(const Ptr<QV_ClanActivity>& told);
    void AddGift(const Ptr<QV_ClanActivity>& told);
    bool HasPlace(const QV_ClanActivity& request) const;
    void FollowMembers(const QV_ClanActivity& activity);
    // Removes the item requests that this member has made up to `until`.
    void RemoveGiftingActivities(const std::string& userName, std::int64_t until);
    void ChangeRole(const Ptr<QV_User>& user, ::ClanRole role);
    void TransferOwnership(const QV_ClanActivity& activity);
    QV_Clan& clan_;
    List<QV_ClanActivity> activities_;
    News news_;
};

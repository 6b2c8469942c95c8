#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/clan/QV_ClanActivity.h"

class ActivityReader;

// What happened in the player's alliance; what was said in its room is the chat's. What it reports of members, roles
// and the owner goes into the alliance's record at once.
class QV_ClanActivities {
public:
    explicit QV_ClanActivities(QV_Clan& clan) : clan_(clan) {}

    const List<QV_ClanActivity>& Activities() const { return activities_; }
    int Count() const { return int(activities_.size()); }
    std::int64_t lastActivityTimeStamp = 0;  // of the newest one that came from the service

    // Adds it, or changes the entry that it belongs to; none when it has no place here.
    Ptr<QV_ClanActivity> AddActivity(const OBActivityRecord& record);
    void Tidy();  // after a batch: by time, without what is over

    // What the activities since the last time make worth asking for, and telling. Whoever polls takes it.
    struct Donation {
        Ptr<QV_ClanActivity> activity;
        Ptr<QV_User> user;  // who asks, or who gave
        int quantity = 0;
    };
    struct News {
        bool membersChanged = false, detailsChanged = false, requestsChanged = false, itemsChanged = false;
        std::string tag;                            // the type of the newest activity that changed the members
        std::vector<Donation> requested, received;  // by other members; by the player
    };
    News TakeNews();

    Ptr<QV_ClanActivity> GetActivity(const std::string& id) const;
    List<QV_ClanActivity> GetActivities(ActivityType type, const std::string& userName = "") const;
    Ptr<QV_ClanActivityItemRequested> GetItemRequestActivity(const std::string& requestId) const;
    List<QV_ClanActivity> GetUserMissedGiftingActivities(std::int64_t since) const;  // gifts to the player
    void RemoveActivity(const std::string& id);
    void RemoveActivities(ActivityType type, const std::string& userName = "");
    void RemoveGiftingActivities(const std::string& userName, std::int64_t until);  // what he asked for
    void Update();                                                                  // the countdowns of requests
    void Clear();

private:
    bool HasPlace(const QV_ClanActivity& request) const;
    void Follow(const Ptr<QV_ClanActivity>& activity);
    void FollowGift(const Ptr<QV_ClanActivity>& activity, ActivityReader& reader);
    void ChangeRole(const Ptr<QV_User>& user, ::ClanRole role);
    void TransferOwnership(const QV_ClanActivity& activity);
    QV_Clan& clan_;
    List<QV_ClanActivity> activities_, userLeft_;
    News news_;
};

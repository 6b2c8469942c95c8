#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

// A reward for the whole alliance, such as a multiplier of its points.
class QV_ClanReward {
public:
    // With an empty id, the reward gets a new one.
    QV_ClanReward(std::string id, std::string customData, std::string type, std::int64_t expireOn);
    explicit QV_ClanReward(const std::string& packed);

    std::string id, type;
    std::string customData;     // of the feature that created the reward
    std::int64_t expireOn = 0;  // seconds since 1970; below 1: never

    bool IsExpired() const;
    std::string Pack() const;
};

// The rewards of the player's alliance. They are stored in the data that its members share, each under its own key. The
// member who has earned a reward writes it there himself: see AllianceBoostManager::HandOver. Any member's game deletes
// expired ones.
class QV_ClanPerformanceRewards {
public:
    static constexpr const char* KeyPrefix = "PERFRWD::";
    static constexpr const char* DeletionLock = "PERFRWD::Expired::";  // held while expired rewards are deleted
    static std::string GetKey(const std::string& id);                  // key of a reward in the shared data
    void Follow(const TextMap& data);                                  // makes the list equal to the shared data
    List<QV_ClanReward> GetRewards(const std::string& type) const;
    TextMap Expired() const;  // the change of the shared data that deletes them
    void Clear() { rewards_.clear(); }

private:
    List<QV_ClanReward> rewards_;
};

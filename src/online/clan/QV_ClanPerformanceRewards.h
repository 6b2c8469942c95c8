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
    std::string customData;
    std::int64_t expireOn = 0;  // seconds since 1970; below 1: never

    bool IsExpired() const;
    std::string Pack() const;
};

// The rewards of the player's alliance. They are stored in the data that its members share, each under its own key.
class QV_ClanPerformanceRewards {
public:
    static constexpr const char* KeyPrefix = "PERFRWD::";
    static constexpr const char* DeletionLock = "PERFRWD::Expired::";
    static std::string GetKey(const std::string& id);
    void Follow(const TextMap& data);  // adds new rewards and removes missing ones; known ones stay as they are
    List<QV_ClanReward> GetRewards(const std::string& type) const;
    TextMap Expired() const;
    void Clear() { rewards_.clear(); }

private:
    List<QV_ClanReward> rewards_;
};

#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/clan/ClanChange.h"
#include "online/records/QV_Types.h"

class QV_Clan;

// Something that the whole alliance was given, such as a multiplier of its points.
class QV_ClanReward {
public:
    QV_ClanReward(std::string id, std::string customData, std::string type, std::int64_t expireOn);  // no id: a new one
    explicit QV_ClanReward(const std::string& packed);

    std::string id, type;
    std::string customData;     // of the feature that made it
    std::int64_t expireOn = 0;  // seconds since 1970; below 1: never

    bool IsExpired() const;
    std::int64_t TimeRemaining() const;
    void Expire();  // now
    std::string Pack() const;
};

// The rewards of the player's alliance. They live in the data that its members share, each under a key of its own, and
// are written under a lock: one change at a time.
class QV_ClanPerformanceRewards : public engine::Tracked {
public:
    ~QV_ClanPerformanceRewards() { ExpireMark(); }
    void Initialize(QV_Clan& clan);  // from now on it follows the alliance's shared data
    bool IsValid() const { return clan_; }

    // With `syncToServer` it is written for all members, and stands here once the service has confirmed it.
    Ptr<QV_ClanReward> AddReward(Ptr<QV_ClanReward> reward, bool syncToServer);
    Ptr<QV_ClanReward> GetReward(const std::string& id) const;
    bool HasReward(const std::string& id) const { return bool(GetReward(id)); }
    List<QV_ClanReward> GetRewards(const std::string& type, const std::string& idPrefix = "") const;
    int Count() const { return int(rewards_.size()); }
    static std::string GetKey(const std::string& id);  // under which it lies in the shared data
    void Update();                                     // takes away what has run out
    void Clear();

private:
    bool IsBusy() const { return !underWay_.empty(); }
    void Follow(const TextMap& data);
    void OnWritten(ClanChange::Outcome outcome);

    QV_Clan* clan_ = nullptr;
    List<QV_ClanReward> rewards_;
    TextMap waiting_, underWay_;  // changes of the shared data; an empty text takes a reward away
    std::int64_t notBefore_ = 0;
};

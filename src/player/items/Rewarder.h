#pragma once
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/Timer.h"
#include "engine/base/Event.h"

class IReward {
public:
    virtual ~IReward() = default;
    virtual std::string Type() const = 0;
    virtual int Amount() const = 0;
    virtual void Update(double /*deltaSeconds*/) {}
    bool IsDeliverable() const { return Amount() > 0; }
};

class Poller {
public:
    template <class Predicate, class Callback>
    Poller& Add(Predicate predicate, Callback callback) {
        polls.push_back([=, value = predicate()](bool updateWithPrevious) mutable {
            auto now = predicate();
            if (now == value) return;
            auto before = std::exchange(value, now);
            callback(updateWithPrevious ? before : now);
        });
        return *this;
    }
    // Calls back for each value that has changed, with the new value, or with `updateWithPrevious` the one before.
    void Poll(bool updateWithPrevious = false) {
        for (auto& poll : polls) poll(updateWithPrevious);
    }

private:
    std::vector<std::function<void(bool)>> polls;
};

// Reports when a reward becomes available, and when none is left.
class Rewarder : public Component, public ITimer {
public:
    using Rewards = std::vector<const IReward*>;
    std::vector<std::unique_ptr<IReward>> rewards;
    Poller poller;

    Event<bool> RewardAvaliblity;
    Event<const Rewards&> RewardDelivery;

    void Start() override;
    void TimelyUpdate(double deltaSeconds) override;
    bool rewardsAvaliable() const { return !Deliverable().empty(); }
    void ClaimAvaliablity();

private:
    Rewards Deliverable() const;
};

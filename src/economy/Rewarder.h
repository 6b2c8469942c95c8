#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "core/Timer.h"
#include "engine/base/Event.h"

// A reward that time brings.
class IReward {
public:
    virtual ~IReward() = default;
    virtual std::string Type() const = 0;
    virtual int Amount() const = 0;  // how many of them the player can take now
    virtual void Update(double /*deltaSeconds*/) {}
    bool IsDeliverable() const { return Amount() > 0; }
};

// Calls back when a value has changed since it was last asked for.
class Poller {
public:
    template <class Predicate, class Callback>  // the callback takes the new value
    Poller& Add(Predicate predicate, Callback callback) {
        polls.push_back([=, value = predicate()]() mutable {
            if (auto now = predicate(); now != value) callback(value = now);
        });
        return *this;
    }
    void Poll() {
        for (auto& poll : polls) poll();
    }

private:
    std::vector<std::function<void()>> polls;
};

// Tells when there is something to take, and when there no longer is. The timer beside it moves the rewards on.
class Rewarder : public Component, public ITimer {
public:
    using Rewards = std::vector<const IReward*>;
    std::vector<std::unique_ptr<IReward>> rewards;
    Poller poller;  // for whatever else may change with time

    Event<bool> RewardAvaliblity;
    Event<const Rewards&> RewardDelivery;

    void Start() override;
    void TimelyUpdate(double deltaSeconds) override;
    bool rewardsAvaliable() const { return !Deliverable().empty(); }
    void ClaimAvaliablity();  // names those that can be taken, if any

private:
    Rewards Deliverable() const;
};

#pragma once
#include <memory>

namespace engine {

// When the object is destroyed, its subscriptions to events and its callbacks end, too. A copy starts without any.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}
    Tracked& operator=(const Tracked&) { return *this; }

    std::weak_ptr<const void> AliveMark() const {
        if (!mark_ && !expired_) mark_ = std::make_shared<char>();
        return mark_;
    }

protected:
    ~Tracked() = default;
    // Ends all subscriptions and callbacks of this object now, before its memory is freed.
    void ExpireMark() { mark_.reset(), expired_ = true; }
    void RenewMark() { mark_.reset(); }  // like `ExpireMark`, but the object can subscribe again

private:
    mutable std::shared_ptr<char> mark_;
    bool expired_ = false;
};

}  // namespace engine

#pragma once
#include <memory>

namespace engine {

// Whatever subscribes to events or is called back later derives from this: when it goes, its subscriptions and
// callbacks go dead with it. A copy is another subscriber and starts without any.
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
    // Everything that was tied to this object ends now, before its memory goes.
    void ExpireMark() { mark_.reset(), expired_ = true; }
    void RenewMark() { mark_.reset(); }  // the same, but it begins anew

private:
    mutable std::shared_ptr<char> mark_;
    bool expired_ = false;
};

}  // namespace engine

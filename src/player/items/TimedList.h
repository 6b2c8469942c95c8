#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

// A list of entries that expire. Expired ones are kept aside and may come back, because the clock may have been ahead.
template <class Entry>
class TimedList : public std::vector<Ptr<Entry>> {
public:
    using List = std::vector<Ptr<Entry>>;

    const List& Ended() const { return ended_; }
    List All() const {
        List all = *this;
        all.insert(all.end(), ended_.begin(), ended_.end());
        return all;
    }
    void Read(const Ptr<Entry>& entry, bool isOver) { isOver ? ended_.push_back(entry) : this->push_back(entry); }

    template <class Test>
    void Forget(Test test) {
        Take(ended_, test);
    }

    // Returns whether an entry has expired or come back. `tell` hears of each expired entry just before it leaves the
    // list, and can still count it.
    template <class Test>
    bool Update(Test isOver, const engine::Callback<const Entry&>& tell = {}) {
        const List back = Take(ended_, [&](Entry& entry) { return !isOver(entry); });
        List over;
        for (const Ptr<Entry>& entry : List(*this)) {
            if (!isOver(*entry)) continue;
            tell(*entry);
            over.push_back(entry);
            std::erase(*this, entry);
        }
        // Drops only entries that had expired earlier. If the clock jumps ahead, many entries expire together, and all
        // of them must be able to come back.
        if (!over.empty() && std::ssize(ended_) > MaxEnded) ended_.erase(ended_.begin(), ended_.end() - MaxEnded);
        ended_.insert(ended_.end(), over.begin(), over.end());
        this->insert(this->end(), back.begin(), back.end());
        return !back.empty() || !over.empty();
    }

private:
    static constexpr std::ptrdiff_t MaxEnded = 300;

    template <class Test>
    static List Take(List& from, Test test) {
        const auto taken = std::ranges::stable_partition(from, [&](auto& entry) { return !test(*entry); });
        List entries(taken.begin(), taken.end());
        from.erase(taken.begin(), taken.end());
        return entries;
    }

    List ended_;
};

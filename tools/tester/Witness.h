#pragma once
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/Currency.h"
#include "engine/base/Tracked.h"

// Remembers what the screens have said, and holds the next ones against it: money that came or went without a word, and
// robots that change between the map and the ring.
class Witness : public engine::Tracked {
public:
    Witness();
    ~Witness() { ExpireMark(); }
    void Watch();                                  // reads the screen: often, since some texts stay for a moment only
    std::vector<std::string> Doubts(bool isHome);  // once nothing moves; at home all has been told
    bool IsAllTold() const;                        // of the gains
    void Forget();                                 // things have happened that he couldn't see

private:
    struct Change {
        eCurrency currency;
        std::int64_t amount;
        int since;  // reading
    };
    bool WasRead(std::int64_t number, int since) const;
    bool WasReadInParts(std::int64_t number, int since) const;
    bool WasTold(std::size_t gain) const;
    bool WasTakenBack(eCurrency currency, std::int64_t amount);
    void SeeRobots();
    void CompareRatings();

    int now_ = 0;                          // readings
    std::map<std::int64_t, int> numbers_;  // and when each was read last
    std::map<std::int64_t, int> prizes_;   // those of them that stood on a prize's tile
    std::vector<Change> gains_;
    std::vector<std::string> doubts_;
    std::set<std::string> onStage_;  // the looks of who stood on the last page of the menus
};

#pragma once
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/Currency.h"
#include "engine/base/Tracked.h"

// Remembers what the screens have said and finds contradictions: money that came or went without a word, and robots
// that change between the menu and the fight.
class Witness : public engine::Tracked {
public:
    Witness();
    ~Witness() { ExpireMark(); }
    void Watch();  // to be called often, because some texts are shown only briefly
    // Returns the contradictions found so far. To be called when nothing moves. At home, the screens must have
    // explained all gains.
    std::vector<std::string> Doubts(bool isHome);
    bool IsAllTold() const;  // the screens have explained all gains
    void Forget();           // call it after changes that the screens didn't show

private:
    struct Change {
        eCurrency currency;
        std::int64_t amount;
        int since;  // number of the first look at the screen whose texts may show the gained amount
    };
    bool WasRead(std::int64_t number, int since) const;
    bool WasReadInParts(std::int64_t number, int since) const;
    bool WasTold(std::size_t gain) const;
    bool WasTakenBack(eCurrency currency, std::int64_t amount);
    void SeeRobots();
    void CompareRatings();

    int now_ = 0;                          // readings so far
    std::map<std::int64_t, int> numbers_;  // each number with its latest reading
    std::map<std::int64_t, int> prizes_;   // each number on tiles with prizes, with its latest reading
    std::vector<Change> gains_;
    std::vector<Change> forgotten_;  // gains that needn't be explained, but may still be taken back
    std::vector<std::string> doubts_;
    std::set<std::string> onStage_;  // looks of the robots on the last page of the menu
};

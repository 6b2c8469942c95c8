#pragma once
#include <vector>

#include "alliance/economy/AllianceBoostItem.h"
#include "engine/base/Event.h"
#include "online/clan/ClanChange.h"

class OwnedAlliancePointMultiplierItem;

// The multipliers that raise the points which members earn in alliance events. Who has earned one gives it to his
// alliance at once: there it waits until he or a leader starts it, and then works for all members for a while. All that
// stands in the data that the alliance shares, so every member's game comes to the same result.
class AllianceBoostManager : public engine::Tracked {
public:
    using Items = std::vector<AllianceBoostItem>;

    AllianceBoostManager();
    ~AllianceBoostManager() { ExpireMark(); }

    static double AllianceMultiplier();  // of all points; 1 without an alliance
    static Items Active();               // that work now, the first to end first
    static Items Waiting();              // likewise
    static bool MayUse(const AllianceBoostItem& item);
    static bool IsFull();  // no further one may be started now
    // Another member may have started it meanwhile: then the outcome is Unneeded.
    void TryUseBoostItem(const AllianceBoostItem& item, Callback<ClanChange::Outcome> done);
    static inline Event<> OnMultiplierChanged;  // or those that wait have

    void Update();  // often: hands over what the player has earned, and notices what has ended

private:
    void HandOver(const OwnedAlliancePointMultiplierItem& earned);
    bool isHandingOver_ = false;
    std::size_t known_ = 0;  // how many there were at the last look
};

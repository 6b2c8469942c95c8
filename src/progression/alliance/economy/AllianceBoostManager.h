#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/Currency.h"
#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "online/clan/ClanChange.h"
#include "progression/alliance/economy/AllianceBoostItem.h"

class AllianceBoostBase;
class OwnedAlliancePointMultiplierItem;

// The multipliers that raise the points which members earn in alliance events. Who has earned one gives it to his
// alliance at once: there it waits until he or a leader starts it, and then works for all members for a while. Leaders
// buy boosts from the treasury, which make everybody's robots stronger in the alliance's fights. All that stands in the
// data that the alliance shares, so every member's game comes to the same result.
class AllianceBoostManager : public engine::Tracked, public OneARun<AllianceBoostManager> {
public:
    using Items = std::vector<AllianceBoostItem>;
    static constexpr const char* UpdateBoostItems = "BoostsUpdate";  // the lock of all changes

    AllianceBoostManager();
    ~AllianceBoostManager() { ExpireMark(); }

    static double AllianceMultiplier();    // of all points; 1 without an alliance
    static std::string ShownMultiplier();  // "x1.2", the same on all pages; a step of 0.05 is seen, too
    static Items Active();                 // that work now, the first to end first
    static Items Waiting();                // likewise
    static bool MayUse(const AllianceBoostItem& item);
    static bool IsFull();  // no further one may be started now
    // Another member may have started it meanwhile: then the outcome is Unneeded.
    void TryUseBoostItem(const AllianceBoostItem& item, Callback<ClanChange::Outcome> done);
    static inline Event<> OnMultiplierChanged;  // or those that wait have, or the boosts

    static Items Boosts();  // that work now
    static Currency PriceOf(const AllianceBoostBase& boost);
    static Items EndedBy(const AllianceBoostBase& boost);  // it takes the place of what does the same
    // It ends no others but these. Unneeded: another leader has bought such a one just now, and his goes on.
    static void BuyBoost(const AllianceBoostBase& boost, const Items& ended, Callback<ClanChange::Outcome> done);

    static void RefreshBoostItems();  // the chat, which tells what others start, may have been away
    void Update();                    // often: hands over what the player has earned, and notices which boosts work now

private:
    void Notice();
    void HandOver(const OwnedAlliancePointMultiplierItem& earned);
    bool isHandingOver_ = false;
    std::int64_t nextTry_ = 0;        // to hand over, when it has failed
    std::vector<std::string> known_;  // which there were at the last look
};

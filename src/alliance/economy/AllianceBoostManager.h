#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "alliance/economy/AllianceBoostItem.h"
#include "core/Currency.h"
#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "online/clan/ClanChange.h"

class AllianceBoostBase;
class OwnedAlliancePointMultiplierItem;

// Multipliers raise the points that members earn in alliance events. Each waits in the alliance until the member who
// has earned it or a leader starts it, and then works for all members for a while. Leaders buy boosts from the
// treasury, which make all members' robots stronger in the alliance's fights.
class AllianceBoostManager : public engine::Tracked, public OneARun<AllianceBoostManager> {
public:
    using Items = std::vector<AllianceBoostItem>;
    static constexpr const char* UpdateBoostItems = "BoostsUpdate";

    AllianceBoostManager();
    ~AllianceBoostManager() { ExpireMark(); }

    static double AllianceMultiplier();    // factor on the points for a fight; 1 without an alliance
    static std::string ShownMultiplier();  // such as "x1.2" or "x1.25"
    static Items Active();
    static Items Waiting();  // multipliers that the alliance owns and no member has started
    static bool MayUse(const AllianceBoostItem& item);
    static bool IsFull();  // no further multiplier may be started now
    // Starts a multiplier for the whole alliance. The outcome is Unneeded if that is no longer possible, for example
    // because another member has just started it.
    void TryUseBoostItem(const AllianceBoostItem& item, Callback<ClanChange::Outcome> done);
    static inline Event<> OnMultiplierChanged;

    static Items Boosts();
    static Currency PriceOf(const AllianceBoostBase& boost);
    static Items EndedBy(const AllianceBoostBase& boost);  // the active boosts that this one would replace
    // Buys a boost for the alliance, which replaces only the boosts in `ended`. The outcome is Unneeded if another
    // leader has just bought a boost of the same kind.
    static void BuyBoost(const AllianceBoostBase& boost, const Items& ended, Callback<ClanChange::Outcome> done);

    static void RefreshBoostItems();
    // Gives earned multipliers to the alliance, and sends gifts again that the service hasn't confirmed.
    void Update();

private:
    void Notice();
    void HandOver(const OwnedAlliancePointMultiplierItem& earned);
    bool isHandingOver_ = false;
    std::int64_t nextTry_ = 0;
    std::vector<std::string> known_;  // ids of all multipliers and boosts at the last check
};

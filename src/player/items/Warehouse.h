#pragma once
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "player/items/Thing.h"

class AllianceBoostCollection;
class AllianceEventRewardData;
class AlliancePointMultiplierCollection;
class BadgeDataCollection;
class BattleGroupsCosting;
struct EventSetItemsUsage;
class BriskoRwdCollection;
class BundleCollection;
class DailyOfferCollection;
class GachaWarehouse;
class IncrementalPricing;
class IngameOfferCollection;
class OverDriveRwdData;
class PvEEventRewardData;
class PvERewardData;
class RewardBoxData;
class RewardPoolCollection;
class SeasonPassCollection;
class StockItem;
class TitleOfferData;
class UpgradeOfferData;
class XpLevelUpRewardData;

// Every catalogue of items and rewards. All are there from its creation, empty until Initialiaze; what they hold does
// not change during a run. A file that is missing or broken leaves its catalogue empty, and the others as they are.
class Warehouse {
public:
    Warehouse();
    Warehouse(const Warehouse&) = delete;
    ~Warehouse();
    static Warehouse& Instance();  // the one that was made last, else one with the shipped catalogues
    void Initialiaze();

    OrderedMap<Thing, Ptr<StockItem>> Things;  // all that can be held by the unit, family by family
    Ptr<AllianceBoostCollection> AllianceBoostMasterCollection;
    Ptr<::BadgeDataCollection> BadgeDataCollection;
    Ptr<AlliancePointMultiplierCollection> MyAlliancePointMultiplierCollection;
    Ptr<SeasonPassCollection> MySeasonPassCollection;
    Ptr<BriskoRwdCollection> m_BriskoRwds;
    Ptr<GachaWarehouse> MyGachaWarehouse;
    Ptr<::BundleCollection> BundleCollection;
    Ptr<PvERewardData> MyStoryModeRewardData;
    Ptr<PvEEventRewardData> MyPvEEvntRewardData;
    Ptr<AllianceEventRewardData> MyAllianceEventRewardData;
    Ptr<BattleGroupsCosting> m_AllianceBGMapsCosting;
    Ptr<EventSetItemsUsage> m_AllianceEventSetItemsUsage;
    Ptr<XpLevelUpRewardData> My_XpLevelUp_RewardData;
    Ptr<RewardBoxData> MyRewardBoxData;
    Ptr<RewardPoolCollection> MyRewardPools;
    Ptr<OverDriveRwdData> MyOverDriveRwdData;
    Ptr<IncrementalPricing> m_IncrementalPricing;
    Ptr<DailyOfferCollection> m_DailyOfferCollection;
    Ptr<IngameOfferCollection> m_IngameOfferCollection;
    Ptr<UpgradeOfferData> m_Upgrade_OfferData;
    Ptr<TitleOfferData> m_Title_Match_OfferData;

    // The definitions of one class.
    template <class T>
    static std::vector<Ptr<T>> All() {
        std::vector<Ptr<T>> all;
        for (const auto& [thing, definition] : Instance().Things)
            if (auto one = definition.template As<T>()) all.push_back(one);
        return all;
    }

private:
    static Warehouse* current_;
};

#pragma once
#include <memory>
#include <vector>

#include "economy/ItemInfo.h"
#include "economy/Thing.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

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
    ~Warehouse();
    static Warehouse& Instance();  // the one that was made last, else one with the shipped catalogues
    void Initialiaze();

    OrderedMap<Thing, Ptr<StockItem>> Things;  // all that can be held by the unit, family by family
    std::unique_ptr<AllianceBoostCollection> AllianceBoostMasterCollection;
    std::unique_ptr<::BadgeDataCollection> BadgeDataCollection;
    std::unique_ptr<AlliancePointMultiplierCollection> MyAlliancePointMultiplierCollection;
    std::unique_ptr<SeasonPassCollection> MySeasonPassCollection;
    std::unique_ptr<BriskoRwdCollection> m_BriskoRwds;
    std::unique_ptr<GachaWarehouse> MyGachaWarehouse;
    std::unique_ptr<::BundleCollection> BundleCollection;
    std::unique_ptr<PvERewardData> MyStoryModeRewardData;
    std::unique_ptr<PvEEventRewardData> MyPvEEvntRewardData;
    std::unique_ptr<AllianceEventRewardData> MyAllianceEventRewardData;
    std::unique_ptr<BattleGroupsCosting> m_AllianceBGMapsCosting;
    std::unique_ptr<EventSetItemsUsage> m_AllianceEventSetItemsUsage;
    std::unique_ptr<XpLevelUpRewardData> My_XpLevelUp_RewardData;
    std::unique_ptr<RewardBoxData> MyRewardBoxData;
    std::unique_ptr<RewardPoolCollection> MyRewardPools;
    std::unique_ptr<OverDriveRwdData> MyOverDriveRwdData;
    std::unique_ptr<IncrementalPricing> m_IncrementalPricing;
    std::unique_ptr<DailyOfferCollection> m_DailyOfferCollection;
    std::unique_ptr<IngameOfferCollection> m_IngameOfferCollection;
    std::unique_ptr<UpgradeOfferData> m_Upgrade_OfferData;
    std::unique_ptr<TitleOfferData> m_Title_Match_OfferData;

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

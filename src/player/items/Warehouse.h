#pragma once
#include <functional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/items/Thing.h"

class AllianceBoostCollection;
class AllianceEventRewardData;
class AlliancePointMultiplierCollection;
class BadgeDataCollection;
class BattleGroupsCosting;
struct EventSetItemsUsage;
class BriskoRwdCollection;
class BundleCollection;
class GachaWarehouse;
class IncrementalPricing;
class OverDriveRwdData;
class PvEEventRewardData;
class PvERewardData;
class RewardBoxData;
class RewardPoolCollection;
class SeasonPassCollection;
class StockItem;
class XpLevelUpRewardData;

// All catalogues of items and rewards. They are empty until `Initialiaze`.
class Warehouse {
public:
    Warehouse();
    Warehouse(const Warehouse&) = delete;
    ~Warehouse();
    // The warehouse that was made last. If there is none, makes one with the shipped catalogues.
    static Warehouse& Instance();
    void Initialiaze();
    static inline Event<Warehouse&> OnMade, OnLoad;
    static inline Event<> OnInitialized;

    // Call this from the source of a catalogue. `Load` then fills it when the warehouse is initialised.
    template <auto Catalogue, auto Load>
    static bool Holds() {
        OnMade.Add([](Warehouse& all) { Fill(all.*Catalogue); });
        OnLoad.Add([](Warehouse& all) { std::invoke(Load, *(all.*Catalogue)); });
        return true;
    }

    OrderedMap<Thing, Ptr<StockItem>> Things;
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

    template <class T>
    static std::vector<Ptr<T>> All() {
        std::vector<Ptr<T>> all;
        for (const auto& [thing, definition] : Instance().Things)
            if (auto one = definition.template As<T>()) all.push_back(one);
        return all;
    }

private:
    template <class T>
    static void Fill(Ptr<T>& place) {
        place = Make<T>();
    }
    static inline Warehouse* current_ = nullptr;
};

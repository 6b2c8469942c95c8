#include "player/items/Warehouse.h"

#include "engine/base/Log.h"
#include "player/items/BattleGroupsCosting.h"
#include "player/items/Boosts.h"
#include "player/items/BriskoRwdCollection.h"
#include "player/items/EventSetItemsUsage.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/RewardTables.h"
#include "player/items/SeasonPass.h"
#include "player/items/TimedItems.h"
#include "player/store/BundleCollection.h"
#include "player/store/IncrementalPricing.h"

Warehouse* Warehouse::current_ = nullptr;

Warehouse::Warehouse()
    : AllianceBoostMasterCollection(Make<AllianceBoostCollection>()),
      BadgeDataCollection(Make<::BadgeDataCollection>()),
      MyAlliancePointMultiplierCollection(Make<AlliancePointMultiplierCollection>()),
      MySeasonPassCollection(Make<SeasonPassCollection>()),
      m_BriskoRwds(Make<BriskoRwdCollection>()),
      MyGachaWarehouse(Make<GachaWarehouse>()),
      BundleCollection(Make<::BundleCollection>()),
      MyStoryModeRewardData(Make<PvERewardData>()),
      MyPvEEvntRewardData(Make<PvEEventRewardData>()),
      MyAllianceEventRewardData(Make<AllianceEventRewardData>()),
      m_AllianceBGMapsCosting(Make<BattleGroupsCosting>()),
      m_AllianceEventSetItemsUsage(Make<EventSetItemsUsage>()),
      My_XpLevelUp_RewardData(Make<XpLevelUpRewardData>()),
      MyRewardBoxData(Make<RewardBoxData>()),
      MyRewardPools(Make<RewardPoolCollection>()),
      MyOverDriveRwdData(Make<OverDriveRwdData>()),
      m_IncrementalPricing(Make<IncrementalPricing>()) {
    current_ = this;
}

Warehouse::~Warehouse() {
    if (current_ == this) current_ = nullptr;
}

Warehouse& Warehouse::Instance() {
    if (!current_) {
        static std::unique_ptr<Warehouse> shipped;
        shipped = std::make_unique<Warehouse>();
        shipped->Initialiaze();
    }
    return *current_;
}

void Warehouse::Initialiaze() {
    Things.clear();
    for (const ItemFamily& family : ItemFamily::All())
        for (const auto& definition : family.read(family)) {
            definition->m_ItemCategory = family.category;
            definition->InitItem();
            Ptr<StockItem>& first = Things[definition->Unit()];
            if (!first) first = definition;
            else Log::Error("Items", "{} has a second row, which doesn't count", definition->m_ItemKey);
        }
    MyOverDriveRwdData->Initialize();
    AllianceBoostMasterCollection->Initialize();
    MyGachaWarehouse->Initialize();
    BundleCollection->Init();
    BadgeDataCollection->Initialize();
    MyStoryModeRewardData->Load();
    MyPvEEvntRewardData->Load();
    MyAllianceEventRewardData->Load();
    m_AllianceBGMapsCosting->Initialize();
    m_AllianceEventSetItemsUsage->Initialize();
    My_XpLevelUp_RewardData->Load();
    MyRewardBoxData->Initialize();
    MyRewardPools->Init();
    MyAlliancePointMultiplierCollection->Initialize();
    MySeasonPassCollection->Init();
    m_BriskoRwds->Init();
    m_IncrementalPricing->Init();
    OnInitialized();
}

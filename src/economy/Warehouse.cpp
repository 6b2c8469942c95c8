#include "economy/Warehouse.h"

#include "characters/PlayerInventory.h"
#include "economy/BattleGroupsCosting.h"
#include "economy/Boosts.h"
#include "economy/BriskoRwdCollection.h"
#include "economy/EventSetItemsUsage.h"
#include "economy/Gacha.h"
#include "economy/ItemFamily.h"
#include "economy/ItemInventory.h"
#include "economy/PlayerWallet.h"
#include "economy/RewardTables.h"
#include "economy/TimedItems.h"
#include "economy/offers/OfferCollections.h"
#include "economy/offers/UpgradeOffer.h"
#include "economy/store/BundleCollection.h"
#include "economy/store/IncrementalPricing.h"
#include "save/PlayerData.h"

Warehouse* Warehouse::current_ = nullptr;

Warehouse::Warehouse()
    : AllianceBoostMasterCollection(std::make_unique<AllianceBoostCollection>()),
      BadgeDataCollection(std::make_unique<::BadgeDataCollection>()),
      MyAlliancePointMultiplierCollection(std::make_unique<AlliancePointMultiplierCollection>()),
      MySeasonPassCollection(std::make_unique<SeasonPassCollection>()),
      m_BriskoRwds(std::make_unique<BriskoRwdCollection>()),
      MyGachaWarehouse(std::make_unique<GachaWarehouse>()),
      BundleCollection(std::make_unique<::BundleCollection>()),
      MyStoryModeRewardData(std::make_unique<PvERewardData>()),
      MyPvEEvntRewardData(std::make_unique<PvEEventRewardData>()),
      MyAllianceEventRewardData(std::make_unique<AllianceEventRewardData>()),
      m_AllianceBGMapsCosting(std::make_unique<BattleGroupsCosting>()),
      m_AllianceEventSetItemsUsage(std::make_unique<EventSetItemsUsage>()),
      My_XpLevelUp_RewardData(std::make_unique<XpLevelUpRewardData>()),
      MyRewardBoxData(std::make_unique<RewardBoxData>()),
      MyRewardPools(std::make_unique<RewardPoolCollection>()),
      MyOverDriveRwdData(std::make_unique<OverDriveRwdData>()),
      m_IncrementalPricing(std::make_unique<IncrementalPricing>()),
      m_DailyOfferCollection(std::make_unique<DailyOfferCollection>()),
      m_IngameOfferCollection(std::make_unique<IngameOfferCollection>()),
      m_Upgrade_OfferData(std::make_unique<UpgradeOfferData>()),
      m_Title_Match_OfferData(std::make_unique<TitleOfferData>()) {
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
    for (const ItemFamily& family : ItemFamily::All())
        for (const auto& definition : family.read(family)) {
            definition->m_ItemCategory = family.category;
            definition->InitItem();
            Things[definition->Unit()] = definition;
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
    m_DailyOfferCollection->Init();
    m_IngameOfferCollection->Init();
    m_Upgrade_OfferData->Initialize();
    m_Title_Match_OfferData->Initialize();
}

#include "player/items/TimedGachaManager.h"

#include <algorithm>

#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TutorialProgressionData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/Warehouse.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/TutorialEvents.h"

namespace {

auto& Entries() { return PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_TimedGachaInventory; }

bool TutorialAllows() { return TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1); }

void Changed() { SaveChanges::Changed(SaveChanges::MY_PLAYER); }

}  // namespace

void TimedGachaManager::Initialize() {
    if (!PlayerData::Instance) return;
    for (const Ptr<Gacha>& gacha : Warehouse::Instance().MyGachaWarehouse->m_GachaCollectionList)
        if (gacha->m_eGachaCategory == eGachaCategory::TIME_BASED)
            Entries()[gacha->m_eGachaCollectionType] = Make<TimedGacha>(gacha->m_eGachaCollectionType);
}

void TimedGachaManager::Announce() {
    for (auto& [type, entry] : Entries())
        if (entry->Quantity() < 1)
            EconomyEvents::OnFreeCaseRuns(type, entry->m_Timer.TimeInSeconds() - GameClock::Seconds());
}

bool TimedGachaManager::WaitsForLesson(const TimedGacha& entry) { return entry.Quantity() < 1 && !TutorialAllows(); }

int TimedGachaManager::CountReady() {
    if (!PlayerData::Instance) return 0;
    return int(std::ranges::count_if(Entries(), [](auto& entry) { return entry.second->Quantity() > 0; }));
}

void TimedGachaManager::UpdateTimeGacha() {
    if (!PlayerData::Instance || !TutorialAllows()) return;
    for (auto& [type, entry] : Entries()) {
        if (entry->Quantity() > 0) continue;
        if (entry->m_Timer.LastAtMost(entry->m_GachaRef->m_TimeInSecond)) Changed();
        if (entry->m_Timer.UpdateTime() > 0) continue;
        EconomyEvents::OnProgress(eItemCategory::GACHA, Number(type), 1);
        entry->SetQuantity(1);
        PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::LOOT);
        Changed();
    }
}

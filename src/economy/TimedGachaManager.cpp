#include "economy/TimedGachaManager.h"

#include <algorithm>

#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "core/GameClock.h"
#include "economy/EconomyEvents.h"
#include "economy/Gacha.h"
#include "economy/ItemCategory.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedGacha.h"
#include "economy/Warehouse.h"
#include "fight/events/TutorialEvents.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/SaveChanges.h"
#include "screens/events/PanelMenuNavigationEvents.h"

namespace {

auto& Entries() { return PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_TimedGachaInventory; }

// The first free cases come once the player has learnt how to upgrade.
bool TutorialAllows() { return TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1); }

void Changed() { SaveChanges::Changed(SaveChanges::MY_PLAYER); }

}  // namespace

void TimedGachaManager::Initialize() {
    if (!PlayerData::Instance) return;
    for (const Ptr<Gacha>& gacha : Warehouse::Instance().MyGachaWarehouse->m_GachaCollectionList)
        if (gacha->m_eGachaCategory == eGachaCategory::TIME_BASED)
            Entries()[gacha->m_eGachaCollectionType] = Make<TimedGacha>(gacha->m_eGachaCollectionType);
}

void TimedGachaManager::StartClock(TimedGacha& entry) {
    entry.m_Timer.SetTimeInSeconds(GameClock::Seconds() + entry.m_GachaRef->m_TimeInSecond);
    EconomyEvents::OnFreeCaseRuns(entry.m_GachaType, entry.m_GachaRef->m_TimeInSecond);
    Changed();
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
        GameParts::UpdateProgression(eItemCategory::GACHA, Number(type), 1);
        entry->SetQuantity(1);
        PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::LOOT);
        Changed();
    }
}

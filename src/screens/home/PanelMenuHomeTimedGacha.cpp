#include "screens/home/PanelMenuHomeTimedGacha.h"

#include "characters/PlayerInventory.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "economy/Gacha.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedGacha.h"
#include "economy/TimedGachaManager.h"
#include "save/PlayerData.h"
#include "screens/home/PanelMenuHomeEvents.h"
#include "screens/items/ItemLook.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuHomeTimedGacha);

namespace {

Ptr<TimedGacha> Case(GachaType type) {
    return PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->GetTimedGacha(type);
}

}  // namespace

void PanelMenuHomeTimedGacha::EnableGacha() {
    bool there = Case(GachaType::DAILY) && Case(GachaType::HOURLY);
    Object().SetActive(there);
    if (!there) return;
    TimedGachaManager::SetTimedGacha();
    RestartRoutine("DelayedUpdateBothGacha", DelayedUpdateBothGacha());
}

void PanelMenuHomeTimedGacha::UpdateGachaObjects() {
    TimedGachaManager::UpdateTimeGacha();
    auto shown = Case(Shown());
    ItemLook::ShowCase(*spriteGacha, spriteMark.Get(), *shown->m_GachaRef);
    labelName->SetText(Localize("k_LOOT_" + std::string(NameOf(Shown()))));
    bool collect = shown->Quantity() > 0;
    objCollect->SetActive(collect);
    objTimer->SetActive(!collect);
    labelTimer->SetText(
        ItemLook::GetTimer(std::max<std::int64_t>(shown->m_Timer.TimeInSeconds() - GameClock::Seconds(), 0)));
}

// One that waits to be opened is what the player should see first.
Routine PanelMenuHomeTimedGacha::DelayedUpdateBothGacha() {
    SceneObject* tile = &widgetGacha->Object();
    TimedGachaManager::UpdateTimeGacha();
    stateDaily = Case(GachaType::DAILY)->Quantity() > 0 || Case(GachaType::HOURLY)->Quantity() < 1;
    TweenScale::Begin(tile, 0, 1);
    for (;;) {
        for (float shown = 0; shown < TIME_CYCLE; ++shown) {
            UpdateGachaObjects();
            co_await Seconds(1);
        }
        TweenScale::Begin(tile, TIME_SCALE / 2, {0, 1, 1});
        co_await Seconds(TIME_SCALE / 2);
        stateDaily = !stateDaily;
        UpdateGachaObjects();
        TweenScale::Begin(tile, TIME_SCALE / 2, 1);
        co_await Seconds(TIME_SCALE / 2);
    }
}

void PanelMenuHomeTimedGacha::OnButton_ClaimGacha() {
    PanelMenuHomeEvents::OnFreeLootPressed();
    if (Case(Shown())->Quantity() < 1) return UIManager::Instance->ShowLoot(eLootState::GACHA);
    UIManager::Instance->ShowLootClaim(Shown());
}

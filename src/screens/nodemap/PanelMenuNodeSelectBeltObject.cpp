#include "screens/nodemap/PanelMenuNodeSelectBeltObject.h"

#include "economy/BeltBonus.h"
#include "save/PlayerData.h"
#include "screens/items/ItemLook.h"
#include "screens/nodemap/PanelPopupBeltBonus.h"

LAYOUT_CLASS(PanelMenuNodeSelectBeltObject);

static BeltBonus* BeltOf(eGameMode mode) { return PlayerData::Instance->m_activeBeltBonusList->GetActiveBelt(mode); }

void PanelMenuNodeSelectBeltObject::InitBelt(eGameMode mode) {
    gameMode = mode;
    const BeltBonus* belt = BeltOf(mode);
    Object().SetActive(belt != nullptr);
    if (!belt) return;
    spriteBelt->SetSprite(BeltBonus::GetBeltSprite(belt->m_beltType, true));
    RestartRoutine("DelayedUpdateBelt", DelayedUpdateBelt());
}

Routine PanelMenuNodeSelectBeltObject::DelayedUpdateBelt() {
    for (BeltBonus* belt = BeltOf(gameMode); belt; belt = BeltOf(gameMode)) {
        labelTimer->SetText(ItemLook::GetTimer(std::max<std::int64_t>(belt->m_beltTimer.UpdateTime(), 0)));
        co_await RealSeconds(0.5);
    }
    Object().SetActive(false);
}

void PanelMenuNodeSelectBeltObject::OnButton_Info() { PanelPopupBeltBonus::Open(gameMode); }

#include "screens/nodemap/PanelPopupBeltBonus.h"

#include "economy/BeltBonus.h"
#include "engine/base/Text.h"
#include "save/PlayerData.h"

LAYOUT_CLASS(PanelPopupBeltBonus);

static BeltBonus* RunningBelt(eGameMode mode) {
    return PlayerData::Instance->m_activeBeltBonusList->GetActiveBelt(mode);
}

void PanelPopupBeltBonus::Open(eGameMode mode) {
    const BeltBonus* belt = RunningBelt(mode);
    if (!PopupManager::Instance || !belt) return;
    auto& popup = PopupManager::Open<PanelPopupBeltBonus>();
    popup.spriteBelt->SetSprite(BeltBonus::GetBeltSprite(belt->m_beltType, true));
    popup.labelTitle->SetText(belt->GetBeltName());
    popup.multiplier->SetText(FormatText("x{0}", belt->m_multiplier));
    popup.StartRoutine("DelayedUpdateBelt", popup.DelayedUpdateBelt(mode));
}

Routine PanelPopupBeltBonus::DelayedUpdateBelt(eGameMode mode) {
    for (BeltBonus* belt = RunningBelt(mode); belt; belt = RunningBelt(mode)) {
        belt->m_beltTimer.UpdateTime();
        timer->SetText(belt->m_beltTimer.TimeStr());
        co_await Seconds(0.5f);
    }
    OnButton_Close();
}

#include "screens/loot/PanelPopupItemGachaEarly.h"

#include "economy/Gacha.h"
#include "economy/ItemCategory.h"
#include "engine/widgets/Layout.h"
#include "screens/items/ItemLook.h"

LAYOUT_CLASS(PanelPopupItemGachaEarly);

void PanelPopupItemGachaEarly::ShowPopup(const Gacha& gacha) {
    labelTitle->SetText(ItemLook::GetTitle({eItemCategory::GACHA, Number(gacha.m_eGachaCollectionType), 0}));
    if (!objInfo.empty()) SetActive(objInfo.front(), gacha.m_UpgradesLeft != 1);
    gridInfo->Reposition();
}

#include "screens/items/PanelPopupItemUse.h"

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupItemUse);

void PanelPopupItemUse::ShowPopup(const ItemInfo& info, const CharacterDetails& character, int count,
                                  Callback<const ItemInfo&> use) {
    UISounds::Play("Popup");
    _info = info;
    _info.QuantityMax = 0;
    _use = std::move(use);
    auto* tile = Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuItemObject", objItem.Get());
    if (tile) tile->EnableItem(_info), tile->ToggleInput(false);
    labelTitle->SetText(ToUpper(ItemLook::GetTitle(_info)));
    labelDesc->SetText(ItemLook::GetDesc(_info));

    int applied = character.AppliedODMats(), most = GameVariables::Instance().CharData.MAX_OVERDRIVE_ITEM_COUNT;
    const char* reason = applied >= most ? "k_POP_ITEMUSE_OD_MAX" : count < 1 ? "k_POP_ITEMUSE_NONE" : nullptr;
    labelRequirement->SetText(Localize("k_POP_ITEMUSE_OD_TOTAL", applied, most));
    objValid->SetActive(!reason);
    SetActive(labelInvalid, reason != nullptr);
    if (reason) labelInvalid->SetText(Localize(reason));
}

void PanelPopupItemUse::OnButton_UseItem() {
    if (InTransition()) return;
    auto use = std::exchange(_use, {});
    ItemInfo info = _info;
    OnButton_Close();
    use(info);
}

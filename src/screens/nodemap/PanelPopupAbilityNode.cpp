#include "screens/nodemap/PanelPopupAbilityNode.h"

#include "engine/widgets/Layout.h"
#include "screens/squad/PanelPopUpAbility.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupAbilityNode);

void PanelPopupAbilityNode::Open(const CharacterDetails& details, const AbilityBase& ability,
                                 const std::string& info) {
    if (!PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupAbilityNode>("PanelPopupAbilityNode", "", {});
    if (!popup) return;
    UISounds::Play("Popup");
    popup->labelInfo->SetText(info);
    auto* row = Layout::Create<PanelPopupAbilityObject>("03_UI_Assets/Prefabs/Popup/PanelPopupAbilityObject",
                                                        popup->objAbility.Get());
    if (row) row->EnableAbility(false, details, ability, nullptr, false);
}

#include "screens/nodemap/PanelPopupAbilityNode.h"

#include "engine/widgets/Layout.h"
#include "screens/squad/PanelPopUpAbility.h"

LAYOUT_CLASS(PanelPopupAbilityNode);

void PanelPopupAbilityNode::Open(const CharacterDetails& details, const AbilityBase& ability, const std::string& info) {
    auto& popup = PopupManager::Open<PanelPopupAbilityNode>();
    popup.labelInfo->SetText(info);
    Layout::Make<PanelPopupAbilityObject>(*popup.objAbility).EnableAbility(false, details, ability, nullptr, false);
}

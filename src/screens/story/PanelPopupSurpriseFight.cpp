#include "screens/story/PanelPopupSurpriseFight.h"

#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "engine/base/Random.h"
#include "engine/widgets/Layout.h"
#include "screens/squad/PanelMenuSquadListObject.h"

LAYOUT_CLASS(PanelPopupSurpriseFight);

bool PanelPopupSurpriseFight::Open(const Ptr<CharacterDetails>& robot, Callback<> seen) {
    if (!PopupManager::Instance) return false;
    auto closed = [seen](const std::string&, PopupButtonClick, PopUpBase*) { seen(); };
    auto& popup = PopupManager::Open<PanelPopupSurpriseFight>(closed);
    auto& card = Layout::Make<PanelMenuSquadListObject>(*popup.objCharacter);
    card.InitSquad(robot, false);
    card.EnableSquadInfo(robot);
    popup.labelDesc->SetText(
        Localize("k_POP_SURPRISE_DESC_" + std::to_string(Random::Show.Range(1, 4)), robot->GetNameDisplay()));
    popup.Filled();
    return true;
}

void PanelPopupSurpriseFight::Appear() { vfxNew->PlayParticle(); }

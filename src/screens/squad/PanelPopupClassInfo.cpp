#include "screens/squad/PanelPopupClassInfo.h"

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "robots/RobotTexts.h"

LAYOUT_CLASS(PanelPopupClassInfo);

void PanelPopupClassInfo::Open(eCharacterColors own) { PopupManager::Open<PanelPopupClassInfo>().ShowPopup(own); }

void PanelPopupClassInfo::ShowPopup(eCharacterColors own) {
    auto index = std::size_t(Number(own) - 1), count = widgetClass.size();
    bool known = index < count;
    SetActive(spriteSelect, known);
    if (!known) return labelOwn->SetText("");
    spriteSelect->SetPlace(widgetClass[index]->Place());
    auto name = [&](std::size_t ahead) {
        return RobotTexts::GetClassName(eCharacterColors(int((index + ahead) % count) + 1));
    };
    labelOwn->SetText(Localize("k_CLASS_BEATS", name(0), name(1), name(count - 1)));
}

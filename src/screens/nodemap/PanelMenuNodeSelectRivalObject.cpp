#include "screens/nodemap/PanelMenuNodeSelectRivalObject.h"

#include "characters/CharMasterCollection.h"
#include "engine/base/Text.h"
#include "screens/story/PanelPopupRivalInfo.h"
#include "ui/SquadLook.h"

LAYOUT_CLASS(PanelMenuNodeSelectRivalObject);

void PanelMenuNodeSelectRivalObject::EnableRival(const SquadInfo& rival) {
    auto robot = CharMasterCollection::Instance().GetCharacter(rival.ID, rival.Rarity);
    Object().SetActive(bool(robot));
    if (!robot) return;
    textureCharacter->SetPicture("03_UI_Assets/TexturesUI/Characters/" + robot->GetCharacterTexture());
    labelCharacter->SetText(ToUpper(robot->GetNameDisplay()));
    for (int i = 0; i < int(spriteStars.size()); ++i)
        SetActive(spriteStars[std::size_t(i)], i < SquadLook::GetStars(rival.Rarity));
    gridStars->Reposition();
}

void PanelMenuNodeSelectRivalObject::OnButton_Info() { PanelPopupRivalInfo::Show(false); }

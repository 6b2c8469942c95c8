#include "screens/nodemap/PanelMenuNodeSelectObjectRequirement.h"

#include "characters/CharMasterCollection.h"
#include "ui/SquadLook.h"

LAYOUT_CLASS(PanelMenuNodeSelectObjectRequirement);

void PanelMenuNodeSelectObjectRequirement::Show(const std::string& sprite, int stars, bool withCharacter) {
    Object().SetActive(true);
    SetActive(textureRequirementCharacter, withCharacter);
    SetActive(spriteRequirement, !withCharacter && stars == 0);
    spriteRequirement->SetSprite(sprite);
    for (int i = 0; i < int(spriteRequirementStars.size()); ++i) {
        spriteRequirementStars[std::size_t(i)]->SetSprite(sprite);
        SetActive(spriteRequirementStars[std::size_t(i)], i < stars);
    }
    gridRequirementStars->Reposition();
}

void PanelMenuNodeSelectObjectRequirement::EnableRequirement(eCharacterNames id) {
    auto robot = CharMasterCollection::Instance().GetCharacterOfLowestRarity(id, true, 1);
    textureRequirementCharacter->SetPicture(
        "03_UI_Assets/TexturesUI/Characters/" +
        (robot ? robot->GetCharacterTexture() : CharacterDetails::GetNoneCharacterTexture()));
    Show("", 0, true);
}

void PanelMenuNodeSelectObjectRequirement::EnableRequirement(eRarity rarity, bool overdrive) {
    Show(SquadLook::GetRaritySprite(rarity, overdrive), SquadLook::GetStars(rarity), false);
}

void PanelMenuNodeSelectObjectRequirement::EnableRequirement(const std::string& sprite) { Show(sprite, 0, false); }

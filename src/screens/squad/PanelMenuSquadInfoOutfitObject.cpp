#include "screens/squad/PanelMenuSquadInfoOutfitObject.h"

#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "economy/Wardrobe.h"

LAYOUT_CLASS(PanelMenuSquadInfoOutfitObject);

void PanelMenuSquadInfoOutfitObject::EnableOutfit(const CharacterDetails& robot, eCharOutFitIDs outfit, bool locked,
                                                  bool active) {
    Object().SetActive(true);
    _id = outfit;
    labelName->SetText(Localize(Wardrobe::NameKey(outfit)));
    textureRobot->SetPicture("03_UI_Assets/TexturesUI/Characters/" + robot.PictureIn(outfit));
    textureRobot->SetColor(locked ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White);
    SetActive(spriteActive, active);
    objSelected->SetActive(robot.m_eAppliedOutFit == outfit);
    objLocked->SetActive(locked);
}

void PanelMenuSquadInfoOutfitObject::OnButton_Select() { onSelect(_id); }

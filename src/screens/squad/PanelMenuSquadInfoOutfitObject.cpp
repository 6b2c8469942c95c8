#include "screens/squad/PanelMenuSquadInfoOutfitObject.h"

#include "characters/CharacterDetails.h"
#include "characters/Outfits.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "fight/body/RobotPortrait.h"
#include "screens/events/PanelMenuSquadInfoEvents.h"

LAYOUT_CLASS(PanelMenuSquadInfoOutfitObject);

void PanelMenuSquadInfoOutfitObject::EnableOutfit(const CharacterDetails& robot, eCharOutFitIDs outfit) {
    Object().SetActive(true);
    _id = outfit;
    std::string name = Outfits::NameOf(outfit);
    labelName->SetText(Localize(name.empty() ? "k_OUTFIT_OWN" : "k_OUTFIT_" + ToUpper(name)));
    objSelected->SetActive(robot.m_eAppliedOutFit == outfit);
    std::string look = Outfits::LookOf(robot.m_prefabName, outfit);
    if (std::exchange(_look, look) == look) return;
    constexpr int Side = 256;
    Picture picture = RobotPortrait::Take(look, RobotPortrait::Frame::Bust, Side, Side);
    if (picture.IsEmpty()) textureRobot->Clear();
    else textureRobot->SetPicture(Make<engine::Texture>(std::move(picture)));
}

void PanelMenuSquadInfoOutfitObject::OnButton_Select() { PanelMenuSquadInfoEvents::OnOutfitSelectEvent(_id); }

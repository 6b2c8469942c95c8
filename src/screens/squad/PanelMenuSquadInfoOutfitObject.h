#pragma once
#include "characters/CharacterTypes.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;

// One look of a robot, its own or an outfit, as it stands in it.
class PanelMenuSquadInfoOutfitObject : public engine::UIView {
public:
    void EnableOutfit(const CharacterDetails& robot, eCharOutFitIDs outfit);
    void DisableOutfit() { Object().SetActive(false); }
    HANDLER(OnButton_Select);

protected:
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objSelected);

private:
    eCharOutFitIDs _id = eCharOutFitIDs::None;
    std::string _look;  // in the picture
};

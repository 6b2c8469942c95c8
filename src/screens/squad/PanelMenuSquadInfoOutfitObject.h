#pragma once
#include <functional>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
enum class eCharOutFitIDs : int;

// One look of a robot, its own or an outfit, as it stands in it.
class PanelMenuSquadInfoOutfitObject : public engine::UIView {
public:
    // locked: the player doesn't have it yet; active: the robot on the stage tries it on
    void EnableOutfit(const CharacterDetails& robot, eCharOutFitIDs outfit, bool locked, bool active);
    void DisableOutfit() { Object().SetActive(false); }
    HANDLER(OnButton_Select);
    std::function<void(eCharOutFitIDs)> onSelect;

protected:
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelName);
    WIDGET(UISprite, spriteActive);
    WIDGET(SceneObject, objSelected);
    WIDGET(SceneObject, objLocked);

private:
    eCharOutFitIDs _id{};
};

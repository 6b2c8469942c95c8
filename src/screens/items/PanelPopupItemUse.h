#pragma once
#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

class CharacterDetails;

// A material for one robot: what it does, how much of it the robot has taken, and why it may not take more.
class PanelPopupItemUse : public PopUpBase {
public:
    // `count`: how many of this item the player has.
    void ShowPopup(const ItemInfo& info, const CharacterDetails& character, int count, Callback<const ItemInfo&> use);
    HANDLER(OnButton_UseItem);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelDesc);
    WIDGET(SceneObject, objItem);
    WIDGET(SceneObject, tableExtra);  // the skill's effect now, and with one more material
    WIDGET(UILabel, labelExtra1);
    WIDGET(UILabel, labelExtra2);
    WIDGET(UILabel, labelRequirement);
    WIDGET(SceneObject, objValid);
    WIDGET(UILabel, labelInvalid);

    std::string ShowOverdrive(const CharacterDetails& robot);
    std::string ShowSkill(const CharacterDetails& robot);

    ItemInfo _info;
    Callback<const ItemInfo&> _use;
};

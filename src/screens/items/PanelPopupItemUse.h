#pragma once
#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

class CharacterDetails;

// A material for one robot: what it does, how much the robot has taken already, and why it can't take more. Whoever
// opens the popup applies it.
class PanelPopupItemUse : public PopUpBase {
public:
    // count: how many the player has
    void ShowPopup(const ItemInfo& info, const CharacterDetails& character, int count, Callback<const ItemInfo&> use);
    HANDLER(OnButton_UseItem);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelDesc);
    WIDGET(SceneObject, objItem);
    WIDGET(SceneObject, tableExtra);  // what the skill gives, and what it gives with one more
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

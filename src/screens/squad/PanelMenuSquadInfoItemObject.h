#pragma once
#include "economy/ItemInfo.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;

// An overdrive or skill material: how many the player has, or why the robot can't take it.
class PanelMenuSquadInfoItemObject : public engine::UIView {
public:
    void EnableItem(const CharacterDetails& details, const ItemInfo& info);
    void LoadItem(const CharacterDetails& details, int amount, int required);
    void DisableItem() { Object().SetActive(false); }
    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteIconOverlay);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelTier);
    WIDGET(UILabel, labelAmount);
    WIDGET(SceneObject, objActive);
    WIDGET(UILabel, labelActive);
    WIDGET(SceneObject, objInactive);
    WIDGET(SceneObject, objValid);
    WIDGET(SceneObject, objInvalid);

private:
    bool ShowLimit(const CharacterDetails& details);
    ItemInfo _info;
};

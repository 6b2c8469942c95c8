#pragma once
#include "economy/ItemInfo.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;
struct CharacterRankUp;

// A material that the next rank needs: how many there are, and how many it takes.
class PanelMenuSquadInfoRankObject : public engine::UIView {
public:
    void EnableRank(const CharacterRankUp& rank, const CharacterDetails& character);
    void DisableRank() { Object().SetActive(false); }
    HANDLER(OnButton_Select);  // says what it is

protected:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteIconOverlay);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelAmount);
    WIDGET(SceneObject, objValid);
    WIDGET(SceneObject, objInvalid);

private:
    ItemInfo _info;
};

#pragma once
#include "characters/SquadInfo.h"
#include "engine/widgets/Widgets.h"

// Who waits at the end of the season.
class PanelMenuNodeSelectRivalObject : public engine::UIView {
public:
    void DisableRival() { Object().SetActive(false); }
    void EnableRival(const SquadInfo& rival);  // hidden when nobody knows him
    HANDLER(OnButton_Info);

protected:
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
};

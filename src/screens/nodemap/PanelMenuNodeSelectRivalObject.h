#pragma once
#include "characters/SquadInfo.h"
#include "engine/widgets/Widgets.h"
#include "ui/ParticleSpawnner.h"

// Who waits at the end of the season.
class PanelMenuNodeSelectRivalObject : public engine::UIView {
public:
    void DisableRival() { Object().SetActive(false); }
    void EnableRival(const SquadInfo& rival);  // hidden when nobody knows him
    void Reveal();                             // he has just been chosen
    HANDLER(OnButton_Info);

protected:
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGET(ParticleSpawnner, vfxProgress);
    WIDGETS(UISprite, spriteStars);

private:
    Routine DelayedReveal();
};

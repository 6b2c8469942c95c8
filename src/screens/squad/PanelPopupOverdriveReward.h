#pragma once
#include "engine/base/Ptr.h"
#include "screens/items/PanelPopupItemReward.h"
#include "ui/ParticleSpawnner.h"

class CharacterDetails;
struct OverdriveInfo;

// The player has won a robot again: it goes into overdrive, its first time star by star, and brings a reward. A press
// before the end goes there at once.
class PanelPopupOverdriveReward : public PanelPopupItemReward {
public:
    void ShowPopup(const OverdriveInfo& squad, const std::vector<ItemInfo>& info);
    void OnButton_Center() override;

protected:
    WIDGET(SceneObject, objCharacter);
    WIDGET(UIWidget, widgetCharacter);
    WIDGET(UILabel, labelName);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UISprite, spriteHero);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UILabel, labelOverdrive);
    WIDGET(ParticleSpawnner, vfxInit);
    WIDGET(ParticleSpawnner, vfxStar);
    WIDGET(ParticleSpawnner, vfxOverdrive);
    void Appear() override;
    void ForceLoadItems() override;

private:
    void ShowCard();
    void ShowLevel(int level);
    Routine DelayedLoadCharacter();
    Routine WakeStars();
    void Flash(UIWidget& widget, ParticleSpawnner& effect);

    Ptr<CharacterDetails> overdriveDetails;
    bool overdriveMax = false, stateInit = false;
    int levelBefore = 0;
};

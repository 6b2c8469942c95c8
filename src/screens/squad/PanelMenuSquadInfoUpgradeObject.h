#pragma once
#include "characters/CharacterTypes.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class LevelUpMaterial;

// One unit of level-up material, which the player may add to the next upgrade.
class PanelMenuSquadInfoUpgradeObject : public engine::UIView {
public:
    void EnableUpgrade(int i, const Ptr<LevelUpMaterial>& material);
    void SelectUpgrade(bool select);
    void EnableDisableUpgradeSelection(bool selectable);
    void ClaimUpgrade(glm::vec3 target, float scale, float time, Callback<> landed);  // flies there, then is free
    void ResetUpgrade();
    void DisableUpgrade();
    int GetProjUpgradeCost(eCharacterColors robotClass) const;  // in cash

    int Index() const { return _index; }
    int XP() const { return _xp; }
    bool Selected() const { return _selected; }
    bool Selectable() const { return _selectable; }
    const Ptr<LevelUpMaterial>& LevelMat() const { return _levelMat; }
    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UISprite, spriteSelect);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteIconOverlay);
    WIDGET(UILabel, labelAmount);
    WIDGET(UISprite, spriteInfo);
    WIDGET(UISprite, spriteType);

private:
    Routine DelayedClaim(float time);

    int _index = -1, _xp = 0;
    eTierType _tier = eTierType::NONE;
    eCharacterColors _color = eCharacterColors::TRANSPERENT;
    Ptr<LevelUpMaterial> _levelMat;
    bool _selected = false, _selectable = true;
    Callback<> _landed;
};

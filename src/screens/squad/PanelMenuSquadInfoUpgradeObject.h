#pragma once
#include "core/CharacterTypes.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class LevelUpMaterial;

// One kind of chips for level-ups.
class PanelMenuSquadInfoUpgradeObject : public engine::UIView {
public:
    void EnableUpgrade(int i, const Ptr<LevelUpMaterial>& material, int held, eCharacterColors robotsClass);
    void Choose(int count);
    void EnableDisableUpgradeSelection(bool selectable);
    void ClaimUpgrade(glm::vec3 target, float scale, float time, Callback<> landed);
    void ResetUpgrade();
    void DisableUpgrade();
    int GetProjUpgradeCost(eCharacterColors robotClass) const;  // in cash, for one chip

    int XP() const { return _xp; }  // experience that one chip gives
    bool IsForOneClass() const { return _color != eCharacterColors::TRANSPERENT; }
    int Held() const { return _held; }
    int Chosen() const { return _chosen; }
    bool Selectable() const { return _selectable; }
    const Ptr<LevelUpMaterial>& LevelMat() const { return _levelMat; }
    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UISprite, spriteSelect);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteIconOverlay);
    WIDGET(UILabel, labelAmount);
    WIDGET(UILabel, labelCount);  // chosen and owned chips
    WIDGET(UISprite, spriteInfo);
    WIDGET(UISprite, spriteType);

    Routine DelayedClaim(float time);

    int _index = -1, _xp = 0, _held = 0, _chosen = 0;
    eTierType _tier = eTierType::NONE;
    eCharacterColors _color = eCharacterColors::TRANSPERENT;
    Ptr<LevelUpMaterial> _levelMat;
    bool _selectable = true;
    Callback<> _landed;
};

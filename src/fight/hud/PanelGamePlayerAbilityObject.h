#pragma once
#include <memory>

#include "engine/widgets/Widgets.h"
#include "ui/ParticleSpawnner.h"

class AbilityBase;
enum class eAbilityCategoryType : int;
enum class eCharacterAbility : int;

// One ability that runs: its picture, and a rim that runs out with its time.
class PanelGamePlayerAbilityObject : public engine::UIView {
public:
    void EnableAbility(AbilityBase* ability, int num, bool positive, bool enhanced, bool vfx);
    void DisableAbility();
    void SetCount(int c);
    void ToggleVFX(bool toggle);  // an enhanced one's light; off during cinematics

    bool Active() const { return _active; }
    eCharacterAbility Ability() const;  // NONE while it is free
    float Timer() const;

    static std::string GetAbilitySprite(eAbilityCategoryType category);
    static Color GetAbilityFrameColor(eAbilityCategoryType category);
    static Color GetAbilityFillColor(eAbilityCategoryType category);

private:
    WIDGET(UISprite, spriteFill);
    WIDGET(UISprite, spriteCenter);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UIWidget, widgetHolding);
    WIDGET(UISprite, spriteHoldFill);
    WIDGET(UISprite, spriteHoldGlow);
    WIDGET(SceneObject, objCount);
    WIDGET(UILabel, labelCount);
    WIDGET(ParticleSpawnner, vfxActivePositive);
    WIDGET(ParticleSpawnner, vfxActiveNegative);
    WIDGET(ParticleSpawnner, vfxEnhance);

    bool ShowTime();  // false when it is over
    Routine DelayedUpdateAbility();
    bool _active = false, _enhanced = false;
    int _num = 0;
    std::weak_ptr<AbilityBase> _ability;  // its robot's, who gets new ones when he grows stronger
};

#pragma once
#include <memory>

#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "fight/match/MatchKinds.h"
#include "ui/ParticleSpawnner.h"

class AbilityBase;
class CharacterDetails;
enum class eAbilityCategoryType : int;
enum class eCharacterAbility : int;

// The health of one side's active robot.
class PanelGamePlayerObject : public engine::UIView {
public:
    void InitMatchType(eMatchType type);
    void InitPlayer(const Ptr<CharacterDetails>& charDetails, float health, float currentHealth);
    // `health` is the share of full health, `currentHealth` the points.
    void DamagePlayer(float health, float currentHealth);
    void ReInitHealthBarValueOnTag(float health) { SetBoth(health); }
    void setPinAdjustMultiplier(float value);
    void UpdateLabelDanger(float) { SetActive(labelDanger, false); }

private:
    WIDGET(UILabel, labelName);
    WIDGET(UIProgressBar, barHealth);
    WIDGET(UIProgressBar, barHealthDamage);
    WIDGET(UILabel, labelDanger, Optional);
    WIDGET(UILabel, healthValue);
    WIDGET(SceneObject, transThumbGlow, Optional);

    Routine DelayedDamagePlayer();
    Routine DelayedDamageShine();
    void SetBoth(float health);

    float healthCurrent = 0;  // health that the second bar shows; after a hit, it falls later than the first bar
    float healthTarget = 0;
    eMatchType matchType = eMatchType::NONE;
    bool isDangerValid = true;
    float pinAdjustMultiplier = 1;
};

class PanelGamePlayerTagObject : public engine::UIView {
public:
    static constexpr float tweenDuration = 0.25f;

    void Update() override { PlayLockAnimation(); }
    void EnableTag(int i, bool p, float health, bool active, const Ptr<CharacterDetails>& details);
    void DisableTag() { Object().SetActive(false); }
    void MoveTag(int newIndex, float offset, bool active, bool instant);

    int Index() const { return _index; }  // position in the row of the team; 0 for the active robot
    float Health() const { return barHealth->Value(); }
    void SetHealth(float value);
    void SetSpGaugeBar(float value);
    void ShowKey(bool show) { SetActive(objKey, show); }
    HANDLER(OnButton_Tag);

private:
    WIDGET(SceneObject, objScale);
    WIDGET(SceneObject, objHealth);
    WIDGET(UIProgressBar, barHealth);
    WIDGET(UIProgressBar, spBar, Optional);
    WIDGET(UISprite, lockTimeSprite, Optional);
    WIDGET(UISprite, HealthSprite);
    WIDGET(UILabel, KOText);
    WIDGET(UITexture, textureCharacter);
    WIDGET(SceneObject, objKey, Optional);

    Routine DelayedMoveTag(int newIndex, float offset, bool active, bool instant);
    Routine AskForSwap();
    bool Swap();
    void PlayLockAnimation();
    void EnableTouch(bool enable);
    int _TagTeamIndex = 0, _index = 0;
    bool _player = false;
};

class PanelGamePlayerAbilityObject : public engine::UIView {
public:
    void EnableAbility(AbilityBase* ability, int num, bool positive, bool enhanced, bool vfx);
    void DisableAbility();
    void SetCount(int c);
    void ToggleVFX(bool toggle);

    bool Active() const { return _active; }
    eCharacterAbility Ability() const;  // NONE while the icon is unused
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

    bool ShowTime();  // returns false when the ability's time is over
    Routine DelayedUpdateAbility();
    bool _active = false, _enhanced = false;
    int _num = 0;
    std::weak_ptr<AbilityBase> _ability;
};

#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;

// One robot of a team beside the health bars. The active one stands in front; the player taps another to change.
class PanelGamePlayerTagObject : public engine::UIView {
public:
    static constexpr float tweenDuration = 0.25f;

    void EnableTag(int i, bool p, float health, bool active, const Ptr<CharacterDetails>& details);
    void DisableTag() { Object().SetActive(false); }
    void MoveTag(int newIndex, float offset, bool active, bool instant);
    void PlayLockAnimation(bool bOtherPlayer);  // until the player may change robots again

    int Index() const { return _index; }  // its place: 0 in front
    float Health() const { return barHealth->Value(); }
    void SetHealth(float value);
    void SetSpGaugeBar(float value);
    void ShowKey(bool show) { SetActive(objKey, show); }  // the key stands for this one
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
    Routine RunLock(float seconds);
    void EnableTouch(bool enable);
    int _TagTeamIndex = 0, _index = 0;
    bool _player = false;
};

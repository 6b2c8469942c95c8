#pragma once
#include "engine/widgets/Widgets.h"
#include "fight/events/PanelGameSpecialEvents.h"

class Card;
enum class eCardIcon : int;
enum class eMatchType : int;

// One special move of a deck. Its button shows while there is energy for it; in a reversal, for a moment, it turns the
// opponent's move against him.
class PanelGameSpecialObject : public engine::UIView {
public:
    void InitSpecial(int i, eButton m, bool player, eMatchType matchType);
    void EnableSpecial(const Card& card);
    void DisableSpecial() { Object().SetActive(false); }
    void UpdateSpecial(float energy);
    void ReversalSpecial(float time);  // 0 ends it
    void HideButton() { objSpecial->SetActive(false); }

    bool Ready() const { return stateReady; }
    float Cost() const { return _cost; }
    eButton Map() const { return _map; }
    HANDLER(OnButton_Select);

protected:
    WIDGET(SceneObject, objSpecial);
    WIDGET(SceneObject, objScale);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelName);
    WIDGET(UISprite, spriteButton);
    WIDGET(UISprite, spriteGlow);
    WIDGET(SceneObject, objModifier);
    WIDGET(UISprite, spriteModifierButton);
    WIDGET(UISprite, spriteModifierIcon);
    WIDGET(SceneObject, objReversal);
    WIDGET(UISprite, spriteReversal);
    WIDGET(UISprite, spriteReversalFill);
    VALUE(Color, colorButtonDefault);
    VALUE(Color, colorButtonMelee);
    VALUE(Color, colorButtonStolen);
    VALUE(Color, colorIconDefault);
    VALUE(Color, colorIconMelee);
    VALUE(Color, colorIconStolen);

private:
    void Paint(const Color& button, const Color& icon);
    void RefreshSpecial();
    Routine DelayedReversal();

    bool stateReversal = false, stateReady = false, _player = true, _stolen = false;
    float timerReversal = 0, _cost = 0;
    eButton _map{};
    Color colorButton, colorIcon;  // of this match
};

// The energy of one side, with a mark at the cost of each special move.
class PanelGameSpecialEnergyObject : public engine::UIView {
public:
    void InitEnergy(bool player) { _player = player; }
    void setMaxEnergy(float energy) { maxEnergy = energy; }
    void UpdateEnergy(float energy) { barEnergy->SetValue(energy / maxEnergy); }
    void SetColor(const Color& color) { barEnergy->Foreground()->SetColor(color); }
    float MaxEnergy() const { return maxEnergy; }

protected:
    WIDGET(UIProgressBar, barEnergy);
    WIDGETS(UISprite, spriteThresholds);
    VALUE(float, maxEnergy, 12);

private:
    bool _player = true;
};

#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"

enum class eGameMode : int;

// A new mode has opened with the player's level: what it is, and what it pays.
class PanelPopupModeUnlocked : public PopUpBase {
public:
    static bool ShowModeUnlocked(PopupCallback callback);  // the next one that he has not heard of; false without any
    void ShowPopup(eGameMode mode);

protected:
    WIDGET(UISprite, spriteMode);
    WIDGET(UILabel, labelInfoTitle);
    WIDGETS(UILabel, labelInfo);
    WIDGET(UILabel, labelOthers);  // who the other players are
    WIDGET(ParticleSpawnner, vfxUnlock);
    void Appear() override;

private:
    Routine DelayedUnlock();
};

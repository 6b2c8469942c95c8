#pragma once
#include "ui/PanelBase.h"

// Announces what an upgrade has unlocked.
class PanelMenuSquadInfoUnlock : public PanelBase {
public:
    void SetUnlock(const std::string& title, const std::string& info, const std::string& icon, float scale);
    void SetUnlock(const std::string& title, const std::string& info, const std::string& icon, float scale,
                   const Color& background, const Color& border);
    void ShowUnlock();
    bool UnlockActive() const { return _unlockActive; }
    HANDLER(OnButton_Skip) { _unlockActive = false; }

private:
    WIDGET(SceneObject, objUnlock);
    WIDGET(UILabel, labelUnlockTitle);
    WIDGET(UILabel, labelUnlockInfo);
    WIDGET(UISprite, spriteUnlock, OwnHolder);
    WIDGET(UISprite, spriteUnlockBkg);
    WIDGET(UISprite, spriteUnlockBorder);

    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    bool _unlockActive = false;
};

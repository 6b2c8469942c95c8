#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class GameSettingsData;

// Puts a level of quality in force: the player's choice, or what the machine can. The settings ask for it.
class QualityCheck {
public:
    static Event<> OnQualityChanged;  // after each time

    static void Init(GameSettingsData* settings = nullptr);  // none: those of the running game
    static bool IsBatterySaverOnDefault();                   // on weak machines, while there is a battery to save

    static int m_GraphicsDefaultLevel;      // what the machine can
    static float ResolutionDefaultLevel();  // of the level in force
};

// A lamp that casts shadows only where that costs little.
class ShadowSettings : public Component {
public:
    void SetShadowSettings();

    void Enabled() override;
    void Disabled() override { QualityCheck::OnQualityChanged.RemoveAll(this); }
    void Start() override { SetShadowSettings(); }
};

// An ornament that weak machines do without.
class LowEndDisable : public Component {
public:
    explicit LowEndDisable(int quality = 4) : minQuality(quality) {}
    const int minQuality;

    void Created() override;
};

#pragma once
#include "engine/widgets/Widgets.h"

class QTECircle;
class QTEGame;
class QTEMatch;
class QTEMeter;
enum class ANALOG_STATE : int;

// Shows one short game of a ring fight. Its rules run without it.
class PanelGameQTEObject : public engine::UIView {
public:
    virtual bool Show(const QTEGame& game) = 0;  // false: it is another one's
};

// A marker on a bar: the counts of a pin, and the bar of a throw. Afterwards it says what the tap was worth.
class PanelGameQTESwing : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelResult);
    WIDGET(UILabel, labelResultDamage);
    WIDGET(UISprite, spriteHitZone);
    WIDGET(UISprite, spriteHitZoneSec);
    WIDGET(UISprite, objMarker);
    VALUE(float, METER_LENGTH, 800);

private:
    void ShowResult(const QTEMeter& meter);
};

// A row of arrows. The one that was met leaves to the left, and the others move up.
class PanelGameQTEMatch : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, labelDesc);
    WIDGETS(UISprite, spriteTarget);
    WIDGET(UIProgressBar, barTimer);
    VALUE(float, MATCH_WIDTH, 190);

private:
    void Follow(const QTEMatch& match);

    int gone_ = 0, missed_ = 0;  // arrows; turns that failed
    bool hasFailed_ = false;     // the last of them
    ANALOG_STATE leader_{}, leaving_{};
    float lag_ = 0;  // of the row behind its place: 1 when an arrow has just gone
};

// A ring that shrinks towards another one, and shines when it has met it.
class PanelGameQTECircle : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, labelTap);
    WIDGET(UILabel, labelCombo);
    WIDGET(UISprite, meshCircle);
    WIDGET(UISprite, meshTarget);
    WIDGET(UISprite, spriteFlash);
    VALUE(float, RADIUS_FULL, 260);

private:
    void Flash(const QTECircle& circle);

    int taps_ = 0;
    float flash_ = 0;  // how much of the last tap's light is left, from 1 to 0
};

// A bar that taps fill.
class PanelGameQTETap : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, descLabel);
    WIDGET(UIProgressBar, progressBar);
};

// Finds the one that the game of this moment needs, and counts a pin aloud.
class PanelGameQTE : public engine::UIView {
public:
    void Update() override;

protected:
    WIDGETS(PanelGameQTEObject, panels);
    WIDGET(SceneObject, objPin);
    WIDGET(UILabel, labelPin);
    WIDGET(UILabel, labelCount);

private:
    int count_ = 0;
};

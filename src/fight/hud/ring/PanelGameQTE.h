#pragma once
#include "engine/widgets/Widgets.h"

class QTEGame;

// Shows one short game of a ring fight. Its rules run without it.
class PanelGameQTEObject : public engine::UIView {
public:
    virtual bool Show(const QTEGame& game) = 0;  // false: it is another one's
};

// A marker on a bar: the counts of a pin, and the bar of a throw.
class PanelGameQTESwing : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, labelDesc);
    WIDGET(UISprite, spriteHitZone);
    WIDGET(UISprite, spriteHitZoneSec);
    WIDGET(UISprite, objMarker);
    VALUE(float, METER_LENGTH, 800);
};

// A row of arrows.
class PanelGameQTEMatch : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, labelDesc);
    WIDGETS(UISprite, spriteTarget);
    WIDGET(UIProgressBar, barTimer);
    VALUE(float, MATCH_WIDTH, 190);
};

// A ring that shrinks towards another one.
class PanelGameQTECircle : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, labelTap);
    WIDGET(UILabel, labelCombo);
    WIDGET(UISprite, meshCircle);
    WIDGET(UISprite, meshTarget);
    VALUE(float, RADIUS_FULL, 260);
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

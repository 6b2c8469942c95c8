#pragma once
#include "engine/widgets/Widgets.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "ui/PanelBase.h"

// Two black bars that make a film of a scene, with its name in the lower one. What the player needs in a fight goes
// away meanwhile.
class PanelGameCinematic : public PanelBase, public PanelGameCinematicEvents {
public:
    void OnShowCinematic(const std::string& text, bool instant);
    void OnHideCinematic(bool instant);

protected:
    WIDGET(SceneObject, objTop);
    WIDGET(SceneObject, objBottom);
    WIDGET(UILabel, labelText);
    void InitializePanel() override;

private:
    void Slide(float away, float seconds);
    bool isShown_ = false;
};

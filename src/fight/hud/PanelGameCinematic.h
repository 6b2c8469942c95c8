#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

// Two black bars and a caption for staged moments; the other displays hide meanwhile.
class PanelGameCinematic : public PanelBase {
public:
    static Event<const std::string& /*text*/, bool /*instant*/> OnShowCinematicEvent;
    static Event<bool /*instant*/> OnHideCinematicEvent;

protected:
    WIDGET(SceneObject, objTop);
    WIDGET(SceneObject, objBottom);
    WIDGET(UILabel, labelText);
    void InitializePanel() override;
    void DestroyPanel() override;

private:
    void OnShowCinematic(const std::string& text, bool instant);
    void OnHideCinematic(bool instant);
    void Slide(float out, float time);
};

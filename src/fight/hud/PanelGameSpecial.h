#pragma once
#include "fight/hud/PanelGameSpecialObject.h"
#include "ui/PanelBase.h"

// The bar of a card fight: both sides' energy and the special moves that it pays for.
class PanelGameSpecial : public PanelBase, public PanelGameSpecialEvents {
public:
    static constexpr int INIT_SPECIALS = 3;

    PanelGameSpecialObject* GetSpecialObject(int i) const;  // the player's; null beyond them
    int GetSpecialCount() const;                            // those that are ready

protected:
    WIDGET(SceneObject, objPlayer);
    WIDGET(SceneObject, objOpponent);
    WIDGET(UIGrid, gridSpecials);
    WIDGET(UIGrid, gridSpecialsOpponent);
    WIDGET(PanelGameSpecialEnergyObject, energyPlayer);
    WIDGET(PanelGameSpecialEnergyObject, energyOpponent);
    VALUE(Color, colorEnergyDefault);
    VALUE(Color, colorEnergyMelee);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void DestroyPanel() override;

private:
    void InitSpecials(eMatchType match);
    void OnSpecialReset(bool player, bool opponent);
    void OnSpecialReversal(eButton button, float seconds);
    void OnSpecialShow(bool show, int side);
    Routine DelayedUpdateSpecial();

    std::vector<Ref<PanelGameSpecialObject>> specialObjects, specialOpponentObjects;
};

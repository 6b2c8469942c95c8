#pragma once
#include "economy/ItemTypes.h"
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// How much energy there is, when the next of it comes, and the refills that the player holds.
class PanelPopupEnergyInfo : public PopUpBase {
public:
    static void Open();
    HANDLER(OnButton_Units);
    HANDLER(OnButton_Max);

protected:
    WIDGET(UIProgressBar, barDefaultEnergy);
    WIDGET(UILabel, LabelDefaultEnergyCount);
    WIDGET(UILabel, labelDefaultTimer);
    WIDGET(UIGrid, gridRefills);
    WIDGET(SceneObject, buttonUnits);
    WIDGET(UILabel, labelUnits);
    WIDGET(UILabel, labelUnitsOwned);
    WIDGET(SceneObject, buttonMax);
    WIDGET(UILabel, labelMaxOwned);
    WIDGET(SceneObject, objNone);
    void CompleteEnablePanel() override;

private:
    void ShowPopup();
    void Use(eEnergyRefillsTypes type);
    Routine DelayedUpdateEnergy();
};

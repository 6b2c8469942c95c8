#pragma once
#include "screens/alliance/AllianceForm.h"
#include "ui/PopUpBase.h"

// The owner changes how his alliance shows itself.
class PanelPopupAllianceEdit : public PopUpBase {
public:
    static void Open();
    HANDLER(OnButton_Update);

protected:
    WIDGET(AllianceForm, form);
};

#pragma once
#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceForm.h"
#include "ui/PanelBase.h"

class QV_Clan;

// Founds an alliance. It is paid for once it stands.
class PanelMenuAllianceCreate : public PanelBase {
public:
    HANDLER(OnButton_Create);

private:
    WIDGET(AllianceForm, form);
    WIDGET(UIWidget, buttonCost);
    WIDGET(UILabel, labelCost);
    WIDGET(UISprite, spriteCost);
    WIDGET(UILabel, labelMax);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    void FoundUnlessTaken();  // its name and tag by another one
    void Found(const List<QV_Clan>& clans);
    bool isBegun_ = false;  // what he has written stays until he is a member
};

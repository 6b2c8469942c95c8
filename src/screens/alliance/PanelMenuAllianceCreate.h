#pragma once
#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceForm.h"
#include "ui/PanelBase.h"

class QV_Clan;

// The page on which the player founds an alliance. If the service refuses, the player gets the price back.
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

    void FoundUnlessTaken();
    void Found(const List<QV_Clan>& clans);
    // false: the form starts anew when the page opens
    bool isBegun_ = false;
};

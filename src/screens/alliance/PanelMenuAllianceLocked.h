#pragma once
#include "ui/PanelBase.h"

// In place of the alliance's screen where there are none: in some countries, or while the service has closed them.
class PanelMenuAllianceLocked : public PanelBase {
protected:
    void PrepareEnablePanel(bool instant) override;
};

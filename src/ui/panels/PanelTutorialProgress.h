#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelTutorialEvents.h"

class PanelTutorialProgress : public PanelBase, public PanelTutorialProgressEvents {
protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelCount);
    WIDGET(UILabel, labelProgress);  // the title of a task without a count

    void InitializePanel() override;

private:
    void OnProgressInit(const std::string& title, int count, int max);
    void OnProgressUpdate(int count);
    int progressMax = 0;
};

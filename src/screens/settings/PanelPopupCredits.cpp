#include "ui/PopUpBase.h"
#include "ui/widgets/RollTableCredit.h"

class PanelPopupCredits : public PopUpBase {
    WIDGET(UIScrollView, scrollCredits);

    void PrepareEnablePanel(bool) override { Object().GetOrAdd<RollTableCredit>()->Roll(*scrollCredits); }
};
LAYOUT_CLASS(PanelPopupCredits);

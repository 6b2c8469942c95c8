#include "ui/PopUpBase.h"
#include "ui/widgets/RollTableCredit.h"

// Whose work the game is, and on whose it stands.
class PanelPopupCredits : public PopUpBase {
    WIDGET(UIScrollView, scrollCredits);

    void PrepareEnablePanel(bool) override { Object().GetOrAdd<RollTableCredit>()->Roll(*scrollCredits); }
};
LAYOUT_CLASS(PanelPopupCredits);

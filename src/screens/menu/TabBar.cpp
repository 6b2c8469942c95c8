#include "screens/menu/TabBar.h"

#include <utility>

#include "ui/events/PanelMenuNavigationEvents.h"

int TabBar::hiding_ = 0;
void TabBar::Hide() {
    if (!std::exchange(hides_, true)) ++hiding_;
    PanelMenuNavigationEvents::OnToggleEvent(false);
}
void TabBar::Show() {
    if (std::exchange(hides_, false) && --hiding_ == 0) PanelMenuNavigationEvents::OnToggleEvent(true);
}

#include "ui/panels/PanelAchDisplay.h"

LAYOUT_CLASS(PanelAchDisplay);

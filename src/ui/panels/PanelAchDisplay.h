#pragma once
#include "ui/PanelBase.h"

// Only shown and hidden.
class PanelAchDisplay : public PanelBase {};

#include "fight/hud/PanelGameMeters.h"

LAYOUT_CLASS(PanelGameDodgeMeter);

#include "fight/hud/PanelGameMeters.h"

LAYOUT_CLASS(PanelGameDodgeMeter);
LAYOUT_CLASS(PanelGameBattleMeter);
LAYOUT_CLASS(HealthHUD);

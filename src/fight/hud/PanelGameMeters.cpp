#include "fight/hud/PanelGameMeters.h"

LAYOUT_CLASS(PanelGameDodgeMeter);
LAYOUT_CLASS(PanelGameBattleMeter);
LAYOUT_CLASS(HealthHUD);

void PanelGameBattleMeter::InitPlayer(bool sp1Lock, bool sp2Lock, float points) {
    sp2Go->SetActive(sp1Lock);
    sp3Go->SetActive(sp2Lock);
    barBattleGauge->SetValue(points);
}

#include "screens/alliance/war/PanelMenuAllianceSelectDefense.h"

#include "alliance/war/AllianceWarManager.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "screens/versus/PanelMenuVersusRivals.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelMenuAllianceSelectDefense);

void PanelMenuAllianceSelectDefense::LoadDefense() {
    Object().SetActive(true);
    Team& team = PlayerData::Instance->m_teamSystem->m_allianceDefenseTeam;
    while (int(defenseObjects.size()) < team.Count())
        AddTile(defenseObjects, *gridDefense).InitTeam(int(defenseObjects.size()) - 1, {this, [this](int slot) {
                                                                                            OnDefenseSelect(slot);
                                                                                        }});
    for (std::size_t i = 0; i < defenseObjects.size(); ++i) defenseObjects[i]->EnableTeam(team);
    gridDefense->Reposition();
    labelRating->SetNumber(team.StrengthInDefense());
    bool isMapOpen = AllianceWarManager::Instance->CanPerformDefence();
    buttonMap->SetActive(isMapOpen);
    labelWait->SetActive(!isMapOpen);
}

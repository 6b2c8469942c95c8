#include "screens/versus/PanelMenuVersusDefenseObject.h"

#include <cmath>

#include "app/GameTypes.h"
#include "characters/CharacterDetails.h"
#include "characters/Team.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squad/PanelPopupSynergy.h"

LAYOUT_CLASS(PanelMenuVersusDefenseObject);

void PanelMenuVersusDefenseObject::InitTeam(int index, Callback<int> select) {
    PanelMenuSquadSelectTeamObject::InitTeam(index);
    _select = std::move(select);
    _squad->HideHealth();
}

void PanelMenuVersusDefenseObject::EnableTeam(Team& team) {
    const CharacterSlot& slot = team.m_characterSlots[std::size_t(_index)];
    Ptr<CharacterDetails> robot = slot.GetCharacter();
    if (slot.IsUnlocked()) PanelMenuSquadSelectTeamObject::EnableTeam(robot);
    else DisableTeam(slot.m_unlocklevel);
    _team = team.GetCharacterListForTeam();
    CheckSynergy(_team, team.GetUnlockedSlotCount());
    InitBonus(slot.m_SlotColor, slot.m_SlotBonus);
    objBonus->SetAlpha(robot && robot->m_characterColors == slot.m_SlotColor ? 1 : 0.35f);
}

void PanelMenuVersusDefenseObject::InitBonus(eCharacterColors color, float bonus) {
    _color = color, _bonus = int(std::floor(bonus * 100 + 0.001f));
    SetActive(objBonus, color != eCharacterColors::TRANSPERENT && color != eCharacterColors::MAX);
    spriteBonus->SetSprite(SquadLook::GetTypeSprite(color));
    labelBonus->SetText(fmt::format("+{}%", _bonus));
}

void PanelMenuVersusDefenseObject::OnButton_Select() {
    if (!_locked) _select(_index);
}

void PanelMenuVersusDefenseObject::OnButton_Synergy() {
    PopupManager::Open<PanelPopupSynergy>().ShowPopup(eGameMode::PVP_DEFENSE, Robot(), &_team);
}

void PanelMenuVersusDefenseObject::OnButton_Bonus() {
    PopupManager::Tell(Localize("k_POP_DEFENSE_BONUS"),
                       Localize("k_POP_DEFENSE_BONUS_INFO", GameVariables::GetClassName(_color), _bonus));
}

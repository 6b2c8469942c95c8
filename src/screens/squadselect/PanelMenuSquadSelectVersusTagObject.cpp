#include "screens/squadselect/PanelMenuSquadSelectVersusTagObject.h"

#include "characters/CharacterDetails.h"
#include "engine/widgets/Layout.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"

LAYOUT_CLASS(PanelMenuSquadSelectVersusTagObject);

void PanelMenuSquadSelectVersusTagObject::InitTag(int index) {
    _index = index;
    const char* card = "03_UI_Assets/Prefabs/Menu/PanelMenuSquadCardObject";
    squadPlayer = Layout::Create<PanelMenuSquadCardObject>(card, objSquad.Get());
    squadOpponent = Layout::Create<PanelMenuSquadCardObject>(card, objOpponent.Get());
}

void PanelMenuSquadSelectVersusTagObject::EnableTag(const Ptr<CharacterDetails>& opponent) {
    Object().SetActive(true);
    squadOpponent->EnableSquadInfoTag(opponent);
    EnablePlayer(nullptr);
    indexTeam = -1;
}

void PanelMenuSquadSelectVersusTagObject::EnablePlayer(const Ptr<CharacterDetails>& details) {
    objPlayer->SetActive(true);
    objAdd->SetActive(!details);
    if (details) {
        squadPlayer->InitSquad(details, true);
        squadPlayer->EnableSquadInfoTag(details);
    } else squadPlayer->DisableSquad();
    eRarity rarity = details ? details->m_characterRarity : eRarity::STAR_1;
    SquadLook::SetCharacterFrameSelect(*spriteHighlight, rarity, eSquadState::INFO_TAG, false);
    HighlightPlayer(false);
}

void PanelMenuSquadSelectVersusTagObject::HighlightPlayer(bool highlight) {
    TweenAlpha::Begin(&spriteHighlight->Object(), 0.25f, highlight ? 1 : 0);
}

void PanelMenuSquadSelectVersusTagObject::OnButton_Select() {
    PanelMenuSquadSelectEvents::OnSquadSelectTagEvent(_index);
}

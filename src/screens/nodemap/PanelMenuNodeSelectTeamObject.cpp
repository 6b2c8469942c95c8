#include "screens/nodemap/PanelMenuNodeSelectTeamObject.h"

#include "characters/CharacterDetails.h"
#include "screens/nodemap/PanelMenuNodeSelectEvents.h"
#include "ui/SquadLook.h"

LAYOUT_CLASS(PanelMenuNodeSelectTeamObject);

void PanelMenuNodeSelectTeamObject::EnableTeam(int i, const CharacterDetails& details) {
    _index = i;
    Object().SetActive(true);
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(details.m_characterRarity, false));
    textureCharacter->SetPicture("03_UI_Assets/TexturesUI/Characters/" + details.GetCharacterTexture());
    float health = details.m_CurrentHealthFactor;
    textureCharacter->SetColor(health > 0 ? Color::White : Color{0.25f, 0.25f, 0.25f, 1});
    barHealth->SetValue(health);
}

void PanelMenuNodeSelectTeamObject::TogglePlacement(bool picked) {
    TweenScale::Begin(&Object(), 0.1f, picked ? 1.25f : 1);
}

void PanelMenuNodeSelectTeamObject::OnButton_Select() { PanelMenuNodeSelectEvents::OnSelectTeamEvent(_index); }

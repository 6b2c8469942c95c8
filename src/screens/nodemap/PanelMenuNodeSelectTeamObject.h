#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;

// One of the robots that fight for the player on this map, and how it is.
class PanelMenuNodeSelectTeamObject : public engine::UIView {
public:
    void EnableTeam(int i, const CharacterDetails& details);
    void DisableTeam() { Object().SetActive(false); }
    void TogglePlacement(bool picked);  // it will be sent to a place
    int Index() const { return _index; }
    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIProgressBar, barHealth);

private:
    int _index = -1;  // its place in the team
};

#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;
class PanelMenuSquadCardObject;

// A robot of the squad that things are used on, with the health that they would give it.
class PanelMenuItemTeamObject : public engine::UIView {
public:
    void EnableTeam(const Ptr<CharacterDetails>& robot, Callback<> chosen);
    void DisableTeam() { Object().SetActive(false); }
    void SelectTeam(bool select) { SetActive(spriteSelected, select); }
    void RefreshTeam(float share);  // of its full health; 0: no change

    HANDLER(OnButton_Select);

private:
    WIDGET(SceneObject, objSquad);
    WIDGET(UISprite, spriteSelected);

    Ref<PanelMenuSquadCardObject> squadObject;
    Callback<> _chosen;
};

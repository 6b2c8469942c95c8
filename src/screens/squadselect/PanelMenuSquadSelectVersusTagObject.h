#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;
class PanelMenuSquadCardObject;

// A place in a team fight: an opponent, and the robot that the player sends against him.
class PanelMenuSquadSelectVersusTagObject : public engine::UIView {
public:
    void InitTag(int index);
    void EnableTag(const Ptr<CharacterDetails>& opponent);
    void DisableTag() { Object().SetActive(false); }
    void EnablePlayer(const Ptr<CharacterDetails>& details);  // none: the place is free
    void DisablePlayer() { objPlayer->SetActive(false); }     // nobody of his stands there
    void HighlightPlayer(bool highlight);

    int indexTeam = -1;  // who of the team stands there; -1: nobody

    HANDLER(OnButton_Select);

protected:
    WIDGET(SceneObject, objOpponent);
    WIDGET(SceneObject, objPlayer);
    WIDGET(SceneObject, objSquad);
    WIDGET(SceneObject, objAdd);
    WIDGET(UISprite, spriteHighlight);

private:
    int _index = 0;
    Ref<PanelMenuSquadCardObject> squadPlayer, squadOpponent;
};

#pragma once
#include "engine/widgets/Widgets.h"
#include "robots/SquadInfo.h"

class PanelMenuSquadObject;

// A tile in the grid of robots, which shows another robot when the player scrolls.
class PanelMenuSquadInfoSelectObject : public engine::UIView {
public:
    void InitInfo(PanelMenuSquadObject* squad);
    void EnableSelect(eCharacterNames id, eRarity rarity, bool owned);
    void DisableSelect();
    void HighlightSelect(bool highlight) { spriteHighlight->SetEnabled(highlight); }
    SceneObject* Holder() const { return objSquad.Get(); }
    PanelMenuSquadObject* Squad() const { return _squad.Get(); }
    const SquadInfo& Info() const { return _info; }
    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteHighlight);
    WIDGET(SceneObject, objSquad);

    SquadInfo _info;
    Ref<PanelMenuSquadObject> _squad;
    bool _owned = false;
};

#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class CharacterDetails;
class MatchUp;
class OpponentData;
class PanelMenuSquadCardObject;

// A robot of the team on the screen before a fight. A place that is free leads to the team's builder.
class PanelMenuSquadSelectObject : public engine::UIView {
public:
    void InitSelect(int index);
    void EnableSelect(const Ptr<CharacterDetails>& details, const OpponentData* oppData, const MatchUp& match);
    void EnableFree();
    void DisableSelect() { Object().SetActive(false); }
    void HighlightSelect(bool highlight, bool instant);

    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteSelected);
    WIDGET(SceneObject, objSquad);
    WIDGET(SceneObject, objAdd);
    WIDGET(UISprite, spriteGender);  // where it decides who may fight

    static constexpr float TIME_TWEEN = 0.125f;

    int _index = 0;
    Ref<PanelMenuSquadCardObject> _squad;
};

#pragma once
#include "characters/SquadInfo.h"
#include "engine/widgets/Widgets.h"

class PanelMenuSquadListObject;
enum class eGameMode : int;

// A place in the list of robots from which the team is built. One without a robot leads to where more of them come
// from.
class PanelMenuSquadSelectListObject : public engine::UIView {
public:
    void InitList(int index);
    void EnableList(const SquadInfo& robot, eGameMode mode);  // with what keeps it from fighting there
    void EnableMore();
    void DisableList();
    void SelectList(bool select, bool instant);
    void EnableSquadInactive(bool inactive);  // it can't be chosen now
    const SquadInfo& Info() const { return _info; }

    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteSelected);
    WIDGET(SceneObject, objSquad);
    WIDGET(SceneObject, objGetMore);

    void Show(const SquadInfo& robot);
    int _index = 0;
    bool _inactive = false;
    SquadInfo _info;
    Ref<PanelMenuSquadListObject> squadObj;
};

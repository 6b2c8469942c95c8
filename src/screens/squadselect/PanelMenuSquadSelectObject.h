#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "robots/SquadInfo.h"

class CharacterDetails;
class MatchUp;
class PanelMenuSquadCardObject;
class PanelMenuSquadListObject;
struct RobotStats;
enum class eGameMode : int;

// A robot of the team on the screen before a fight. A place that is free leads to the team's builder.
class PanelMenuSquadSelectObject : public engine::UIView {
public:
    void InitSelect(int index);
    void EnableSelect(const Ptr<CharacterDetails>& details, const RobotStats& stats, const MatchUp& match);
    void EnableFree();
    void DisableSelect() { Object().SetActive(false); }
    void HighlightSelect(bool highlight, bool instant);
    void ShowRepair(float from);  // it is whole; its bar rises to that from this share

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

// A place in the list of robots from which the team is built. One without a robot leads to where more of them come
// from.
class PanelMenuSquadSelectListObject : public engine::UIView {
public:
    void InitList(int index);
    void EnableList(const SquadInfo& robot, eGameMode mode);  // with what keeps it from fighting there
    void ShowGender(const CharacterDetails& robot);           // where the team is chosen by it
    void EnableMore() { Show({}); }
    void DisableList();
    void SelectList(bool select, bool instant);
    void EnableSquadInactive(bool inactive);  // it can't be chosen now
    const SquadInfo& Info() const { return _info; }

    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteSelected);
    WIDGET(UISprite, spriteGender);
    WIDGET(SceneObject, objSquad);
    WIDGET(SceneObject, objGetMore);

    void Show(const SquadInfo& robot);
    int _index = 0;
    SquadInfo _info;
    Ref<PanelMenuSquadListObject> squadObj;
};

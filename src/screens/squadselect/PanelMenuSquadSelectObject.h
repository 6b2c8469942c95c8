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

// A robot of the team on the page before a fight.
class PanelMenuSquadSelectObject : public engine::UIView {
public:
    void InitSelect(int index);
    void EnableSelect(const Ptr<CharacterDetails>& details, const RobotStats& stats, const MatchUp& match);
    void EnableFree();
    void DisableSelect() { Object().SetActive(false); }
    void HighlightSelect(bool highlight, bool instant);
    void ShowRepair(float from);  // shows how the health bar rises from this share to full health

    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteSelected);
    WIDGET(SceneObject, objSquad);
    WIDGET(SceneObject, objAdd);
    WIDGET(UISprite, spriteGender);  // shown if the gender decides who may fight

    static constexpr float TIME_TWEEN = 0.125f;

    int _index = 0;
    Ref<PanelMenuSquadCardObject> _squad;
};

// A tile in the list of robots from which the player builds a team.
class PanelMenuSquadSelectListObject : public engine::UIView {
public:
    void InitList(int index);
    // If the robot is busy or resting in the game mode `mode`, a sign on the tile says so.
    void EnableList(const SquadInfo& robot, eGameMode mode);
    void ShowGender(const CharacterDetails& robot);
    void EnableMore() { Show({}); }
    void DisableList();
    void SelectList(bool select, bool instant);
    void EnableSquadInactive(bool inactive);  // greys out a robot that can't be chosen now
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

#pragma once
#include "engine/widgets/Widgets.h"
#include "robots/SquadInfo.h"

class CharacterDetails;
enum class eCharacterColors : int;
enum class eGameMode : int;
class PanelMenuSquadCardObject;

// A slot of the team, on the page where the player builds the team.
class PanelMenuSquadSelectTeamObject : public engine::UIView {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    void InitTeam(int index);
    // If `robot` is null, the slot is empty.
    void EnableTeam(const Ptr<CharacterDetails>& robot, const Robots& team, eGameMode mode);
    void DisableTeam(int level);  // shows the slot as locked until the player reaches this level
    void CheckSynergy(const Robots& team, int teamMax, eGameMode mode);
    const Ptr<CharacterDetails>& Robot() const { return _robot; }

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Synergy);

protected:
    WIDGET(SceneObject, touchArea);
    WIDGET(SceneObject, objBase);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(SceneObject, objSquad);
    WIDGET(UIWidget, objSynergy);
    WIDGET(UILabel, labelSynergy);

    int _index = 0;
    Ref<PanelMenuSquadCardObject> _squad;

private:
    static void LoadSynergy(const CharacterDetails& details, const Robots& team, eGameMode mode, int& total, int& max);
    Ptr<CharacterDetails> _robot;
};

// A slot of the team on the page with the list of robots.
class PanelMenuSquadSelectTeamListObject : public engine::UIView {
public:
    void InitTeam(int index);
    void EnableTeam(const Ptr<CharacterDetails>& robot, bool active);
    void DisableTeam() { _robot = {}, Object().SetActive(false); }
    void HighlightTeam(bool highlight);
    void ShowName(bool shown);
    void ShowClass(eCharacterColors color);  // shows which class of robots is stronger in this slot, if there is one
    SquadInfo Info() const;                  // empty if there is no robot in this slot
    const Ptr<CharacterDetails>& Robot() const { return _robot; }

    HANDLER(OnButton_Select);

private:
    WIDGET(SceneObject, objSquad);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UISprite, spriteClass);
    WIDGET(UISprite, spriteHighlight);

    int _index = 0;
    Ptr<CharacterDetails> _robot;
    Ref<PanelMenuSquadCardObject> _squad;
};

#pragma once
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"

class Team;
enum class eCharacterColors : int;

// A place in the player's line of defence: a robot, a free place, or one that opens later. Most are made for a class.
class PanelMenuVersusDefenseObject : public PanelMenuSquadSelectTeamObject {
public:
    void InitTeam(int index, Callback<int> select);
    void EnableTeam(Team& team);  // the place of its own in it
    void OnButton_Select() override;
    void OnButton_Synergy() override;
    HANDLER(OnButton_Bonus);

private:
    WIDGET(UIWidget, objBonus);  // bright when the robot has it
    WIDGET(UISprite, spriteBonus);
    WIDGET(UILabel, labelBonus);

    void InitBonus(eCharacterColors color, float bonus);

    eCharacterColors _color{};
    int _bonus = 0;  // percent
    Robots _team;
    Callback<int> _select;
};

#pragma once
#include "screens/liveevents/PanelMenuEpisodeSelect.h"

struct BattleGroupData;
enum class eJoinRefusal : int;

// A map that a leader may choose for one of his alliance's battle groups.
class PanelMenuMapSelectObject : public PanelMenuDifficultyObject {
public:
    void EnableMap(const EventData& event, int map, const std::string& price, Callback<int> select);

protected:
    void ShowButton(const std::string& text, const std::string& locked);  // why it can't be pressed; empty: it can
};

// A battle group: its map, how far it has come there, and the way in.
class PanelMenuBattleGroupSelectObject : public PanelMenuMapSelectObject {
public:
    void EnableGroup(const EventData& event, const BattleGroupData& group, eJoinRefusal refusal, bool isOwn,
                     Callback<int> select, Callback<int> spectate);

    HANDLER(OnButton_Spectate);

private:
    WIDGET(UILabel, labelBattlegroupIndex);
    WIDGET(UILabel, labelNumberUsers);
    WIDGET(UILabel, labelPoints);
    WIDGET(UIProgressBar, barExplored);
    WIDGET(UILabel, labelExploredPercentage);

    Callback<> _spectate;
};

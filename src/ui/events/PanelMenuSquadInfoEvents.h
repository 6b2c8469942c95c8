#pragma once
#include "engine/base/Event.h"

class CharacterDetails;
class ItemInfo;
enum class eCharOutFitIDs : int;
enum class eCharacterNames : int;
enum class eRarity : int;

// What the robots' screen hears from its tiles and from the rest of the game, without its widgets.
struct PanelMenuSquadInfoEvents {
    static Event<eCharacterNames, eRarity, bool /*owned*/> OnSquadInfoSelectEvent;
    static Event<int /*tile*/> OnLevelUpItemSelectEvent;
    static Event<const ItemInfo&> OnItemSelectEvent;
    static inline Event<const CharacterDetails&, eCharOutFitIDs, bool /*for good*/> OnOutfitTried;
    static inline Event<const CharacterDetails&> OnRobotShown;  // in full
    // Materials were given while the page was open.
    static Event<> OnLevelUpItemRefreshEvent, OnRankUpItemRefreshEvent, OnItemsRefreshEvent;
};

#pragma once
#include "engine/base/Event.h"

class CharacterDetails;
class ItemInfo;
enum class eCharOutFitIDs : int;
enum class eCharacterNames : int;
enum class eRarity : int;

struct PanelMenuSquadInfoEvents {
    static Event<eCharacterNames, eRarity, bool /*owned*/> OnSquadInfoSelectEvent;
    static Event<int /*tile*/> OnLevelUpItemSelectEvent;
    static Event<const ItemInfo&> OnItemSelectEvent;
    static inline Event<const CharacterDetails&, eCharOutFitIDs, bool /*true: put on, false: only a preview*/>
        OnOutfitTried;
    static inline Event<const CharacterDetails&> OnRobotShown;  // the page with all details of this robot was opened
    static Event<> OnLevelUpItemRefreshEvent, OnRankUpItemRefreshEvent, OnItemsRefreshEvent;
};

#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class EpisodeData;
class EpisodeNode;
enum class eDifficulty : int;
enum class eGameMode : int;

// The fight for which the player chooses robots on the page before it.
struct SquadRequest {
    using Robots = std::vector<Ptr<CharacterDetails>>;
    eGameMode mode{};
    Ptr<EpisodeData> episode;
    eDifficulty difficulty{};
    Robots team;                   // the player's team, which may have empty places
    EpisodeNode* node = nullptr;   // a node of the map `episode`
    int fight = 0;                 // which of the node's fights, counted from 0
    Callback<const Robots&> done;  // receives the robots that fight, in order of their places
};

// Events of the page before a fight.
struct PanelMenuSquadSelectEvents {
    static inline Event<const SquadRequest&> OnFightWantedEvent;  // the page opens for this fight
    static inline Event<> OnBackEvent;                            // the back key was pressed
    // The player has pressed a tile.
    static Event<int /*place in the team*/> OnSquadSelectEvent;
    static Event<int /*place in the fight*/> OnSquadSelectTagEvent;
};

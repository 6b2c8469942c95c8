#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class EpisodeData;
class EpisodeNode;
enum class eDifficulty : int;
enum class eGameMode : int;

struct SquadRequest {
    using Robots = std::vector<Ptr<CharacterDetails>>;
    eGameMode mode{};
    Ptr<EpisodeData> episode;
    eDifficulty difficulty{};
    Robots team;                   // the player's team, which may have empty slots
    EpisodeNode* node = nullptr;   // a node of the map `episode`
    int fight = 0;                 // which of the node's fights, counted from 0
    Callback<const Robots&> done;  // receives the robots that fight, in order of their slots
};

struct PanelMenuSquadSelectEvents {
    static inline Event<const SquadRequest&> OnFightWantedEvent;
    static inline Event<> OnBackEvent;
    static Event<int /*place in the team*/> OnSquadSelectEvent;
    static Event<int /*place in the fight*/> OnSquadSelectTagEvent;
};

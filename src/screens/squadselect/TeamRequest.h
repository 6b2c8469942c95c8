#pragma once
#include "core/Currency.h"
#include "engine/base/Event.h"
#include "progression/EntryEligibilty.h"

class CharacterDetails;
class EpisodeData;
enum class eDifficulty : int;
enum class eGameMode : int;

// What a page tells PanelMenuSquadSelectTeam about the team that it needs.
struct TeamRequest {
    eGameMode mode{};
    Ptr<EpisodeData> episode;        // the map, whose opponents are shown; null: no map
    Ptr<CharacterDetails> opponent;  // a single known opponent, shown beside the chosen robot
    eDifficulty difficulty{};
    int slot = -1;               // not -1: only this slot is to be filled, and the list opens at once
    int places = 0;              // slots of the team; 0: as many as the mode has
    Ptr<EntryEligibilty> rules;  // which robots may enter; null: all
    Currency cost;               // shown beside the button; the caller takes the money in `done`
    bool (*isOver)() = nullptr;  // true: the event or fight for which the team is needed has ended
    Callback<> preview;          // opens the map; empty if there is none
    Callback<> back;             // the player has cancelled; if empty, the previous page opens
    Callback<> done;             // the team is ready; if empty, the previous page opens
};

#pragma once
#include "core/Currency.h"
#include "engine/base/Event.h"
#include "progression/EntryEligibilty.h"

class CharacterDetails;
class EpisodeData;
enum class eDifficulty : int;
enum class eGameMode : int;

// Tells the page on which the player builds a team (PanelMenuSquadSelectTeam) what team another page needs.
struct TeamRequest {
    eGameMode mode{};
    Ptr<EpisodeData> episode;        // the map, whose opponents are shown; null: no map
    Ptr<CharacterDetails> opponent;  // a single known opponent, shown beside the chosen robot
    eDifficulty difficulty{};
    int slot = -1;               // the only slot to fill, whose list of robots opens at once; -1: the whole team
    int places = 0;              // slots of the team; 0: as many as the mode has
    Ptr<EntryEligibilty> rules;  // which robots may enter; null: all
    Currency cost;               // price of the fight, shown beside the button; `done` has to take the money
    bool (*isOver)() = nullptr;  // true: the event or fight for which the team is needed has ended
    Callback<> preview;          // called when the player wants to see the map; empty if there is none
    Callback<> back;             // called when the player cancels; if empty, the previous page opens
    Callback<> done;             // called when the team is ready, and without a map also when the event has ended
};

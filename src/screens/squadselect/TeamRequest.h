#pragma once
#include "core/Currency.h"
#include "engine/base/Event.h"
#include "progression/EntryEligibilty.h"

class CharacterDetails;
class EpisodeData;
enum class eDifficulty : int;
enum class eGameMode : int;

// What a mode wants of the team's builder.
struct TeamRequest {
    eGameMode mode{};
    Ptr<EpisodeData> episode;        // whose opponents are shown; none where they are not known yet
    Ptr<CharacterDetails> opponent;  // the only one, where he is known: he stands beside who is chosen
    eDifficulty difficulty{};
    int slot = -1;               // begins with the robots that may stand there, and ends with them
    int places = 0;              // in the team; 0: as many as this mode has
    Ptr<EntryEligibilty> rules;  // which robots may come; none: all
    Currency cost;               // shown beside the button: who asks takes it, when it is done
    bool (*isOver)() = nullptr;  // what the team is for has begun without it, or has ended
    Callback<> preview;          // leads to the map; none where there is none
    Callback<> back;             // he has thought better of it; without it the screen behind comes back
    Callback<> done;             // the player is ready; without it the screen behind just comes back
};

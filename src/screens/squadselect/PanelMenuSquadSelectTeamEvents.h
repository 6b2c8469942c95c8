#pragma once
#include "engine/base/Event.h"

struct TeamRequest;
enum class eGameMode : int;

struct PanelMenuSquadSelectTeamEvents {
    static inline Event<const TeamRequest&> OnTeamWantedEvent;
    static inline Event<> OnBackEvent;
    // Each event has the number of the pressed tile.
    static Event<int> OnTeamSelectEvent, OnTeamSynergyEvent;
    static Event<int> OnTeamSelectIndexEvent, OnListSelectEvent;

    static inline Event<eGameMode, int /*its rating*/, int /*that it should have*/> OnTeamChosen;
};

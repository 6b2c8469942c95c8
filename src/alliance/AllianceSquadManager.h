#pragma once
#include "engine/base/Tracked.h"

// The squads that an alliance sets up against rivals. They come with the alliances.
class AllianceSquadManager : public engine::Tracked {};

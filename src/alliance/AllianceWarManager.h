#pragma once
#include "engine/base/Tracked.h"

// Wars between alliances. They come with the alliances.
class AllianceWarManager : public engine::Tracked {};

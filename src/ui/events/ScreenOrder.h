#pragma once
#include <string_view>

#include "engine/base/Enum.h"

// The layers of the screen, from back to front. Layouts use these names: depth=POPUP, or depth=POPUP+1 for a part in
// front of it.
ENUM(eLayer, GROUND, FIGHT_INPUT, FIGHT_BARS, FIGHT_CONTROLS, CAPTIONS, ROUND, FADE, TAPPING, FIGHT_LESSON, FIGHT_PAGE,
     SCREEN, BARS, NEWS, OFFER, LESSON, TITLE, DIALOGUE, LOADING, POPUP, MAKERS, WAITING, ANSWER, KNOCK_OUT)

// Returns false if something in front of this layer has the player's attention.
bool MayShow(eLayer layer);

// Registers a function that tells whether this layer has the player's attention.
bool HasAttention(eLayer layer, bool (*isHeld)());

// How many seconds a text must stay before it may disappear by itself.
float SecondsToRead(std::string_view text);

int DepthOf(eLayer layer);  // the next nine depths are free for parts of this layer

#pragma once
#include <string_view>

#include "engine/base/Enum.h"

// Everything that can be on the screen, from back to front. This list decides what covers what, and what has to wait.
// Layouts use its names: depth=POPUP, or depth=POPUP+1 for a part in front of it. Things that appear by themselves must
// first ask `MayShow`.
ENUM(eLayer, GROUND, FIGHT_INPUT, FIGHT_BARS, FIGHT_CONTROLS, CAPTIONS, ROUND, FADE, TAPPING, FIGHT_LESSON, FIGHT_PAGE,
     SCREEN, BARS, NEWS, OFFER, LESSON, TITLE, DIALOGUE, LOADING, POPUP, MAKERS, WAITING, ANSWER, KNOCK_OUT)

// Returns false if something in front of this layer has the player's attention. The caller then waits, or gives up if
// it would be out of date by then.
bool MayShow(eLayer layer);

// Registers a function that tells whether this layer is visible and has the player's attention.
bool HasAttention(eLayer layer, bool (*isHeld)());

// How long a text must stay before it may disappear by itself.
float SecondsToRead(std::string_view text);

int DepthOf(eLayer layer);  // the next nine depths are free for parts of this layer

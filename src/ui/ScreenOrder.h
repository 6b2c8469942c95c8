#pragma once
#include <string_view>

#include "engine/base/Enum.h"

// Everything that can stand on the screen, from the back to the front. This one list decides what lies over what, and
// what waits for what. Layouts name their place in it: depth=POPUP, or depth=POPUP+1 for a part in front of it.
// Whatever comes by itself asks MayShow first.
ENUM(eLayer, GROUND, FIGHT_INPUT, FIGHT_BARS, FIGHT_CONTROLS, CAPTIONS, ROUND, FADE, TAPPING, FIGHT_LESSON, FIGHT_PAGE,
     SCREEN, BARS, NEWS, OFFER, LESSON, TITLE, DIALOGUE, LOADING, POPUP, MAKERS, WAITING, ANSWER, KNOCK_OUT)

// Whether nothing in front of it has the player's attention. Who hears "no" waits, or drops what will be old by then.
bool MayShow(eLayer layer);

// Its owner says whether it is there and has the player's attention.
bool HasAttention(eLayer layer, bool (*isHeld)());

// So long a text stays at least that goes by itself.
float SecondsToRead(std::string_view text);

int DepthOf(eLayer layer);  // up to nine more are for its parts

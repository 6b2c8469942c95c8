#pragma once
#include "engine/base/Enum.h"

ENUM(eVersusMode, NONE = -1, SINGLE, TAG, RIVALS, THREEVTHREE)

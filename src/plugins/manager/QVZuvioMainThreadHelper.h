#pragma once
#include <functional>

#include "engine/base/MainThread.h"

// Work from other threads that has to end on the main one: runs in the order of its arrival, at the start of a frame.
class QVZuvioMainThreadHelper {};

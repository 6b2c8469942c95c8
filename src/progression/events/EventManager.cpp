#include "progression/events/EventManager.h"

Event<> EventManager::OnEventManagerInitialized;

#pragma once
#include "fight/tag/ZELTTagManager.h"

// The two teams of the running fight. Include it in sources only.
inline ZELTTagManager& Teams() { return ZELTTagManager::Current(); }

#pragma once
#include "engine/scene/Component.h"

// What carries one fight while its scene lives; `GameManager::m_currentSceneManager` holds the current one.
class InGameManagerBase : public Component {};

#include "fight/fighter/ModifierManager.h"

void ModifierManager::DisableAllModifiers() {
    for (auto& modifier : m_modifiers)
        if (modifier) modifier->SetActive(false);
}

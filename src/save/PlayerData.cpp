#include "save/PlayerData.h"

#include "app/GameManager.h"
#include "characters/GameParts.h"
#include "characters/TeamSystem.h"

PlayerData* PlayerData::Instance = nullptr;

Team* PlayerData::CurrentTeam() const { return m_teamSystem->GetTeam(GameParts::Mode()); }

Team& PlayerData::RivalDefenseTeam() const { return m_teamSystem->m_pvpRivalDefenseTeam; }

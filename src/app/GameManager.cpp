#include "app/GameManager.h"

Ref<GameManager> GameManager::Instance;
Event<> GameManager::OnGameInitializationCompleted;
bool GameManager::IsLocalProfile = false;
bool GameManager::SyncLocalProfile = false;
std::string GameManager::SyncProfile;
eGameState GameManager::m_state = eGameState::NULL_;
eGameState GameManager::m_statePrev = eGameState::NULL_;

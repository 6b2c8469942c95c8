// Stands in for what the hub, the screens' owner and the online service still have to bring: each definition gives way
// to the real one. Remove this file when the game starts.
#include "app/GameManager.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "ui/UIManager.h"

#define PENDING __attribute__((weak))

PENDING UIManager::MenuState UIManager::_stateMenu{};
PENDING UIManager::MenuState UIManager::_stateMenuPrev{};
PENDING UIManager::GameState UIManager::_stateGame{};
PENDING UIManager::GameState UIManager::_stateGamePrev{};
PENDING bool UIManager::IntroComplete = false;
PENDING bool QV_AsyncMultiplayer::IsInitialized() { return false; }
PENDING void GameManager::AttemptChangeState(eGameState) {}
extern "C" PENDING const void* const pendingHubType[3] asm("_ZTI11GameManager") = {nullptr, "11GameManager", nullptr};

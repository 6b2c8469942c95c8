#include "app/GameManager.h"
#include "core/GameClock.h"

std::int64_t GameManager::TimeInSeconds() { return GameClock::Seconds(); }
void GameManager::SetTestTime(std::int64_t seconds) { GameClock::SetTest(seconds); }

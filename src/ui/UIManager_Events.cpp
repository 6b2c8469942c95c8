#include "ui/UIManager.h"

Event<> UIManager::OnMenuQuitPopupEvent, UIManager::OnMenuShowToastEvent, UIManager::OnGameQuitPopupEvent;
Event<UIManager::MenuState> UIManager::OnMenuUITransitionEvent;
Event<UIManager::GameState> UIManager::OnGameUITransitionEvent;
Event<int> UIManager::OnMenuSubstateChangeEvent, UIManager::OnExperienceChangeEvent;
Event<int, int> UIManager::OnTrophiesChangeEvent;
Event<std::int64_t, int, const std::string&> UIManager::OnSoftCurrencyChangeEvent, UIManager::OnHardCurrencyChangeEvent;

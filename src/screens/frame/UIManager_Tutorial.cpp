#include "config/Localization.h"
#include "engine/resources/Settings.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/SpecialCurrencyManager.h"
#include "progression/tutorial/LessonEvents.h"
#include "progression/tutorial/LessonOrder.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/story/PanelPopupModeUnlocked.h"
#include "ui/Gains.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

bool UIManager::GetGameplayTutorialActive(bool askedInMenu) {
    const eTutorial lesson = LessonOrder::FightToGuide(askedInMenu);
    if (lesson != eTutorial::NONE) LessonEvents::OnPrepareGuidedFight(lesson);
    return lesson != eTutorial::NONE;
}

static bool StartDueLesson() {
    LessonOrder::MarkLearnt();
    const eTutorial due = LessonOrder::Next();
    if (due == eTutorial::NONE) return false;
    if (TutorialEvents::Tutorial() == eTutorial::NONE) LessonEvents::OnStartLesson(due);
    return TutorialEvents::Active();
}

static bool ShowGain(const PopupCallback& next) {
    return RewardAnalyser::DisplayCachedRewards(eGameMode::STORY_MODE, next) ||
           RewardAnalyser::DisplayCachedRewards(eGameMode::QUEST, next) ||
           RewardAnalyser::DisplayOverdriveRewards(next) || PanelPopupLevelUp::ShowLevelUp(next) ||
           PanelPopupModeUnlocked::ShowModeUnlocked(next);
}

void ShowGains() {
    ShowGain([](const std::string&, PopupButtonClick, PopUpBase*) { ShowGains(); });
}

void UIManager::GetMenuTutorialActive() {
    if (ShowGain({this, [this](const std::string&, PopupButtonClick, PopUpBase*) { GetMenuTutorialActive(); }})) return;
    if (StartDueLesson()) return;
    SpecialCurrencyManager& special = *PlayerData::Instance->m_SpecialCurrencyMgr;
    if (special.m_special.isConverted) special.ShowSpecialConversionPopup();
    if (special.m_special2.isConverted) special.ShowSpecial2ConversionPopup();
    if (!TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)) return;
    if (_stateMenu != MenuState::HOME || Settings::GetInt("LoginFB_NotificationShown")) return;
    if (GameManager::IsLocalProfile) PanelNotificationEvents::AddMessage("NoName", Localize("k_LOGIN_ALERT"), 5, 0);
    Settings::SetInt("LoginFB_NotificationShown", 1);
}

void UIManager::GetMenuTutorialActive_RESET_ONLY() { LessonOrder::MarkAfterUpdate(); }

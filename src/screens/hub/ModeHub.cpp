#include "screens/hub/ModeHub.h"

#include "config/Localization.h"
#include "ui/PopupManager.h"
#include "ui/UIManager.h"

void ModeHub::ShowPage(int page) {
    HidePage();
    page_ = page;
    isShown_ = true;
    if (auto& open = pages_[page].open) open();
}

void ModeHub::HidePage() {
    if (!std::exchange(isShown_, false)) return;
    if (auto& close = pages_[page_].close) close();
}

void ModeHub::GoBack() {
    if (InTransition()) return;
    if (isTelling_) return UIManager::OnMenuShowToastEvent();
    if (auto back = pages_[page_].back) back();
    else UIManager::OnMenuQuitPopupEvent();
}

void ModeHub::Say(const char* title, const char* body) {
    PopupManager::Ask("PanelPopupOk", "ok",
                      {.title = Localize(title), .body = Localize(body), .center = Localize("k_BUTTON_OK")});
}

void ModeHub::BeginTelling() {
    isTelling_ = true;
    UIManager::Instance->ShowBlocker();
}

// Whatever waits for the player, such as a new level, comes now.
void ModeHub::EndTelling() {
    isTelling_ = false;
    UIManager::Instance->HideBlocker();
    UIManager::Instance->ToggleNavigation(true, false);
    UIManager::Instance->GetMenuTutorialActive();
}

#include "app/PanelLoading.h"

#include <fmt/format.h>

#include "app/GameManager.h"
#include "config/Localization.h"
#include "engine/base/Random.h"

LAYOUT_CLASS(PanelLoading);

namespace {

// The end of a tip's key: what the next scene is about.
const char* TipType() {
    if (GameManager::State() != eGameState::GAME) return "GENERAL";
    switch (GameManager::Instance->m_gameMode) {
        case eGameMode::PVE_EVENT:
            return "PVE_EVENT";
        case eGameMode::PVP_DEFENSE:
            return "PVP_DEFENSE";
        case eGameMode::PVP_EVENT:
        case eGameMode::PVP_RIVAL:
            return "PVP_EVENT";
        case eGameMode::ALLIANCE_DEFENSE:
        case eGameMode::ALLIANCE_EVENT:
        case eGameMode::ALLIANCE_RIVAL:
        case eGameMode::ALLIANCE_SEASONS:
            return "ALLIANCE";
        default:
            return "STORY_MODE";
    }
}

}  // namespace

void PanelLoading::PrepareEnablePanel(bool) {
    bool fight = GameManager::State() == eGameState::GAME;
    if (textureGame) textureGame->SetEnabled(fight);
    if (textureMenu) textureMenu->SetEnabled(!fight);
    labelLoading->Object().SetActive(GameManager::State() >= eGameState::INITIALIZATION &&
                                     (fight || GameManager::Instance->m_loadingTextCenter));
    SetTips();
}

void PanelLoading::SetTips() {
    if (!GameManager::Instance || !GameManager::Instance->m_loadingTipsActive) return labelTip->SetText("");
    std::string type = TipType();
    int tip = engine::Random::Show.Range(1, (type == "GENERAL" ? generalTips : modeTips) + 1);
    labelTip->SetText(Localize(fmt::format("k_TIP_{}_{}", type, tip)));
}

void PanelLoading::SetThemeTexture(const std::string& name) {
    if (name.empty() || name == textureMenuLoaded || !textureMenu) return;
    textureMenuLoaded = name;
    textureMenu->SetPicture("03_UI_Assets/TexturesUI/Menu/Loading/" + name);
}

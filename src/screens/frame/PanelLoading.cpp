#include "screens/frame/PanelLoading.h"

#include <fmt/format.h>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "engine/resources/Settings.h"
#include "hub/GameManager.h"
#include "platform/util/QVImageUtil.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"
#include "progression/MapPosition.h"
#include "progression/versus/VersusBout.h"
#include "save/PlayerSaveData.h"
#include "ui/events/UIManagerEvents.h"
#include "ui/settings/ControlText.h"

LAYOUT_CLASS(PanelLoading);

namespace {

const std::string PATH_TEXTURE = "03_UI_Assets/TexturesUI/Menu/Loading/";

// Whether the player is a beginner. Until the save is loaded, that is a player who hasn't accepted the terms yet.
bool IsNewPlayer() {
    if (!PlayerSaveData::Instance || !PlayerSaveData::Instance->loaded)
        return !engine::Settings::GetInt("EulaAccepted");
    return PlayerData::Instance && PlayerData::Instance->m_XpLevels->m_CurrentXpLevel < 3;
}

// The part of a tip's text key that depends on the next scene.
const char* TipType() {
    if (IsNewPlayer()) return "START";
    if (GameManager::State() != eGameState::GAME) return "GENERAL";
    switch (MapPosition::Mode()) {
        case eGameMode::STORY_MODE:
            return "STORY_MODE";
        case eGameMode::PVE_EVENT:
            return "PVE_EVENT";
        case eGameMode::PVP_DEFENSE:
            return "PVP_DEFENSE";
        case eGameMode::PVP_EVENT:
            if (VersusBout::IsByPoints()) return "DUEL";
            [[fallthrough]];
        case eGameMode::PVP_RIVAL:
            return "PVP_EVENT";
        case eGameMode::ALLIANCE_DEFENSE:
        case eGameMode::ALLIANCE_EVENT:
        case eGameMode::ALLIANCE_RIVAL:
        case eGameMode::ALLIANCE_SEASONS:
            return "ALLIANCE";
        default:
            return "";
    }
}

}  // namespace

void PanelLoading::PrepareEnablePanel(bool) {
    bool fight = GameManager::State() == eGameState::GAME;
    textureGame->SetEnabled(fight);
    textureMenu->SetEnabled(!fight);
    FetchRemotePicture();
    if (!fight && textureMenuLoaded.empty()) SetRemotePicture();
    bool starts = !fight && !UIManagerEvents::IntroComplete;
    if (starts != panelSplash->Active()) starts ? panelSplash->Enable(true) : panelSplash->Disable(true);
    labelLoading->Object().SetActive(fight || (!starts && GameSwitches::Now().m_loadingTextCenter));
    SetTips();
}

void PanelLoading::PrepareDisablePanel(bool) {
    if (panelSplash->Active()) panelSplash->Disable(true);
}

void PanelLoading::FetchRemotePicture() {
    if (!GameManager::Instance || textureMenuURL == GameSwitches::Now().m_loadingImageUrl) return;
    textureMenuURL = GameSwitches::Now().m_loadingImageUrl;
    if (!textureMenuURL.starts_with("https://")) textureMenuURL.clear();
    else QVImageUtil::DownloadImagesFromUrl(textureMenuURL, {});
}

void PanelLoading::SetRemotePicture() {
    Ptr<const engine::Texture> picture;
    if (!GameSwitches::Now().m_loadingImageName.empty())
        picture = Resources::Load<engine::Texture>(PATH_TEXTURE + GameSwitches::Now().m_loadingImageName);
    if (!picture && !textureMenuURL.empty()) picture = QVImageUtil::GetImageFromUrl(textureMenuURL);
    if (picture) textureMenu->SetPicture(picture);
}

void PanelLoading::SetTips() {
    if (!GameManager::Instance || !GameSwitches::Now().m_loadingTipsActive) return labelTip->SetText("");
    std::string key = fmt::format("k_TIP_{}_", TipType());
    RandomSelector& selector = tips[key];
    if (selector.names.empty())
        for (int i = 1; i == 1 || Localization::Has(key + std::to_string(i)); ++i)
            selector.names.push_back(key + std::to_string(i));
    labelTip->SetText(ControlText(selector.RandomizeControlSet()));
}

void PanelLoading::SetThemeTexture(const std::string& name) {
    if (name.empty()) return FetchRemotePicture();
    if (name == textureMenuLoaded) return;
    auto picture = Resources::Load<engine::Texture>(PATH_TEXTURE + name);
    if (!picture) return;
    textureMenuLoaded = name;
    textureMenu->SetPicture(picture);
}

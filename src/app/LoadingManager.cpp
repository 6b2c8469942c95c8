#include "app/LoadingManager.h"

#include "engine/scene/Scenes.h"
#include "fight/match/ArenaScenes.h"

std::string_view SceneIdentifier::GetSceneString(eScene scene) {
    static constexpr std::string_view names[] = {"SplashScene",
                                                 "LoadingScene",
                                                 "_Game",
                                                 "InGameUI",
                                                 "Result",
                                                 "TagSelection",
                                                 "UpgradeScene",
                                                 "PrefightScene",
                                                 "_ZeltGame",
                                                 "MainMenuScene",
                                                 "SeasonSelectScene",
                                                 "EpisodeSelectScene",
                                                 "NodeSelectScene",
                                                 "TeamSystem",
                                                 "PVPModeSelectionScene",
                                                 "SelectWrestlerScene",
                                                 "_Intro"};
    auto index = std::size_t(scene);
    return index < std::size(names) ? names[index] : ArenaScenes::NameOf(scene);
}

void LoadingManager::LoadLevel(eSceneLoadStyle style) {
    std::string_view name = SceneIdentifier::GetSceneString(m_currentScene);
    if (name.empty()) return;
    if (style == eSceneLoadStyle::LOAD_ASYNC) Scenes::LoadAsync(name);
    else if (style == eSceneLoadStyle::LOAD_ADDITIVE || style == eSceneLoadStyle::LOAD_ASYNC_ADDITIVE)
        Scenes::LoadAsync(name, LoadMode::Additive);
    else Scenes::Load(name);
}

// The loading scene comes at once; the style is for the scene behind it.
void LoadingManager::LoadSceneWithLoading(eScene next, eSceneLoadStyle style, eScene loadingScene) {
    m_currentScene = loadingScene;
    m_nextScene = next;
    m_loadStyle = style;
    LoadLevel(eSceneLoadStyle::LOAD_DIRECT);
}

void LoadingManager::LoadScene(eScene next, eSceneLoadStyle style) {
    m_currentScene = next;
    m_nextScene = eScene::MAX;
    LoadLevel(style);
}

void LoadingManager::LoadScene() {
    m_currentScene = m_nextScene;
    LoadLevel(m_loadStyle);
}

void LoadingManager::LoadNextScene(eSceneLoadStyle) {
    if (m_nextScene == eScene::MAX) return;
    m_currentScene = m_nextScene;
    m_nextScene = eScene::MAX;
    LoadLevel(m_loadStyle);
}

#pragma once
#include <string_view>

#include "app/GameTypes.h"

// The scenes by their identifiers.
struct SceneIdentifier {
    static std::string_view GetSceneString(eScene scene);  // empty for one without a name
};

// Loads scenes by identifier, some of them behind a loading scene.
class LoadingManager {
public:
    eScene NextSceneToLoad() const { return m_nextScene; }
    void LoadSceneWithLoading(eScene next, eSceneLoadStyle style, eScene loadingScene);
    void LoadScene(eScene next, eSceneLoadStyle style);
    void LoadScene();
    void LoadNextScene(eSceneLoadStyle style);
    void LoadLevel(eSceneLoadStyle style);

private:
    eScene m_currentScene = eScene::MAX, m_nextScene = eScene::MAX;  // MAX: none
    eSceneLoadStyle m_loadStyle = eSceneLoadStyle::LOAD_DIRECT;      // of the next one
};

#include "app/GameScenes.h"

#include "app/GameManager.h"
#include "app/LocalProfileHost.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/UIRoot.h"
#include "fight/match/ArenaScenes.h"
#include "progression/tutorial/TutorialManager.h"
#include "ui/PopupManager.h"
#include "ui/UIManager.h"

namespace {

void BuildIntro() {
    engine::UIRoot::Get();
    SceneObject::New("PopupManager")->Add<PopupManager>();
    SceneObject* screens = SceneObject::NewInactive("UIManager");
    screens->Add<UIManager>();
    screens->Add<TutorialManager>();
    screens->SetActive(true);
    SceneObject::New("GameManager")->Add<GameManager>();
    SceneObject::New("LocalProfileHost")->Add<LocalProfileHost>();
}

}  // namespace

void GameScenes::Register() {
    Scenes::Register("_Intro", BuildIntro);
    Scenes::Register("_Initialization", [] {});
    Scenes::Register("_Menu", [] {});
    ArenaScenes::Register();
}

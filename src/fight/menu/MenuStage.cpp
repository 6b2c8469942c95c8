// The menu scene's stage: the workshop, its viewpoints and turntables. It comes with the scene while a window is open.
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "fight/menu/FightStageController.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManager.h"
#include "fight/menu/VaultController.h"
#include "fight/view/PostProcessingScriptable.h"

namespace {

struct Viewpoint {
    eMenuView state;
    glm::vec3 eye, look;
    float slide;
};
constexpr Viewpoint Viewpoints[] = {{eMenuView::INTRO, {0, 2.4f, -9}, {0, 1.6f, 0}, 0},
                                    {eMenuView::HOME, {1.45f, 1.6f, -7.4f}, {1.45f, 1.12f, 0}, 0},
                                    {eMenuView::SQUAD, {0, 1.6f, -8.2f}, {0, 1.08f, 0}, 0},
                                    {eMenuView::SQUAD_UPGRADE, {0, 1.6f, -7}, {0, 1.12f, 0}, 0},
                                    {eMenuView::FIGHT, {0, 1.6f, -7.6f}, {0, 1.3f, 0}, 0},
                                    {eMenuView::LOOT, {-0.35f, 1.75f, -5}, {-0.35f, 0.85f, 0}, 0},
                                    {eMenuView::LOOT_OUTER, {0, 2, -5.2f}, {0, 0.95f, 0}, 0},
                                    {eMenuView::LOOT_SCREEN, {0, 1.8f, -4.4f}, {0, 1.2f, 0}, 0},
                                    {eMenuView::LOOT_INNER, {0, 1.7f, -5.4f}, {0, 1.2f, 0}, 0},
                                    {eMenuView::DEFAULT, {0, 1.8f, -7}, {0, 1.4f, 0}, 0}};

struct Turntable {
    eMenuView state;
    bool opponent;
    float x, facing;
};
constexpr Turntable Turntables[] = {{eMenuView::HOME, false, 0, 165},          {eMenuView::SQUAD, false, 0, 165},
                                    {eMenuView::SQUAD_UPGRADE, false, 0, 165}, {eMenuView::FIGHT, false, -1.6f, 130},
                                    {eMenuView::FIGHT, true, 1.6f, -130},      {eMenuView::LOOT, false, 0, 180}};

void DressMenu(const std::string& scene, LoadMode) {
    if (scene != "_Menu" || !Window::IsOpen()) return;
    SceneObject* stage = SceneObject::New("MenuStage");
    stage->Add<FightStageController>();
    for (const Viewpoint& view : Viewpoints) {
        SceneObject* marker = SceneObject::New("View", stage);
        marker->transform.SetPosition(view.eye);
        marker->transform.LookAt(view.look);
        auto* camera = marker->Add<MenuCamera>();
        camera->state = view.state, camera->transitionOffset = view.slide;
    }
    for (const Turntable& table : Turntables) {
        SceneObject* object = SceneObject::New("Turntable", stage);
        object->transform.SetPosition({table.x, 0, 0});
        object->transform.SetAngles({0, table.facing, 0});
        auto* base = object->Add<MenuCharacterBase>();
        base->State = table.state, base->Opponent = table.opponent;
    }
    SceneObject* eye = SceneObject::New("MenuCamera");  // stands still while the stage shakes
    eye->Add<engine::Camera>()->fieldOfView = 34;
    auto* finish = eye->Add<PostProcessingScriptable>();
    finish->m_PPSettingsPath = PostProcessingScriptable::NormalPath;
    if (finish->IsEnabled()) finish->RefreshAssets();
    SceneObject::New("Vault", stage)->Add<VaultController>();
    stage->Add<MenuManager>()->cameraMain = eye;
    MenuManager::Instance()->OnCameraTransition(eMenuView::HOME);
}

const bool installed = (Scenes::OnLoaded.Add(DressMenu), true);

}  // namespace

#include <string>

#include "core/GameTypes.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/UITween.h"
#include "fight/arena/ArenaStage.h"
#include "fight/match/ArenaScenes.h"
#include "fight/menu/MenuCamera.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManager.h"
#include "fight/menu/MenuManagerEvents.h"
#include "fight/menu/VaultController.h"
#include "fight/view/PostProcessingScriptable.h"

enum class eArenaType : int;

static constexpr const char* Workshop = "Menu";

// What is behind the menu's robots: the workshop, the stage of a game mode, or the arena of the next fight.
class FightStageController : public Component {
public:
    void SetBackground(eGameMode mode);
    void SetBackground(eArenaType arena) { SetPlace(ArenaScenes::NameOf(arena)); }
    // "Entry": both robots come in. "PlayerSlideOut", "PlayerSlideIn": the player's robot leaves, another one comes in.
    void PlayAnim(const std::string& name);

    void Created() override;

private:
    struct Place {
        Ref<SceneObject> object;
        engine::SceneLook look;
    };
    Place Build(const std::string& arena);
    void Show(eMenuView view);

    void SetPlace(const std::string& arena);

    Place workshop, fightPlace;
    eMenuView shown = eMenuView::HOME;
};

void FightStageController::Created() {
    using Events = MenuManagerEvents;
    workshop = Build(Workshop);
    Events::OnStageAnimEvent.Add(this, &FightStageController::PlayAnim);
    Events::OnStageBackgroundEvent.Add(this, [this](eGameMode mode) { SetBackground(mode); });
    Events::OnStageArenaEvent.Add(this, [this](eArenaType arena) { SetBackground(arena); });
    Events::OnCameraTransitionEvent.Add(this, &FightStageController::Show);
}

FightStageController::Place FightStageController::Build(const std::string& arena) {
    SceneObject* object = SceneObject::New(arena, &Object());
    object->Add<ArenaStage>(arena);
    engine::Renderer::Look().focus = 8.4f;  // whatever is behind the robots on the turntables is out of focus
    engine::Renderer::Look().isCalm = true;
    engine::SceneLook look = engine::Renderer::Look();
    bool isArena = !arena.starts_with(Workshop);  // an arena's crowd stays in the haze behind the robots
    if (isArena) look.fogStart = 11, look.fogEnd = 46, look.fogColor = Lerp(Color::Black, look.fogColor, 0.8f);
    return {object, look};
}

void FightStageController::Show(eMenuView view) {
    shown = view;
    bool isOfMode = view == eMenuView::FIGHT || view == eMenuView::PAGE;
    Place& place = isOfMode && fightPlace.object ? fightPlace : workshop;
    workshop.object->SetActive(&place == &workshop);
    if (fightPlace.object) fightPlace.object->SetActive(&place == &fightPlace);
    engine::Renderer::Look() = place.look;
    if (auto* finish = FindFirst<PostProcessingScriptable>()) finish->TakeScene();
}

namespace {
const char* StageOf(eGameMode mode) {
    switch (mode) {
        case eGameMode::NONE:
            return Workshop;
        case eGameMode::PVE_EVENT:
            return "MenuEvents";
        case eGameMode::PVP_DEFENSE:
        case eGameMode::PVP_EVENT:
        case eGameMode::PVP_RIVAL:
            return "MenuVersus";
        case eGameMode::ALLIANCE_DEFENSE:
        case eGameMode::ALLIANCE_EVENT:
        case eGameMode::ALLIANCE_RIVAL:
            return "MenuAlliance";
        default:
            return "MenuStory";
    }
}
}  // namespace

void FightStageController::SetBackground(eGameMode mode) { SetPlace(StageOf(mode)); }

void FightStageController::SetPlace(const std::string& arena) {
    if (!fightPlace.object || fightPlace.object->name != arena) {
        if (fightPlace.object) Destroy(fightPlace.object.Get());
        fightPlace = arena == Workshop ? Place() : Build(arena);
    }
    Show(shown);
}

void FightStageController::PlayAnim(const std::string& name) {
    constexpr float home = 1.55f, away = 7, seconds = 0.45f;
    for (auto* base : FindAll<MenuCharacterBase>()) {
        if (base->State != eMenuView::FIGHT || (base->Opponent && name.starts_with("Player"))) continue;
        float side = base->Opponent ? 1.0f : -1.0f;
        bool leaves = name == "PlayerSlideOut";
        if (!leaves) base->transform().SetLocalPosition({side * away, 0, 0});
        TweenPosition::Begin(&base->Object(), seconds, {side * (leaves ? away : home), 0, 0})
            ->With(leaves ? Ease::In : Ease::Out);
    }
}

namespace {

struct Viewpoint {
    eMenuView state;
    glm::vec3 eye, look;
    // `slide`, in metres: between two views that have it, the camera leaves on one side and comes in on the other.
    float slide, fromLeft = 0;
};
constexpr Viewpoint Viewpoints[] = {{eMenuView::INTRO, {0, 2.4f, -9}, {0, 1.6f, 0}, 0},
                                    {eMenuView::HOME, {1.3f, 1.45f, -5}, {1.3f, 1.3f, 0}, 0, 0.261f},
                                    {eMenuView::SQUAD, {0, 1.5f, -5.2f}, {0, 1.44f, 0}, 0},
                                    {eMenuView::SQUAD_UPGRADE, {0, 1.6f, -7}, {0, 1.12f, 0}, 0},
                                    {eMenuView::FIGHT, {0, 1.2f, -5.4f}, {0, 1.35f, 0}, 0},
                                    {eMenuView::LOOT, {-0.35f, 1.75f, -5}, {-0.35f, 0.85f, 0}, 0},
                                    {eMenuView::LOOT_OUTER, {0, 2, -5.2f}, {0, 0.95f, 0}, 0},
                                    {eMenuView::LOOT_SCREEN, {0, 1.8f, -4.4f}, {0, 1.2f, 0}, 0},
                                    {eMenuView::LOOT_INNER, {0, 1.7f, -5.4f}, {0, 1.2f, 0}, 0},
                                    {eMenuView::DEFAULT, {0, 1.8f, -7}, {0, 1.4f, 0}, 0},
                                    {eMenuView::PAGE, {0, 1.4f, -4.5f}, {0, 1.45f, 0}, 0, 0.22f}};

struct Turntable {
    eMenuView state;
    bool opponent;
    float x, facing;
};
constexpr Turntable Turntables[] = {{eMenuView::HOME, false, 0, 165},          {eMenuView::SQUAD, false, 0, 165},
                                    {eMenuView::SQUAD_UPGRADE, false, 0, 165}, {eMenuView::FIGHT, false, -1.55f, 120},
                                    {eMenuView::FIGHT, true, 1.55f, -120},     {eMenuView::LOOT, false, 0, 180},
                                    {eMenuView::PAGE, false, 0, 155}};

void DressMenu(const std::string& scene, LoadMode) {
    if (scene != "_Menu" || !Window::IsOpen()) return;
    SceneObject* stage = SceneObject::New("MenuStage");
    stage->Add<FightStageController>();
    for (const Viewpoint& view : Viewpoints) {
        SceneObject* marker = SceneObject::New("View", stage);
        marker->transform.SetPosition(view.eye);
        marker->transform.LookAt(view.look);
        auto* camera = marker->Add<MenuCamera>();
        camera->state = view.state, camera->transitionOffset = view.slide, camera->fromLeft = view.fromLeft;
    }
    for (const Turntable& table : Turntables) {
        SceneObject* object = SceneObject::New("Turntable", stage);
        object->transform.SetPosition({table.x, 0, 0});
        object->transform.SetAngles({0, table.facing, 0});
        auto* base = object->Add<MenuCharacterBase>();
        base->State = table.state, base->Opponent = table.opponent;
    }
    // The camera isn't a part of the stage, so that it stands still when the stage shakes.
    SceneObject* eye = SceneObject::New("MenuCamera");
    eye->Add<engine::Camera>()->fieldOfView = 34;
    auto* finish = eye->Add<PostProcessingScriptable>();
    finish->m_PPSettingsPath = PostProcessingScriptable::NormalPath;
    if (finish->IsEnabled()) finish->RefreshAssets();
    SceneObject::New("Vault", stage)->Add<VaultController>();
    eye->transform.SetPosition(Viewpoints[1].eye), eye->transform.LookAt(Viewpoints[1].look);
    stage->Add<MenuManager>()->cameraMain = eye;
}

const bool installed = (Scenes::OnLoaded.Add(DressMenu), true);

}  // namespace

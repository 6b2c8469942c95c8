#include "fight/menu/FightStageController.h"

#include "app/GameTypes.h"
#include "engine/widgets/UITween.h"
#include "fight/arena/ArenaStage.h"
#include "fight/match/ArenaScenes.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManagerEvents.h"
#include "fight/view/PostProcessingScriptable.h"

void FightStageController::Created() {
    using Events = MenuManagerEvents;
    workshop = Build("Menu");
    Events::OnStageAnimEvent.Add(this, &FightStageController::PlayAnim);
    Events::OnStageBackgroundEvent.Add(this, [this](eGameMode mode) { SetBackground(mode); });
    Events::OnStageArenaEvent.Add(this, [this](eArenaType arena) { SetBackground(arena); });
    Events::OnCameraTransitionEvent.Add(this, &FightStageController::Show);
}

FightStageController::Place FightStageController::Build(const std::string& arena) {
    SceneObject* object = SceneObject::New(arena, &Object());
    object->Add<ArenaStage>(arena);
    engine::Renderer::Look().focus = 8.4f;  // behind whoever stands on the turntables
    return {object, engine::Renderer::Look()};
}

void FightStageController::Show(eMenuView view) {
    shown = view;
    Place& place = view == eMenuView::FIGHT && fightPlace.object ? fightPlace : workshop;
    workshop.object->SetActive(&place == &workshop);
    if (fightPlace.object) fightPlace.object->SetActive(&place == &fightPlace);
    engine::Renderer::Look() = place.look;
    if (auto* finish = FindFirst<PostProcessingScriptable>()) finish->TakeScene();
}

namespace {
const char* StageOf(eGameMode mode) {
    switch (mode) {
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
void FightStageController::SetBackground(eArenaType arena) { SetPlace(ArenaScenes::NameOf(arena)); }

void FightStageController::SetPlace(const std::string& arena) {
    if (!fightPlace.object || fightPlace.object->name != arena) {
        if (fightPlace.object) Destroy(fightPlace.object.Get());
        fightPlace = Build(arena);
    }
    Show(shown);
}

void FightStageController::PlayAnim(const std::string& name) {
    constexpr float home = 1.6f, away = 7, seconds = 0.45f;
    for (auto* base : FindAll<MenuCharacterBase>()) {
        if (base->State != eMenuView::FIGHT || (base->Opponent && name.starts_with("Player"))) continue;
        float side = base->Opponent ? 1.0f : -1.0f;
        bool leaves = name == "PlayerSlideOut" || name.starts_with("Exit");
        if (!leaves) base->transform().SetLocalPosition({side * away, 0, 0});
        TweenPosition::Begin(&base->Object(), seconds, {side * (leaves ? away : home), 0, 0})
            ->With(leaves ? Ease::In : Ease::Out);
    }
}

#include "fight/menu/FightStageController.h"

#include "engine/widgets/UITween.h"
#include "fight/arena/ArenaStage.h"
#include "fight/match/ArenaScenes.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManagerEvents.h"
#include "progression/MatchTypes.h"

void FightStageController::Created() {
    using Events = MenuManagerEvents;
    _arena = eArenaType::NONE;
    workshop = Build("Menu");
    Events::OnStageAnimEvent.Add(this, &FightStageController::PlayAnim);
    Events::OnStageBackgroundEvent.Add(this, [this](eGameMode mode) { SetBackground(mode); });
    Events::OnStageArenaEvent.Add(this, [this](eArenaType arena) { SetBackground(arena); });
    Events::OnCameraTransitionEvent.Add(this, &FightStageController::Show);
}

FightStageController::Place FightStageController::Build(const std::string& arena) {
    SceneObject* object = SceneObject::New(arena, &Object());
    object->Add<ArenaStage>(arena);
    return {object, engine::Renderer::Look()};
}

void FightStageController::Show(eMenuView view) {
    shown = view;
    bool inArena = view == eMenuView::FIGHT && arenaPlace.object;
    workshop.object->SetActive(!inArena);
    if (arenaPlace.object) arenaPlace.object->SetActive(inArena);
    engine::Renderer::Look() = inArena ? arenaPlace.look : workshop.look;
}

void FightStageController::SetBackground(eGameMode) {
    if (arenaPlace.object) Destroy(arenaPlace.object.Get());
    arenaPlace = {};
    _arena = eArenaType::NONE;
    Show(shown);
}

void FightStageController::SetBackground(eArenaType arena) {
    if (arena == _arena) return;
    if (arenaPlace.object) Destroy(arenaPlace.object.Get());
    arenaPlace = Build(ArenaScenes::NameOf(arena));
    _arena = arena;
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

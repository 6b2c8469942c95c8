#include "fight/menu/MenuCharacterController.h"

#include <glm/gtc/quaternion.hpp>

#include "core/CharacterTypes.h"
#include "engine/render/Drawable.h"
#include "engine/render/Outline.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/menu/MenuCharacterBase.h"
#include "ui/events/FightSoundEvents.h"

MenuCharacterController* MenuCharacterController::Make(const std::string& prefabName, bool player,
                                                       SceneObject* parent) {
    if (!Resources::Has<Resources::TextAsset>("robots/" + prefabName.substr(0, prefabName.find('+')))) return nullptr;
    SceneObject* robot = SceneObject::New(prefabName, parent);
    robot->Add<RobotBody>(prefabName);
    auto* unit = robot->Add<MenuCharacterController>();
    unit->InitUnit(prefabName, player);
    return unit;
}

void MenuCharacterController::InitUnit(const std::string& mesh, bool player) {
    _mesh = mesh, _player = player;
    if (auto* body = Get<RobotBody>()) body->SetMirrored(!player);
    AnimUnit(eCharAnimStates::OnIdle, eCharacterColors::TRANSPERENT);
    for (auto* drawn : Object().GetAllInChildren<engine::Drawable>(true)) drawn->Object().layer = LayerCharacter;
}

void MenuCharacterController::AnimUnit(eCharAnimStates state, eCharacterColors robotClass) {
    CancelCall("Idle");
    if (state == eCharAnimStates::OnUnlock || state == eCharAnimStates::OnUpgrade) {
        LoadAndPlayAnimation(robotClass);
    } else if (auto* body = Get<RobotBody>()) {
        _rests = state;
        bool hangs = state == eCharAnimStates::OnKnockedOut;
        std::string_view name = body->Look().name;
        std::string own(name.substr(0, name.find('+')));
        body->Play(hangs ? "Tired" : own + (_isReady ? "_MenuFaceOff" : "_MenuStanceLong"));
    }
}

std::string MenuCharacterController::GetUpgradeClipNameBaseOnClass(eCharacterColors robotClass) {
    constexpr const char* classes[] = {"", "Zaduzod", "Scrapyard", "Precision", "Combat", "Hitech", "Underground"};
    int number = int(robotClass);
    return number > 0 && number < int(std::size(classes)) ? classes[number] + std::string("_UnlockUpgarade_1") : "";
}

void MenuCharacterController::LoadAndPlayAnimation(eCharacterColors robotClass) {
    std::string clip = GetUpgradeClipNameBaseOnClass(robotClass);
    if (auto* body = Get<RobotBody>(); body && !clip.empty()) {
        body->Play(clip);
        CallLater("Idle", 2.4f, [this, robotClass] { AnimUnit(_rests, robotClass); });
    }
    StartRoutine("DelayedPlaySound", DelayedPlaySound(clip));
}

Routine MenuCharacterController::DelayedPlaySound(std::string clip) {
    co_await EndOfFrame();
    if (!clip.empty()) FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, clip, false, 0);
}

void MenuCharacterController::EnableUnit(SceneObject* parent, float scale) {
    MoveUnit(parent, scale);
    if (Object().IsActive()) return;
    Object().SetActive(true);
    Object().Add<engine::Outline>(Color{1, 0.77f, 0.2f}, 0.9f);
    AnimUnit(eCharAnimStates::OnIdle, eCharacterColors::TRANSPERENT);
}

void MenuCharacterController::MoveUnit(SceneObject* parent, float scale) {
    auto* place = parent->Get<MenuCharacterBase>();
    bool isReady = place && (place->State == eMenuView::FIGHT || place->isCrowded);
    // If the previous screen has let the robot hang its head, it stands upright again until the new screen asks for
    // that, too.
    const bool hangs = _rests == eCharAnimStates::OnKnockedOut;
    if (std::exchange(_isReady, isReady) != isReady || hangs) AnimUnit(eCharAnimStates::OnIdle, {});
    Object().SetParent(parent);
    transform().Reset();
    transform().SetLocalScale(glm::vec3(scale));
}

void MenuCharacterController::DisableUnit() { Object().SetActive(false); }
void MenuCharacterController::DestroyUnit() { Destroy(&Object()); }

void MenuCharacterBase::EnableRotation(bool enable) {
    if (!enable) dragInit = false;
}

void MenuCharacterBase::SetRotation(glm::vec2 dragDelta) {
    if (dragInit) dragSpeed = glm::clamp(dragDelta.x * SPEED_ROT_INPUT, -MAX_DRAG_LERP, MAX_DRAG_LERP);
    dragInit = true;
}

void MenuCharacterBase::ResetRotation() {
    transform().SetLocalRotation(rotBase);
    dragSpeed = autoSpeed = 0;
}

void MenuCharacterBase::Update() {
    float step = Time::Delta();
    dragSpeed -= dragSpeed * std::min(step * DRAG_LERP, 1.0f);
    transform().SetLocalRotation(transform().LocalRotation() *
                                 glm::angleAxis(glm::radians(dragSpeed * step), glm::vec3(0, 1, 0)));
}

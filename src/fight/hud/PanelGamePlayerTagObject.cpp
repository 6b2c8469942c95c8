#include "fight/hud/PanelGamePlayerTagObject.h"

#include "characters/CharacterDetails.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"

LAYOUT_CLASS(PanelGamePlayerTagObject);

void PanelGamePlayerTagObject::EnableTouch(bool enable) {
    if (auto* touch = Get<UICollider>()) touch->SetEnabled(enable);
}

void PanelGamePlayerTagObject::EnableTag(int i, bool p, float health, bool active,
                                         const Ptr<CharacterDetails>& details) {
    _index = _TagTeamIndex = i;
    _player = p;
    EnableTouch(_player && !active);
    objHealth->SetActive(!active);
    SetHealth(health);
    if (spBar) spBar->SetValue(0);
    Object().SetActive(true);
    textureCharacter->SetPicture("03_UI_Assets/TexturesUI/Characters/" + details->GetCharacterTexture());
}

void PanelGamePlayerTagObject::SetHealth(float value) {
    bool alive = value > 0.01f;
    barHealth->SetValue(value, false);
    SetActive(barHealth, alive);
    SetActive(spBar, alive);
    HealthSprite->SetFill(alive ? 0.0f : 1.0f);
    SetActive(KOText, !alive);
}

void PanelGamePlayerTagObject::SetSpGaugeBar(float value) {
    if (spBar) spBar->SetValue(value);
}
void PanelGamePlayerTagObject::MoveTag(int newIndex, float offset, bool active, bool instant) {
    StopAllRoutines();
    StartRoutine("DelayedMoveTag", DelayedMoveTag(newIndex, offset, active, instant));
}

// Out to the side, then in again at its new place.
Routine PanelGamePlayerTagObject::DelayedMoveTag(int newIndex, float offset, bool active, bool instant) {
    float time = instant ? 0 : tweenDuration;
    glm::vec3 target(0, -offset * float(newIndex), 0);
    if (_player) EnableTouch(false);
    if (!instant) {
        TweenPosition::Begin(&Object(), time, {-200, transform().LocalPosition().y, 0});
        co_await Seconds(time);
    }
    transform().SetLocalPosition({-200, target.y, 0});
    TweenPosition::Begin(&Object(), time, target);
    TweenScale::Begin(objScale.Get(), time, active ? 1 : newIndex == 1 ? 0.8f : 0.65f);
    objScale->transform.SetLocalPosition({0, newIndex > 1 ? 22 : 0, 0});
    objHealth->SetActive(!active);
    if (!instant) co_await Seconds(time);
    if (_player && !active) EnableTouch(true);
    _index = newIndex;
    if (!active) PlayLockAnimation(false);
}

void PanelGamePlayerTagObject::PlayLockAnimation(bool bOtherPlayer) {
    if (!_player || barHealth->Value() <= 0.01f) return;
    EnableTouch(true);
    if (!lockTimeSprite) return;
    float seconds = ZELTTagManager::PLAYER_SWAP_LOCK_SEC + (bOtherPlayer ? 2 * tweenDuration : 0);
    RestartRoutine("RunLock", RunLock(seconds));
}

Routine PanelGamePlayerTagObject::RunLock(float seconds) {
    SetActive(lockTimeSprite, true);
    for (float passed = 0; passed < seconds; passed += Time::Delta()) {
        lockTimeSprite->SetFill(1 - Eased(Ease::Out, passed / seconds));
        co_await NextFrame();
    }
    lockTimeSprite->SetFill(0);
}

void PanelGamePlayerTagObject::OnButton_Tag() {
    if (GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
    if (Fight::Current().rules.SwapPlayer(_TagTeamIndex)) return;
    ZELTTagManager& tags = Fight::Current().teams;
    int active = tags.GetActivePlayerIndex();
    if (tags.IsSwapLocked(true) || !tags.IsRobotAlive(eRobotType::USER_ROBOT, _TagTeamIndex) ||
        !tags.IsRobotAlive(eRobotType::USER_ROBOT, active) || !tags.CanSwap(true) || _TagTeamIndex == active)
        return;
    AnimationController *mine = tags.GetActivePlayerControlScript(), *other = tags.GetActiveOpponentControlScript();
    if (!mine || !mine->IsReadyToAct() || mine->IsInReaction()) return;
    if (other && (other->IsInSpecialMoveSuccess() ||
                  States::IsBetween(other->GetState(), CharacterState::DoubleUppercut, CharacterState::PowerfulTurbo)))
        return;
    tags.SwapRobot(eRobotType::USER_ROBOT, _TagTeamIndex, CharacterState::GetOut);
    PanelGamePlayerEvents::OnTagCharacterEvent3v3(true, tags.GetActivePlayerIndex(), tags.GetPrevPlayerIndex());
}

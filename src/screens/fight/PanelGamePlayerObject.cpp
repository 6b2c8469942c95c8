#include "screens/fight/PanelGamePlayerObject.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityKinds.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/SquadLook.h"

LAYOUT_CLASS(PanelGamePlayerObject);

void PanelGamePlayerObject::InitMatchType(eMatchType type) {
    matchType = type;
    isDangerValid = type != eMatchType::MELEE && type != eMatchType::LADDER && type != eMatchType::SPECIAL_8 &&
                    type != eMatchType::SPECIAL_9;
    if (!isDangerValid) SetActive(labelDanger, false);
}

void PanelGamePlayerObject::SetBoth(float health) {
    StopRoutine("DelayedDamagePlayer");
    StopRoutine("DelayedDamageShine");
    SetActive(transThumbGlow, false);
    healthCurrent = healthTarget = health;
    barHealth->SetValue(health);
    barHealthDamage->SetValue(health);
}

void PanelGamePlayerObject::InitPlayer(const Ptr<CharacterDetails>& charDetails, float health, float currentHealth) {
    labelName->SetText(ToUpper(charDetails->NameDisplay()));
    SetBoth(health);
    healthValue->SetNumber(CharacterDetails::WholeHealth(currentHealth));
    UpdateLabelDanger(health);
}

// After a hit, the second bar shows the lost health for a moment.
void PanelGamePlayerObject::DamagePlayer(float health, float currentHealth) {
    constexpr float SmallestLoss = 0.01f;
    bool isOnItsWay = IsRoutineRunning("DelayedDamagePlayer") && std::abs(healthTarget - health) < SmallestLoss;
    healthTarget = health;
    barHealth->SetValue(health);
    if (Object().IsActiveInScene()) {
        if (!isOnItsWay) RestartRoutine("DelayedDamagePlayer", DelayedDamagePlayer());
        if (!isOnItsWay) RestartRoutine("DelayedDamageShine", DelayedDamageShine());
    } else {
        StopAllRoutines();
        healthCurrent = health;
        barHealthDamage->SetValue(health);
    }
    healthValue->SetNumber(CharacterDetails::WholeHealth(currentHealth));
    UpdateLabelDanger(health);
}

// After a hit, shrinks the second bar, which shows the lost health. It shrinks in real time, because in a lesson that
// slows the fight down it would otherwise look like remaining health.
Routine PanelGamePlayerObject::DelayedDamagePlayer() {
    co_await RealSeconds(0.5);
    float rate = (healthTarget - healthCurrent) * 2;
    for (float left = 0.5f; left > 0; left -= Time::UnscaledDelta()) {
        healthCurrent += rate * Time::UnscaledDelta();
        barHealthDamage->SetValue(healthCurrent);
        co_await NextFrame();
    }
    healthCurrent = healthTarget;
    barHealthDamage->SetValue(healthCurrent);
}

Routine PanelGamePlayerObject::DelayedDamageShine() {
    if (transThumbGlow) {
        glm::vec2 end = barHealth->RectIn(*transThumbGlow->Parent()).Center() + barHealth->End();
        transThumbGlow->transform.SetLocalPosition({end, 0});
    }
    // The end of the bar doesn't glow if the bar is full: a sparring partner in a lesson is healed at once.
    SetActive(transThumbGlow, barHealth->Value() > 0 && barHealth->Value() < 1);
    co_await Seconds(0.75);
    SetActive(transThumbGlow, false);
}

void PanelGamePlayerObject::setPinAdjustMultiplier(float value) {
    pinAdjustMultiplier = value;
    UpdateLabelDanger(value);
}

LAYOUT_CLASS(PanelGamePlayerTagObject);

void PanelGamePlayerTagObject::EnableTouch(bool enable) {
    if (auto* touch = Get<UICollider>()) touch->SetEnabled(enable);
}

// Size of a robot in the row of its team, as a factor.
static float ScaleAt(int index, bool active) { return active ? 1 : index == 1 ? 0.8f : 0.65f; }

void PanelGamePlayerTagObject::EnableTag(int i, bool p, float health, bool active,
                                         const Ptr<CharacterDetails>& details) {
    _index = _TagTeamIndex = i;
    _player = p;
    EnableTouch(_player && !active);
    objHealth->SetActive(!active);
    objScale->transform.SetLocalScale(glm::vec3(ScaleAt(i, active)));
    objScale->transform.SetLocalPosition({0, i > 1 ? 22 : 0, 0});
    SetHealth(health);
    if (spBar) spBar->SetValue(0);
    Object().SetActive(true);
    textureCharacter->SetPicture(SquadLook::Portrait(details->GetCharacterTexture()));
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
    _index = newIndex;
    StartRoutine("DelayedMoveTag", DelayedMoveTag(newIndex, offset, active, instant));
}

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
    TweenScale::Begin(objScale.Get(), time, ScaleAt(newIndex, active));
    objScale->transform.SetLocalPosition({0, newIndex > 1 ? 22 : 0, 0});
    objHealth->SetActive(!active);
    if (!instant) co_await Seconds(time);
    if (_player && !active) EnableTouch(true);
}

// Shows how long the player can't change robots yet. In ring fights, changing isn't locked, but costs energy.
void PanelGamePlayerTagObject::PlayLockAnimation() {
    if (!_player || !lockTimeSprite) return;
    const Fight& fight = Fight::Current();
    const bool isLocked = _index > 0 && Health() > 0.01f && fight.teams.IsSwapLocked(true) && !fight.rules.Controls();
    const float passed = 1 - fight.teams.playerSwapLockTime / ZELTTagManager::PLAYER_SWAP_LOCK_SEC;
    lockTimeSprite->SetFill(isLocked ? 1 - Eased(Ease::Out, std::clamp(passed, 0.0f, 1.0f)) : 0);
}

// Changes to this robot. If one of the robots is attacking, the change comes right after that.
void PanelGamePlayerTagObject::OnButton_Tag() {
    if (GameStateMachine::State == ZELTGameState::GamePaused) return;
    if (Health() <= 0.01f) return;
    for (SceneObject* slot : Object().Parent()->Children())
        if (auto* other = slot->Get<PanelGamePlayerTagObject>()) other->StopRoutine("AskForSwap");
    RestartRoutine("AskForSwap", AskForSwap());
}
Routine PanelGamePlayerTagObject::AskForSwap() {
    constexpr float LongestWait = 0.5f;  // seconds
    if (Swap()) co_return;
    const ZELTTagManager& tags = Fight::Current().teams;
    if (tags.playerSwapLockTime > LongestWait) {
        PanelGameNotificationEvents::OnWordEvent(1, Localize("k_INGAME_NO_CHANGE"), false);
        co_return;
    }
    // Drops an attack that was requested earlier, because the latest press counts.
    if (auto* mine = tags.GetActivePlayerControlScript()) mine->SetBufferedState(CharacterState::None);
    int active = tags.GetActivePlayerIndex();
    do {
        co_await NextFrame();
        bool isOver = !Fight::Current().IsGoingOn() || GameStateMachine::State == ZELTGameState::Round_End;
        if (isOver || Fight::Current().teams.GetActivePlayerIndex() != active) co_return;
    } while (!Swap());
}

bool PanelGamePlayerTagObject::Swap() {
    if (GameStateMachine::State != ZELTGameState::Fight_With_AI) return false;
    if (Fight::Current().rules.SwapPlayer(_TagTeamIndex)) return true;
    ZELTTagManager& tags = Fight::Current().teams;
    if (!tags.CanTagNow(eRobotType::USER_ROBOT, _TagTeamIndex)) return false;
    tags.SwapRobot(eRobotType::USER_ROBOT, _TagTeamIndex, CharacterState::GetOut);
    PanelGamePlayerEvents::OnTagCharacterEvent3v3(true, tags.GetActivePlayerIndex(), tags.GetPrevPlayerIndex());
    return true;
}

LAYOUT_CLASS(PanelGamePlayerAbilityObject);

std::string PanelGamePlayerAbilityObject::GetAbilitySprite(eAbilityCategoryType category) {
    std::string icon = AbilityKind::Of(category).icon;
    return icon.empty() ? "" : "Ability" + icon;
}
Color PanelGamePlayerAbilityObject::GetAbilityFrameColor(eAbilityCategoryType category) {
    return AbilityKind::Of(category).look.frame;
}
Color PanelGamePlayerAbilityObject::GetAbilityFillColor(eAbilityCategoryType category) {
    return AbilityKind::Of(category).look.fill;
}

eCharacterAbility PanelGamePlayerAbilityObject::Ability() const {
    auto ability = _ability.lock();
    return ability ? ability->m_eAbility : eCharacterAbility::NONE;
}
float PanelGamePlayerAbilityObject::Timer() const {
    auto ability = _ability.lock();
    return ability ? ability->Timer() : 0;
}

void PanelGamePlayerAbilityObject::EnableAbility(AbilityBase* ability, int num, bool positive, bool enhanced,
                                                 bool vfx) {
    _ability = ability->weak_from_this(), _num = num, _active = true, _enhanced = enhanced;
    Color fill = GetAbilityFillColor(ability->m_eAbilityType);
    spriteCenter->SetColor(GetAbilityFrameColor(ability->m_eAbilityType));
    spriteIcon->SetSprite(GetAbilitySprite(ability->m_eAbilityType));
    spriteIcon->SizeToSprite();
    vfxEnhance->SetColor(fill);
    spriteHoldGlow->SetColor(fill), spriteHoldFill->SetColor(fill), spriteFill->SetColor(fill);
    widgetHolding->SetAlpha(0);
    SetCount(ability->PowerCount());
    Object().SetActive(true);
    if (vfx) (positive ? vfxActivePositive : vfxActiveNegative)->PlayParticle();
    if (vfx && enhanced) vfxEnhance->PlayParticle();
    RestartRoutine("DelayedUpdateAbility", DelayedUpdateAbility());
}

bool PanelGamePlayerAbilityObject::ShowTime() {
    auto ability = _ability.lock();
    if (!ability || !ability->IsActive()) return false;
    widgetHolding->SetAlpha(ability->IsHolding() ? 1.0f : 0.0f);
    spriteFill->SetFill(ability->TimerFactor());
    return true;
}

Routine PanelGamePlayerAbilityObject::DelayedUpdateAbility() {
    while (ShowTime()) co_await NextFrame();
    DisableAbility();
}

void PanelGamePlayerAbilityObject::DisableAbility() {
    _ability.reset();
    _active = false;
    if (std::exchange(_enhanced, false)) vfxEnhance->StopParticle(true);
    Object().SetActive(false);
    PanelGamePlayerEvents::OnAbilityRefreshEvent(_num);
}

void PanelGamePlayerAbilityObject::SetCount(int c) {
    objCount->SetActive(c > 1);
    labelCount->SetText("x" + std::to_string(c));
}

void PanelGamePlayerAbilityObject::ToggleVFX(bool toggle) {
    if (!_enhanced) return;
    if (toggle) vfxEnhance->PlayParticle();
    else vfxEnhance->StopParticle(false);
}

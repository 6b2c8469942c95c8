#include "fight/fighter/AnimationEvents.h"

#include <algorithm>
#include <unordered_map>

#include "core/MatchTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/FightNumbers.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/match/Fight.h"
#include "fight/match/FightNames.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"

void AnimationEvents::SetUiHandles(GameCamera* camera) { gc = camera; }
Ref<AnimationController> AnimationEvents::Opponent() const { return animController->Opponent(); }

namespace {

std::unordered_map<std::string, AnimationEvents::Operation>& Operations() {
    static std::unordered_map<std::string, AnimationEvents::Operation> operations;
    return operations;
}

#define WITH_TEXT(name) \
    AnimationEvents::AddOperation(#name, [](AnimationEvents& e, const std::string& t) { e.name(t); })
#define WITHOUT_TEXT(name) \
    AnimationEvents::AddOperation(#name, [](AnimationEvents& e, const std::string&) { e.name(); })
#define OF_FIGHTER(name) \
    AnimationEvents::AddOperation(#name, [](AnimationEvents& e, const std::string&) { e.animController->blows.name(); })
#define OF_FIGHTER_WITH(name, Parse) \
    AnimationEvents::AddOperation(   \
        #name, [](AnimationEvents& e, const std::string& t) { e.animController->blows.name(Parse(t)); })

const bool registered = [] {
    WITH_TEXT(PlayNormalVfx), WITH_TEXT(PlayNormalVfxOnSelf), WITH_TEXT(PlayNormalVfxWithOutSound);
    WITH_TEXT(PlayMirrorVfx), WITH_TEXT(PlayVfxWithIdentityRotation), WITH_TEXT(PlayUniqueVfx);
    WITH_TEXT(PlayTrailEffects), WITH_TEXT(StartSlowMotionEffect), WITH_TEXT(SlowMotionEffectFor);
    WITH_TEXT(SpecialMoveDamage);
    WITHOUT_TEXT(EndSlowMotionEffect), WITHOUT_TEXT(FadeInToSlowMotion), WITHOUT_TEXT(FadeOutFromSlowMotion);
    WITHOUT_TEXT(StartSlowMotion), WITHOUT_TEXT(StopSlowMotion);
    OF_FIGHTER(IncrementMyComboCount), OF_FIGHTER(CheckForComboHit), OF_FIGHTER(ResetMyComboHitCounter);
    OF_FIGHTER(DontLetSuccessiveHits);
    OF_FIGHTER_WITH(SetSuccessiveHitLimit, ParseInt), OF_FIGHTER_WITH(SetHitSuccessionDelay, ParseFloat);
    AnimationEvents::AddOperation("OnBigScreenShatter", [](AnimationEvents&, const std::string&) {
        FightEffectEvents::OnBigScreenShatterEvent();
    });
    return AnimationEvents::AddOperation("OnTauntStart", [](AnimationEvents& e, const std::string&) {
        PanelGameNotificationEvents::OnUpdateActionEvent(
            e.animController->playerNum, FightNames::GetGameplayActionName(eGameplayAction::TAUNT_INIT), 1.5f);
    });
}();

}  // namespace

bool AnimationEvents::AddOperation(std::string_view name, Operation operation) {
    Operations()[std::string(name)] = std::move(operation);
    return true;
}

std::vector<std::string> AnimationEvents::OperationNames() {
    std::vector<std::string> names;
    for (auto& [name, operation] : Operations()) names.push_back(name);
    return names;
}

void AnimationEvents::AddEvent(const StateInfo& info) {
    if (std::ranges::find(served_, info.m_MoveName) != served_.end()) return;
    const AnimationInfo* state = animController->Info(info.m_State);
    const ZELTMoveData* move = FightTables::Current().m_MoveDataCollection->GetMoveDataByName(info.m_MoveName);
    if (!move || !state)
        return Log::Error("Fight", "{}: no data for {} in {}", animController->Tag(), NameOf(info.m_MoveName),
                          NameOf(info.m_State));
    for (const AnimationEventDetail& event : move->m_EventList) AddEvent(state->animName, event);
    served_.push_back(info.m_MoveName);
}

void AnimationEvents::AddEvent(const std::string& clipName, const AnimationEventDetail& event) {
    auto operation = Operations().find(event.eventName);
    // Operations that draw something are missing in programs without drawing.
    if (operation == Operations().end()) return;
    animController->myMoveSet->clips.AddEvent(
        clipName, event.eventTime, [this, call = &operation->second, text = event.param] { (*call)(*this, text); });
}

void AnimationEvents::CreateAnimationEventCommonMoves() {
    const ZELTDeckObjectCollection& deck = animController->robotConfiguration->m_CurrentDeck;
    for (int s = int(CharacterState::Stance); s <= int(CharacterState::InfightTaunt); ++s) {
        const ZELTDeckObject* move = deck.Find(CharacterState(s));
        if (!move) continue;
        AddEvent(move->m_StateInfo);
        if (move->m_StateInfo.m_StateType != eZELTMoveType::Action) continue;
        if (move->m_ReactionStateInfo) AddEvent(*move->m_ReactionStateInfo);
        if (move->m_BlockReactionStateInfo) AddEvent(*move->m_BlockReactionStateInfo);
    }
}

void AnimationEvents::CreateAnimationEventsUniqueMoves() {
    const ZELTDeckObjectCollection& own = animController->robotConfiguration->m_CurrentDeck;
    const ZELTDeckObjectCollection& other = Opponent()->robotConfiguration->m_CurrentDeck;
    for (int s = int(CharacterState::Intro); s <= int(CharacterState::RipOff); ++s) {
        const ZELTDeckObject* move = own.Find(CharacterState(s));
        if (!move) continue;
        AddEvent(move->m_StateInfo);
        if (move->m_StateInfo.m_StateType != eZELTMoveType::Special) continue;
        const ZELTDeckObject* asked = other.Find(CharacterState(s));
        if (asked && asked->m_ReactionStateInfo) AddEvent(*asked->m_ReactionStateInfo);
    }
    const ZELTDeckObject* title = own.Find(CharacterState::TitleVictory);
    if (title && Fight::Current().setup.HasBelt()) AddEvent(title->m_StateInfo);
}

// Slow motion is a factor on the fight's own speed. If both robots ask for it, the slower one counts.
void AnimationEvents::SetSlowMotion(float factor) {
    slowMotion_ = factor;
    if (factor == 1) slowMotionTill = 0;
    const Ref<AnimationController> other = Opponent();
    const auto* others = other ? other->Get<AnimationEvents>() : nullptr;
    GameStateMachine::SetSlowMotion(std::min(factor, others ? others->slowMotion_ : 1.0f));
}
void AnimationEvents::StartSlowMotionEffect(const std::string& scale) {
    SetSlowMotion(std::clamp(ParseFloat(scale, 1), 0.01f, 1.0f));
}
void AnimationEvents::EndSlowMotionEffect() { SetSlowMotion(1); }
void AnimationEvents::FadeInToSlowMotion() { slowMotionFadeIn = true; }
void AnimationEvents::FadeOutFromSlowMotion() { slowMotionFadeOut = true; }
void AnimationEvents::SlowMotionEffectFor(const std::string& seconds) {
    SlowMotionFor(SLOW_MO_VAL, ConvertToFloat(seconds));
}
void AnimationEvents::SlowMotionFor(float factor, float realSeconds) {
    if (slowMotionTill > Time::Now() + realSeconds * factor) return;
    SetSlowMotion(factor);
    slowMotionTill = Time::Now() + realSeconds * factor;
}

void AnimationEvents::Update() {
    if (slowMotion_ == 1 && !slowMotionFadeIn && !slowMotionFadeOut) return;
    if (!Fight::Current().IsInRing() || Time::Scale() == 0) return;
    if (slowMotionFadeIn) {
        SetSlowMotion(std::max(SLOW_MO_VAL, slowMotion_ - fadeFactor));
        slowMotionFadeIn = slowMotion_ > SLOW_MO_VAL;
    } else if (slowMotionFadeOut) {
        SetSlowMotion(std::min(1.0f, slowMotion_ + fadeFactor));
        slowMotionFadeOut = slowMotion_ < 1;
    }
    if (slowMotionTill > 0 && Time::Now() >= slowMotionTill) SetSlowMotion(1);
}

void AnimationEvents::Disabled() {
    slowMotionFadeIn = slowMotionFadeOut = false;
    slowMotionTill = 0;
    if (slowMotion_ != 1) SetSlowMotion(1);
}

void AnimationEvents::StartSlowMotion() {
    FightSoundEvents::OnSlowMotionAudio(true, 0.5f);
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_ripoff", false, 0);
}
void AnimationEvents::StopSlowMotion() { FightSoundEvents::OnSlowMotionAudio(false, 0); }

// Keeps decimals, because a hit of half a percent would do no damage otherwise.
void AnimationEvents::SpecialMoveDamage(const std::string& percent) {
    if (!percent.empty()) animController->specials.UpdateHealthOnSPDamageEvent(ConvertToFloat(percent) / 100);
}

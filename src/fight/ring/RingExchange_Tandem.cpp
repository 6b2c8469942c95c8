#include <glm/gtc/quaternion.hpp>

#include "config/GameVariables.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/ring/ClipAt.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHost.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"

// The holder may call a team mate, who strikes the held robot from behind and leaves again.

namespace {

constexpr float KneelingBehind = -0.1f;  // metres between the bodies; they overlap, because the held robot kneels

}  // namespace

bool RingExchange::CanCallPartner() const {
    if (partner_ || !holder_ || holder_->Role() != eRingRole::Holding || !match_->HasMate(*holder_)) return false;
    const Card* card = CardCollection::Get().GetCardBy(eMyButton::Tag_Out);
    return card && holder_->CanPay(*card);
}

void RingExchange::CallPartner() {
    if (!CanCallPartner()) return;
    holder_->Energy().ConsumeEnergy(CardCollection::Get().GetCardBy(eMyButton::Tag_Out)->m_cost);
    partner_ = match_->Partner(*holder_);
    if (!HasWayOut()) window_ = 0;
}

Routine RingExchange::Tandem(AnimationController* partner) {
    AnimationController& victim = held_->Robot();
    const Card& card = *CardCollection::Get().GetCardBy(eMyButton::Tag_Out);
    float beside = victim.footing.defaultCapsuleRadius + partner->footing.defaultCapsuleRadius + KneelingBehind;
    partner->m_tagPlayer->SetPlayerObjectState(true);
    partner->SetEnabled(false), partner->m_HealthManager->SetEnabled(false);
    if (partner->m_objAIComponent) partner->m_objAIComponent->SetEnabled(false);
    partner->transform().SetPosition(victim.transform().Position() + glm::vec3(holder_->Facing() * beside, 0, 0));
    partner->transform().SetRotation(held_->Robot().transform().Rotation());
    partner->Show(CharacterState::GetIn, {}, 0);  // names the team mate on the arena's screens
    partner->Show(CharacterState::RightLowercut, {}, 0);
    float struck = partner->HitFrameTime();
    for (bool hasHit = false; partner->myMoveSet->IsAnimationPlaying(); co_await NextFrame()) {
        partner->myMoveSet->clips.Advance(Time::Delta());
        if (hasHit || partner->myMoveSet->GetCurrentAnimationTime() < struck) continue;
        hasHit = true;
        partner->ContenderRef()->Face(*victim.CharacterDetailsRef());
        // The blow counts as the holder's, but has the strength of the team mate.
        const float strength = partner->ContenderRef()->damage / holder_->Robot().ContenderRef()->damage;
        Blow blow(holder_->Robot(), card.GetDamage(Card::Part::Move, *partner->ContenderRef()) * strength);
        blow.mayBeCritical = false;
        victim.m_HealthManager->DamageMe(blow);
        victim.blows.StopInBlow(0.12f);
        FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_intro", false, 0);
    }
    partner->SetEnabled(true), partner->m_HealthManager->SetEnabled(true);
    partner->m_tagPlayer->SetPlayerObjectState(false);
}

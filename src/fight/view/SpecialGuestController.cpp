#include "fight/view/SpecialGuestController.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "engine/render/Renderer.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/match/Fight.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"

namespace {

constexpr const char* Blow = "PowerfulRightHook_action";
constexpr CharacterState BlowState = CharacterState::PowerfulRightHook;

// A robot of the same team that waits and can still stand; null when there is none.
const ZELTTagPlayer* MateOf(const AnimationController& robot) {
    const ZELTTagManager& teams = Fight::Current().teams;
    const ZELTTagTeam* team = robot.IsUserRobot() ? teams.PlayerTagTeam() : teams.OpponentTagTeam();
    if (!team) return nullptr;
    for (auto& mate : team->PlayerList())
        if (mate->ControlScript() != &robot && mate->IsAlive()) return mate.get();
    return nullptr;
}

float LastBlowOf(const AnimationController& performer, CharacterState special) {
    const ZELTDeckObject* move = performer.robotConfiguration->m_CurrentDeck.Find(special);
    if (!move || !move->m_ReactionStateInfo) return 0;
    float last = 0;
    auto& moves = Fight::Current().tables.m_MoveDataCollection;
    if (const ZELTMoveData* taken = moves->GetMoveDataByName(move->m_ReactionStateInfo->m_MoveName))
        for (const AnimationEventDetail& event : taken->m_EventList)
            if (event.eventName == "SpecialMoveDamage") last = std::max(last, event.eventTime);
    return last;
}

}  // namespace

void SpecialGuestController::Created() {
    AnimationController::OnStateChangeEvent.Add(this, &SpecialGuestController::OnStateChange);
}

void SpecialGuestController::OnStateChange(AnimationController* robot, CharacterState, CharacterState now) {
    if (now == CharacterState::SpecialMove3) PlayGuest(*robot, now);
    else if (robot == performer_.Get()) StopGuest();
}

void SpecialGuestController::PlayGuest(AnimationController& performer, CharacterState special) {
    const ZELTTagPlayer* mate = MateOf(performer);
    float last = LastBlowOf(performer, special);
    if (!mate || last <= 0 || Renderer::GetQuality() == Renderer::Quality::Low) return;
    StopGuest();
    float side = performer.IsUserRobot() ? 1.0f : -1.0f;
    glm::vec3 victim = performer.opponentAnimController->transform().Position();
    SceneObject* guest = SceneObject::New("Guest");
    auto* body = guest->Add<RobotBody>(mate->m_charDetail->Look());
    float away = 0.45f * body->Look().height;
    guest->transform.SetPosition(victim + glm::vec3(side * away, 0, 0.8f));
    guest->transform.SetAngles({0, side * -100, 0});
    body->SetMirrored(performer.IsUserRobot());
    body->Play("InfightTaunt");
    guest_ = guest, performer_ = &performer, hasStruck_ = false;
    strikesAt_ = last - (performer.Info(BlowState) ? performer.Info(BlowState)->hitFrameTime : 0);
}

void SpecialGuestController::StopGuest() {
    if (guest_) Destroy(guest_.Get());
    guest_ = nullptr, performer_ = nullptr;
}

void SpecialGuestController::Update() {
    if (!guest_ || !performer_ || hasStruck_) return;
    if (performer_->myMoveSet->GetCurrentAnimationTime() < strikesAt_) return;
    hasStruck_ = true;
    guest_->Get<RobotBody>()->Play(Blow);
}

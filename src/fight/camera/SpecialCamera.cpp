#include "fight/camera/SpecialCamera.h"

#include <algorithm>

#include "core/CharacterState.h"
#include "fight/camera/GameCamera.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"

void SpecialCamera::SetSPCamState(eSpCameraState state, const std::string& caption) {
    spcam_state = state;
    bool isFilmed = state != eSpCameraState::None_ && !std::ranges::count(unfilmed_, state);
    bool wasActive = std::exchange(bSPCamActive, isFilmed);
    if (bSPCamActive) PanelGameCinematicEvents::OnShowCinematicEvent(caption, false);
    else if (wasActive || state != eSpCameraState::None_)  // a move that isn't filmed has no black bars
        PanelGameCinematicEvents::OnHideCinematicEvent(false);
}

void SpecialCamera::SetHandles(GameCamera* cam) {
    hGameCamera = cam;
    SetSPCamState(eSpCameraState::None_);
}

void SpecialCamera::LoadCameraAnimations(const RobotConfig& robot) {
    const auto& moves = FightTables::Current().m_MoveDataCollection;
    for (eSpCameraState state : EnumValues<eSpCameraState>()) {
        const ZELTDeckObject* own = robot.m_CurrentDeck.Find(ParseEnum<CharacterState>(NameOf(state)));
        const ZELTMoveData* move = own && moves ? moves->GetMoveDataByName(own->m_StateInfo.m_MoveName) : nullptr;
        if (move && move->m_SPCamCount < 1) unfilmed_.push_back(state);
    }
}

// The picture goes dark at the end of an intro, so that it doesn't jump.
void SpecialCamera::AddFadeEventsToIntro(const RobotConfig& robot) {
    const ZELTDeckObject* intro = robot.m_CurrentDeck.Find(CharacterState::Intro);
    auto* moves = robot.Torso ? robot.Torso->Get<MoveSetScriptZELT>() : nullptr;
    if (!intro || !moves) return;
    std::string name(NameOf(intro->m_StateInfo.m_MoveName));
    const ClipRecord* clip = moves->GetAnimationData(name);
    if (!clip) return;
    float fade = std::min(m_fIntroFadeDuration, clip->length);
    moves->clips.AddEvent(name, clip->length - fade, [this, fade] { FadeOutIntroEnd(fade); });
}

void SpecialCamera::FadeOutIntroEnd(float fduration) { PanelGameCameraFadeEvents::OnFadeOutEvent(fduration); }

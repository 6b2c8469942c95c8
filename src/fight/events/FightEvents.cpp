#include "engine/scene/Loop.h"
#include "fight/events/FightEffectEvents.h"
#include "fight/events/FightSoundEvents.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelGameRoundTextEvents.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "fight/events/TutorialEvents.h"

// Takes the types from the declarations, so that they stand in one place.
#define DEFINE(name) decltype(name) name;

DEFINE(PanelGamePlayerEvents::OnEnableHudEvent)
DEFINE(PanelGamePlayerEvents::OnHealthInitEvent)
DEFINE(PanelGamePlayerEvents::OnHealthDamageEvent)
DEFINE(PanelGamePlayerEvents::OnBattleMeterInitEvent)
DEFINE(PanelGamePlayerEvents::OnUpdateBattleMeterEvent)
DEFINE(PanelGamePlayerEvents::OnSpUpdateEvent)
DEFINE(PanelGamePlayerEvents::OnUpdateDodgeMeterEvent)
DEFINE(PanelGamePlayerEvents::OnTagCharacterEvent)
DEFINE(PanelGamePlayerEvents::OnTagCharacterEvent3v3)
DEFINE(PanelGamePlayerEvents::OnAbilityInitEvent)
DEFINE(PanelGamePlayerEvents::OnAbilityEndEvent)
DEFINE(PanelGamePlayerEvents::OnAbilityRefreshEvent)
DEFINE(PanelGamePlayerEvents::OnAbilityPowerEvent)
DEFINE(PanelGamePlayerEvents::OnLadderDamageEvent)
DEFINE(PanelGamePlayerEvents::OnLadderResetEvent)
DEFINE(PanelGamePlayerEvents::OnPinAdjustMultiplier)
DEFINE(PanelGamePlayerEvents::OnToggleCinematicEvent)
DEFINE(PanelGamePlayerEvents::onStartShowTimerEvent)
DEFINE(PanelGamePlayerEvents::OnTimerEvent)
DEFINE(PanelGamePlayerEvents::OnAttemptTagEvent)
DEFINE(PanelGamePlayerEvents::OnTagTransitionEvent)
DEFINE(PanelGamePlayerEvents::OnTagBattelGuge)
DEFINE(PanelGamePlayerEvents::OnTagBattelGuageMeter)
DEFINE(PanelGamePlayerEvents::OnResetAllAbilitiesEvent)

DEFINE(PanelGameNotificationEvents::OnUpdateAbilityEvent)
DEFINE(PanelGameNotificationEvents::OnRemoveAbilityEvent)
DEFINE(PanelGameNotificationEvents::OnUpdateComboEvent)
DEFINE(PanelGameNotificationEvents::OnUpdateDamageEvent)
DEFINE(PanelGameNotificationEvents::OnHealthTickEvent)
DEFINE(PanelGameNotificationEvents::OnWordEvent)
DEFINE(PanelGameNotificationEvents::OnOpenEvent)
DEFINE(PanelGameNotificationEvents::OnAdviceEvent)
DEFINE(PanelGameNotificationEvents::OnWordOverEvent)
DEFINE(PanelGameNotificationEvents::OnUpdateActionEvent)
DEFINE(PanelGameNotificationEvents::OnUpdateMoveEvent)
DEFINE(PanelGameNotificationEvents::OnSlideDownEvent)
DEFINE(PanelGameNotificationEvents::OnLastWordEvent)
DEFINE(PanelGameNotificationEvents::OnUpdateResetEvent)
DEFINE(PanelGameNotificationEvents::OnSceneBeginsEvent)
DEFINE(PanelGameNotificationEvents::OnToggleCinematicEvent)
DEFINE(PanelGameNotificationEvents::OnSpecialPerform)

DEFINE(PanelGameControlsEvents::OnControlEnableEvent)
DEFINE(PanelGameControlsEvents::OnSPEnableEvent)
DEFINE(PanelGameControlsEvents::OnSetUiHandlesEvent)
DEFINE(PanelGameControlsEvents::OnButtonsShownEvent)

DEFINE(PanelGameRoundTextEvents::OnRoundTextDisplayEvent)
DEFINE(PanelGameRoundTextEvents::OnRoundResultDisplayEvent)

DEFINE(PanelGameCameraFadeEvents::OnSetBlackEvent)
DEFINE(PanelGameCameraFadeEvents::OnFadeInEvent)
DEFINE(PanelGameCameraFadeEvents::OnFadeOutEvent)
DEFINE(PanelGameCameraFadeEvents::OnFadeInDelEvent)
DEFINE(PanelGameCameraFadeEvents::OnStopFadeEvent)

DEFINE(PanelGameCinematicEvents::OnShowCinematicEvent)
DEFINE(PanelGameCinematicEvents::OnHideCinematicEvent)

DEFINE(PanelGameZeltQTEEvents::OnStartRipOffQteEvent)

DEFINE(PanelIngameTutorialEvents::OnTutorialEnableEvent)
DEFINE(PanelIngameTutorialEvents::OnSetTutorialTextEvent)
DEFINE(PanelIngameTutorialEvents::OnSetSPTutorialTextEvent)
DEFINE(PanelIngameTutorialEvents::OnRIPOFFTutorialTweenPosEvent)
DEFINE(PanelIngameTutorialEvents::OnJoyStickTweenEvent)
DEFINE(PanelIngameTutorialEvents::OnJoyStickStopEvent)
DEFINE(PanelIngameTutorialEvents::OnGetDPadObjs)
DEFINE(PanelIngameTutorialEvents::OnGetFtueSpBar)
DEFINE(PanelIngameTutorialEvents::OnGetControlsObjs)
DEFINE(PanelIngameTutorialEvents::onJoySticEnableEvent)
DEFINE(PanelIngameTutorialEvents::OnPerformSpecial)
DEFINE(PanelIngameTutorialEvents::OnTapPerform)
DEFINE(PanelIngameTutorialEvents::OnTapButtonShowEvent)

DEFINE(FightSoundEvents::OnPlayAudio)
DEFINE(FightSoundEvents::OnStopAudio)
DEFINE(FightSoundEvents::OnPlayMusic)
DEFINE(FightSoundEvents::OnStopMusic)
DEFINE(FightSoundEvents::OnFadeMusic)
DEFINE(FightSoundEvents::OnLoadMusic)
DEFINE(FightSoundEvents::OnLoadAudioGroups)
DEFINE(FightSoundEvents::OnUnloadAudio)
DEFINE(FightSoundEvents::OnPauseAudio)
DEFINE(FightSoundEvents::OnSetVoiceSnapshot)
DEFINE(FightSoundEvents::OnSpecialAudio)
DEFINE(FightSoundEvents::OnRipOffAudio)
DEFINE(FightSoundEvents::OnRoundEndAudio)
DEFINE(FightSoundEvents::OnPinAudio)
DEFINE(FightSoundEvents::OnCommentary)
DEFINE(FightSoundEvents::OnPlayVO)
DEFINE(FightSoundEvents::OnPlayNextVO)
DEFINE(FightSoundEvents::OnMatchEndCommentary)
DEFINE(FightSoundEvents::OnPlayHitSound)
DEFINE(FightSoundEvents::OnStopHitSound)
DEFINE(FightSoundEvents::OnSlowMotionAudio)

DEFINE(FightEffectEvents::OnPlayVFX)
DEFINE(FightEffectEvents::OnShowRobot)
DEFINE(FightEffectEvents::OnLastBlow)
DEFINE(FightEffectEvents::OnSetBigScreenTextEvent)
DEFINE(FightEffectEvents::OnBigScreenShatterEvent)

DEFINE(TutorialEvents::OnTutorialDpadEnableEvent)
DEFINE(TutorialEvents::OnTutorialControlState)
DEFINE(TutorialEvents::OnTutorialControlButtonClick)
DEFINE(TutorialEvents::OnSpTutorial)
DEFINE(TutorialEvents::OnStartGameplayTutorial)

bool TutorialEvents::_tutorialActive = false;
eTutorial TutorialEvents::_tutorial = eTutorial::NONE;
eTutorialControlState TutorialEvents::tutorialCS = eTutorialControlState::NONE;
glm::vec3 TutorialEvents::RPOFFPos{500, 310, 0};

namespace {
const bool registered = [] {
    engine::OnReset([] {
        TutorialEvents::_tutorialActive = false;
        TutorialEvents::_tutorial = eTutorial::NONE;
        TutorialEvents::tutorialCS = eTutorialControlState::NONE;
    });
    return true;
}();
}

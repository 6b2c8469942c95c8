#include "fight/match/InitBaseGame.h"

#include "app/GameManager.h"
#include "characters/CharacterDetails.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/FightSoundEvents.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelGameRoundTextEvents.h"
#include "fight/events/TutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "ui/events/UIManagerEvents.h"

Ref<InitBaseGame> InitBaseGame::_instance;
bool InitBaseGame::b_LoadingCompleted = false;
Event<int> InitBaseGame::OnRoundBegins;
Event<AnimationController*, AnimationController*, float> InitBaseGame::OnRoundEnds;
Event<AnimationController*, AnimationController*, bool> InitBaseGame::OnGameEnds;

namespace {

void StandAt(SceneObject& robot, const Ref<SceneObject>& point) {
    robot.transform.SetPosition(point->transform.Position());
    robot.transform.SetRotation(point->transform.Rotation());
}

}  // namespace

void InitBaseGame::Created() {
    _instance = this;
    b_LoadingCompleted = false;
}
void InitBaseGame::Destroyed() { _instance = nullptr; }

// --- The scene

void InitBaseGame::Start() {
    GameStateMachine::Reset();
    InputBuffer::ResetSpecialMoveSwipeData();
    if (!SetUpScene()) return;
    SetUpGame();
    OnRoundBegins(0);
    FightDataCollection::onTimerOverEvent.Add(this, &InitBaseGame::onTimerOverEvent);
}

bool InitBaseGame::SetUpScene() {
    QTEventManager::Init();
    GameStateMachine::SetState(ZELTGameState::Init, true);
    SceneObject* required = FindObject("RequiredObjects");
    auto find = [&](const char* name) { return required ? required->FindChild(name) : nullptr; };
    m_transPlayerIntroSpawnObject = find("PlayerIntro");
    m_transOpponentIntroSpawnObject = find("OpponentIntro");
    m_transPlayerSpawnObject = find("Player");
    m_transOpponentSpawnObject = find("Opponent");
    m_transArenaShowCasePosition = find("ArenaShowCasePosition");
    if (!m_transPlayerSpawnObject || !m_transOpponentSpawnObject) {
        Log::Error("Fight", "Current Scene does not has player/opponent game object.");
        return false;
    }
    if (SceneObject* camera = FindObject("Game Camera")) m_objGameCamera = camera->Get<GameCamera>();
    for (auto& robot : Fight::Current().teams.PlayerTagTeam()->PlayerList())
        BindRobot(*robot, *m_transPlayerSpawnObject);
    for (auto& robot : Fight::Current().teams.OpponentTagTeam()->PlayerList())
        BindRobot(*robot, *m_transOpponentSpawnObject);
    return true;
}

void InitBaseGame::BindRobot(ZELTTagPlayer& robot, SceneObject& spawnPoint) {
    AnimationController& fighter = *robot.ControlScript();
    fighter.m_objGameCamera = m_objGameCamera;
    fighter.InitialTransform = &spawnPoint;
    fighter.myPos = spawnPoint.transform.Position();
    fighter.myRot = spawnPoint.transform.Rotation();
    robot.GetAnimationEventsScript()->SetUiHandles(m_objGameCamera.Get());
    robot.SpCamera()->SetHandles(m_objGameCamera.Get());
}

void InitBaseGame::SetUpGame() {
    ZELTTagPlayer& player = *Fight::Current().teams.PlayerTagTeam()->GetActiveTagPlayer();
    ZELTTagPlayer& opponent = *Fight::Current().teams.OpponentTagTeam()->GetActiveTagPlayer();
    m_acPlayer = player.ControlScript(), m_acOpponent = opponent.ControlScript();
    for (ZELTTagPlayer* robot : {&player, &opponent})
        robot->m_charInfo->ShowHideMoveSpecificWeaponForRobot(robot->m_charDetail->m_eNames, eZELTMoveType::Action);
    m_goPlayerRobot = player.GetGameObject(), m_goOpponentRobot = opponent.GetGameObject();
    if (!m_goPlayerRobot || !m_goOpponentRobot) {
        Log::Error("Fight", "Unable to load specified player/opponent robot game object.");
        return;
    }
    if (m_objGameCamera) m_objGameCamera->Robot1 = m_goPlayerRobot, m_objGameCamera->Robot2 = m_goOpponentRobot;
    m_objPlayerSPCam = player.SpCamera(), m_objOpponentSPCam = opponent.SpCamera();
    CallLater("LoadRobotSounds", 0.25f, [this] { LoadRobotSounds(); });
}

// A robot that nobody draws has nothing to show.
void InitBaseGame::ShowRobot(AnimationController& fighter, bool show) {
    if (auto* body = fighter.m_myCharacterController()) body->EnableDisableMeshRender(show);
}

void InitBaseGame::LoadRobotSounds() {
    for (auto& fighter : {m_acPlayer, m_acOpponent})
        FightSoundEvents::OnLoadAudioGroups("Characters/" + fighter->m_CharacterDetailsRef->m_soundAssetName);
}

// --- The intros: the player's robot, then the opponent's

void InitBaseGame::StartGame() {
    b_LoadingCompleted = true;
    UIManagerEvents::OnShowLoadingEvent(false);
    CallLater("PlayPlayerIntro", 0.2f, [this] { PlayPlayerIntro(); });
}

void InitBaseGame::PlayPlayerIntro() {
    FightSoundEvents::OnPlayMusic(eMusicLayers::ArenaIntro);
    StandAt(*m_goPlayerRobot, m_transPlayerIntroSpawnObject);
    StandAt(*m_goOpponentRobot, m_transOpponentIntroSpawnObject);
    m_goPlayerRobot->SetActive(true);
    ShowRobot(*m_acPlayer, true);
    m_acPlayer->SetState(CharacterState::Intro, 0.1f);
    StartRoutine("SwitchRootMotionAnew", SwitchRootMotionAnew());
    m_objPlayerSPCam->SetSPCamState(eSpCameraState::Intro);
    PanelGameCameraFadeEvents::OnFadeInEvent(0.1f);
    ShowRobot(*m_acOpponent, false);
    bIsPlayerIntroInitiated = true;
    PlayMatchStartCommentry(eCommentryTriggerConditions::PlayerIntro);
}

Routine InitBaseGame::SwitchRootMotionAnew() {
    m_acPlayer->DisableRootMotionComputer();
    co_await NextFrame();
    m_acPlayer->EnableRootMotionComputer();
}

void InitBaseGame::HandlePlayerIntroFinish() {
    if (!m_acPlayer->HasDoneIntro() && !m_acPlayer->CheckForSkipIntro()) return;
    m_acPlayer->SetState(CharacterState::Stance, 0.1f);
    m_objPlayerSPCam->SetSPCamState(eSpCameraState::None_);
    EnableRobotAI(false);
    bIsPlayerIntroInitiated = false;
    if (m_isPlayerIntroSkipped) FightSoundEvents::OnStopAudio(eAudioSource::ENEMY);
    CallLater("PlayOpponentIntro", 0, [this] { PlayOpponentIntro(); });
    ShowRobot(*m_acPlayer, false);
}

void InitBaseGame::PlayOpponentIntro() {
    m_goOpponentRobot->SetActive(true);
    ShowRobot(*m_acOpponent, true);
    m_acOpponent->SetState(CharacterState::Intro, 0.1f);
    m_acOpponent->DisableRootMotionComputer();
    m_objOpponentSPCam->SetSPCamState(eSpCameraState::Intro);
    PanelGameCameraFadeEvents::OnFadeInEvent(0.5f);
    bIsOpponentIntroInitiated = true;
}

void InitBaseGame::HandleOpponentIntroFinish() {
    if (!m_acOpponent->HasDoneIntro() && !m_acOpponent->CheckForSkipIntro()) return;
    PanelGameCameraFadeEvents::OnSetBlackEvent();  // until both stand at their places
    ShowRobot(*m_acPlayer, true);
    bIsOpponentIntroInitiated = false;
    m_objOpponentSPCam->SetSPCamState(eSpCameraState::None_);
    m_acPlayer->SetState(CharacterState::Stance, 0.1f);
    m_acOpponent->SetState(CharacterState::Stance, 0.1f);
    m_acOpponent->EnableRootMotionComputer();
    if (m_isOpponentIntroSkipped) FightSoundEvents::OnStopAudio(eAudioSource::ENEMY_STATE);
    CallLater("BeginGame", 0.2f, [this] { BeginGame(); });
}

// --- From the fade-in to the first blow

void InitBaseGame::BeginGame() {
    m_acPlayer->SetState(CharacterState::Stance, 0.1f);
    m_acOpponent->SetState(CharacterState::Stance, 0.1f);
    StandAtSpawnPoints();
    if (m_objGameCamera) {
        m_objGameCamera->Init();
        m_objGameCamera->Snap();
        if (m_transArenaShowCasePosition)
            m_objGameCamera->transform().SetPosition(m_transArenaShowCasePosition->transform.Position());
    }
    if (m_isPlayerIntroSkipped && m_isOpponentIntroSkipped) {
        StopAllRoutines();
        PlayRoundMusic(eMusicLayers::ArenaIntro);
    }
    m_roundFightTime = Time::Unscaled();
    PanelGameCameraFadeEvents::OnSetBlackEvent();
    Callback<> countDown(this, &InitBaseGame::StartCountDown);
    float fade = m_isPlayerIntroSkipped || m_isOpponentIntroSkipped ? 0.4f : 1.2f;
    if (PanelGameCameraFadeEvents::OnFadeInDelEvent.HasHandlers())
        PanelGameCameraFadeEvents::OnFadeInDelEvent(fade, countDown);
    else CallLater("StartCountDown", fade, countDown);
}

void InitBaseGame::PlayRoundMusic(eMusicLayers before) {
    FightSoundEvents::OnStopMusic(before);
    FightSoundEvents::OnPlayMusic(eMusicLayers::ArenaBuildUp);
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "crowd_intro", false, 0);
}

void InitBaseGame::StartCountDown() {
    PanelGameControlsEvents::OnControlEnableEvent(false);
    int round = Fight::Current().rounds.m_NoOfRound < 2 ? 0 : Fight::Current().rounds.m_currentRoundNumber;
    Callback<> done(this, [this] { CountDownFinish(); });
    if (PanelGameRoundTextEvents::OnRoundTextDisplayEvent.HasHandlers())
        PanelGameRoundTextEvents::OnRoundTextDisplayEvent(round, done);
    else CallLater("CountDownFinish", 2.75f, done);
}

void InitBaseGame::CountDownFinish() {
    bIsStartGame = true;
    GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    if (GameManager* game = GameManager::Instance.Get()) {
        game->m_fightTime = float(Time::Unscaled());
        game->m_opponentGod = game->m_playerGod = false;
    }
    eTutorial step = TutorialEvents::Tutorial();
    if (step == eTutorial::GAMEPLAY_1 || step == eTutorial::GAMEPLAY_2) StartGuidedFight();
    else StartFreeFight();
    if (Fight::Current().rounds.m_eMatchType != eMatchType::RoundBaseFights ||
        Fight::Current().rounds.m_currentRoundNumber == 1)
        PlayMatchStartCommentry(eCommentryTriggerConditions::CountDownFinish);
}

void InitBaseGame::StartGuidedFight() {
    NewAIController& ai = *m_acOpponent->m_objAIComponent;
    ai.SetEnabled(true);
    ai.SetDiffculty(1);
    PanelGamePlayerEvents::OnEnableHudEvent(true, true);
    PanelGameControlsEvents::OnControlEnableEvent(true);
    TutorialEvents::OnTutorialDpadEnableEvent(true);
    TutorialEvents::OnStartGameplayTutorial();
}

void InitBaseGame::StartFreeFight() {
    UIManagerEvents::OnGameUITransitionEvent(UIManagerEvents::GameState::FIGHT);
    PanelGameControlsEvents::OnControlEnableEvent(true);
    PanelGamePlayerEvents::OnEnableHudEvent(true, true);
    if (Fight::Current().rounds.isTimebase()) PanelGamePlayerEvents::onStartShowTimerEvent();
    EnableRobotAI(true);
    m_acPlayer->checkAbilityStart();
    m_acOpponent->checkAbilityStart();
}

void InitBaseGame::EnableRobotAI(bool enable) {
    if (m_acOpponent->m_objAIComponent) m_acOpponent->m_objAIComponent->SetEnabled(enable);
    if (m_acPlayer->m_objAIComponent) m_acPlayer->m_objAIComponent->SetEnabled(enable);
}

// --- Each frame

void InitBaseGame::Update() {
    if (!IsLoaded()) return;
    if (GameStateMachine::State == ZELTGameState::Init && !bIsStartGame) {
        if (bIsPlayerIntroInitiated) HandlePlayerIntroFinish();
        else if (bIsOpponentIntroInitiated) HandleOpponentIntroFinish();
    }
    if (GameStateMachine::State == ZELTGameState::Fight_With_AI || GameStateMachine::State == ZELTGameState::Special) {
        if (Fight::Current().rounds.isTimebase()) Fight::Current().rounds.UpdateTimer();
    }
    Fight::Current().teams.Update();
}

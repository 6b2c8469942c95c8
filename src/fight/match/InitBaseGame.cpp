#include "fight/match/InitBaseGame.h"

#include "config/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/camera/ArenaSpecialCamera.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelGameRoundTextEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/TutorialEvents.h"
#include "ui/events/UIManagerEvents.h"

Ref<InitBaseGame> InitBaseGame::_instance;
Event<int> InitBaseGame::OnRoundBegins;
Event<AnimationController*, AnimationController*, float> InitBaseGame::OnRoundEnds;
Event<bool> InitBaseGame::OnRoundStarts;
Event<eRobotType> InitBaseGame::OnRoundOver;

static void StandAt(SceneObject& robot, const Ref<SceneObject>& point) {
    robot.transform.SetPosition(point->transform.Position());
    robot.transform.SetRotation(point->transform.Rotation());
}

void InitBaseGame::Created() { _instance = this; }
void InitBaseGame::Destroyed() { _instance = nullptr; }

void InitBaseGame::Start() {
    GameStateMachine::Reset();
    InputBuffer::ResetSpecialMoveSwipeData();
    if (!SetUpScene()) return;
    SetUpGame();
    OnRoundBegins(0);
    FightDataCollection::onTimerOverEvent.Add(this, &InitBaseGame::onTimerOverEvent);
    AnimationController::OnVictory.Add(this, &InitBaseGame::OnVictory);
    SpecialMoves::OnSpecialOver.Add(this, &InitBaseGame::OnSpecialOver);
    Fight::OnEnded.Add(this, [](Fight&) { EndRoundBoosts(); });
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
    for (ZELTTagPlayer* robot : {&player, &opponent})
        robot->m_charInfo->ShowHideMoveSpecificWeaponForRobot(robot->m_charDetail->m_eNames, eZELTMoveType::Action);
    if (m_objGameCamera)
        m_objGameCamera->Robot1 = player.GetGameObject(), m_objGameCamera->Robot2 = opponent.GetGameObject();
    CallLater("LoadRobotSounds", 0.25f, [this] { LoadRobotSounds(); });
}

AnimationController& InitBaseGame::Player() { return *Fight::Current().teams.GetCurrentPlayer(); }
AnimationController& InitBaseGame::Opponent() { return *Fight::Current().teams.GetCurrentOpponent(); }

void InitBaseGame::ShowRobot(AnimationController& fighter, bool show) {
    if (auto* body = fighter.m_myCharacterController()) body->EnableDisableMeshRender(show);
}

void InitBaseGame::LoadRobotSounds() {
    for (AnimationController* fighter : {&Player(), &Opponent()})
        FightSoundEvents::OnLoadAudioGroups("Characters/" + fighter->m_CharacterDetailsRef->m_soundAssetName);
}

static void Introduce(const AnimationController& fighter) {
    fighter.m_tagPlayer->SpCamera()->SetSPCamState(eSpCameraState::Intro,
                                                   ToUpper(fighter.m_CharacterDetailsRef->GetNameDisplay()));
}

void InitBaseGame::StartGame() {
    Fight::Current().stage = Fight::Stage::Opening;
    FightSoundEvents::OnPlayMusic(eMusicLayers::ArenaIntro);
    if (!Fight::Current().setup.isArenaNew || TutorialEvents::Active())
        return CallLater("PlayPlayerIntro", 0.2f, [this] {
            UIManagerEvents::OnShowLoadingEvent(false);
            PlayPlayerIntro();
        });
    UIManagerEvents::OnShowLoadingEvent(false);
    StandReady();  // the robots must be in the ring, because the camera flies past them
    std::string place = Localize("k_ARENA_" + ToUpper(ArenaScenes::NameOf(Fight::Current().setup.arena)));
    PanelGameCinematicEvents::OnShowCinematicEvent(ToUpper(place), true);
    SceneObject::New("Flight", &Object())->Add<ArenaSpecialCamera>()->PlaySPCam({this, &InitBaseGame::PlayPlayerIntro});
}

void InitBaseGame::PlayPlayerIntro() {
    StandAt(Player().Object(), m_transPlayerIntroSpawnObject);
    StandAt(Opponent().Object(), m_transOpponentIntroSpawnObject);
    Player().Object().SetActive(true);
    ShowRobot(Player(), true);
    Player().SetState(CharacterState::Intro, 0.1f);
    StartRoutine("SwitchRootMotionAnew", SwitchRootMotionAnew());
    Introduce(Player());
    PanelGameCameraFadeEvents::OnFadeInEvent(0.1f);
    ShowRobot(Opponent(), false);
    bIsPlayerIntroInitiated = true;
    FightSoundEvents::OnCommentary(eCommentryTriggerConditions::PlayerIntro, 0);
}

Routine InitBaseGame::SwitchRootMotionAnew() {
    Player().DisableRootMotionComputer();
    co_await NextFrame();
    Player().EnableRootMotionComputer();
}

void InitBaseGame::HandlePlayerIntroFinish() {
    if (!Player().HasDoneIntro() && !(m_isPlayerIntroSkipped = Player().CheckForSkipIntro())) return;
    Player().SetState(CharacterState::Stance, 0.1f);
    Player().m_tagPlayer->SpCamera()->SetSPCamState(eSpCameraState::None_);
    EnableRobotAI(false);
    bIsPlayerIntroInitiated = false;
    if (m_isPlayerIntroSkipped) FightSoundEvents::OnStopAudio(eAudioSource::ENEMY);
    CallLater("PlayOpponentIntro", 0, [this] { PlayOpponentIntro(); });
    ShowRobot(Player(), false);
}

void InitBaseGame::PlayOpponentIntro() {
    Opponent().Object().SetActive(true);
    ShowRobot(Opponent(), true);
    Opponent().SetState(CharacterState::Intro, 0.1f);
    Opponent().DisableRootMotionComputer();
    Introduce(Opponent());
    PanelGameCameraFadeEvents::OnFadeInEvent(0.2f);
    bIsOpponentIntroInitiated = true;
}

void InitBaseGame::HandleOpponentIntroFinish() {
    if (!Opponent().HasDoneIntro() && !(m_isOpponentIntroSkipped = Opponent().CheckForSkipIntro())) return;
    PanelGameCameraFadeEvents::OnSetBlackEvent();
    ShowRobot(Player(), true);
    bIsOpponentIntroInitiated = false;
    Opponent().m_tagPlayer->SpCamera()->SetSPCamState(eSpCameraState::None_);
    Player().SetState(CharacterState::Stance, 0.1f);
    Opponent().SetState(CharacterState::Stance, 0.1f);
    Opponent().EnableRootMotionComputer();
    if (m_isOpponentIntroSkipped) FightSoundEvents::OnStopAudio(eAudioSource::ENEMY_STATE);
    CallLater("BeginGame", 0, [this] { BeginGame(); });
}

void InitBaseGame::BeginGame() {
    Player().SetState(CharacterState::Stance, 0.1f);
    Opponent().SetState(CharacterState::Stance, 0.1f);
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
    OnRoundStarts(false);
    PanelGameCameraFadeEvents::OnSetBlackEvent();
    Callback<> countDown(this, &InitBaseGame::StartCountDown);
    constexpr float fade = 0.4f;  // seconds; short, because players see this fade before every fight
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
    RestartRoutine("CountOnScreens", CountOnScreens());
    int round = Fight::Current().rounds.info.m_NoOfRound < 2 ? 0 : Fight::Current().rounds.m_currentRoundNumber;
    Callback<> done(this, [this] { CountDownFinish(); });
    if (PanelGameRoundTextEvents::OnRoundTextDisplayEvent.HasHandlers())
        PanelGameRoundTextEvents::OnRoundTextDisplayEvent(round, done);
    else CallLater("CountDownFinish", PanelGameRoundTextEvents::TIME_ROUND, done);
}

Routine InitBaseGame::CountOnScreens() {
    constexpr float apart = PanelGameRoundTextEvents::TIME_ROUND / 3;
    for (int count = 3; count > 0; --count) {
        FightEffectEvents::OnSetBigScreenTextEvent(std::to_string(count), apart);
        co_await Seconds(apart);
    }
}

void InitBaseGame::CountDownFinish() {
    Fight& fight = Fight::Current();
    if (fight.stage == Fight::Stage::Opening) fight.stage = Fight::Stage::On, fight.m_fightTime = float(Time::Now());
    GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    eTutorial step = TutorialEvents::Tutorial();
    fight.m_opponentGod = false;
    fight.m_playerGod = step == eTutorial::GAMEPLAY_3;
    if (step == eTutorial::GAMEPLAY_1 || step == eTutorial::GAMEPLAY_2) StartGuidedFight();
    else StartFreeFight();
    if (step == eTutorial::GAMEPLAY_3) TutorialEvents::OnStartGameplayTutorial();
    if (!fight.rounds.info.HasTimedRounds() || fight.rounds.m_currentRoundNumber == 1)
        FightSoundEvents::OnCommentary(eCommentryTriggerConditions::CountDownFinish, 0);
}

void InitBaseGame::StartGuidedFight() {
    NewAIController& ai = *Opponent().m_objAIComponent;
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
    if (Fight::Current().rounds.info.isTimebase()) PanelGamePlayerEvents::onStartShowTimerEvent();
    EnableRobotAI(true);
    for (AnimationController* fighter : {&Player(), &Opponent()})
        if (fighter->m_objAIComponent) fighter->m_objAIComponent->LetPlayerBegin();
    Player().abilities.checkAbilityStart();
    Opponent().abilities.checkAbilityStart();
    Fight::Current().rules.Begin(Player(), Opponent());
}

void InitBaseGame::EnableRobotAI(bool enable) {
    if (Opponent().m_objAIComponent) Opponent().m_objAIComponent->SetEnabled(enable);
    if (Player().m_objAIComponent) Player().m_objAIComponent->SetEnabled(enable);
}

void InitBaseGame::Update() {
    if (!Fight::Current().IsInRing()) return;
    if (Fight::Current().stage == Fight::Stage::Opening && GameStateMachine::State == ZELTGameState::Init) {
        if (bIsPlayerIntroInitiated) HandlePlayerIntroFinish();
        else if (bIsOpponentIntroInitiated) HandleOpponentIntroFinish();
    }
    if (GameStateMachine::State == ZELTGameState::Fight_With_AI || GameStateMachine::State == ZELTGameState::Special) {
        if (Fight::Current().rounds.info.isTimebase()) Fight::Current().rounds.UpdateTimer();
    }
    Fight::Current().teams.Update();
}

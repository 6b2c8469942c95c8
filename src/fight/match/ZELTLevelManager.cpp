#include "fight/match/ZELTLevelManager.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/LaunchEvents.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/AITaggingController.h"
#include "fight/ai/TagData.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/fighter/ModifierManager.h"
#include "fight/match/ArenaScenes.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/moves/FightTables.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "fight/view/PostProcessingScriptable.h"
#include "online/backend/QV_SignedIn.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/clan/ClanActivityManager.h"
#include "online/service/QV_AsyncNotices.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/TutorialEvents.h"

Ref<ZELTLevelManager> ZELTLevelManager::instance_;
bool ZELTLevelManager::init_ = false;

ZELTLevelManager::ZELTLevelManager() = default;

void ZELTLevelManager::Created() {
    instance_ = this;
    Object().Add<ModifierManager>();
}

void ZELTLevelManager::Start() {
    UIManagerEvents::OnGameUITransitionEvent.Add(this, &ZELTLevelManager::OnGameUITransition);
    PopupManager::OnPopupEnableEvent.Add(this, [this] { FollowPlayer(m_isPlayerThere); });
    Input::OnPadLost.Add(this, [this] { FollowPlayer(false); });
    Window::OnWake.Add(this, [this] { FollowPlayer(false); });
    InitBaseGame::OnRoundEnds.Add(this, &ZELTLevelManager::OnRoundEnds);
    InitBaseGame::OnRoundBegins.Add(this, &ZELTLevelManager::OnRoundBegins);
    if (QV_SignedIn::IsInitialized()) QV_AsyncNotices::Instance->StopPollingNotifications();
    QV_ChatHandler::EnableAll(false);
    ClanActivityManager::PauseClanActivityPolling();
    LoadFightAudio();
}

void ZELTLevelManager::ResumePollingNotifications() {
    QV_ChatHandler::EnableAll(true);
    if (!QV_SignedIn::IsInitialized()) return;
    QV_AsyncNotices::Instance->StartPollingNotifications();
    ClanActivityManager::ResumeClanActivityPolling();
}

// The developers can have the picture's effects turned off while the pause or the results cover the fight.
void ZELTLevelManager::OnGameUITransition(UIManagerEvents::GameState state) {
    const bool goesOn = m_screen == UIManagerEvents::GameState::PAUSE && state != UIManagerEvents::GameState::PAUSE;
    // After a pause, the player counts as present again, because no event reports that a lost gamepad is back.
    if (goesOn) m_isPlayerThere = true;
    m_screen = state;
    if (!GameVariables::Instance().GameplayVariables.m_DisableGameCamOnPause) return;
    bool isPlain = state == UIManagerEvents::GameState::PAUSE || state == UIManagerEvents::GameState::RESULTS;
    if (isPlain) PostProcessingRegistry::DisableAllPPs();
    else PostProcessingRegistry::EnableAllPPs();
}

void ZELTLevelManager::LoadFightAudio() {
    FightSoundEvents::OnFadeMusic(0.25f);
    FightSoundEvents::OnLoadAudioGroups("ZELT_Ingame");
    if (TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1) {
        FightSoundEvents::OnLoadAudioGroups("VO/FTUE_VO_Generic");
    } else {
        if (TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2) FightSoundEvents::OnLoadAudioGroups("VO/FTUE_2");
        FightSoundEvents::OnLoadAudioGroups("VO/VO_Generic");
    }
    LoadRobotAudio();
    FightSoundEvents::OnLoadAudioGroups("VO/VO_Female_Game");
    for (eRobotSize size : m_CurrentFightRobtsCategaryList) FightSoundEvents::OnLoadAudioGroups(HitSounds(size));
}

void ZELTLevelManager::LoadRobotAudio() {
    std::vector<eCharacterNames> loaded;
    auto addNew = [](auto& list, auto value) {
        if (std::ranges::find(list, value) != list.end()) return false;
        list.push_back(value);
        return true;
    };
    m_CurrentFightRobtsCategaryList.clear();
    for (ZELTTagTeam* team : {Fight::Current().teams.PlayerTagTeam(), Fight::Current().teams.OpponentTagTeam()}) {
        if (!team) continue;
        for (auto& robot : team->PlayerDetails()) {
            if (addNew(loaded, robot->m_eNames))
                FightSoundEvents::OnLoadAudioGroups("VO/Robot_Specific/" + std::string(NameOf(robot->m_eNames)));
            addNew(m_CurrentFightRobtsCategaryList, robot->m_eRobotSize);
        }
    }
}

std::string ZELTLevelManager::HitSounds(eRobotSize size) {
    switch (size) {
        case eRobotSize::FEMALE:
            return "Hit_SFX/Female";
        case eRobotSize::LIGHT_WEIGHT:
            return "Hit_SFX/Light";
        case eRobotSize::MIDDLE_WEIGHT:
            return "Hit_SFX/Middle";
        default:
            return "Hit_SFX/Heavy";
    }
}

void ZELTLevelManager::AttemptStartGame() {
    init_ = false;
    LoadData();
    gameEngine = FindObject("Game");
    if (!gameEngine) gameEngine = SceneObject::New("Game");
    MakeTeams();
    StartTagging();
    PanelGameControlsEvents::OnSetUiHandlesEvent();
    CallLater("DisableTagTeamMembers", 0.3f, [this] { DisableTagTeamMembers(); });
    StartRoutine("TryLoadArena", TryLoadArena());
}

void ZELTLevelManager::LoadData() { FightTables::Current().Load(); }

void ZELTLevelManager::MakeTeams() {
    AITaggingController::Instance().Clear();
    Fight::Current().teams.PlayerTagTeam()->CreateCharacters(*gameEngine, true);
    Fight::Current().teams.OpponentTagTeam()->CreateCharacters(*gameEngine, false);
    Fight::Current().teams.AddControllersAndEvents();
    Fight::Current().teams.ReassignHandlersOnTagInOut();
}

void ZELTLevelManager::StartTagging() {
    ZELTTagPlayer* player = Fight::Current().teams.PlayerTagTeam()->GetActiveTagPlayer();
    for (auto& robot : Fight::Current().teams.OpponentTagTeam()->PlayerList())
        if (robot->tagData) robot->tagData->Init(robot.get(), player);
    if (auto& first = Fight::Current().teams.OpponentTagTeam()->GetActiveTagPlayer()->tagData)
        AITaggingController::Instance().PerformTagInTagOut(first, CharacterState::GetOut);
}

Routine ZELTLevelManager::TryLoadArena() {
    m_isGameLoaded = false;
    std::string name = ArenaScenes::NameOf(Fight::Current().setup.arena);
    FightSoundEvents::OnSetVoiceSnapshot(name);
    FightSoundEvents::OnLoadAudioGroups("Arena/" + name);
    FightSoundEvents::OnLoadMusic(eMusicLayers::ArenaIntro, "Arena_Music_Intro");
    FightSoundEvents::OnLoadMusic(eMusicLayers::ArenaLoop, "Arena_Music_Loop");
    FightSoundEvents::OnLoadMusic(eMusicLayers::ArenaBuildUp, "Arena_Music_BuildUp");
    FightSoundEvents::OnLoadMusic(eMusicLayers::ArenaTransition, "Arena_Music_Transition");

    Log::Debug("Fight", "loading arena {}", name);
    Ptr<SceneLoad> load = Scenes::LoadAsync(name, LoadMode::Additive);
    while (!load->done) co_await EndOfFrame();
    if (load->failed) co_return GiveUpOnArena();
    Log::Debug("Fight", "arena {} is in", name);
    CompleteStartGame();
}

void ZELTLevelManager::GiveUpOnArena() {
    PopupManager::Ask("PanelPopupOk", "ArenaMissing",
                      {.title = Localize("k_POP_ARENA_HEADER"), .body = Localize("k_POP_ARENA_INFO")});
    LaunchEvents::OnGoTo(eGameState::MENU);
}

void ZELTLevelManager::CompleteStartGame() {
    init_ = true;
    RemoveLoadingAfterDelay();
}
void ZELTLevelManager::RemoveLoadingAfterDelay() { m_isGameLoaded = true; }
void ZELTLevelManager::DisableTagTeamMembers() { Fight::Current().teams.DisableNonPlayingCharacters(); }

void ZELTLevelManager::FollowPlayer(bool isThere) {
    m_isPlayerThere = isThere;
    RestartRoutine("PauseForWhoIsAway", PauseForWhoIsAway());
}

Routine ZELTLevelManager::PauseForWhoIsAway() {
    auto isAway = [this] {  // the player is also away while reading a popup over the fight
        bool isReading = PopupManager::Instance && PopupManager::Instance->PopupActive();
        return (!m_isPlayerThere || isReading) && Fight::Current().stage <= Fight::Stage::On;
    };
    auto isPausable = [this] {
        return Fight::Current().IsPausable() && !IsRoutineRunning("DelayedRoundEndForNetworkCheck") &&
               GameStateMachine::State != ZELTGameState::Init && m_screen != UIManagerEvents::GameState::ROUNDEND &&
               (Time::Scale() != 0 || !TutorialEvents::Active());
    };
    while (isAway() && !isPausable()) co_await NextFrame();
    if (isAway()) UIManagerEvents::OnGameUITransitionEvent(UIManagerEvents::GameState::PAUSE);
}

// A player who closes the program before the victory was shown has still won.
void ZELTLevelManager::Quitting() {
    if (Fight::Current().IsWonInRing()) Fight::Current().End(true);
}

void ZELTLevelManager::Destroyed() {
    ResumePollingNotifications();
    FightSoundEvents::OnUnloadAudio();
    Fight::Current().teams.Clear();
    Destroy(gameEngine);
    instance_ = nullptr;
}

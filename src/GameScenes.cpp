#include "GameScenes.h"

#include "config/Localization.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/audio/AudioManager.h"
#include "fight/match/FightScenes.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "localservice/LocalService.h"
#include "online/backend/QV_ServerLayer.h"
#include "platform/manager/ProjectManager.h"
#include "screens/films/PanelPopupFilm.h"
#include "screens/frame/PanelLoading.h"
#include "screens/frame/PanelNetworkServerErrorPopUp.h"
#include "screens/frame/UIManager.h"
#include "screens/tutorial/TutorialManager.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

// Starts the game's services inside the program, unless $GAME_SERVICE names other ones.
void StartServices() {
    if (ProjectManager::IsServiceShared()) return;
    std::string folder = engine::Files::DataFolder();
    ProjectManager& project = ProjectManager::GetInstance();
    LocalService::Options options{.file = folder + "/service.jsonl",
                                  .appId = QV_ServerLayer::AppId,
                                  .secretKey = QV_ServerLayer::SecretKey,
                                  .gameId = project.GameId(),
                                  .gameName = project.gameName,
                                  .offered = folder + "/offered"};
    try {
        LocalService& service = LocalService::Shared(options);
        ProjectManager::SetServiceAddress(service.Address());
        if (std::string kept = service.TakeDamaged(); !kept.empty())
            PanelNotificationEvents::AddReport(Localize("k_SERVICE_DAMAGED", kept));
    } catch (const std::exception& trouble) {  // the services' data can't be read; the player's save isn't affected
        engine::Log::Error("LocalService", "{}; this time it remembers nothing", trouble.what());
        PanelNotificationEvents::AddReport(Localize("k_SERVICE_UNREADABLE", trouble.what()));
        options.file.clear();
        ProjectManager::SetServiceAddress(LocalService::Shared(options).Address());
    }
}

void BuildStart() {
    UIManager::Reset();  // old values would remain when the game restarts within the program
    auto* picture = engine::Layout::Create<PanelLoading>("PanelLoading", nullptr);
    if (!picture) return;
    picture->Initialize(true);
    picture->Enable(true);
}

void BuildIntro() {
    UIManager::Reset();
    StartServices();
    engine::UIRoot::Get();
    AudioManager::Create();
    SceneObject::New("PopupManager")->Add<PopupManager>();
    SceneObject* screens = SceneObject::NewInactive("UIManager");
    screens->Add<UIManager>();
    screens->Add<TutorialManager>();
    screens->Add<PanelNetworkServerErrorPopUp>();
    screens->SetActive(true);
    SceneObject::New("GameManager")->Add<GameManager>();
    SceneObject::New("AsyncGameManager")->Add<AsyncGameManager>();
}

}  // namespace

void GameScenes::Register() {
    Scenes::Register("_Start", BuildStart);
    Scenes::Register("_Intro", BuildIntro);
    Scenes::Register("_Initialization", [] {});
    Scenes::Register("_Menu", [] {});
    Scenes::Register("TestFight", [] { engine::Layout::Create("Menu", nullptr, "Menu"); });
    FightScenes::Register();
    PanelPopupFilm::OfferFilms();
}

#include "screens/frame/PanelNetworkServerErrorPopUp.h"

#include "alliance/AllianceManager.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/services/QVInternet.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/manager/ProjectManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelPopupOk.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"

Event<int> PanelNetworkServerErrorPopUp::OnServerErrorPopupEvent;
Ref<PanelPopupOk> PanelNetworkServerErrorPopUp::networkErrorPopup;
bool PanelNetworkServerErrorPopUp::bServerError = false;

namespace {
constexpr float LineSeconds = 3;
bool IsOnlineReady() { return QV_AsyncMultiplayer::Instance && QV_AsyncMultiplayer::IsInitialized(); }
}  // namespace

bool PanelNetworkServerErrorPopUp::GetRestartPrefs() { return Settings::GetInt(ISITRESTART) == 1; }
void PanelNetworkServerErrorPopUp::SetRestartPrefs(int value) {
    Settings::SetInt(ISITRESTART, value);
    Settings::Save();
}

void PanelNetworkServerErrorPopUp::Start() {
    AsyncErrorHandler::OnAsyncNetworkErrorEvent.Add(this, &PanelNetworkServerErrorPopUp::OnAsyncError);
    OnServerErrorPopupEvent(0);
    if (GetRestartPrefs()) SetRestartPrefs(0);
    StartRoutine("CheckNetworkConnection", CheckNetworkConnection());
}
void PanelNetworkServerErrorPopUp::Destroyed() { bServerError = false; }

// Tells the player once that the shared service has stopped, for example one on a friend's computer.
void PanelNetworkServerErrorPopUp::Update() {
    const bool isGone = IsSharedServiceGone();
    if (!isGone) isSharedServiceMissed = false;
    const bool mayRead = UIManager::InitializationComplete && UIManager::State() == UIManager::UIState::MENU &&
                         !networkErrorPopup && MayShow(eLayer::OFFER);
    if (!isGone || isSharedServiceMissed || !IsOnlineReady() || !mayRead) return;
    isSharedServiceMissed = true;
    PopupManager::Tell(Localize("k_SERVICE_GONE_TITLE"), Localize("k_SERVICE_GONE_INFO"));
}

Routine PanelNetworkServerErrorPopUp::CheckNetworkConnection() {
    while (!Online()) {
        if (current != Kind::Offline) AsyncErrorHandler::OnAsyncNetworkErrorEvent(Kind::Offline, "");
        co_await RealSeconds(0.03);
    }
    if (current != Kind::Offline) co_return;
    current = Kind::Online;
    StopRoutine("CheckingAnimation");
    IsnetworkChecking = false;
    if (networkErrorPopup) ClosePopUp(networkErrorPopup.Get());
}

void PanelNetworkServerErrorPopUp::OnAsyncError(Kind type, const std::string& emsg) {
    if (type != Kind::Online) Log::Warn("Online", "{}: {}", NameOf(type), emsg);
    switch (type) {
        case Kind::Online:
            OnOnline();
            break;
        case Kind::Offline:
            OnOffline();
            break;
        case Kind::serverError:
            OnServerError(emsg);
            break;
        case Kind::UserLock:
            OnUserLock(emsg);
            break;
        case Kind::ServerMaintiance:
            OnMaintenance();
            break;
        default:
            break;
    }
    current = type;
}

void PanelNetworkServerErrorPopUp::OnOnline() {
    bServerError = false;
    if (current != Kind::Offline && current != Kind::serverError) return;
    isRestartInitiated = false;
    Restart();
}

bool PanelNetworkServerErrorPopUp::IsCheckedInFight() const {
    return IsOnlineReady() && GameSwitches::Now().m_checkInternetInGame;
}

void PanelNetworkServerErrorPopUp::ShowOffline() {
    networkErrorPopup = OnPopupOk(Localize("k_POP_NETWORK_HEADER"), Localize("k_POP_NETWORK_INACTIVE"), "Offline",
                                  Localize("k_BUTTON_RETRY"));
}

void PanelNetworkServerErrorPopUp::OnOffline() {
    PanelConnectingEvents::OnHideConnectEvent();
    if (Online() || networkErrorPopup || !PopupManager::Instance) return;
    for (const Ref<PopUpBase>& popup : PopupManager::Instance->Queue())
        if (popup && popup->callbackTag == "Offline") return void(networkErrorPopup = popup->Get<PanelPopupOk>());
    if (PopupManager::Instance->PopupActive()) {
        PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_NETWORK_INACTIVE"), Color(1, 0, 0), LineSeconds);
        ShowOffline();
        IsnetworkChecking = true, networkPing = false;
        RestartRoutine("CheckingAnimation", CheckingAnimation());
    } else if (GameManager::State() != eGameState::GAME || IsCheckedInFight()) {
        ShowOffline();
        PauseInGame();
    }
}

// Animates whichever popup reports the missing network now.
Routine PanelNetworkServerErrorPopUp::CheckingAnimation() {
    const Ref<PanelPopupOk>& popup = networkErrorPopup;
    while (!Online()) {
        if (GameManager::State() != eGameState::GAME || IsCheckedInFight()) PauseInGame();
        if (popup && networkPing) {
            popup->AnimateBodyText(Localize("k_POP_NETWORK_CONNECT"));
            co_await RealSeconds(2);
            networkPing = false;
            PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_NETWORK_STILL"), Color(1, 0, 0), LineSeconds,
                                                         [] { return !Online(); });
        } else if (popup) popup->AnimateBodyText(Localize("k_POP_NETWORK_INACTIVE"));
        co_await NextFrame();
    }
    IsnetworkChecking = false;
    ReStart(popup.Get());
}

void PanelNetworkServerErrorPopUp::PauseInGame() {
    if (UIManager::Instance && UIManager::Instance->LoadActive()) return;
    bool isFrozen = TutorialEvents::Active() && Time::Scale() == 0;
    bool isFighting = UIManager::StateGame() == UIManager::GameState::FIGHT;
    if (GameManager::State() == eGameState::GAME && isFighting && !isFrozen)
        UIManager::OnGameUITransitionEvent(UIManager::GameState::PAUSE);
}

void PanelNetworkServerErrorPopUp::OnServerError(const std::string& emsg) {
    bServerError = true;
    if (UIManager::State() != UIManager::UIState::GAME) PanelConnectingEvents::OnHideConnectEvent();
    bool isLine = GameSwitches::Now().m_ServerErrorAsLine, isStarted = UIManager::InitializationComplete;
    std::string text = IsSharedServiceGone()                                 ? Localize("k_SERVICE_GONE")
                       : isLine || !GameSwitches::Now().m_ServerErrorInWords ? Localize("k_POP_ERROR_MISC")
                                                                             : emsg;
    if (!GameSwitches::Now().m_TellsServerErrors) {
        if (isStarted) return;
    } else if (isLine && isStarted && Online()) {
        return PanelNotificationTextEvents::AttemptShowText(text, LineSeconds);
    }
    if (!Online() || choicePopup) return;
    if (!isStarted && AsyncGameManager::CanPlayHere())
        return OfferWayOut(Localize(ProjectManager::IsServiceShared() ? "k_POP_PLAY_HERE_SHARED" : "k_POP_PLAY_HERE"),
                           "k_POP_PLAY_HERE_YES", [] { AsyncGameManager::Instance->PlayHere(); });
    // A visitor (a player who isn't this machine's owner) can't start for the first time without the service. The popup
    // offers to leave, so that the owner can play again.
    if (!isStarted && Seats::IsVisitor())
        return OfferWayOut(Localize("k_SOCIAL_NO_ANSWER", UILabel::Plain(AsyncSocialLogin::NameBefore())),
                           "k_SOCIAL_OUT", [] { Seats::GetUp(), GameManager::Instance->RelaunchGame(); });
    if (!serverErrorPopup)
        serverErrorPopup = OnPopupOk(Localize("k_POP_ERROR_HEADER"), text, "serverError", Localize("k_BUTTON_OK"));
}

void PanelNetworkServerErrorPopUp::OfferWayOut(const std::string& body, std::string_view button, Callback<> leave) {
    auto answer = [this, leave](const std::string&, PopupButtonClick click, PopUpBase* popup) {
        PopupManager::Instance->DeactivatePopup(popup);
        if (click == PopupButtonClick::RightButtonClick) return leave();
        isRestartInitiated = false;
        Restart();
    };
    choicePopup = PopupManager::Ask("PanelPopupYesNo", "PlayHere",
                                    {.title = Localize("k_POP_ERROR_HEADER"),
                                     .body = body,
                                     .left = Localize("k_POP_PLAY_HERE_RETRY"),
                                     .right = Localize(button),
                                     .blockBackKey = true},
                                    PopupCallback(this, answer));
}

// The service has locked a profile. If it is the player's own, the game stops. That of another member is handled by the
// alliance (`AllianceActions::TellLocked`), and any other is ignored.
void PanelNetworkServerErrorPopUp::OnUserLock(const std::string& emsg) {
    std::string locked = AllianceManager::GetLockedProfileUsername(emsg), own = QV_AsyncMultiplayer::userName;
    if (userLockPopup || (!own.empty() && ToLower(own) != ToLower(locked))) return;
    if (IsOnlineReady()) own = UILabel::Plain(QV_SignedIn::Player()->name);
    else if (own.empty()) own = locked;
    std::string device = DeviceInfoManager::GetDeviceUniqueIdentifier();
    auto entry = [](const std::string& name, const std::string& value) {
        return "[FFFFFFFF]" + name + "\n[CB2541FF]" + (value.empty() ? "NA" : value) + "\n\n";
    };
    ShowForGood(userLockPopup, "k_POP_PROFILE_LOCKED_TITLE",
                Localize("k_POP_PROFILE_LOCKED") + "\n\n\n\n" + entry("Device ID", device) + entry("UserName", own),
                "UserLock");
}

void PanelNetworkServerErrorPopUp::OnMaintenance() {
    if (!serverMaintiancePopup)
        ShowForGood(serverMaintiancePopup, "k_POP_NETWORK_MAIT_TITLE", Localize("k_POP_NETWORK_MAIT"),
                    "ServerMaintiance");
}

void PanelNetworkServerErrorPopUp::ShowForGood(Ref<PanelPopupOk>& popup, const std::string& title,
                                               const std::string& body, const std::string& tag) {
    if (UIManager::Instance) UIManager::Instance->ShowLogo();
    popup = OnPopupOk(Localize(title), body, tag, Localize("k_BUTTON_OK"));
    if (popup) popup->HideButton(), popup->comesOnce = true;
}

PanelPopupOk* PanelNetworkServerErrorPopUp::OnPopupOk(const std::string& title, const std::string& body,
                                                      const std::string& tag, const std::string& buttonText) {
    if (!PopupManager::Instance) return nullptr;
    auto& popup = PopupManager::Open<PanelPopupOk>({this, &PanelNetworkServerErrorPopUp::OnPopupButtonPressed}, tag);
    popup.restrictBackbutton = true;
    popup.ShowPopup(title, body, buttonText, false);
    OnServerErrorPopupEvent(++_errorPopupCount);
    return &popup;
}
void PanelNetworkServerErrorPopUp::ClosePopUp(PopUpBase* popup) {
    popup->ClosePopup(true);
    OnServerErrorPopupEvent(--_errorPopupCount);
}

void PanelNetworkServerErrorPopUp::OnPopupButtonPressed(const std::string& tag, PopupButtonClick button,
                                                        PopUpBase* popup) {
    if (button != PopupButtonClick::CenterButtonClick) return;
    if (tag == "Offline") {
        networkPing = true;
        if (!Online()) QVInternet::Watch();
        return ReStart(popup);
    }
    if (tag != "serverError" && tag != "Restart") return;
    if (tag == "serverError") ClosePopUp(popup);
    isRestartInitiated = false;
    Restart();
}

void PanelNetworkServerErrorPopUp::ReStart(PopUpBase* popup) {
    if (Online()) {
        if (popup) ClosePopUp(popup);
        isRestartInitiated = false;
        return Restart();
    }
    if (std::exchange(IsnetworkChecking, true)) return;
    StartRoutine("CheckingAnimation", CheckingAnimation());
}

void PanelNetworkServerErrorPopUp::Restart() {
    StopAllRoutines();
    IsnetworkChecking = false;
    if (networkErrorPopup) ClosePopUp(networkErrorPopup.Get());
    if (!UIManager::InitializationComplete && !isRestartInitiated) {
        isRestartInitiated = true;
        StartRoutine("DelayedRestart", DelayedRestart());
    } else if (UIManager::State() == UIManager::UIState::MENU && UIManager::StateMenu() == UIManager::MenuState::HOME &&
               GameManager::Instance) {
        PlayerData::Instance->m_PlayerTeamSystem->CheckForTeamSelectPopupAfterNetworkError();
    }
}

// Starts the game again and signs in the same player.
Routine PanelNetworkServerErrorPopUp::DelayedRestart() {
    std::string user = QV_AsyncMultiplayer::userName;
    if (QV_AsyncMultiplayer::Instance) QV_AsyncMultiplayer::Instance->Logout();
    SetRestartPrefs(1);
    if (!user.empty()) QV_AsyncMultiplayer::SaveLogin(user, "", QV_Login_Type::UserName);
    co_await Seconds(0.8);
    if (GameManager::Instance) GameManager::Instance->Restart();
}

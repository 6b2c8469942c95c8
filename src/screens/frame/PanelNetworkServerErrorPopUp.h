#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "online/service/AsyncErrorHandler.h"
#include "platform/internet/Online.h"
#include "ui/PopupManager.h"

class PanelPopupOk;

// Reports failures of the online service to the player.
class PanelNetworkServerErrorPopUp : public Component {
public:
    using Kind = AsyncErrorHandler::AsyncErrorTypes;
    // Name of a stored value, which is 1 while the game starts again.
    static constexpr const char* ISITRESTART = "ISITRESTART";

    static Event<int /*open ones*/> OnServerErrorPopupEvent;
    static Ref<PanelPopupOk> networkErrorPopup;  // the popup that reports a missing network
    // The service has reported an error, and hasn't answered successfully since.
    static bool bServerError;

    void OnAsyncError(Kind type, const std::string& emsg);
    PanelPopupOk* OnPopupOk(const std::string& title, const std::string& body, const std::string& tag,
                            const std::string& buttonText);
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick buttonclicktype, PopUpBase* popup);
    void ClosePopUp(PopUpBase* popup);
    void ReStart(PopUpBase* popup);
    void Restart();
    void PauseInGame();
    static bool GetRestartPrefs();
    static void SetRestartPrefs(int value);

    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    void OnOnline();
    void OnOffline();
    void OnServerError(const std::string& emsg);
    void OnUserLock(const std::string& emsg);
    void OnMaintenance();
    void ShowOffline();
    // Shows a popup without a button, which the player can't close.
    void ShowForGood(Ref<PanelPopupOk>& popup, const std::string& title, const std::string& body,
                     const std::string& tag);
    bool IsCheckedInFight() const;
    Routine CheckNetworkConnection();
    Routine CheckingAnimation();
    Routine DelayedRestart();

    // Offers to try again, or to `leave` by the other button.
    void OfferWayOut(const std::string& body, std::string_view button, Callback<> leave);

    Ref<PopUpBase> choicePopup;
    Ref<PanelPopupOk> serverErrorPopup, serverMaintiancePopup, userLockPopup;
    bool IsnetworkChecking = false, networkPing = false;
    // The player has been told that the shared service, for example on a friend's computer, has stopped.
    bool isSharedServiceMissed = false;
    bool isRestartInitiated = true;  // false: the next call of Restart may start the game again
    Kind current = Kind::None;
    int _errorPopupCount = 0;
};

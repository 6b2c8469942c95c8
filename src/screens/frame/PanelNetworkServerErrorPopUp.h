#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "online/service/AsyncErrorHandler.h"
#include "platform/internet/Online.h"
#include "ui/PopupManager.h"

class PanelPopupOk;

// Where failures of the online service reach the player: it decides whether a popup, a floating line or nothing is
// shown, whether a fight pauses, and when the game's start begins anew.
class PanelNetworkServerErrorPopUp : public Component {
public:
    using Kind = AsyncErrorHandler::AsyncErrorTypes;
    static constexpr const char* ISITRESTART = "ISITRESTART";  // stored: 1 while the game starts over

    static Event<int /*open ones*/> OnServerErrorPopupEvent;
    static Ref<PanelPopupOk> networkErrorPopup;  // the one that says that there is no network; screens share it
    static bool bServerError;                    // reported, and no success since

    void OnAsyncError(Kind type, const std::string& emsg);
    PanelPopupOk* OnPopupOk(const std::string& title, const std::string& body, const std::string& tag,
                            const std::string& buttonText);
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick buttonclicktype, PopUpBase* popup);
    void ClosePopUp(PopUpBase* popup);
    void ReStart(PopUpBase* popup);  // closes it once the network is back; until then it shows that we look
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
    void ShowForGood(Ref<PanelPopupOk>& popup, const std::string& title, const std::string& body,
                     const std::string& tag);  // without a button
    bool IsCheckedInFight() const;
    Routine CheckNetworkConnection();
    Routine CheckingAnimation();
    Routine DelayedRestart();

    void OfferToPlayHere();  // instead of the account, which can't be reached

    Ref<PopUpBase> choicePopup;
    Ref<PanelPopupOk> serverErrorPopup, serverMaintiancePopup, userLockPopup;
    bool IsnetworkChecking = false, networkPing = false;
    bool isSharedServiceMissed = false;  // he has read it
    bool isRestartInitiated = true;      // nothing starts over before the player or the network asks for it
    Kind current = Kind::None;
    int _errorPopupCount = 0;
};

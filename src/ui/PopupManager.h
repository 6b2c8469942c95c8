#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class PopUpBase;

ENUM(PopupButtonClick, None_, LeftButtonClick, CenterButtonClick, RightButtonClick, CloseButtonClick)

using PopupCallback = Callback<const std::string& /*tag*/, PopupButtonClick, PopUpBase*>;

// The texts of a plain popup, already localised. An empty button text leaves that button out.
struct PopupTexts {
    std::string title, body, left, center, right;
    bool closeButton = false;
    bool blockBackKey = false;
};

// The one queue of popups: the front one is shown, the others wait. Model code asks the player through Ask, which
// needs no widget's header. A popup whose layout is missing becomes a plain one; the caller always gets a popup.
class PopupManager : public Component {
public:
    static Ref<PopupManager> Instance;
    static Event<> OnPopupCloseEvent, OnPopupDisableEvent, OnPopupEnableEvent;

    // T's header is the caller's to include.
    template <class T = PopUpBase>
    T* ActivatePopUp(std::string_view popupPrefabname, const std::string& tag, PopupCallback callback) {
        return dynamic_cast<T*>(Activate(popupPrefabname, tag, std::move(callback)));
    }
    PopUpBase* Activate(std::string_view popupPrefabname, const std::string& tag, PopupCallback callback);
    // Shows texts and buttons on any popup that has them ("PanelPopupOk", "PanelPopupYesNo"). Without a queue, as in
    // tests of the model, nothing is shown and null returned.
    static PopUpBase* Ask(std::string_view popupPrefabname, const std::string& tag, const PopupTexts& texts,
                          PopupCallback callback = {});

    void DeactivatePopup(PopUpBase* popup);
    void DeactivatePopup();  // the shown one
    void ActivateNextPopup();
    bool AttemptClosePopup();  // the back key; true when a popup used it up
    bool PopupActive() const { return bool(currentActivePopup); }
    PopUpBase* ActivePopup() const { return currentActivePopup.Get(); }
    const std::vector<Ref<PopUpBase>>& Queue() const { return popupQueue; }

    void Created() override;
    void Destroyed() override;

private:
    void HandlePopUps(PopUpBase* createdpopup);

    std::vector<Ref<PopUpBase>> popupQueue;  // the shown one is at the front
    Ref<PopUpBase> currentActivePopup;
    bool forceOrderbyPriority = false;
    int count = 0;
};

#pragma once
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class PopUpBase;
namespace engine {
class UIInput;
}

ENUM(PopupButtonClick, None_, LeftButtonClick, CenterButtonClick, RightButtonClick, CloseButtonClick)

using PopupCallback = Callback<const std::string& /*tag*/, PopupButtonClick, PopUpBase*>;

// Returns a callback that closes the popup with any answer, and calls `act` if it was "yes" (the right button).
PopupCallback OnYes(Callback<> act);

// The texts are already translated. Without a text, the buttons of a question say "No" and "Yes".
struct PopupTexts {
    std::string title{}, body{}, left{}, center{}, right{};
    std::string picture{};  // shown above the popup
    bool closeButton = false;
    bool blockBackKey = false;
    bool tellsBackKey = false;  // the back key calls the callback
    bool enterSaysYes = false;  // the Enter key means yes
    bool isDangerous = false;   // makes the "yes" button red
    bool inFront = false;       // covers the current popup, which returns afterwards
};

// The queue of popups. At most one is shown at a time.
class PopupManager : public Component {
public:
    static Ref<PopupManager> Instance;
    static Event<> OnPopupCloseEvent, OnPopupDisableEvent, OnPopupEnableEvent;

    // Opens the popup of the class T. The caller has to fill it.
    template <class T>
    static T& Open(PopupCallback callback = {}, const std::string& tag = "") {
        return dynamic_cast<T&>(Open(typeid(T), std::move(callback), tag));
    }
    template <class T = PopUpBase>
    T* ActivatePopUp(std::string_view popupPrefabname, const std::string& tag, PopupCallback callback) {
        PopUpBase* popup = Activate(popupPrefabname, tag, std::move(callback), &typeid(T));
        return dynamic_cast<T*>(popup);
    }
    // Returns null and logs an error if there is neither a layout nor a class for this popup.
    PopUpBase* Activate(std::string_view popupPrefabname, const std::string& tag, PopupCallback callback,
                        const std::type_info* plainClass = nullptr);
    // Without a callback, the buttons close the popup. Returns null if there is no `PopupManager` or no such popup.
    static Ref<PopUpBase> Ask(std::string_view popupPrefabname, const std::string& tag, const PopupTexts& texts,
                              PopupCallback callback = {});
    // `Tell` waits until the current popup is closed. `TellNow` covers that popup.
    static void Tell(const std::string& title, const std::string& body) { Ask("PanelPopupOk", "", {title, body}); }
    static void TellNow(const std::string& title, const std::string& body) {
        Ask("PanelPopupOk", "", {.title = title, .body = body, .inFront = true});
    }

    static void Close(PopUpBase* popup);  // ignores null
    void DeactivatePopup(PopUpBase* popup);
    void DeactivatePopup();  // closes the visible popup
    void CloseSeen();
    bool TellsOfGains() const;  // whether a popup with `comesOnce` is open or waits, for example one with prizes
    void ActivateNextPopup();
    void SortByPriority();
    // Puts a prize above the popup in which it was won, but below popups that are opened from the prize.
    void BringForward(PopUpBase& prize);
    // Does what the back key does to the visible popup. False if there is none.
    bool AttemptClosePopup();
    bool PopupActive() const { return bool(currentActivePopup); }
    PopUpBase* ActivePopup() const { return currentActivePopup.Get(); }

    const std::vector<Ref<PopUpBase>>& Queue() const { return popupQueue; }

    void Created() override;

private:
    static PopUpBase& Open(const std::type_info& popup, PopupCallback callback, const std::string& tag);
    void HandlePopUps(PopUpBase* createdpopup);

    std::vector<Ref<PopUpBase>> popupQueue;  // the visible one is first
    Ref<PopUpBase> currentActivePopup;
    Ref<engine::UIInput> typingBehind;  // the text field that was selected before the popup opened
    bool forceOrderbyPriority = false;
    int count = 0;
};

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

// The answer to a question that only "yes", the right button, does something about. The popup closes with each.
PopupCallback OnYes(Callback<> act);

// The texts of a plain popup, already localised. Buttons without one say "OK", or "No" and "Yes".
struct PopupTexts {
    std::string title{}, body{}, left{}, center{}, right{};
    std::string picture{};  // above it
    bool closeButton = false;
    bool blockBackKey = false;
    bool tellsBackKey = false;  // to who asks, as a close button does
    bool enterSaysYes = false;  // yes costs nothing, and is golden
    bool isDangerous = false;   // yes can't be taken back, and looks like it
    bool inFront = false;       // it belongs to the popup that is shown, which comes back afterwards
};

// The one queue of popups: the front one is shown, the others wait. Model code asks the player through Ask, which
// needs no widget's header. A popup whose layout is missing becomes a plain one; the caller always gets a popup.
class PopupManager : public Component {
public:
    static Ref<PopupManager> Instance;
    static Event<> OnPopupCloseEvent, OnPopupDisableEvent, OnPopupEnableEvent;

    // A popup of that class with the layout of its name, for the caller to fill.
    template <class T>
    static T& Open(PopupCallback callback = {}, const std::string& tag = "") {
        return dynamic_cast<T&>(Open(typeid(T), std::move(callback), tag));
    }
    // The same with another layout of that class.
    template <class T = PopUpBase>
    T* ActivatePopUp(std::string_view popupPrefabname, const std::string& tag, PopupCallback callback) {
        PopUpBase* popup = Activate(popupPrefabname, tag, std::move(callback), &typeid(T));
        return dynamic_cast<T*>(popup);
    }
    // Null, and an error in the log, when there is neither a layout nor a class for it. Without a layout of its own the
    // popup is a plain one of that class.
    PopUpBase* Activate(std::string_view popupPrefabname, const std::string& tag, PopupCallback callback,
                        const std::type_info* plainClass = nullptr);
    // Shows texts and buttons on any popup that has them ("PanelPopupOk", "PanelPopupYesNo"). The callback closes it;
    // without one any button does. Without a queue, as in tests of the model, nothing is shown and null returned.
    static Ref<PopUpBase> Ask(std::string_view popupPrefabname, const std::string& tag, const PopupTexts& texts,
                              PopupCallback callback = {});
    // News wait until the popup that is shown is put away; the answer to a press there covers it.
    static void Tell(const std::string& title, const std::string& body) { Ask("PanelPopupOk", "", {title, body}); }
    static void TellNow(const std::string& title, const std::string& body) {
        Ask("PanelPopupOk", "", {.title = title, .body = body, .inFront = true});
    }

    static void Close(PopUpBase* popup);  // for whoever includes no widget; none: nothing happens
    void DeactivatePopup(PopUpBase* popup);
    void DeactivatePopup();     // the shown one
    void CloseSeen();           // the player goes elsewhere; what he has not seen yet, or can't see again, stays
    bool TellsOfGains() const;  // or is about to
    void ActivateNextPopup();
    void SortByPriority();                // as a popup does that forces its rank
    void BringForward(PopUpBase& prize);  // over the popup in which it was won, and under what is opened from it
    bool AttemptClosePopup();             // the back key; true when a popup used it up
    bool PopupActive() const { return bool(currentActivePopup); }
    PopUpBase* ActivePopup() const { return currentActivePopup.Get(); }

    const std::vector<Ref<PopUpBase>>& Queue() const { return popupQueue; }

    void Created() override;

private:
    static PopUpBase& Open(const std::type_info& popup, PopupCallback callback, const std::string& tag);
    void HandlePopUps(PopUpBase* createdpopup);

    std::vector<Ref<PopUpBase>> popupQueue;  // the shown one is at the front
    Ref<PopUpBase> currentActivePopup;
    Ref<engine::UIInput> typingBehind;  // the field on the page that had the keys
    bool forceOrderbyPriority = false;
    int count = 0;
};

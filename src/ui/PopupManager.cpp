#include "ui/PopupManager.h"

#include "config/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/render/Window.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/LayoutHost.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISteady.h"
#include "engine/widgets/UITexture.h"
#include "ui/PanelPopupOk.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/UIManagerEvents.h"

Ref<PopupManager> PopupManager::Instance;
Event<> PopupManager::OnPopupCloseEvent, PopupManager::OnPopupDisableEvent, PopupManager::OnPopupEnableEvent;

namespace {

[[maybe_unused]] const bool asks =
    HasAttention(eLayer::POPUP, [] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); });

[[maybe_unused]] const bool opens = (LayoutHost::SetOpener([](const std::string& popup) {
                                         if (PopupManager::Instance) PopupManager::Instance->Activate(popup, "", {});
                                     }),
                                     true);

void ShowPicture(PopUpBase& popup, const std::string& name) {
    auto* picture = SceneObject::New("picture", &popup.Object())->Add<UITexture>();
    picture->SetSize({440, 220});
    picture->SetPlace({0, 410});
    picture->SetPicture(name);
}

}  // namespace

void PopupManager::Created() {
    if (Instance && Instance != this) {
        if (&Instance->Object() != &Object()) Destroy(&Object());
        else Destroy(this);
        return;
    }
    Instance = this;
    Object().KeepAcrossScenes();
    Window::OnNoBrowser.Add(this, [](const std::string& address) {
        // An address of the local service, which doesn't work on other machines.
        bool isHere = address.starts_with("http://127.0.0.1");
        Ask("PanelPopupOk", "NoBrowser",
            {.title = Localize("k_POP_ADDRESS_TITLE"),
             .body = Localize(isHere ? "k_POP_ADDRESS_HERE" : "k_POP_ADDRESS", address),
             .center = Localize("k_BUTTON_OK")});
    });
}

PopUpBase* PopupManager::Activate(std::string_view popupPrefabname, const std::string& tag, PopupCallback callback,
                                  const std::type_info* plainClass) {
    std::string resource = "03_UI_Assets/Prefabs/Popup/" + std::string(popupPrefabname);
    SceneObject* object =
        Layout::Create(resource, &UIRoot::Get().Object(), plainClass ? Layout::ShortName(*plainClass) : std::string());
    auto* popup = object ? object->Get<PopUpBase>() : nullptr;
    if (!popup) {
        Log::Error("PopupManager", "no popup {}", popupPrefabname);
        Destroy(object);
        return nullptr;
    }
    if (auto* panel = object->Get<UIPanel>(); panel && !panel->Depth()) panel->SetDepth(DepthOf(eLayer::POPUP));
    popup->Initialize(true);
    popup->callbackTag = tag;
    popup->callback = std::move(callback);
    popup->creationOrder = ++count;
    forceOrderbyPriority = popup->forceOrderbyPriority;
    Ref<PopUpBase> created(popup);
    MenuEvents::OnPopupOpened(*popup);
    HandlePopUps(popup);
    return created.Get();
}

PopUpBase& PopupManager::Open(const std::type_info& popup, PopupCallback callback, const std::string& tag) {
    return *Ref<PopUpBase>(Instance->Activate(Layout::ShortName(popup), tag, std::move(callback), &popup));
}

void PopupManager::HandlePopUps(PopUpBase* createdpopup) {
    createdpopup->Disable(false);
    popupQueue.push_back(createdpopup);
    ActivateNextPopup();
}

void PopupManager::ActivateNextPopup() {
    std::erase_if(popupQueue, [](const Ref<PopUpBase>& popup) { return !popup; });
    if (popupQueue.empty()) return;
    if (std::exchange(forceOrderbyPriority, false)) {
        Ref<PopUpBase> shown = std::exchange(currentActivePopup, nullptr);
        if (shown) shown->Disable(false);
        // A new popup covers those of the same priority that were already shown.
        auto rank = [](const Ref<PopUpBase>& popup) { return popup->priorityOrder - (popup->sound ? 0.0f : 1.0f); };
        StableSort(popupQueue, [&](auto& a, auto& b) { return rank(a) > rank(b); });
    } else if (currentActivePopup) {
        return;
    }
    if (!MayShow(eLayer::POPUP)) return void(CallLater("ActivateNextPopup", 0.1f, [this] { ActivateNextPopup(); }));
    currentActivePopup = popupQueue.front();
    if (auto* typing = engine::UIInput::Selected()) {
        typing->Select(false);
        if (!typing->Object().GetInParents<PopUpBase>()) typingBehind = typing;
    }
    PanelTooltipEvents::Leave(true);
    if (const char* sound = std::exchange(currentActivePopup->sound, nullptr)) UISounds::Play(sound);
    UISteady::Comes(currentActivePopup->Object());
    currentActivePopup->Enable(false);
}

void PopupManager::SortByPriority() {
    forceOrderbyPriority = true;
    ActivateNextPopup();
}

void PopupManager::BringForward(PopUpBase& prize) {
    // A popup that was already shown ranks lower by 1. So new popups of priority 1 or more, which explain something,
    // cover the prize.
    prize.priorityOrder = 1.9f;
    SortByPriority();
}

void PopupManager::Close(PopUpBase* popup) {
    if (popup) popup->ClosePopup(true);
}
void PopupManager::DeactivatePopup(PopUpBase* popup) {
    if (!popup) return;
    if (currentActivePopup == popup) return DeactivatePopup();
    auto at = std::find(popupQueue.begin(), popupQueue.end(), popup);
    if (at == popupQueue.end()) return;
    popupQueue.erase(at);
    popup->DestroyPanelBase(true);
    Destroy(&popup->Object());
}

void PopupManager::DeactivatePopup() {
    Ref<PopUpBase> shown = std::exchange(currentActivePopup, nullptr);
    std::erase_if(popupQueue, [&](const Ref<PopUpBase>& popup) { return popup == shown; });
    if (shown) {
        shown->DestroyPanelBase(true);
        Destroy(&shown->Object());
    }
    ActivateNextPopup();
    if (!popupQueue.empty()) return;
    auto field = std::exchange(typingBehind, nullptr);
    if (field && field->Object().IsActiveInScene()) field->Select(true);
}

void PopupManager::CloseSeen() {
    std::vector<Ref<PopUpBase>> seen = popupQueue;
    std::erase_if(seen, [](const Ref<PopUpBase>& popup) { return !popup || popup->sound || popup->comesOnce; });
    for (const Ref<PopUpBase>& popup : seen) DeactivatePopup(popup.Get());
}

bool PopupManager::TellsOfGains() const {
    return std::ranges::any_of(popupQueue, [](const Ref<PopUpBase>& popup) { return popup && popup->comesOnce; });
}

bool PopupManager::AttemptClosePopup() {
    Ref<PopUpBase> shown = currentActivePopup;
    if (!shown) return false;
    if (shown->restrictBackbutton) return UIManagerEvents::OnMenuShowToastEvent(), true;
    if (!shown->EscapeKeyHandler()) return true;
    if (shown) DeactivatePopup(shown.Get());  // the answer may already have closed the popup
    OnPopupCloseEvent();                      // raised even if the next popup is already open
    return true;
}

PopupCallback OnYes(Callback<> act) {
    return [act = std::move(act)](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        PopupManager::Close(popup);
        if (button == PopupButtonClick::RightButtonClick) act();
    };
}

Ref<PopUpBase> PopupManager::Ask(std::string_view popupPrefabname, const std::string& tag, const PopupTexts& texts,
                                 PopupCallback callback) {
    if (!Instance) return nullptr;
    if (!callback)
        callback = [](const std::string&, PopupButtonClick button, PopUpBase* popup) {
            if (button != PopupButtonClick::CloseButtonClick) popup->ClosePopup(true);
        };
    PopUpBase* popup = Instance->Activate(popupPrefabname, tag, std::move(callback), &typeid(PanelPopupOk));
    if (!popup) return nullptr;
    popup->restrictBackbutton = texts.blockBackKey;
    if (texts.tellsBackKey) popup->callbackOnEscape = true;
    popup->enterSaysYes = texts.enterSaysYes;
    if (texts.inFront) {
        popup->priorityOrder = 3;
        Instance->SortByPriority();
    }
    popup->ShowTexts(texts);
    if (!texts.picture.empty()) ShowPicture(*popup, texts.picture);
    return popup;
}

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerData.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuLockedEvents.h"

class PanelMenuLocked : public PanelBase, public PanelMenuLockedEvents {
private:
    WIDGET(SceneObject, objContent);
    WIDGET(UILabel, labelLocked);
    WIDGET(UILabel, labelPromise);  // what the player will find on the locked screen
    WIDGET(UISprite, spriteLocked);
    WIDGET(SceneObject, panelAlliance);
    WIDGET(SceneObject, panelVersus);
    WIDGET(SceneObject, panelEvents);
    WIDGET(SceneObject, panelSocial);
    WIDGET(UIButton, buttonStory);
    WIDGET(SceneObject, objLogin);
    HANDLER(OnButton_Story) { UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY); }
    HANDLER(OnButton_AttemptLogin) { OnAttemptLoginEvent({this, &PanelMenuLocked::OnPopupLogin}); }

    void InitializePanel() override;

    void OnShowLocked(NavigationState newState, bool instant);
    void OnShowLogin(NavigationState newState, bool instant, LoginCallback callback);
    void OnHideLocked(bool instant);
    void OnPopupLogin(bool signedIn) { _callback(signedIn); }
    void ChangeState(NavigationState newState);
    const Ref<SceneObject>* PictureOf(NavigationState state) const;

    LoginCallback _callback;
    NavigationState _state = NavigationState::HOME;
};

LAYOUT_CLASS(PanelMenuLocked);

Event<PanelMenuLockedEvents::NavigationState, bool> PanelMenuLockedEvents::OnShowLockedEvent;
Event<PanelMenuLockedEvents::NavigationState, bool, PanelMenuLockedEvents::LoginCallback>
    PanelMenuLockedEvents::OnShowLoginEvent;
Event<bool> PanelMenuLockedEvents::OnHideLockedEvent;
Event<Callback<bool>> PanelMenuLockedEvents::OnAttemptLoginEvent;

static int UnlockLevel(PanelMenuLockedEvents::NavigationState state) {
    const GameVariables& values = GameVariables::Instance();
    switch (state) {
        case PanelMenuLockedEvents::NavigationState::VERSUS:
            return values.VersusUnlockLevel;
        case PanelMenuLockedEvents::NavigationState::EVENTS:
            return values.PvEEventUnlockLevel;
        case PanelMenuLockedEvents::NavigationState::ALLIANCE:
            return values.AllianceUnlockLevel;
        default:
            return 1;
    }
}

void PanelMenuLocked::InitializePanel() {
    if (engine::UIRoot::IsNarrow())
        objContent->transform.SetLocalPosition(objContent->transform.LocalPosition() + glm::vec3(0, 48, 0));
    OnShowLockedEvent.Add(this, &PanelMenuLocked::OnShowLocked);
    OnShowLoginEvent.Add(this, &PanelMenuLocked::OnShowLogin);
    OnHideLockedEvent.Add(this, &PanelMenuLocked::OnHideLocked);
}

const Ref<SceneObject>* PanelMenuLocked::PictureOf(NavigationState state) const {
    switch (state) {
        case NavigationState::VERSUS:
            return &panelVersus;
        case NavigationState::EVENTS:
            return &panelEvents;
        case NavigationState::ALLIANCE:
            return &panelAlliance;
        case NavigationState::SOCIAL:
            return &panelSocial;
        default:
            return nullptr;
    }
}

void PanelMenuLocked::ChangeState(NavigationState newState) {
    if (auto* picture = PictureOf(_state)) (*picture)->SetActive(false);
    if (auto* picture = PictureOf(newState)) (*picture)->SetActive(true);
    _state = newState;
    MenuManagerEvents::ShowBesidePage({PlayerData::Instance->m_bestCharacter});
}

void PanelMenuLocked::OnShowLocked(NavigationState newState, bool instant) {
    ChangeState(newState);
    labelLocked->SetText(Localize("k_UNLOCK_AT_LEVEL", UnlockLevel(newState)));
    labelPromise->SetText(Localize("k_LOCKED_" + std::string(NameOf(newState))));
    SetActive(labelLocked, true), SetActive(spriteLocked, true), SetActive(buttonStory, true);
    objLogin->SetActive(false);
    Enable(instant);
}

void PanelMenuLocked::OnShowLogin(NavigationState newState, bool instant, LoginCallback callback) {
    _callback = std::move(callback);
    ChangeState(newState);
    labelPromise->SetText("");
    SetActive(labelLocked, false), SetActive(spriteLocked, false), SetActive(buttonStory, false);
    objLogin->SetActive(true);
    Enable(instant);
}

void PanelMenuLocked::OnHideLocked(bool instant) {
    _callback = nullptr;
    Disable(instant);
}

#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuLockedEvents.h"

class PanelMenuLocked : public PanelBase, public PanelMenuLockedEvents {
protected:
    WIDGET(SceneObject, objContent);
    WIDGET(UILabel, labelLocked);
    WIDGET(UILabel, labelPromise);  // what waits there
    WIDGET(UISprite, spriteLocked);
    WIDGET(UISprite, spriteBG);
    WIDGET(SceneObject, panelAlliance);
    WIDGET(SceneObject, panelVersus);
    WIDGET(SceneObject, panelEvents);
    WIDGET(SceneObject, panelSocial);
    WIDGET(SceneObject, objLogin);
    HANDLER(OnButton_AttemptLogin);

    void InitializePanel() override;

private:
    void OnShowLocked(NavigationState newState, bool instant);
    void OnShowLogin(NavigationState newState, bool instant, LoginCallback callback);
    void OnHideLocked(bool instant);
    void OnPopupLogin(bool signedIn);
    void ChangeState(NavigationState newState);
    const Ref<SceneObject>* PictureOf(NavigationState state) const;

    LoginCallback _callback;
    NavigationState _state = NavigationState::HOME;
};

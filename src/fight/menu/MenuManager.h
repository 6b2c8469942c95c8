#pragma once
#include <vector>

#include "engine/scene/Component.h"
#include "fight/menu/MenuManagerEvents.h"

class CameraController;
class MenuCharacterController;

// The stage behind the menus: a camera that moves between several views, and the robots of both sides.
class MenuManager : public Component {
public:
    using UnitPreviewCallback = MenuManagerEvents::UnitPreviewCallback;
    static MenuManager* Instance() { return _instance.Get(); }

    void OnUnitPlayerPreview(const SquadInfo& info, eMenuView state, UnitPreviewCallback callback);
    void OnUnitOpponentPreview(const SquadInfo& info, eMenuView state, UnitPreviewCallback callback);
    void OnUnitFriends(const std::vector<SquadInfo>& robots, bool player);
    void OnUnitAnim(eMenuUnitAnim anim, eCharacterColors robotClass);
    void OnCameraTransition(eMenuView newState);
    void OnCameraZoom(glm::vec3 position, glm::vec3 rotation, float time);
    void OnCameraShake(eCameraShake shake);

    void SetUnit(MenuCharacterController* unit, bool player);
    void DisableUnit(bool player);

    MenuCharacterController* UnitPlayer() const { return sides_[0].unit.Get(); }
    eMenuView View() const { return cameraState; }

    void Created() override;
    void Destroyed() override;

    Ref<SceneObject> cameraMain;

private:
    struct Side {
        Ref<MenuCharacterController> unit;
        Ref<MenuCharacterBase> base;
        UnitPreviewCallback callback;
        std::vector<Ref<MenuCharacterController>> friends;
        float scale = 1;
    };
    void Preview(const SquadInfo& info, eMenuView state, UnitPreviewCallback callback, bool player);
    Routine DelayedEnableUnit(SquadInfo info, bool player);
    void ShowPlayersPlace();
    Routine DelayedCameraTransition(eMenuView newState);
    Routine DelayedCameraShake(float amplitude, float duration);
    CameraController* Look();
    const MenuCamera* MarkerOf(eMenuView state) const;

    static Ref<MenuManager> _instance;
    Side sides_[2];  // the player, the opponent
    glm::vec3 atRest{0, 0, 0};
    std::vector<Ref<MenuCamera>> cameraObjects;
    std::vector<Ref<MenuCharacterBase>> unitBases;
    eMenuView cameraState = eMenuView::NONE;
    eMenuView view_ = eMenuView::NONE;
    bool cameraTransition = false;
    glm::vec3 zoomPosition{0, 0, 0}, zoomRotation{0, 0, 0};
    float zoomTime = 0;
};

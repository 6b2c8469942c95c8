#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "fight/menu/MenuCamera.h"

class MenuCharacterBase;
enum class eArenaType : int;
enum class eCharacterColors : int;
enum class eGameMode : int;
struct SquadInfo;

ENUM(eCameraShake, NONE, SMALL, MEDIUM, LARGE)
ENUM(eMenuUnitAnim, OnIdle, OnUpgrade, OnUnlock, OnKnockedOut)

// What the menu screens ask of the stage behind them. Without a stage, as in tests, nothing happens.
struct MenuManagerEvents {
    using UnitPreviewCallback = Callback<MenuCharacterBase*>;  // the place where the robot has just been put

    static inline Event<const SquadInfo&, eMenuView, UnitPreviewCallback> OnUnitPlayerPreviewEvent,
        OnUnitOpponentPreviewEvent;
    static inline Event<const std::vector<SquadInfo>&, bool /*player*/>
        OnUnitFriendsEvent;  // behind the one who fights first
    static inline Event<eMenuUnitAnim, eCharacterColors> OnUnitAnimEvent;
    static inline Event<eCameraShake> OnCameraShakeEvent;
    static inline Event<eMenuView> OnCameraTransitionEvent;
    static inline Event<glm::vec3 /*position*/, glm::vec3 /*degrees*/, float /*seconds*/> OnCameraZoomEvent;
    // The player looks round his robot: so much higher, so much nearer, or at the next place of its body.
    static inline Event<float /*degrees*/, float /*steps*/> OnCameraLookEvent;
    static inline Event<> OnCameraPinEvent;
    static inline Event<const std::string& /*clip*/> OnStageAnimEvent;
    static inline Event<eGameMode> OnStageBackgroundEvent;
    static inline Event<eArenaType> OnStageArenaEvent;

    // The first robot stands in front, the others behind him.
    static void ShowTeam(const std::vector<SquadInfo>& robots, bool player, eMenuView place,
                         UnitPreviewCallback shown = {});
    static void ShowBesidePage(const std::vector<SquadInfo>& robots, UnitPreviewCallback shown = {});  // on its left
    static UnitPreviewCallback Stands(float health);  // as it has left the last fight; at 0 it hangs its head
};

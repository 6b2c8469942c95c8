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
    using UnitPreviewCallback = Callback<MenuCharacterBase*>;  // gets the turntable on which the robot now stands

    static inline Event<const SquadInfo&, eMenuView, UnitPreviewCallback> OnUnitPlayerPreviewEvent,
        OnUnitOpponentPreviewEvent;
    static inline Event<const std::vector<SquadInfo>&, bool /*player*/>
        OnUnitFriendsEvent;  // the team's robots behind the first one
    static inline Event<eMenuUnitAnim, eCharacterColors> OnUnitAnimEvent;
    static inline Event<eCameraShake> OnCameraShakeEvent;
    static inline Event<eMenuView> OnCameraTransitionEvent;
    static inline Event<glm::vec3 /*position*/, glm::vec3 /*degrees*/, float /*seconds*/> OnCameraZoomEvent;
    static inline Event<float /*degrees*/, float /*steps*/> OnCameraLookEvent;
    static inline Event<> OnCameraPinEvent;
    static inline Event<const std::string& /*clip*/> OnStageAnimEvent;
    static inline Event<eGameMode> OnStageBackgroundEvent;
    static inline Event<eArenaType> OnStageArenaEvent;

    // The first robot stands in front, and the others behind it.
    static void ShowTeam(const std::vector<SquadInfo>& robots, bool player, eMenuView place,
                         UnitPreviewCallback shown = {});
    // The robots stand to the left of the page.
    static void ShowBesidePage(const std::vector<SquadInfo>& robots, UnitPreviewCallback shown = {});
    // Returns a callback that shows how damaged the player's robot is with this share of its health left. With 0, the
    // robot hangs its head.
    static UnitPreviewCallback Stands(float health);
};

#pragma once
#include <string>

#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"
#include "fight/menu/MenuCamera.h"

enum class eArenaType : int;
enum class eGameMode : int;

// The place behind the menu's robots: the workshop, a place of each mode's own behind its screens, and the coming
// fight's arena while they wait for it there.
class FightStageController : public Component {
public:
    void SetBackground(eGameMode mode);
    void SetBackground(eArenaType arena);
    // "Entry": both robots come in. "PlayerSlideOut", "PlayerSlideIn": the player's one changes. "Exit": both leave.
    void PlayAnim(const std::string& name);

    void Created() override;

private:
    struct Place {
        Ref<SceneObject> object;
        engine::SceneLook look;
    };
    Place Build(const std::string& arena);
    void Show(eMenuView view);

    void SetPlace(const std::string& arena);

    Place workshop, fightPlace;
    eMenuView shown = eMenuView::HOME;
};

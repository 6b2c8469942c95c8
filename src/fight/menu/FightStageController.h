#pragma once
#include <string>

#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"
#include "fight/menu/MenuCamera.h"

enum class eArenaType : int;
enum class eGameMode : int;

// The place behind the menu's robots: the workshop, and the coming fight's arena while they wait for it there.
class FightStageController : public Component {
public:
    void SetBackground(eGameMode mode);  // every mode chooses its fights in the workshop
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

    Place workshop, arenaPlace;
    eArenaType _arena;
    eMenuView shown = eMenuView::HOME;
};

#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

class WeaponScript;
enum class eRipOff : int;
struct WeaponVFXConfig;
namespace engine {
class Drawable;
}

// The drawn model of a robot: shows and hides its parts, and holds the weapons and torn parts that appear during moves.
// If the robot isn't drawn, the functions do nothing.
class QuickCharacterController : public Component {
public:
    // Shows or hides the whole body, or the branch below `parent`.
    void EnableDisableMeshRender(bool enable, SceneObject* parent = nullptr);
    void DisableRipOffBodyPartMish(SceneObject* parent);  // hides everything below `parent`, because it was torn off

    // --- set-up, after the body was built
    void Reset() { SetRenderers(), SetProbes(), SetWeaponBones(); }
    void SetRenderers();
    void SetProbes();  // sets the layer of everything that is drawn
    void SetWeaponBones();
    void HideAllWeapons();

    // --- Weapons, by the names of their files. A weapon stays until DisableWeapon is called, which the clip that shows
    // it also does
    void EnableWeapon(const std::string& name, bool mirror, const std::vector<WeaponVFXConfig>& effects);
    SceneObject* FindWeapon(std::string_view name) const;
    SceneObject* LoadWeapon(const std::string& name);
    void DisableWeapon(const std::string& name);
    SceneObject* GetNodeForWeapon(std::string_view boneName) const;

    // --- Torn parts. At first they move along invisibly, then they replace the robot's own part
    void StartRipOffAnimation(const std::string& name, eRipOff part);
    void EnableRipOffBodyPart(const std::string& name);
    void TakeBackTornParts();  // puts all torn parts back, and hides all weapons

    void Enabled() override;

    bool m_isPlayer = false;
    std::vector<Ref<engine::Drawable>> m_renderers;
    Ref<SceneObject> m_BlobShadowFootL, m_BlobShadowFootR;
    std::vector<Ref<SceneObject>> m_weaponNodes, m_weaponsList;

private:
    WeaponScript* ReadyWeapon(const std::string& name);
    bool wasShown_ = false;
};

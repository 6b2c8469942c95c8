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

// The drawn model of a robot: shows and hides it and its parts, and holds the weapons and torn parts that moves
// bring in. A robot that nobody draws has none of these, and nothing here fails for it.
class QuickCharacterController : public Component {
public:
    // The whole body, or one branch of it.
    void EnableDisableMeshRender(bool enable, SceneObject* parent = nullptr);
    void DisableRipOffBodyPartMish(SceneObject* parent);  // what is below it has been torn off

    // --- as the body is built
    void Reset() { SetRenderers(), SetProbes(), SetWeaponBones(); }
    void SetRenderers();
    void SetProbes();  // the layer of what is drawn
    void SetWeaponBones();
    void HideAllWeapons();

    // --- weapons, by the names of their files. Each stays until it is put away: the clip that draws it does that, also
    // in a ring fight, so none needs a time of its own.
    void EnableWeapon(const std::string& name, bool mirror, const std::vector<WeaponVFXConfig>& effects);
    SceneObject* FindWeapon(std::string_view name) const;
    SceneObject* LoadWeapon(const std::string& name);
    void DisableWeapon(const std::string& name);
    SceneObject* GetNodeForWeapon(std::string_view boneName) const;

    // --- torn parts: first they move along unseen, then they take the place of the robot's own
    void StartRipOffAnimation(const std::string& name, eRipOff part);
    void EnableRipOffBodyPart(const std::string& name);
    void TakeBackTornParts();  // the robot is whole again, and nothing hangs there

    void Enabled() override;

    bool m_isPlayer = false;
    std::vector<Ref<engine::Drawable>> m_renderers;
    Ref<SceneObject> m_BlobShadowFootL, m_BlobShadowFootR;
    std::vector<Ref<SceneObject>> m_weaponNodes, m_weaponsList;

private:
    WeaponScript* ReadyWeapon(const std::string& name);
    bool wasShown_ = false;
};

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

// The drawn model of a robot, with the weapons and torn parts of its moves. A robot that isn't drawn has none.
class QuickCharacterController : public Component {
public:
    // Shows or hides everything below `parent`, or the whole body.
    void EnableDisableMeshRender(bool enable, SceneObject* parent = nullptr);
    void DisableRipOffBodyPartMish(SceneObject* parent);

    void Reset() { SetRenderers(), SetProbes(), SetWeaponBones(); }
    void SetRenderers();
    void SetProbes();
    void SetWeaponBones();

    // Weapons have the names of their files. A weapon stays until DisableWeapon is called.
    void EnableWeapon(const std::string& name, bool mirror, const std::vector<WeaponVFXConfig>& effects);
    SceneObject* FindWeapon(std::string_view name) const;
    SceneObject* LoadWeapon(const std::string& name);
    void DisableWeapon(const std::string& name);
    SceneObject* GetNodeForWeapon(std::string_view boneName) const;

    // Torn parts move along invisibly at first, then they replace the robot's own part.
    void StartRipOffAnimation(const std::string& name, eRipOff part);
    void EnableRipOffBodyPart(const std::string& name);
    void TakeBackTornParts();

    bool m_isPlayer = false;
    std::vector<Ref<engine::Drawable>> m_renderers;
    Ref<SceneObject> m_BlobShadowFootL, m_BlobShadowFootR;
    std::vector<Ref<SceneObject>> m_weaponNodes, m_weaponsList;

private:
    WeaponScript* ReadyWeapon(const std::string& name);
    SceneObject* JointOf(const WeaponScript& weapon) const;
};

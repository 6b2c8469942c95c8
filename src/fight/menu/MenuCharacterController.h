#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

enum class eCharacterColors : int;

// A robot on the menus' stage. It rests there, and celebrates when it is unlocked or upgraded, depending on its class.
// It looks the same as in the ring.
class MenuCharacterController : public Component {
public:
    MEMBER_ENUM(eCharAnimStates, OnIdle, OnUpgrade, OnUnlock, OnKnockedOut, MAX)

    // Builds the whole model of a robot below `parent`. Null if there is no robot of that name.
    static MenuCharacterController* Make(const std::string& prefabName, bool player, SceneObject* parent);

    void InitUnit(const std::string& mesh, bool player);
    void AnimUnit(eCharAnimStates state, eCharacterColors robotClass);
    // Shows the robot at this place of the stage. If it is visible already, it only moves.
    void EnableUnit(SceneObject* parent, float scale);
    void MoveUnit(SceneObject* parent, float scale);
    void DisableUnit();
    void DestroyUnit();
    bool IsUnit(const std::string& mesh) const { return _mesh == mesh; }

    static std::string GetUpgradeClipNameBaseOnClass(eCharacterColors robotClass);  // empty for a robot without a class

    const std::string& mesh() const { return _mesh; }
    bool player() const { return _player; }

private:
    void LoadAndPlayAnimation(const std::string& anim, eCharacterColors robotClass);
    Routine DelayedPlaySound(std::string clip);
    std::string _mesh;
    bool _player = false;
    // The robot stands ready to fight, with its fists in front of it, because it meets an opponent or stands beside
    // other robots.
    bool _isReady = false;
    eCharAnimStates _rests{};  // the robot's animation before and after a celebration
};

#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

enum class eCharacterColors : int;

class MenuCharacterController : public Component {
public:
    MEMBER_ENUM(eCharAnimStates, OnIdle, OnUpgrade, OnUnlock, OnKnockedOut, MAX)

    // Null if there is no robot of that name.
    static MenuCharacterController* Make(const std::string& prefabName, bool player, SceneObject* parent);

    void InitUnit(const std::string& mesh, bool player);
    void AnimUnit(eCharAnimStates state, eCharacterColors robotClass);
    void EnableUnit(SceneObject* parent, float scale);
    void MoveUnit(SceneObject* parent, float scale);
    void DisableUnit();
    void DestroyUnit();
    bool IsUnit(const std::string& mesh) const { return _mesh == mesh; }

    static std::string GetUpgradeClipNameBaseOnClass(eCharacterColors robotClass);  // empty for a robot without a class

    const std::string& mesh() const { return _mesh; }
    bool player() const { return _player; }

private:
    void LoadAndPlayAnimation(eCharacterColors robotClass);
    Routine DelayedPlaySound(std::string clip);
    std::string _mesh;
    bool _player = false;
    // The robot stands ready to fight, because it meets an opponent or stands beside other robots.
    bool _isReady = false;
    eCharAnimStates _rests{};
};

#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

enum class eCharacterColors : int;

// A robot on the menus' stage: comes, goes, stands at its ease, and celebrates in its class's way when it is unlocked
// or made better. It wears what it wears in the ring: its body's file knows no parts for the menus alone.
class MenuCharacterController : public Component {
public:
    MEMBER_ENUM(eCharAnimStates, OnIdle, OnUpgrade, OnUnlock, OnKnockedOut, MAX)

    // Makes the robot's whole model below a parent; null without a robot of that name.
    static MenuCharacterController* Make(const std::string& prefabName, bool player, SceneObject* parent);

    void InitUnit(const std::string& mesh, bool player);
    void AnimUnit(eCharAnimStates state, eCharacterColors robotClass);
    void EnableUnit(SceneObject* parent, float scale);  // at the stage's anchor; one that is shown only moves
    void MoveUnit(SceneObject* parent, float scale);
    void DisableUnit();
    void DestroyUnit();
    bool IsUnit(const std::string& mesh) const { return _mesh == mesh; }

    static std::string GetUpgradeClipNameBaseOnClass(eCharacterColors robotClass);  // empty for no class

    const std::string& mesh() const { return _mesh; }
    bool player() const { return _player; }

private:
    void LoadAndPlayAnimation(const std::string& anim, eCharacterColors robotClass);
    Routine DelayedPlaySound(std::string clip);
    std::string _mesh;
    bool _player = false;
    // With his arms before him: he meets an opponent, or has others beside him. Both sides do, wherever they stand so.
    bool _isReady = false;
    eCharAnimStates _rests{};  // as it stands before and after a celebration
};

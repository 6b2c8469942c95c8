#pragma once
#include <string>

#include "engine/scene/Component.h"

// The start screen that asks for what the game may use, and then goes on to the first real scene, whatever the answer.
class QVPermissionPlugin : public Component {
public:
    explicit QVPermissionPlugin(std::string firstScene) : firstScene_(std::move(firstScene)) {}
    void Start() override;

private:
    void StartGame(bool granted);
    std::string firstScene_;
};

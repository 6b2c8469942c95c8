#pragma once
#include "engine/scene/Component.h"

// Stands where the login will: the player plays on a profile of this machine, without an account.
class LocalProfileHost : public Component {
public:
    void Start() override;
};

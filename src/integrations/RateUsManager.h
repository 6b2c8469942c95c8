#pragma once

// When to ask the player for a rating. It comes with the other integrations.
class RateUsManager {
public:
    void UpdateTimer() {}
    void Save() {}
    void Load() {}
    void UpdateBackendVars() {}
};

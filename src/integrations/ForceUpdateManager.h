#pragma once

// Stops the start when the makers require a newer version.
class ForceUpdateManager {
public:
    void InitForceUpdate();

    bool m_GameUpdateCheckCompleted = false;
};

#pragma once

// Reminders of the phone. A desktop shows none: they are asked for and dropped.
class LocalPushNotificationManager {
public:
    void SendLocalPushQVA() {}
    void LoadConfig() {}

    int unCollectedRewardsCount = 0;
};

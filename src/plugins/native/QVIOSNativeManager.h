#pragma once
#include "plugins/native/AndroidNativeManager.h"

// Questions that only the other phone system answers otherwise.
class QVIOSNativeManager {
public:
    static bool IsIDFATrackingAllowed() { return true; }
    static bool CanAskIDFATrackingPermission() { return false; }
    static void ShowIDFAPermissionPopup() {}
    static void RegisterForAdNetworkAttribution() {}
    static void InitializeAttributionPlugin() {}
    static bool IsReplayKitAvailable() { return false; }
    static bool IsPermissionRestricted(const char*) { return true; }
    // Whether a store for real money is connected. A desktop has none.
    static bool CanMakePayment() {
        return AndroidNativeManager::CallStatic<bool>(AndroidNativeManager::CLASS_STORE, "canMakePayments");
    }
    static bool IsAppleSignInAvailable() { return false; }
};

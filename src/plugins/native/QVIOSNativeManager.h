#pragma once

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
    static bool CanMakePayment() { return true; }
    static bool IsAppleSignInAvailable() { return false; }
};

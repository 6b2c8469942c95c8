#pragma once
#include "plugins/native/AndroidNativeManager.h"

// Questions that only the other phone system answers otherwise.
class QVIOSNativeManager {
public:
    static void ShowIDFAPermissionPopup() {}
    // Whether a store for real money is connected. A desktop has none.
    static bool CanMakePayment() {
        return AndroidNativeManager::CallStatic<bool>(AndroidNativeManager::CLASS_STORE, "canMakePayments");
    }
};

/*
 * Answers permission questions at once, with no dialog. The checks go through
 * AndroidNativeManager, whose desktop table says yes, so another answer registered there changes
 * them. The requests do not look at that table: they run their callback before they return.
 */
#include "plugins/native/AndroidPermissionUtil.h"

#include <algorithm>

#include "plugins/native/AndroidNativeManager.h"

using Native = AndroidNativeManager;

engine::Callback<bool> AndroidPermissionUtil::onAllRequiredPermissionGrantedCallback;

bool AndroidPermissionUtil::IsPermissionGranted(const std::string& permission) {
    return Native::CallStatic<bool>(Native::CLASS_UTIL, "isPermissionGranted",
                                    {Native::GetContextForAndroid(), permission});
}
bool AndroidPermissionUtil::IsAllPermissionsGranted(const std::vector<std::string>& permissions) {
    // An empty list counts as all granted here, but as none granted in IsAnyPermissionsGranted.
    return std::all_of(permissions.begin(), permissions.end(), IsPermissionGranted);
}
bool AndroidPermissionUtil::IsAnyPermissionsGranted(const std::vector<std::string>& permissions) {
    return std::any_of(permissions.begin(), permissions.end(), IsPermissionGranted);
}

void AndroidPermissionUtil::AskAndroidPermissionsOnStart() {
    // The callback has to be set before this call, since it runs inside it. It is kept afterwards,
    // so a later request, also one for optional permissions only, runs it again.
    if (onAllRequiredPermissionGrantedCallback) onAllRequiredPermissionGrantedCallback(true);
}
void AndroidPermissionUtil::AskOnlyOptionalPermissions(const std::vector<std::string>&) {
    AskAndroidPermissionsOnStart();  // none is left to ask for
}
void AndroidPermissionUtil::RequestSelectiveAndroidPermission(const std::string&, const std::string&,
                                                              const std::string& permission,
                                                              SelectivePermissionRequestCompleteDelegate callback) {
    PermissionData answer;
    // PermissionData has no field for the grant itself; that is read with IsPermissionGranted. The
    // two texts for the player are not used.
    answer.permission = answer.name = permission;
    answer.hasAskedAlready = true;
    if (callback) callback({answer});
}
void AndroidPermissionUtil::OpenAppSettings() {
    // The desktop table has no entry for this method, so nothing happens unless one is registered.
    Native::CallStatic(Native::CLASS_UTIL, "openAppSettings", {Native::GetContextForAndroid()});
}

#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Fields.h"

// One permission's state, as the system around the game reports it.
struct PermissionData {
    std::string permission;
    bool isRationalAsked = false, isExitClicked = false;
    std::string displayableName, name;
    bool hasAskedAlready = false, isRequired = false, canShowRationalDialog = false;

    FIELDS(permission, isRationalAsked, isExitClicked, displayableName, name, hasAskedAlready, isRequired,
           canShowRationalDialog)
};

// What the player lets the game do. A desktop grants all of it without a question, so that every request is answered at
// once; the location stays unknown (QVLocationManager).
class AndroidPermissionUtil {
public:
    static constexpr const char* PERMISSION_WRITE_EXTERNAL_STORAGE = "android.permission.WRITE_EXTERNAL_STORAGE";
    static constexpr const char* PERMISSION_CAMERA = "android.permission.CAMERA";
    static constexpr const char* PERMISSION_RECORD_AUDIO = "android.permission.RECORD_AUDIO";
    static constexpr const char* PERMISSION_COARSE_LOCATION = "android.permission.ACCESS_COARSE_LOCATION";
    static constexpr const char* PERMISSION_FINE_LOCATION = "android.permission.ACCESS_FINE_LOCATION";
    using SelectivePermissionRequestCompleteDelegate = engine::Callback<const std::vector<PermissionData>&>;

    static bool IsPermissionGranted(const std::string& permission);
    static bool IsAllPermissionsGranted(const std::vector<std::string>& permissions);
    static bool IsAnyPermissionsGranted(const std::vector<std::string>& permissions);
    static bool IsAllRequiredPermissionsGranted() { return true; }

    static engine::Callback<bool> onAllRequiredPermissionGrantedCallback;
    static void AskAndroidPermissionsOnStart();
    static void AskOnlyOptionalPermissions(const std::vector<std::string>& permissions);
    static void RequestSelectiveAndroidPermission(const std::string& educationalMessage,
                                                  const std::string& appSettingMessage, const std::string& permission,
                                                  SelectivePermissionRequestCompleteDelegate callback);
    static void OpenAppSettings();
};

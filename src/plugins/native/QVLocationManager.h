#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Fields.h"

struct QVLocation {
    double longitude = 0, latitude = 0;
    std::string name, countryCode, country, postalAddress, postalCode, administrativeArea, subAdministrativeArea;
    std::string locality, subLocality, throughFare, subThroughFare;

    FIELDS(longitude, latitude, name, countryCode, country, postalAddress, postalCode, administrativeArea,
           subAdministrativeArea, locality, subLocality, throughFare, subThroughFare)
};

// The texts with which the player is asked.
struct LocationPopupParams {
    std::string permissionDisabledTitle, permissionDisabledMsg, serviceDisabledTitle, serviceDisabledMsg;
    std::string appSettingsEducationalMsg, appSettingText, settingsText, cancelText, okText;
};

// Where the player is, for events that are tied to a place. No source tells it here: permission and service read as
// off, the position as none, and whoever asks for them is told so once.
class QVLocationManager {
public:
    static void Initialize() {}
    static bool IsLocationPermissionGranted() { return false; }
    static bool IsLocationServiceEnabled() { return false; }
    // Answers (service on, permission granted).
    static void AskForLocationPermissionAndService(const LocationPopupParams& texts,
                                                   engine::Callback<bool, bool> callback);
    static const QVLocation& GetUserLocation();
    // A position from outside, as JSON. Kept when one of its coordinates is above 0.
    static void SetUserLocation(const std::string& json);
};

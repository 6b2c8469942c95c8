#pragma once
#include <string>

#include "engine/base/Event.h"

// The country that the player is in, according to a service. If it isn't known yet, the functions return an empty text
// and ask the service.
class QVCountryUtil : public engine::Tracked {
public:
    static QVCountryUtil& Instance();
    void Initialize();

    static std::string GetCountry() { return Instance().CountryName(); }      // such as "GERMANY"
    static std::string GetCountryCode() { return Instance().CountryCode(); }  // such as "DE"
    std::string CountryName();
    std::string CountryCode();

private:
    QVCountryUtil();
    void UpdateUserLocation();
    bool CanRefreshUserCountryFromServer() const;
    bool isRequestInProgress_ = false;
};

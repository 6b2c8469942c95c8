#pragma once
#include <string>

#include "engine/base/Event.h"

// Which country the player is in, as a service tells it. Reading never waits: it gives what is known, and asks when
// that is nothing.
class QVCountryUtil : public engine::Tracked {
public:
    static QVCountryUtil& Instance();
    void Initialize();  // asks when something is missing, or when the answer is older than a remote variable allows

    static std::string GetCountry() { return Instance().CountryName(); }      // "GERMANY"
    static std::string GetCountryCode() { return Instance().CountryCode(); }  // "DE"
    std::string CountryName();
    std::string CountryCode();

private:
    QVCountryUtil();
    void UpdateUserLocation();
    bool CanRefreshUserCountryFromServer() const;
    bool isRequestInProgress_ = false;
};

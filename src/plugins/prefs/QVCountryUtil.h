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
    // Answers (name, code). While one question is under way a further one gets no answer.
    void UpdateUserLocation(engine::Callback<const std::string&, const std::string&> callback = {});
    bool CanRefreshUserCountryFromServer() const;

private:
    QVCountryUtil();
    bool isRequestInProgress_ = false;
};

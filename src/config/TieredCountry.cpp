#include "config/TieredCountry.h"

#include "config/iCDNZuvioJSON.h"
#include "engine/base/Text.h"

void TieredCountry::Load() { iCDNZuvioJSON::ReadInto(fmt::format("{}tieredcountry.txt", AssetPath), *this); }

eTierOfCountry TieredCountry::GetContryTier(const std::string& countryCode) const {
    for (const CountryTier& entry : m_TiersArr)
        for (const std::string& code : Split(entry.Countries, ','))
            if (!Trim(code).empty() && engine::EqualsIgnoreCase(Trim(code), Trim(countryCode))) return entry.tier;
    return eTierOfCountry::DEFAULT;
}

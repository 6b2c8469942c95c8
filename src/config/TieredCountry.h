#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

ENUM(eTierOfCountry, NONE, TIER1, TIER2, TIER3, TIER4, TIER5, DEFAULT)

struct CountryTier {
    eTierOfCountry tier = eTierOfCountry::NONE;
    std::string Countries;  // codes, separated by commas
    FIELDS(tier, Countries)
};

class TieredCountry {
public:
    static constexpr const char* AssetPath = "StoreData/";
    std::vector<CountryTier> m_TiersArr;
    FIELDS(m_TiersArr)

    void Init() { Load(); }
    void Load();
    void Save() const {}
    eTierOfCountry GetContryTier(const std::string& countryCode) const;  // DEFAULT if the country is in no list
};

#pragma once
#include <string>
#include <vector>

#include "app/GameTypes.h"
#include "engine/base/Fields.h"

struct CountryTier {
    eTierOfCountry tier = eTierOfCountry::NONE;
    std::string Countries;  // codes between commas
    FIELDS(tier, Countries)
};

// Which prices a country gets.
class TieredCountry {
public:
    static constexpr const char* AssetPath = "StoreData/";
    std::vector<CountryTier> m_TiersArr;
    FIELDS(m_TiersArr)

    void Init() { Load(); }
    void Load();
    void Save() const {}                                                 // edited in its file
    eTierOfCountry GetContryTier(const std::string& countryCode) const;  // DEFAULT for one in no list
};

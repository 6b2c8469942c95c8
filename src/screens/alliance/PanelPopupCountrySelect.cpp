#include "screens/alliance/PanelPopupCountrySelect.h"

#include <hb.h>

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"

LAYOUT_CLASS(PanelMenuAllianceCountryObject);
LAYOUT_CLASS(PanelPopupCountrySelect);

namespace {

constexpr std::string_view CountryCodes =
    "AD AE AF AG AI AL AM AO AQ AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BW BY BZ CA CC "
    "CD CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ET FI FJ FK FM FO FR GA GB "
    "GD GE GF GG GH GI GL GM GN GP GQ GR GS GT GU GW GY HK HN HR HT HU ID IE IL IM IN IO IQ IR IS IT JE JM JO JP KE KG "
    "KH KI KM KN KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY MA MC MD ME MF MG MH MK ML MM MN MO MP MQ MR MS MT MU "
    "MV MW MX MY MZ NA NC NE NF NG NI NL NO NP NR NU NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW PY QA RE RO RS RU RW "
    "SA SB SC SD SE SG SH SI SJ SK SL SM SN SO SR SS ST SV SX SY SZ TC TD TF TG TH TJ TK TL TM TN TO TR TT TV TW TZ UA "
    "UG US UY UZ VA VC VE VG VI VN VU WF WS YE YT ZA ZM ZW";

// A name for sorting: "Åland Islands" belongs under A.
std::string WithoutAccents(const std::string& name) {
    std::u32string letters;
    for (char32_t sign : Utf8::Decode(name)) {
        hb_codepoint_t letter = sign, accent = 0;
        hb_unicode_decompose(hb_unicode_funcs_get_default(), sign, &letter, &accent);
        letters += letter;
    }
    return Utf8::Encode(letters);
}

}  // namespace

void PanelMenuAllianceCountryObject::EnableCountry(const std::string& code) {
    _code = code;
    labelCountry->SetKey(code.empty() ? "k_ALLIANCE_AL_SORT_ANY" : "k_COUNTRY_" + code);
}

void PanelPopupCountrySelect::Open(CountryCallback callback, bool showGlobal) {
    auto& popup = PopupManager::Open<PanelPopupCountrySelect>();
    popup._callback = std::move(callback);
    popup.LoadCountries(showGlobal);
}

// The countries that the developers prefer come before the others, which are in alphabetical order.
void PanelPopupCountrySelect::LoadCountries(bool showGlobal) {
    std::vector<std::string> all = Split(CountryCodes, ' '), codes;
    std::ranges::sort(all, {}, [](const std::string& code) { return WithoutAccents(Localize("k_COUNTRY_" + code)); });
    const std::vector<std::string> preferred = Split(GameSwitches::Now().m_PreferredCountries, ',');
    if (showGlobal || std::ranges::count(preferred, "GLOBAL")) codes.push_back("");
    for (const std::string& code : preferred)
        if (std::erase(all, code) > 0) codes.push_back(code);
    codes.insert(codes.end(), all.begin(), all.end());
    for (const std::string& code : codes) {
        auto& row = Layout::Make<PanelMenuAllianceCountryObject>(*gridCountries);
        row.EnableCountry(code);
        row.OnCountryFilterSelected.Add(this, [this](const std::string& chosen) {
            std::exchange(_callback, {})(chosen);
            ClosePopup(true);
        });
    }
    gridCountries->Reposition();
    scrollCountries->ResetPosition();
}

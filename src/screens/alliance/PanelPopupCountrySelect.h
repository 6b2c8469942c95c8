#pragma once
#include "ui/PopUpBase.h"

class PanelMenuAllianceCountryObject : public engine::UIView {
public:
    void EnableCountry(const std::string& code);  // empty: any
    Event<const std::string&> OnCountryFilterSelected;
    HANDLER(OnButton_Select) { OnCountryFilterSelected(_code); }

private:
    WIDGET(UILabel, labelCountry);

    std::string _code;
};

// A choice of countries.
class PanelPopupCountrySelect : public PopUpBase {
public:
    using CountryCallback = Callback<const std::string& /*code*/>;
    static void Open(CountryCallback callback, bool showGlobal);  // global: an empty code is one of them

private:
    WIDGET(UIScrollView, scrollCountries);
    WIDGET(UIGrid, gridCountries);

    void LoadCountries(bool showGlobal);
    CountryCallback _callback;
};

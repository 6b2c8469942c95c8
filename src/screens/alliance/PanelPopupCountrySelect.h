#pragma once
#include "ui/PopUpBase.h"

class PanelMenuAllianceCountryObject : public engine::UIView {
public:
    void EnableCountry(const std::string& code);  // an empty code means any country
    Event<const std::string&> OnCountryFilterSelected;
    HANDLER(OnButton_Select) { OnCountryFilterSelected(_code); }

private:
    WIDGET(UILabel, labelCountry);

    std::string _code;
};

class PanelPopupCountrySelect : public PopUpBase {
public:
    using CountryCallback = Callback<const std::string& /*code*/>;
    // `showGlobal` adds "any country" to the list. Its code is empty.
    static void Open(CountryCallback callback, bool showGlobal);

private:
    WIDGET(UIScrollView, scrollCountries);
    WIDGET(UIGrid, gridCountries);

    void LoadCountries(bool showGlobal);
    CountryCallback _callback;
};

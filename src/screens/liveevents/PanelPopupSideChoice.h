#pragma once
#include "ui/PopUpBase.h"

class EventData;

// For which show does the player fight in this event? He says so once.
class PanelPopupSideChoice : public PopUpBase {
public:
    static void Open(const EventData& event, Callback<const std::string& /*side*/> chosen);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridShows);
};

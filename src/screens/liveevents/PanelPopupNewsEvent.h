#pragma once
#include "ui/PopUpBase.h"

class EventData;

// A live event that the player is told of when he comes, and the way to it.
class PanelPopupNewsEvent : public PopUpBase {
public:
    static bool ShowAvailablePriorityPromotion();  // or leads to an offer; false when there is nothing to tell
    static bool Open(const EventData& event, const std::string& info);
    static bool WasTold(const EventData& event);  // in this session or an earlier one
    HANDLER(OnButton_Go);

private:
    WIDGET(UILabel, labelEvent);
    WIDGET(UILabel, labelInfo);
    WIDGET(UITexture, textureEvent);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridRewards);

    void ShowPopup(const EventData& event, const std::string& info);
    bool isVersus = false;
    std::string category;
};

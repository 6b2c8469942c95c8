#include "screens/liveevents/PanelPopupSideChoice.h"

#include "characters/ShowTypes.h"
#include "engine/widgets/Layout.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "progression/events/EventSides.h"
#include "screens/liveevents/PanelPopupBrandEvent.h"
#include "ui/PopupManager.h"

LAYOUT_CLASS(PanelPopupSideChoice);

void PanelPopupSideChoice::Open(const EventData& event, Callback<const std::string&> chosen) {
    auto& popup = PopupManager::Open<PanelPopupSideChoice>();
    popup.labelTitle->SetText(event.league->name);
    for (eShowType show : EventSides::Of(event)) {
        auto& side = Layout::Make<PanelPopupBrandEventObject>(*popup.gridShows);
        side.LoadHeadliners(show, {&popup, [&popup, show, chosen] {
                                       if (popup.InTransition()) return;
                                       popup.ClosePopup(true);
                                       chosen(std::string(NameOf(show)));
                                   }});
    }
    popup.gridShows->Reposition();
}

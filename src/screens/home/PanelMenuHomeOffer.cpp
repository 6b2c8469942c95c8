#include "screens/home/PanelMenuHomeOffer.h"

#include "economy/offers/OfferManager.h"
#include "screens/home/ScreenTarget.h"
#include "screens/store/StoreLook.h"

LAYOUT_CLASS(PanelMenuHomeOffer);

void PanelMenuHomeOffer::EnableOffer() {
    auto offers = OfferManager::Instance().GetOffers();
    Object().SetActive(!offers.empty());
    _product = offers.empty() ? "" : offers.front()->m_ItemID;
    if (!offers.empty()) RestartRoutine("DelayedUpdateOffer", DelayedUpdateOffer());
}

Routine PanelMenuHomeOffer::DelayedUpdateOffer() {
    for (;; co_await Seconds(1)) {
        auto offer = OfferManager::Instance().FindProduct(_product);
        if (!offer) break;
        StoreLook look = StoreLook::Of(*offer);
        labelOffer->SetText(look.title);
        labelTag->SetText(look.tag);
        labelTimer->SetText(look.ends);
    }
    Object().SetActive(false);  // sold, or over
}

void PanelMenuHomeOffer::OnButton_Offer() { ScreenTarget{UIFeedNavigation::STORE_OFFERS, _product}.Open(); }

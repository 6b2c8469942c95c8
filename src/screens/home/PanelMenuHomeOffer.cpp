#include "screens/home/PanelMenuHomeOffer.h"

#include "app/GameSwitches.h"
#include "economy/offers/OfferManager.h"
#include "economy/store/StoreDataManager.h"
#include "engine/base/Text.h"
#include "screens/home/PanelMenuHomeEvents.h"
#include "screens/home/ScreenTarget.h"
#include "screens/items/ItemLook.h"
#include "screens/store/StoreLook.h"

LAYOUT_CLASS(PanelMenuHomeOffer);

// Those of the day and the moment, and what the store advertises here.
static std::vector<Ptr<StoreDataItem>> Offered() {
    std::vector<Ptr<StoreDataItem>> offers = OfferManager::Instance().GetOffers();
    for (const auto& product : StoreDataManager::Instance->GetAllStoreDataItemVARDO()) offers.push_back(product);
    return offers;
}

void PanelMenuHomeOffer::EnableOffers() {
    bool isOn = GameSwitches::Now().m_OffersAtHome;
    Object().SetActive(isOn && !Offered().empty());
    if (Object().IsActive()) RestartRoutine("DelayedCycleOffers", DelayedCycleOffers());
}

// Which ones there are is asked each second: what was sold, or is over, goes at once.
Routine PanelMenuHomeOffer::DelayedCycleOffers() {
    TweenScale::Begin(&widgetOffer->Object(), 0, 1);
    for (std::size_t shown = 0;; ++shown) {
        std::vector<Ptr<StoreDataItem>> offers;
        for (float time = 0; time < TIME_CYCLE; ++time) {
            offers = Offered();
            if (offers.empty()) {
                Object().SetActive(false);
                co_return;
            }
            SetOffer(shown % offers.size(), offers);
            co_await Seconds(1);
        }
        if (offers.size() < 2) continue;
        TweenScale::Begin(&widgetOffer->Object(), TIME_SCALE / 2, {0, 1, 1});
        co_await Seconds(TIME_SCALE / 2);
        TweenScale::Begin(&widgetOffer->Object(), TIME_SCALE / 2, 1);
    }
}

void PanelMenuHomeOffer::SetOffer(std::size_t index, const std::vector<Ptr<StoreDataItem>>& offers) {
    const StoreDataItem& offer = *offers[index];
    StoreLook look = StoreLook::Of(offer);
    offerCurrent = offer.m_ItemID;
    ItemLook::Show(ItemInfo(offer), *spriteOffer, *spriteMark, *textureCharacter);
    if (!offer.m_Icon.empty()) spriteOffer->SetSprite(offer.m_Icon);
    labelOffer->SetText(look.title);
    labelTag->SetText(look.tag);
    labelTimer->SetText(look.ends);
    labelCount->SetText(offers.size() > 1 ? FormatText("{0}/{1}", index + 1, offers.size()) : "");
}

void PanelMenuHomeOffer::OnButton_Offer() {
    if (auto offer = StoreDataManager::Instance->SearchStoreDataItem(offerCurrent))
        PanelMenuHomeEvents::OnOfferPressed(*offer);
    ScreenTarget{UIFeedNavigation::STORE_OFFERS, offerCurrent}.Open();
}

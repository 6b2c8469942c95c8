#include "screens/store/PanelPopupFreeReward.h"

#include "config/Localization.h"
#include "economy/RewardItem.h"
#include "economy/store/FilmProducts.h"
#include "economy/store/StoreDataItem.h"
#include "integrations/adverts/Adverts.h"
#include "screens/events/PanelMenuStoreEvents.h"
#include "screens/films/FilmReward.h"

LAYOUT_CLASS(PanelPopupFreeReward);

static void Offer(UIWidget& button, bool isThere) {
    button.SetAlpha(isThere ? 1 : 0.25f);
    button.Get<UIButton>()->SetEnabled(isThere);
}

void PanelPopupFreeReward::Open(const Ptr<StoreDataItem>& item) {
    auto& popup = PopupManager::Open<PanelPopupFreeReward>();
    popup._item = item;
    popup.Filled();
}

void PanelPopupFreeReward::Appear() {
    Adverts::Offerwall week = Adverts::ThisWeek();
    labelVideo->SetText("+" + std::to_string(Adverts::Offer(Adverts::PLACEMENT_FREE_GOLD)));
    labelOffer->SetText("+" + std::to_string(week.gold));
    labelWeek->SetText(Localize("k_FREE_GOLD_WEEK", week.seen, week.all));
    Offer(*widgetVideo, GetItemAdAvailable(*_item));
    Offer(*widgetOffer, Adverts::IsOfferwallEnabled());
}

void PanelPopupFreeReward::OnButton_Video() {
    Ptr<StoreDataItem> item = _item;
    ClosePopup(true);
    FilmReward::Earn(*item, [] { PanelMenuStoreEvents::OnStoreRefreshEvent(); });
}

// He comes back here until he has seen them all.
void PanelPopupFreeReward::OnButton_Offers() {
    Adverts::ShowOfferWall([gold = Adverts::ThisWeek().gold](bool isLast) {
        if (!isLast) return;
        FilmReward::Give({RewardItem(eCurrency::Gold, gold)});
        PanelMenuStoreEvents::OnStoreRefreshEvent();
    });
}

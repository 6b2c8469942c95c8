#include "screens/liveevents/EntryFee.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "ui/PopupManager.h"

void EntryFee::Ask(Ptr<EventData> event, int price, const char* use, Callback<bool> done) {
    eCurrency currency = event->modeData->costType;
    auto answered = [=](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        PopupManager::Instance->DeactivatePopup(popup);
        auto isOpen = [event] { return event->Status() == QV_LeagueStatus::Started; };
        if (button != PopupButtonClick::RightButtonClick || !isOpen()) return done(false);
        // The event may end while the player exchanges gold for this currency, so `isOpen` is asked again before the
        // payment.
        PlayerData::Instance->m_wallet->Ensure(currency, price, [=](bool isThere) {
            done(isThere && isOpen() && PlayerData::Instance->m_wallet->AttemptDebit(currency, price, use));
        });
    };
    PopupManager::Ask(
        "PanelPopupYesNo", "EntryCost",
        {.title = Localize("k_ENTRY_COST"),
         .body = Localize("k_ENTRY_COST_DISC", price, Localize("k_CURRENCY_" + ToUpper(NameOf(currency)))),
         .closeButton = true},
        answered);
}

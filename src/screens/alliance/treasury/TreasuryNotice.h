#pragma once
#include <string>

#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/AllianceParcels.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/Localization.h"
#include "platform/internet/QVAsyncTimer.h"
#include "screens/alliance/AllianceActions.h"
#include "ui/PopupManager.h"

inline void TellOfGift(AllianceParcels::Outcome outcome) {
    const AllianceParcels& parcels = AllianceWallet::Instance->parcels;
    if (outcome == AllianceParcels::Refused && AllianceActions::TellIfLocked(parcels.Refusal())) return;
    std::string key = outcome == AllianceParcels::Refused    ? "k_ALLIANCE_GIFT_SENT_FAILURE"
                      : outcome == AllianceParcels::OnItsWay ? "k_ALLIANCE_GIFT_SENT_LATER"
                                                             : "k_ALLIANCE_GIFT_SENT_SUCCESS";
    PopupManager::TellNow(Localize(key + "_TITLE"), Localize(key));
}
// Whether the player can give away anything now. If the limit of gifts is reached, a popup says so.
inline bool MayGive() {
    if (!AllianceGifts::AreAllowed()) return false;
    if (AllianceGifts::LeftToday() != 0) return true;
    std::int64_t wait = AllianceGifts::DayLeft();
    if (wait > 0)
        PopupManager::TellNow(Localize("k_ALLIANCE_GIFT_LIMIT_EXCEED_TITLE"),
                              Localize("k_ALLIANCE_GIFT_LIMIT_EXCEED", QVAsyncTimer::ToldTime(wait)));
    else TellOfGift(AllianceParcels::OnItsWay);  // the service hasn't confirmed the player's latest gifts yet
    return false;
}

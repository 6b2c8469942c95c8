#pragma once
#include <string>

#include "engine/base/Event.h"

enum class eCurrency : int;
enum class eEnergyMode : int;
enum class eRarity : int;

// What the game tells the bar with the player's level, energy and money. `PanelMenuPlayer` derives from it.
struct PanelMenuPlayerEvents {
    static Event<const std::string& /*icon*/, eRarity> OnCharacterBestEvent;
    static Event<> OnFaceChangedEvent;  // others see another robot, or it wears something else
    static Event<bool /*label*/, bool /*tally*/> OnExperienceToggleEvent;
    static Event<eEnergyMode> OnEnergyEffectEvent;        // it was refilled
    static inline Event<eEnergyMode> OnEnergyShownEvent;  // a page is about another one
    static Event<int /*cost*/, eEnergyMode> OnEnergyConsumeEvent;
    static Event<eCurrency, int /*amount*/> OnCurrencyToggleEvent;  // money has arrived at the bar, which counts it up
    static Event<eCurrency> OnPriceShownEvent;  // what the page in front is paid with; None: nothing any more
    static Event<int /*inbox*/, int /*invites*/> OnInboxRefreshEvent;
    static Event<> OnObjectivesRefreshEvent;
    static Event<bool /*tally*/> OnToggleTallyEvent;
    static Event<bool /*flyer*/> OnToggleCurrencyFlyerEvent;
    static Event<> OnStoreBadgeEvent;
    static Event<bool /*offer*/> OnStoreOfferEvent;
};

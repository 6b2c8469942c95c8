#pragma once
#include <string>

#include "engine/base/Event.h"

enum class eCurrency : int;
enum class eEnergyMode : int;
enum class eRarity : int;

// What the game tells the bar with the player's level, energy and money.
struct PanelMenuPlayerEvents {
    static Event<const std::string& /*icon*/, eRarity> OnCharacterBestEvent;
    static Event<> OnFaceChangedEvent;  // the robot that other players see may have changed, or its outfit
    static Event<bool /*label*/, bool /*tally*/> OnExperienceToggleEvent;
    static Event<eEnergyMode> OnEnergyEffectEvent;
    static inline Event<eEnergyMode> OnEnergyShownEvent;  // the current page uses this type of energy
    static Event<int /*cost*/, eEnergyMode> OnEnergyConsumeEvent;
    static Event<eCurrency, int /*amount*/> OnCurrencyToggleEvent;  // money has reached the bar, which now counts up
    static Event<eCurrency> OnPriceShownEvent;  // the current page takes this currency; None if it takes none
    static Event<int /*inbox*/, int /*invites*/> OnInboxRefreshEvent;
    static Event<> OnObjectivesRefreshEvent;
    static Event<bool /*tally*/> OnToggleTallyEvent;
    static Event<bool /*flyer*/> OnToggleCurrencyFlyerEvent;
    static Event<> OnStoreBadgeEvent;
    static Event<bool /*offer*/> OnStoreOfferEvent;
};

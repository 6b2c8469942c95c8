#include "ui/events/PanelMenuPlayerEvents.h"

using Bar = PanelMenuPlayerEvents;

Event<const std::string&, eRarity> Bar::OnCharacterBestEvent;
Event<> Bar::OnFaceChangedEvent;
Event<bool, bool> Bar::OnExperienceToggleEvent;
Event<eEnergyMode> Bar::OnEnergyEffectEvent;
Event<int, eEnergyMode> Bar::OnEnergyConsumeEvent;
Event<eCurrency, int> Bar::OnCurrencyToggleEvent;
Event<eCurrency> Bar::OnPriceShownEvent;
Event<int, int> Bar::OnInboxRefreshEvent;
Event<> Bar::OnObjectivesRefreshEvent;
Event<bool> Bar::OnToggleTallyEvent, Bar::OnToggleCurrencyFlyerEvent;
Event<> Bar::OnStoreBadgeEvent;
Event<bool> Bar::OnStoreOfferEvent;

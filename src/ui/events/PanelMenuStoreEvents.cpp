#include "ui/events/PanelMenuStoreEvents.h"

#include "ui/events/PanelMenuSocialEvents.h"

using StoreEvents = PanelMenuStoreEvents;

Event<eItemCategory, int, bool, bool> StoreEvents::OnStoreCategoryNavigationEvent;
Event<const std::string&, bool, bool, bool, int> StoreEvents::OnStoreProductNavigationEvent;
Event<int, eStoreDisplay, bool> StoreEvents::OnStoreSubNavigationEvent;
Event<const StoreEvents::Item&, bool, const std::string&> StoreEvents::OnStoreAttemptInfoEvent;
Event<const StoreEvents::Item&, int> StoreEvents::OnStoreAttemptPurchaseEvent;
Event<const StoreEvents::Item&, int, int> StoreEvents::OnStoreItemPurchaseSuccessEvent;
Event<const StoreEvents::Item&, const StoreEvents::Item&, const std::string&> StoreEvents::OnStoreBundleChoiceEvent;
Event<> StoreEvents::OnStoreRefreshEvent;

Event<eSocialState> PanelMenuSocialEvents::OnSocialAttemptChangeStateEvent;

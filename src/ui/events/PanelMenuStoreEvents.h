#pragma once
#include <string>

#include "core/StoreTypes.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "ui/events/ScreenBackEvents.h"

class StoreDataItem;
enum class eItemCategory : int;

// What others tell the store: where to go, what to show or to buy. Its back key is among those of all screens.
struct PanelMenuStoreEvents {
    using Item = Ptr<StoreDataItem>;
    static constexpr const Event<>& OnStoreBackEvent = ScreenBackEvents::OnStoreBackEvent;

    static Event<eItemCategory, int /*subType1, -1: any*/, bool /*instant*/, bool /*popup*/>
        OnStoreCategoryNavigationEvent;
    static Event<const std::string& /*product*/, bool /*instant*/, bool /*popup*/, bool /*the player asked for it*/,
                 int /*packs*/>
        OnStoreProductNavigationEvent;
    static Event<int /*section*/, eStoreDisplay, bool /*instant*/> OnStoreSubNavigationEvent;

    static Event<const Item&, bool /*instant*/, const std::string& /*title*/> OnStoreAttemptInfoEvent;
    static Event<const Item&, int /*packs*/> OnStoreAttemptPurchaseEvent;
    static Event<const Item&, const Item&, const std::string& /*title*/> OnStoreBundleChoiceEvent;  // one of two

    static Event<> OnStoreRefreshEvent;  // what is for sale has changed
    static Event<const Item&, int /*packs*/, int /*choice*/> OnStoreItemPurchaseSuccessEvent;
};
